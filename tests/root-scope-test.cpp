// The services that live as long as the application, built in its order.
#include <gtest/gtest.h>

#include "commons/Runtime/Engine/asset-catalog-bindings.h"
#include "commons/Runtime/Engine/asset-loader.h"
#include "commons/Runtime/Engine/local-id.h"
#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/LootTables/loot-tables.h"
#include "commons/Runtime/Persistence/synced-key-value-store.h"
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Utilities/Quality/quality-level.h"
#include "commons/Runtime/Utilities/Timer/timers.h"
#include "commons/Runtime/Utilities/utility-bindings.h"
#include "engine/application.h"
#include "engine/log.h"
#include "tests/errors.h"
#include "tests/own-data.h"

namespace Talvero::Commons {
namespace {

using namespace std::chrono_literals;

struct Listener final : virtual Service, ITimerListener {
  void OnTimerTick() override { ++ticks; }
  int ticks = 0;
};

// The game from a start to its end.
struct Game {
  ~Game() { root->Dispose(); }

  const std::shared_ptr<Scope> root = Scopes::Root();
  const std::shared_ptr<PlayerResourceHandler> store = root->Get<PlayerResourceHandler>();
};

struct RootScopeTest : testing::Test, OwnData {};

TEST_F(RootScopeTest, ServesUntilItEnds) {
  const Game game;
  const auto listener = std::make_shared<Listener>();
  game.root->Get<TimerService>()->RegisterListener(*listener, 1s);
  for (int frame = 0; frame < 25; ++frame) Application::Frame(0.1);
  EXPECT_EQ(listener->ticks, 2);
  EXPECT_GT(game.root->Get<DailyTimerService>()->NextResetTimeUtc(), game.root->Get<IDateTimeProvider>()->UtcNow());
  EXPECT_EQ(game.root->Get<IAbTestConfigProvider>()->Get()->TestId, "");
  const auto coin = game.root->Get<IAssetLoader>()->Load<Sprite>("coin");
  EXPECT_NE(coin, nullptr);
  EXPECT_EQ(game.root->Get<ResourceIconLoader>()->LoadSprite("gold"), coin);
}

TEST_F(RootScopeTest, StartsAgainWithTheSamePlayer) {
  std::string player, installation;
  int gold = 0;
  {
    const Game game;
    player = game.root->Get<LocalPlayerProvider>()->LocalPlayerId();
    installation = game.root->Get<ILocalIdProvider>()->Get();
    gold = game.store->Update("gold", 10, {.changeContext = ResourceChangeContext{.Source = "test"}})->AmountAfter;
    game.store->Update("energy", 1);
  }
  const Game game;
  EXPECT_EQ(game.root->Get<LocalPlayerProvider>()->LocalPlayerId(), player);
  EXPECT_EQ(game.root->Get<ILocalIdProvider>()->Get(), installation);
  EXPECT_EQ(game.store->GetPlayerResource("gold")->Amount, gold);
}

// The makers hear why the game can't start, though crash reports are services of the scope that is missing then.
TEST(RootScopeDeathTest, ReportsOutliveIt) {
  const auto crash = [] {
    Scopes::Root()->Dispose();
    Log::Guarded("the start of the game", [] { throw std::runtime_error("no root"); });
    std::abort();
  };
  EXPECT_DEATH(crash(), "went wrong before: the start of the game: no root");
}

TEST_F(RootScopeTest, KeepsThePlayerWhenItsFilesAreDamaged) {
  Game().store->Update("gold", 1000);
  Files::WriteDue();
  for (const char* name : {"Player_Store.json", "PlayerResource_Store.json"})
    std::filesystem::resize_file(Files::Private() / name, 20);
  const Game game;
  EXPECT_GT(game.store->Update("gold", 1)->AmountAfter, 1000);
  EXPECT_EQ(TakeErrors(), 2);
  EXPECT_TRUE(std::filesystem::exists(Files::Private() / "PlayerResource_Store.json.damaged"));
}

}  // namespace
}  // namespace Talvero::Commons
