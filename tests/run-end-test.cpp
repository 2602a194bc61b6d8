// The end of a run, in a game that is killed between any two of the files that it writes.
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <climits>

#include "engine/files.h"
#include "engine/log.h"
#include "gameplay/Runtime/Runs/run-progress.h"

namespace {
int filesLeft = INT_MAX;  // until the game is killed
}

// Each file that is written takes the place of the one before by this call.
extern "C" int rename(const char* from, const char* to) noexcept {
  if (filesLeft-- <= 0) kill(getpid(), SIGKILL);
  return static_cast<int>(syscall(SYS_renameat, -100, from, -100, to));
}

namespace Talvero::Ottrel::Gameplay {
namespace {

struct RunEndTest : testing::Test {
  RunEndTest() { Files::SetData(folder); }
  ~RunEndTest() override {
    Files::SetData(before);
    std::filesystem::remove_all(folder);
  }

  // A game that starts with what is stored.
  struct Game {
    ~Game() {
      Files::WriteDue();
      Scopes::Root()->Dispose();
    }
    template <class T>
    static T& The() {
      return *Scopes::Root()->Get<T>();
    }
    static int Gold() { return The<IPlayerResourceHandler>().GetAdjustedResourceAmount("gold"); }
    static int Gems() { return The<IPlayerResourceHandler>().GetAdjustedResourceAmount("gems"); }
  };

  static std::shared_ptr<ActiveRun> RunOf(Guid id) {
    const auto run = std::make_shared<ActiveRun>();
    run->Id = id;
    run->RunType = RunType::Main;
    run->AccumulatedRewards = {{"gold", 100}, {"gems", 5}};
    return run;
  }

  const std::filesystem::path before = Files::Data(), folder = before / "run-end-test";
};

TEST_F(RunEndTest, PaysOnceWheneverTheGameIsKilled) {
  const int errors = Log::ErrorCount();
  for (const bool win : {false, true}) {
    bool wasKilled = true;
    for (int files = 0; wasKilled; ++files) {
      SCOPED_TRACE(fmt::format("killed after {} files", files));
      std::filesystem::remove_all(folder);
      const Guid id = Guid::New();
      {
        const Game game;
        game.The<IActiveRunRepository>().CreateOrUpdate(RunOf(id));
        game.The<IPlayerResourceHandler>().Update("gold", 7);
      }
      const pid_t player = fork();
      if (player == 0) {
        const Game game;
        filesLeft = files;
        game.The<RunCloser>().Close(game.The<IActiveRunRepository>().Get(), {.Win = win});
        Files::WriteDue();
        _exit(0);
      }
      int status = 0;
      waitpid(player, &status, 0);
      wasKilled = WIFSIGNALED(status);

      const Game next;
      if (const auto run = next.The<IActiveRunRepository>().Get()) {  // it was killed before the end was noted
        EXPECT_EQ(files, 0);
        EXPECT_EQ(next.Gold(), 7);
        next.The<RunCloser>().Close(run, {.Win = win});
      }
      EXPECT_EQ(next.Gold(), 107);
      EXPECT_EQ(next.Gems(), 5);
      EXPECT_EQ(next.The<IGameProgressController>().GetCurrentWorldIndex(), win ? 1 : 0);
      EXPECT_EQ(next.The<IActiveRunRepository>().Get(), nullptr);
      ASSERT_LT(files, 20);
    }
  }
  EXPECT_EQ(Log::ErrorCount(), errors);
}

TEST_F(RunEndTest, AnAdvertPaysASecondTime) {
  const Game game;
  const auto run = RunOf(Guid::New());
  game.The<RunCloser>().Close(run, {.Win = true});
  game.The<RunCloser>().Close(run, {.Win = true, .DueToRewardedAd = true});
  EXPECT_EQ(game.Gold(), 200);
  EXPECT_EQ(game.The<IGameProgressController>().GetCurrentWorldIndex(), 1);
}

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
