// Machine players of three strengths play many runs through all worlds: what rooms and enemies are balanced with, and
// how runs are found that go wrong.
#include <fmt/core.h>
#include <malloc.h>
#include <sys/wait.h>
#include <unistd.h>

#include <random>

#include "commons/Runtime/Bootstrap/cloud-services.h"
#include "engine/application.h"
#include "engine/data/assets.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/random.h"
#include "engine/scene/scene-scope.h"
#include "engine/time.h"
#include "game-commons/Runtime/Characters/character-configuration.h"
#include "game-commons/Runtime/Characters/player-characters.h"
#include "game-commons/Runtime/Events/gameplay-events.h"
#include "game-commons/Runtime/Gameplay/gameplay-settings.h"
#include "game-commons/Runtime/Progress/game-progress.h"
#include "gameplay/Runtime/Skills/skill-draw.h"
#include "gameplay/gameplay-scope.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"
#include "tests/command-line.h"
#include "tests/machine-player.h"
#include "tests/playing.h"

namespace Talvero::Ottrel::Gameplay {

constexpr int DailyChallenge = 7, FirstStage = 8, WorldCount = 14, StrengthCount = 3;

// What heroes are like when their player has a fair chance in a world.
struct Growth {
  int levels = 0, stars = 1;  // of each
  int heroes = 5;             // that are unlocked
};
static std::array<Growth, WorldCount> GrowthByWorld{{{},
                                                     {},
                                                     {4},
                                                     {8},
                                                     {12, 2},
                                                     {15, 3, 7},
                                                     {20, 4, 7},  // worlds
                                                     {12, 2},
                                                     {10, 2},
                                                     {14, 2},
                                                     {12, 3, 7},
                                                     {16, 3, 7},
                                                     {16, 4, 7},
                                                     {19, 4, 7}}};  // events: as strong as a stage recommends
static bool givesSkills = false;
constexpr int LeakedKilobytes = 50;  // by one run: more than that isn't chance

struct Game {
  int world = 0;  // as players count them; 0: the very first run
  Strength strength = Strength::Fair;
  int seed = 1;
  std::string World() const { return fmt::format("{} {}", world, NameOf(strength)); }
  std::string Name() const { return fmt::format("{} {}", World(), seed); }
  bool IsPlayedTwice() const { return seed % 3 == 0; }  // to see what memory it never gives back
};

// Of its own for each program that plays, and shared by the processes that it starts.
static const Files::Path& Folder() {
  static const Files::Path folder = std::filesystem::temp_directory_path() / fmt::format("drenwick-runs-{}", getpid());
  return folder;
}

static void ComeTo(int world) {
  auto& features = The<Metagame::Commons::FeatureAccessTracker>();
  if (world > 0) {  // the menu has no more lessons
    const Json flags = Json::ParseAuthored(Assets::Text("tutorial-flags")->text, "tutorial-flags");
    for (const auto& learnt : flags.As<std::vector<std::string>>()) features.RecordSeenFtue(learnt);
  }
  const int worldOfEvents = 4;
  auto& progress = The<IGameProgressController>();
  while (progress.GetCurrentWorldIndex() + 1 < (world < DailyChallenge ? world : worldOfEvents))
    progress.FinishCurrentWorld();
  const Growth& growth = GrowthByWorld[world];
  auto& heroes = The<PlayerCharacterRepository>();
  int unlocked = 0;
  for (const auto& known : The<CharacterCollection>().characters) {
    const auto hero = heroes.Get(known->id);
    if (unlocked++ == growth.heroes) break;
    hero->Level = growth.levels;
    hero->ConfirmedStars = growth.stars;
    heroes.Update(hero);
  }
}

// From the menu, without paying.
static void BeginEvent(int world) {
  const bool isDaily = world == DailyChallenge;
  for (const auto& event : The<Events::EventController>().GetActiveEventsForPlayer()) {
    if (event.Event->Id != (isDaily ? "daily_challenge" : "zovez_iduza")) continue;
    auto& stages = The<Events::DeathAlleyProgressProvider>();
    const auto reached = stages.GetProgress(event);
    reached->CurrentStageIndex = world - FirstStage;
    if (!isDaily) stages.SaveProgress(*reached);
    The<Events::EventPlayHandler>().PlayEventAsync(event, {});
  }
}

// --- gifts: skills that weren't chosen. Chosen ones tell more about the players who choose them, and legendary ones
// hardly come.

static std::string gift;
static std::mt19937 giver;

static void TurnUntilGiven(double seconds) {
  Application::Frame(seconds);
  const Ref<GameplayLifetimeScope> scope = Find<GameplayLifetimeScope>();
  const auto room = scope ? scope->GetScope() : nullptr;
  if (!gift.empty() || !room || room->Get<GameplayStateHandler>()->State() != GameplayState::Active) return;
  std::vector<const Skill*> fitting;
  for (const Skill& skill : room->Get<SkillCollectionProvider>()->Get().Skills)
    if (skill.Enabled && room->Get<SkillSelectionProvider>()->IsForHeroesAtHand(skill)) fitting.push_back(&skill);
  const Skill& given = *fitting[giver() % fitting.size()];
  room->Get<SkillSelector>()->OnSkillSelected(given);
  gift = given.Metadata.Name;
}

// --- a run

// A new player each time.
static PlayedRun Play(const Game& game) {
  const Files::Path player = Folder() / "players" / game.Name();
  std::filesystem::remove_all(player);
  std::filesystem::create_directories(player);
  Files::SetData(player);
  Application::StartHeadless();
  Random::Seed(game.seed);
  The<CloudServicesController>().StartAsync();  // analytics would warn of each event that has to wait
  ComeTo(game.world);
  The<GameplaySettings>().purchaseReviveDealIds.clear();  // a run is worth what it is without help
  if (game.world == DailyChallenge) Time::BeginFrame(game.seed * 24 * 3600.0);
  Scenes::Load("Main");
  if (game.world >= DailyChallenge) {
    Frames(30);  // the menu comes in
    BeginEvent(game.world);
  }
  gift.clear();
  giver.seed(game.seed * WorldCount * StrengthCount + game.world * StrengthCount + static_cast<int>(game.strength));
  const PlayedRun run =
      MachinePlayer(game.strength, game.seed, givesSkills ? TurnUntilGiven : Application::Frame).PlayRun();
  Application::Close();
  return run;
}

// --- many of them

static int KilobytesInUse() { return static_cast<int>(mallinfo2().uordblks / 1024); }

struct Result {
  PlayedRun run;
  std::string gift;
  int memory = 0;  // in kilobytes, still in use when the game was closed
  int leaked = 0;  // in kilobytes, of a run that was played twice
  DESCRIBE(Result, (), run, gift, memory, leaked)
};
REGISTER(Result)

// What runs of one strength in one world add up to.
struct Sum {
  int runs = 0, won = 0;
  struct Room {
    int played = 0, throws = 0, enemies = 0, attacks = 0, health = 0;
    float seconds = 0;
  };
  std::map<int, Room> rooms;

