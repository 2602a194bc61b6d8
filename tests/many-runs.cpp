// Machine players of three strengths play many runs through all worlds: what rooms and enemies are balanced with, and
// how runs are found that go wrong.
//
//   tools/build release many-runs && nice build/release/many-runs 300
//
// "many-runs 2 Good 17" plays one run in the second world again, with everything that the game logs.
#include <fmt/core.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/application.h"
#include "engine/files.h"
#include "engine/json.h"
#include "engine/random.h"
#include "game-commons/Runtime/Characters/player-characters.h"
#include "game-commons/Runtime/Progress/game-progress.h"
#include "tests/machine-player.h"

namespace Talvero::Ottrel::Gameplay {

constexpr int WorldCount = 3, StrengthCount = 3;
constexpr int Processes = 4;
constexpr int LevelsByWorld[] = {0, 1, 3};  // that each hero has gained when the player comes there

struct Game {
  int world = 0;
  Strength strength = Strength::Fair;
  int seed = 1;
  std::string Name() const { return fmt::format("{} {} {}", world + 1, NameOf(strength), seed); }
};

static Files::Path Folder() { return std::filesystem::temp_directory_path() / "drenwick-runs"; }

static void ComeTo(int world) {
  const auto progress = Scopes::Root()->Get<IGameProgressController>();
  while (progress->GetCurrentWorldIndex() < world) progress->FinishCurrentWorld();
  const auto heroes = Scopes::Root()->Get<PlayerCharacterRepository>();
  for (const auto& hero : heroes->GetAll()) {
    if (hero->ConfirmedStars == 0) continue;
    hero->Level += LevelsByWorld[world];
    heroes->Update(hero);
  }
}

static PlayedRun Play(const Game& game) {
  const Files::Path player = Folder() / (game.Name() + " player");
  std::filesystem::remove_all(player);
  Files::SetData(player);
  Application::StartHeadless();
  Random::Seed(game.seed);
  ComeTo(game.world);
  Scenes::Load("Main");
  return MachinePlayer(game.strength, game.seed).PlayRun();
}

// --- many of them

// What runs of one strength in one world add up to.
struct Sum {
  int runs = 0, won = 0;
  struct Room {
    int played = 0, throws = 0, health = 0;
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
      sum.health += room.health;
      sum.seconds += room.seconds;
    }
  }

  // Of each room: how many runs came to it, and the health left after it.
  void Print(std::string_view name) const {
    int played = 0, throws = 0;
    float seconds = 0;
    std::string ways;
    for (const auto& [index, room] : rooms) {
      played += room.played;
      throws += room.throws;
      seconds += room.seconds;
      ways += fmt::format("{:4}:{:<3}", room.played, room.health / room.played);
    }
    if (runs == 0) return;
    const auto all = static_cast<float>(std::max(played, 1));
    fmt::print("{:12} {:4} {:4}% {:6.1f} {:6.1f} {:7.1f} {}\n", name, runs, 100 * won / runs,
               static_cast<float>(played) / static_cast<float>(runs), static_cast<float>(throws) / all, seconds / all,
               ways);
  }
};

// Each in a process of its own, so that one that crashes spoils no other.
class ManyRuns {
 public:
  explicit ManyRuns(int count) {
    std::filesystem::create_directories(Folder());
    for (int i = 0; i < count; ++i) {
      if (running.size() == Processes) Finish();
      Start({i % WorldCount, static_cast<Strength>(i / WorldCount % StrengthCount),
             1 + i / (WorldCount * StrengthCount)});
    }
    while (!running.empty()) Finish();
  }

  bool Print() const {
    fmt::print("{:12} {:>4} {:>5} {:>6} {:>6} {:>7} runs that ended each room, and their health\n", "world", "runs",
               "won", "rooms", "throws", "seconds");
    for (const auto& [name, sum] : sums) sum.Print(name);
    fmt::print("\n{:20} {:>5} {:>5}\n", "skill", "runs", "won");
    for (const auto& [skill, runs] : skills)
      fmt::print("{:20} {:5} {:4}%\n", skill, runs.played, 100 * runs.won / runs.played);
    fmt::print("\n{}", problems.empty() ? "No run went wrong.\n" : problems);
    return problems.empty();
  }

 private:
  void Start(const Game& game) {
    const Files::Path result = Folder() / (game.Name() + ".json"), log = Folder() / (game.Name() + ".log");
    const pid_t process = fork();
    if (process != 0) {
      running.emplace(process, game);
      return;
    }
    if (!std::freopen(log.c_str(), "w", stderr)) _exit(1);
    Files::Write(result, WriteJson(Play(game)));
    _exit(0);
  }

  void Finish() {
    int status = 0;
    const Game game = running.extract(wait(&status)).mapped();
    PlayedRun run{.problem = fmt::format("it ended with status {}", status)};
    if (status == 0) run = ReadJson<PlayedRun>(Files::Read(Folder() / (game.Name() + ".json")).value());
    sums[fmt::format("{} {}", game.world + 1, NameOf(game.strength))].Add(run);
    for (const auto& [skill, count] : run.skills) {
      ++skills[skill].played;
      skills[skill].won += run.won;
    }
    if (!run.problem.empty())
      problems += fmt::format("{}: {}, after {} rooms\n", game.Name(), run.problem, run.rooms.size());
  }

  std::map<pid_t, Game> running;
  std::map<std::string, Sum> sums;
  struct Runs {
    int played = 0, won = 0;
  };
  std::map<std::string, Runs> skills;  // runs in which each was picked
  std::string problems;
};

static bool Run(const std::vector<std::string>& arguments) {
  if (arguments.size() < 3) return ManyRuns(arguments.empty() ? 9 : std::stoi(arguments[0])).Print();
  const PlayedRun run = Play({std::stoi(arguments[0]) - 1, ParseEnum<Strength>(arguments[1]), std::stoi(arguments[2])});
  fmt::print("{}\n", WriteJson(run));
  return run.problem.empty();
}

}  // namespace Talvero::Ottrel::Gameplay

int main(int argumentCount, char** arguments) {
  return Talvero::Ottrel::Gameplay::Run({arguments + 1, arguments + argumentCount}) ? 0 : 1;
}
