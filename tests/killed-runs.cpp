// A machine player whose game is killed again and again. The next start must go on with the run as it was last stored,
// behind every room that was won; what runs have earned must be there, once, and so must each skill.
#include <fmt/core.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "engine/application.h"
#include "engine/log.h"
#include "engine/random.h"
#include "game-commons/Runtime/Gameplay/gameplay-settings.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Worlds/room-list.h"
#include "gameplay/Runtime/Events/event-runs.h"
#include "gameplay/Runtime/Rewards/earned-resources.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/Runtime/Score/xp-tiers.h"
#include "gameplay/Runtime/Skills/skill-selection.h"
#include "gameplay/gameplay-scope.h"
#include "main-menu/Runtime/PlayScreen/intro-flows.h"
#include "tests/command-line.h"
#include "tests/killed-games.h"
#include "tests/machine-player.h"
#include "tests/playing.h"

namespace Talvero::Ottrel::Gameplay {

// What a player comes back to.
struct Standing {
  Guid run{};  // none: the next one begins anew
  int room = 0, roomOfBoss = 0;
  int gold = 0;
  int balls = 0;  // which only events bring here
  bool operator==(const Standing&) const = default;
  std::string ToText() const {
    return fmt::format("{} gold, {} balls and {}", gold, balls,
                       run == Guid{} ? "no run" : fmt::format("room {}.{} of {}", room, roomOfBoss, run.ToText()));
  }
};
static Standing StandingIn(const ActiveRun* run, int gold, int balls) {
  if (!run) return {.gold = gold, .balls = balls};
  return {.run = run->Id, .room = run->CurrentRoomIndex, .roomOfBoss = run->RoomSubIndex, .gold = gold, .balls = balls};
}

// When a game is killed, unless its time is over before.
struct End {
  std::optional<int> filesWhenPaid;   // so many after a run was paid
  std::optional<int> framesAfterWin;  // so many after a room was won, or an event
  bool playsEvent = false;
  bool waitsForBoss = false;  // no other room counts as won
};

// Outlive the game that makes them.
struct Notes {
  bool hasStarted = false;
  Standing start;
  int gold = 0;            // when the last frame ended
  int goldSoon = 0;        // when this one ends
  Standing won;            // in the last room that was won
  int ballsWon = 0;        // by an event
  char problem[200] = "";  // the first one

  void Tell(std::string_view text) {
    if (!*problem) text.copy(problem, sizeof problem - 1);
  }
};

// As many as the run must have, picked or still to be picked: what its rooms have brought until now.
static int SkillsDue(Scope& room) {
  const ActiveRun& run = *room.Get<ActiveRun>();
  const WorldConfiguration& world = *room.Get<WorldConfiguration>();
  const int tier = room.Get<XpTierEvaluator>()->GetTierInfo(run.XpScore).Index;
  int due =
      world.starterPoints + (tier < 0 ? static_cast<int>(room.Get<XpScoreSettings>()->baseXpLevels.size()) : tier);
  for (int index = 0; index <= run.CurrentRoomIndex; ++index) {
    const IRoomConfiguration* entry = RoomConfigurationProvider::GetRoomConfigurationForIndex(world, index).get();
    if (dynamic_cast<const RewardRoomConfiguration*>(entry)) ++due;  // they give one at once, others when they are won
    const auto* range = dynamic_cast<const RoomRangeConfiguration*>(entry);
    if (range && index < run.CurrentRoomIndex) due += static_cast<int>(range->skillPointAllocations.size());
  }
  return due;
}
static int SkillsIn(Scope& room) {
  int count = 0;
  for (const SkillPoint& point : room.Get<ActiveRun>()->SkillPoints) count += point.Count;
  for (const auto& [id, times] : room.Get<SkillTracker>()->TrackedSkills()) count += times;
  return count;
}

class NoteTaker final : public virtual Service {
 public:
  NoteTaker(Notes& notes, End end) : notes(notes), end(end) {
    resources.PlayerResourceUpdated.Add(*this, [this](const PlayerResourceUpdate& update) {
      if (update.ResourceId != "gold") return;
      this->notes.goldSoon = update.NewValue;
      if (this->end.filesWhenPaid) KillAfterFiles(*this->end.filesWhenPaid);
    });
  }
  Task<> TakeNotes() {
    while (true) {
      notes.gold = notes.goldSoon = resources.GetPlayerResource("gold")->Amount;
      const Ref<GameplayLifetimeScope> room = Find<GameplayLifetimeScope>();
      if (room && room->GetScope()) Look(*room->GetScope());
      if (hasWon && end.framesAfterWin && (*end.framesAfterWin)-- <= 0) kill(getpid(), SIGKILL);
      co_await NextFrame();
    }
  }