  void Add(const PlayedRun& run) {
    ++runs;
    won += run.won;
    for (const PlayedRoom& room : run.rooms) {
      Room& sum = rooms[room.index];
      ++sum.played;
      sum.throws += room.throws;
      sum.enemies += room.enemies;
      sum.attacks += room.attacks;
      sum.health += room.health;
      sum.seconds += room.seconds;
    }
  }

  // Of each room: how many runs came to it, and the health left after it.
  void Print(std::string_view name) const {
    Room all;
    std::string ways;
    for (const auto& [index, room] : rooms) {
      all.played += room.played;
      all.throws += room.throws;
      all.enemies += room.enemies;
      all.attacks += room.attacks;
      all.seconds += room.seconds;
      ways += fmt::format("{:4}:{:<3}", room.played, room.health / room.played);
    }
    const auto each = [&](auto sum) { return static_cast<float>(sum) / static_cast<float>(std::max(all.played, 1)); };
    fmt::print("{:11} {:4} {:4}% {:6.1f} {:6.1f} {:7.1f} {:7.1f} {:7.1f} {}\n", name, runs, 100 * won / runs,
               static_cast<float>(all.played) / static_cast<float>(runs), each(all.throws), each(all.seconds),
               each(all.enemies), each(all.attacks), ways);
  }
};

// Each world is played in a process of its own, run after run.
class ManyRuns {
 public:
  explicit ManyRuns(int count) {
    Folder();
    for (int i = 0; i < count; ++i)
      games[i % WorldCount].push_back({i % WorldCount, static_cast<Strength>(i / WorldCount % StrengthCount),
                                       1 + i / (WorldCount * StrengthCount)});
    for (int world = 0; world < WorldCount; ++world) Start(world);
    while (!running.empty()) Finish();
    for (int world = 0; world < WorldCount; ++world) Add(world);
    if (problems.empty())
      std::filesystem::remove_all(Folder());
    else
      problems += fmt::format("Their logs lie in {}\n", Folder().string());
  }

  bool Print() const {
    fmt::print("{:11} {:>4} {:>5} {:>6} {:>6} {:>7} {:>7} {:>7} runs that ended each room, and their health\n", "world",
               "runs", "won", "rooms", "throws", "seconds", "enemies", "attacks");
    for (const auto& [name, sum] : sums) sum.Print(name);
    fmt::print("\n{:20} {:>7} {:>5} {:>5} {:>5}\n", "skill", "offered", "taken", "runs", "won");
    for (const auto& [name, skill] : skills)
      fmt::print("{:20} {:7} {:5} {:5} {:4}%\n", name, skill.offered, skill.taken, skill.runs,
                 100 * skill.won / std::max(skill.runs, 1));
    PrintGifts();
    PrintPairs();
    PrintGrounds();
    PrintWaits();
    fmt::print("\n{}{}", memory, problems.empty() ? "No run went wrong.\n" : problems);
    return problems.empty();
  }

