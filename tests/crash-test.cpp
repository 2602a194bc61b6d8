// A player whose game is killed at any moment still owns what the game said they own.
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <random>

#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Utilities/utility-bindings.h"
#include "platform/crash-reports.h"
#include "tests/errors.h"

namespace Talvero::Commons {
namespace {

// The part of the game that keeps gold, as it is after a start.
struct Purse {
  Purse()
      : scope(Scope::Build(nullptr, [](Builder& builder) {
          auto resources = std::make_shared<ConfigAssetResourceRepository>();
          resources->resources.emplace_back().Id = "gold";
          builder.RegisterInstance(resources);
          JsonBindings::Configure(builder);
          PlayerBindings::Configure(builder);
          UtilityBindings::Configure(builder);
          builder.Register<News>();
          PlayerResourceBindings::Configure(builder);
        })) {}
  ~Purse() { scope->Dispose(); }

  int Gold() const { return store->GetAdjustedResourceAmount("gold"); }

  const std::shared_ptr<Scope> scope;
  const std::shared_ptr<PlayerResourceHandler> store = scope->Get<PlayerResourceHandler>();
};

// Two are earned and one is spent, in turn.
int GoldAfter(int changes) { return changes / 2 + changes % 2 * 2; }

// Changes the balance as fast as it can, and tells the number of each change once it is stored.
[[noreturn]] void Play(const Purse& purse, int changes, int tell) {
  while (true) {
    purse.store->Update("gold", ++changes % 2 ? 2 : -1);
    Files::WriteDue();
    if (write(tell, &changes, sizeof changes) < 0) _exit(1);
  }
}

void PlayAndDie(int games) {
  std::minstd_rand random(getpid());
  int changes = 0;  // that were told, and so must be there
  for (int game = 0; game <= games; ++game) {
    const Purse purse;
    ASSERT_EQ(TakeErrors(), 0) << "a file was damaged";
    if (purse.Gold() == GoldAfter(changes + 1)) ++changes;  // the one that was under way may be there or not
    ASSERT_EQ(purse.Gold(), GoldAfter(changes)) << "after " << changes << " changes";
    if (game == games) break;

    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    const pid_t player = fork();
    if (player == 0) Play(purse, changes, ends[1]);
    close(ends[1]);
    const auto hearChange = [&] { return read(ends[0], &changes, sizeof changes) > 0; };
    if (game % 2) hearChange();  // every other game may end before anything happened
    usleep(random() % 2000);
    kill(player, SIGKILL);
    int status = 0;
    waitpid(player, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status)) << "the game ended by itself";
    while (hearChange()) {
    }
    close(ends[0]);
  }
  EXPECT_GE(changes, games / 2);
}

// Named so, it runs before all others: the smaller the program is by then, the faster it can be started again.
TEST(CrashDeathTest, NoBalanceIsLost) {
  // What a killed program wrote is kept by the system, on a disk or not. Memory doesn't make us wait.
  const Files::Path folder = fmt::format("/dev/shm/drenwick-crashes-{}", getpid());
  constexpr int Players = 4;
  for (int i = 0; i < Players; ++i)
    if (fork() == 0) {
      Files::SetData(folder / std::to_string(i));
      PlayAndDie(125);
      _exit(testing::Test::HasFailure());
    }
  for (int i = 0; i < Players; ++i) {
    int status = 0;
    wait(&status);
    EXPECT_EQ(status, 0);
  }
  std::filesystem::remove_all(folder);
}

TEST(CrashDeathTest, TellsWhatTheGameDidLast) {
  const auto crash = [] {
    const auto scope = Scope::Build(nullptr, [](Builder& builder) { builder.Register<Platform::CrashReports>(); });
    for (const char* room : {"3", "4"}) scope->Get<ICrashReportKeySetter>()->SetKey("room", room);
    std::abort();
  };
  EXPECT_DEATH(crash(), "room: 4");
}

}  // namespace
}  // namespace Talvero::Commons