 private:
  void Look(Scope& room) {
    ActiveRun& run = *room.Get<ActiveRun>();
    if (run.RunType == RunType::GameplayEvent || end.waitsForBoss)
      run.HealthContext.CurrentHealth = 1'000'000;  // each room is won
    const bool hasBegun = room.Get<GameplayStateHandler>()->State() == GameplayState::Active;
    if (hasBegun && begun.lock() != room.shared_from_this()) {
      begun = room.weak_from_this();
      if (const int skills = SkillsIn(room), due = SkillsDue(room); skills != due)
        notes.Tell(fmt::format("room {} begins with {} skills, not {}", run.CurrentRoomIndex, skills, due));
    }
    const bool isBossBeaten = room.Get<BossRoomContext>()->HaveSpawnedBosslets;  // his treasure comes later
    if (!hasBegun || !(isBossBeaten || room.Get<RoomCompletionContext>()->Result == RoomResult::Win)) return;
    if (run.RunType != RunType::GameplayEvent)
      notes.won = StandingIn(&run, 0, 0);
    else if (run.CurrentRoomIndex + 1 == run.TotalRoomCount)
      notes.ballsWon = BallsAmong(room.Get<GameplayEventRewards>()->Rewards.ResourceRewards);
    else
      return;
    hasWon = isBossBeaten || !end.waitsForBoss;
  }
  static int BallsAmong(const std::vector<ResourceReward>& prizes) {
    int balls = 0;
    for (const ResourceReward& prize : prizes)
      if (prize.ResourceId == "balls") balls += prize.Amount;
    return balls;
  }

  Notes& notes;
  End end;
  std::weak_ptr<Scope> begun;  // the last room
  bool hasWon = false;         // what it was to win before it is killed
  PlayerResourceHandler& resources = The<PlayerResourceHandler>();
};

// Without the few that each day brings.
static int WonBalls() {
  const Resource& balls = *The<IReadOnlyResourceRepository>().Get("balls");
  return std::max(0, The<PlayerResourceHandler>().GetAdjustedResourceAmount(balls.Id) - balls.DailyReplenishThreshold);
}

// From the menu, without paying. A stored run waits meanwhile.
static void BeginDailyChallenge() {
  for (int i = 0; i < 30; ++i) Application::Frame();  // the menu comes in
  for (const auto& event : The<Events::EventController>().GetActiveEventsForPlayer())
    if (event.Event->Id == "daily_challenge") The<Events::EventPlayHandler>().PlayEventAsync(event, {});
}

[[noreturn]] static void Play(Notes& notes, int seed, End end) {
  Application::StartHeadless();
  Log::TellErrors([&](std::string_view text) { notes.Tell(text); });
  Random::Seed(seed);
  The<GameplaySettings>().runEnergyCost = 0;              // one run after the other
  The<MainMenu::PlayScreenSettings>().ftueFlows.clear();  // he knows the menu
  const auto noteTaker = std::make_shared<NoteTaker>(notes, end);
  noteTaker->TakeNotes();
  notes.start = StandingIn(The<IActiveRunRepository>().Get().get(), notes.gold, WonBalls());
  notes.hasStarted = true;
  Scenes::Load("Main");
  if (end.playsEvent) BeginDailyChallenge();
  MachinePlayer player(static_cast<Strength>(seed % 3), seed);
  while (true) {
    notes.Tell(player.PlayRun().problem);
    if (*notes.problem) _exit(1);
  }
}

// The last frame was stored as a whole or not at all: its run tells.
static Standing WhatMustBeThere(const Notes& notes) {
  const auto records = Scope::Build(nullptr, [](Builder& builder) {
    JsonBindings::Configure(builder);
    Persistence::RegisterPrivateRepository<ActiveRunRepository>(builder);
  });
  const auto run = records->Get<IActiveRunRepository>()->Get();
  const int balls = notes.start.balls + notes.ballsWon;
  if (run && run->CurrentRoomIndex == run->TotalRoomCount)  // won, and to be paid at the next start
    return {.gold = notes.gold + AmountOf(run->AccumulatedRewards, "gold"), .balls = balls};
  return StandingIn(run.get(), run ? notes.gold : notes.goldSoon, balls);
}

// In turn, games are killed at any moment, while they write their first files, after a room was won or a boss beaten,
// while they write that a run is paid, and after an event was won.
static void PlayAndDie(Notes& notes, int game, int longest, std::minstd_rand& chance) {
  notes = {};
  End end;
  end.playsEvent = game % 5 == 4;
  end.waitsForBoss = game % 10 == 7;
  if (game % 5 == 2 || end.playsEvent) end.framesAfterWin = static_cast<int>(chance() % 300);
  if (game % 5 == 3) end.filesWhenPaid = static_cast<int>(chance() % 8);
  const pid_t player = fork();
  if (player == 0) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);  // or it would play on after this program has ended
    if (!std::freopen("/dev/null", "w", stderr)) _exit(1);
    if (game % 5 == 1) KillAfterFiles(static_cast<int>(chance() % 40));
    Play(notes, game + 1, end);
  }
  int status = 0;
  const bool waits = end.framesAfterWin || end.filesWhenPaid;
  int left = waits ? 60000 : static_cast<int>(chance() % (longest * 1000));  // milliseconds
  while (waitpid(player, &status, WNOHANG) == 0) {
    if (left-- > 0)
      usleep(1000);
    else
      kill(player, SIGKILL);
  }
  if (WIFSIGNALED(status) && WTERMSIG(status) != SIGKILL) notes.Tell("the game has crashed");
}