 private:
  static Files::Path ResultOf(const Game& game) { return Folder() / (game.Name() + ".json"); }

  // How much more often they won than all runs of the same strength in the same world.
  void PrintGifts() const {
    struct Gift {
      int runs = 0;
      float more = 0;
    };
    std::map<std::string, Gift> byName;
    for (const GivenSkill& given : gifts) {
      const Sum& others = sums.at(given.game.World());
      Gift& sum = byName[given.name];
      ++sum.runs;
      sum.more += static_cast<float>(given.won) - static_cast<float>(others.won) / static_cast<float>(others.runs);
    }
    if (gifts.empty()) return;
    fmt::print("\n{:20} {:>5} {:>9}\n", "gift", "runs", "won more");
    for (const auto& [name, sum] : byName)
      fmt::print("{:20} {:5} {:+8.0f}%\n", name, sum.runs, 100 * sum.more / static_cast<float>(sum.runs));
  }

  // Skills that were taken together: those that won most often, of all that are no mere luck.
  void PrintPairs() const {
    constexpr int FewestRuns = 12;
    constexpr size_t Shown = 10;
    std::vector<std::pair<int, std::string>> best;
    for (const auto& [names, pair] : pairs)
      if (pair.runs >= FewestRuns)
        best.emplace_back(100 * pair.won / pair.runs, fmt::format("{} and {}", names.first, names.second));
    std::sort(best.rbegin(), best.rend());
    best.resize(std::min(best.size(), Shown));
    fmt::print("\n{:37} {:>5}\n", "strongest pairs", "won");
    for (const auto& [won, names] : best) fmt::print("{:37} {:4}%\n", names, won);
  }

  // Where runs end, and more than once.
  void PrintGrounds() const {
    fmt::print("\n{:26} {:>6} {:>5}\n", "ground", "played", "lost");
    for (const auto& [name, ground] : grounds)
      if (ground.lost > 1) fmt::print("{:26} {:6} {:4}%\n", name, ground.played, 100 * ground.lost / ground.played);
  }

  // What players do most of all is throw; this tells how long they are kept from it.
  void PrintWaits() const {
    fmt::print("\n{:36} {:>5} {:>7} {:>7} {:>7}\n", "seconds to the next throw, since", "times", "soon", "mostly",
               "late");
    for (auto [name, seconds] : waits) {
      std::ranges::sort(seconds);
      const auto at = [&](size_t tenth) { return seconds[(seconds.size() - 1) * tenth / 10]; };
      fmt::print("{:36} {:5} {:7.1f} {:7.1f} {:7.1f}\n", name, seconds.size(), at(1), at(5), at(9));
    }
  }

  // From the first run that has no result yet.
  void Start(int world) {
    const pid_t process = fork();
    if (process != 0) {
      running.emplace(process, world);
      return;
    }
    std::filesystem::create_directories(Folder());
    for (const Game& game : games[world]) {
      if (std::filesystem::exists(ResultOf(game))) continue;
      if (!std::freopen((Folder() / (game.Name() + ".log")).c_str(), "w", stderr)) _exit(1);
      Result result{.run = Play(game)};
      result.gift = gift;
      result.memory = KilobytesInUse();
      if (game.IsPlayedTwice()) {
        Play(game);  // all content that it needs is loaded by now, so whatever is added is lost
        result.leaked = KilobytesInUse() - result.memory;
      }
      Files::Write(ResultOf(game), WriteJson(result));
    }
    _exit(0);
  }

  // A run that has crashed is left out, and the next ones are played.
  void Finish() {
    int status = 0;
    const int world = running.extract(wait(&status)).mapped();
    if (status == 0) return;
    for (const Game& game : games[world]) {
      if (std::filesystem::exists(ResultOf(game))) continue;
      Files::Write(ResultOf(game),
                   WriteJson(Result{.run = {.problem = fmt::format("it ended with status {}", status)}}));
      return Start(world);
    }
  }

  void Add(int world) {
    int used = 0, leaked = 0;
    for (const Game& game : games[world]) {
      const Result result = ReadJson<Result>(Files::Read(ResultOf(game)).value());
      Add(game, result.run);
      if (!result.gift.empty()) gifts.push_back({result.gift, game, result.run.won});
      if (result.memory > 0) used = result.memory;  // not of a run that has crashed
      leaked = std::max(leaked, result.leaked);
    }
    if (std::ranges::none_of(games[world], &Game::IsPlayedTwice)) return;
    memory += fmt::format("World {}: {} MB in use after the last run, at most {} KB more when one is played again.\n",
                          world, used / 1024, leaked);
    if (leaked > LeakedKilobytes) problems += fmt::format("Memory grows in world {}\n", world);
  }

