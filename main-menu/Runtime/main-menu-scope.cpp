// The scene "Main": the menu around the runs. It is made anew each time the player comes back.
#include "engine/data/describe.h"
#include "engine/scene/scene-scope.h"
#include "game-commons/Runtime/Talents/player-talents.h"
#include "main-menu/Runtime/Characters/character-collection.h"
#include "main-menu/Runtime/ClubCards/club-cards.h"
#include "main-menu/Runtime/Energy/energy.h"
#include "main-menu/Runtime/Events/event-bindings.h"
#include "main-menu/Runtime/PlayScreen/intro-flows.h"
#include "main-menu/Runtime/PlayScreen/menu-stage.h"
#include "main-menu/Runtime/PlayScreen/pip-buttons.h"
#include "main-menu/Runtime/PlayScreen/play-screen-initializer.h"
#include "main-menu/Runtime/PlayScreen/storage-notice.h"
#include "main-menu/Runtime/Quests/quest-focus.h"
#include "main-menu/Runtime/paid-starter.h"
#include "main-menu/Runtime/run-bindings.h"
#include "metagame/Runtime/Commons/UI/main-menu-info.h"
#include "metagame/Runtime/Purchasing/purchase-consumer.h"
#include "metagame/Runtime/Shop/shop-screen.h"
#include "metagame/Runtime/scene-bindings.h"

namespace Talvero::Ottrel::MainMenu {

class MainMenuLifetimeScope final : public SceneScope {
 public:
  Ref<MenuStage> stage;

  // The scene before has built the scope already, unless this scene is opened by itself.
  void OnStart() override {
    if (GetScope()) return;
    Build(Scopes::Root(), [](Builder& builder) { builder.RegisterInstance(MainMenuLoadingContext{}); });
  }
  void Configure(Builder& builder) override {
    builder.RegisterInstance(stage);
    RunBindings::Configure(builder);
    builder.Register<EnergyChecker>();
    builder.Register<PaidStarter>();
    builder.Register<StorageNotice>();
    builder.Register<PurchaseEnergyHandler>();
    builder.Register<PipButtonsHandler>();
    builder.Register<PlayScreenInitializer>();
    builder.Register<MainMenuInfoProvider>();
    IntroFlowBindings::Configure(builder);
    builder.Register<DailyResourceReplenishService>();
    SceneBindings::Configure(builder);
    for (const char* packs : {"hero-packs", "talent-packs"}) builder.RegisterInstance(ShopGacha{packs});
    builder.Register<UnclaimedPurchases>();
    ScopedTalentBindings::Configure(builder);
    ScopedClubCardBindings::Configure(builder);
    builder.Register<CharacterUpgradeScreenRequester>();
    EventBindings::Configure(builder);
    MainMenuQuestBindings::Configure(builder);
    SceneUiBindings::Configure(builder);  // last: its views have news from their first moment on
  }
  DESCRIBE(MainMenuLifetimeScope, (SceneScope), stage)
};
REGISTER(MainMenuLifetimeScope)

}  // namespace Talvero::Ottrel::MainMenu