static bool PlayGames(int count, int longest) {
  const Files::Path folder = fmt::format("/dev/shm/drenwick-killed-runs-{}", getpid());  // memory doesn't make us wait
  Files::SetData(folder);
  Notes& notes =
      *static_cast<Notes*>(mmap(nullptr, sizeof(Notes), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
  std::minstd_rand chance(1);
  int faults = 0, endedRuns = 0, events = 0, whilePaying = 0, betweenRooms = 0;
  std::optional<Standing> expected;
  for (int game = 0; game < count; ++game) {
    PlayAndDie(notes, game, longest, chance);
    if (*notes.problem) {
      fmt::print("Game {}: {}\n", game, notes.problem);
      ++faults;
    }
    if (!notes.hasStarted) continue;  // the next one finds the same
    if (expected && notes.start != *expected) {
      fmt::print("Game {}: {} should be there, not {}\n", game, expected->ToText(), notes.start.ToText());
      ++faults;
    }
    expected = WhatMustBeThere(notes);
    if (notes.won.run != Guid{} && notes.won.run == expected->run) {
      const auto place = [](const Standing& standing) { return std::pair(standing.room, standing.roomOfBoss); };
      if (place(*expected) <= place(notes.won)) {
        fmt::print("Game {}: room {}.{} was won and is lost\n", game, notes.won.room, notes.won.roomOfBoss);
        ++faults;
      }
      ++betweenRooms;
    }
    endedRuns += expected->gold > notes.start.gold;
    events += notes.ballsWon > 0;
    whilePaying += notes.gold != notes.goldSoon;
  }
  fmt::print(
      "{} games were killed, {} after a room was won, {} after a run had ended, {} while it was paid, {} after an "
      "event was won; {} faults\n",
      count, betweenRooms, endedRuns, whilePaying, events, faults);
  if (faults == 0) std::filesystem::remove_all(folder);
  return faults == 0;
}

}  // namespace Talvero::Ottrel::Gameplay

constexpr char usage[] = R"(killed-runs [GAMES [SECONDS]]

killed-runs 300 2    so many games; those that aren't killed after a win last up to two seconds
)";

int main(int count, char** given) {
  const auto arguments = Talvero::ReadArguments(count, given, "([0-9]{1,6}( [1-9][0-9]{0,3})?)?", usage);
  const int games = arguments.size() > 0 ? std::stoi(arguments[0]) : 300;
  const int seconds = arguments.size() > 1 ? std::stoi(arguments[1]) : 2;
  return Talvero::Ottrel::Gameplay::PlayGames(games, seconds) ? 0 : 1;
}