  void Add(const Game& game, const PlayedRun& run) {
    sums[game.World()].Add(run);
    for (const PlayedWait& wait : run.waits) {
      const bool drafts = wait.since == "Play" || wait.since == "run lost";  // only from the second world on
      waits[!drafts           ? wait.since
            : game.world <= 1 ? wait.since + ", first world"
                              : wait.since + ", later worlds"]
          .push_back(wait.seconds);
    }
    for (const auto& [name, played] : run.skills) {
      PickedSkill& skill = skills[name];
      skill.offered += played.offered;
      skill.taken += played.taken;
      skill.runs += played.taken > 0;
      skill.won += played.taken > 0 && run.won;
      for (const auto& [other, playedToo] : run.skills) {
        if (other <= name || played.taken == 0 || playedToo.taken == 0) continue;
        Pair& pair = pairs[{name, other}];
        ++pair.runs;
        pair.won += run.won;
      }
    }
    for (const PlayedRoom& room : run.rooms) {
      Ground& ground = grounds[fmt::format("{} {}", game.world, room.ground)];
      ++ground.played;
      ground.lost += !run.won && &room == &run.rooms.back();
    }
    if (!run.problem.empty())
      problems += fmt::format("{}: {}, after {} rooms\n", game.Name(), run.problem, run.rooms.size());
  }

  std::array<std::vector<Game>, WorldCount> games;
  std::map<pid_t, int> running;  // the world that each process plays
  std::map<std::string, Sum> sums;
  struct PickedSkill {
    int offered = 0, taken = 0;
    int runs = 0, won = 0;  // that had it
  };
  std::map<std::string, PickedSkill> skills;
  struct GivenSkill {
    std::string name;
    Game game;
    bool won = false;
  };
  std::vector<GivenSkill> gifts;
  struct Pair {
    int runs = 0, won = 0;
  };
  std::map<std::pair<std::string, std::string>, Pair> pairs;
  struct Ground {
    int played = 0, lost = 0;
  };
  std::map<std::string, Ground> grounds;
  std::map<std::string, std::vector<float>> waits;
  std::string memory, problems;
};

// What stands last may say who plays.
static void Prepare(const std::string& how) {
  givesSkills = how == "gifts";
  if (givesSkills) return;
  Growth growth;
  std::sscanf(how.c_str(), "%d,%d,%d", &growth.levels, &growth.stars, &growth.heroes);
  GrowthByWorld.fill(growth);
}

static bool Run(const std::vector<std::string>& arguments) {
  const bool isOne = arguments.size() >= 3;
  if (arguments.size() == 2 || arguments.size() == 4) Prepare(arguments.back());
  if (!isOne) return ManyRuns(arguments.empty() ? 9 : std::stoi(arguments[0])).Print();
  int first = 1, last = 0;
  if (std::sscanf(arguments[2].c_str(), "%d-%d", &first, &last) == 1) last = first;
  bool isSound = true;
  for (int seed = first; seed <= last; ++seed) {
    const PlayedRun run = Play({std::stoi(arguments[0]), ParseEnum<Strength>(arguments[1]), seed});
    fmt::print("{}\n", WriteJson(run));
    isSound &= run.problem.empty();
  }
  return isSound;
}

}  // namespace Talvero::Ottrel::Gameplay

constexpr char form[] =
    "([0-9]{1,6}|([0-9]|1[0-3]) (Careless|Fair|Good) [0-9]{1,9}(-[0-9]{1,9})?)?( gifts| [0-9]+(,[0-9]+){0,2})?";
constexpr char usage[] = R"(many-runs [RUNS] [HEROES | gifts]
many-runs WORLD Careless|Fair|Good SEED [HEROES | gifts]

many-runs 300            that many runs through all worlds and events (nine, when none are told)
many-runs 300 4          the same with heroes of four levels more than a new player's, in whatever world
many-runs 300 12,2,7     twelve levels more, two stars each, and seven heroes
many-runs 2000 gifts     what skills are worth: chance gives one to each run as it begins, however rare it is
many-runs 2 Good 17      one run in the second world again, with everything that the game logs
many-runs 2 Good 1-40    forty of them

World 0 is the very first run, which teaches. 7 is the challenge of a date, another one for each seed, and 8 to 13 are
the stages of Zovez Iduza.
)";

int main(int count, char** arguments) {
  return Talvero::Ottrel::Gameplay::Run(Talvero::ReadArguments(count, arguments, form, usage)) ? 0 : 1;
}
