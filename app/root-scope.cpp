// What lives as long as the game: every scene finds it. Installers that come later stand in for more than one listener,
// so their order matters.
#include "app/reading-ahead.h"
#include "commons/Runtime/Analytics/cloud-analytics.h"
#include "commons/Runtime/CloudServices/auth.h"
#include "commons/Runtime/CrashReports/crash-report-controller.h"
#include "commons/Runtime/Engine/application-focus.h"
#include "commons/Runtime/Engine/asset-catalog-bindings.h"
#include "commons/Runtime/Engine/local-id.h"
#include "commons/Runtime/Events/streak-events.h"
#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/LootTables/loot-tables.h"
#include "commons/Runtime/News/news.h"
#include "commons/Runtime/Notifications/notifications.h"
#include "commons/Runtime/Persistence/synced-key-value-store.h"
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Utilities/Quality/quality-level.h"
#include "commons/Runtime/Utilities/Timer/timers.h"
#include "commons/Runtime/Utilities/utility-bindings.h"
#include "commons/Runtime/Vfx/shader-preload.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "commons/Runtime/WebClient/web-client.h"
#include "engine/data/describe.h"
#include "game-commons/Runtime/Analytics/game-dispatchers.h"
#include "game-commons/Runtime/Characters/character-bindings.h"
#include "game-commons/Runtime/Events/gameplay-events.h"
#include "game-commons/Runtime/Events/plinko-event.h"
#include "game-commons/Runtime/GameFeatures/game-features.h"
#include "game-commons/Runtime/Idle/idle-harvest.h"
#include "game-commons/Runtime/Notifications/reminders.h"
#include "game-commons/Runtime/Progress/game-progress.h"
#include "game-commons/Runtime/Quests/quest-bindings.h"
#include "game-commons/Runtime/Rewards/reward-formulas.h"
#include "game-commons/Runtime/Roulette/roulette-rewards.h"
#include "game-commons/Runtime/Runs/active-run-provider.h"
#include "game-commons/Runtime/Skills/skill.h"
#include "game-commons/Runtime/Stats/stat-bindings.h"
#include "game-commons/Runtime/Talents/player-talents.h"
#include "game-commons/Runtime/Worlds/world-provider.h"
#include "gameplay/Runtime/Runs/run-loader.h"
#include "main-menu/Runtime/ClubCards/club-cards.h"
#include "metagame/Runtime/Ads/ads.h"
#include "metagame/Runtime/Analytics/analytics-bindings.h"
#include "metagame/Runtime/Commons/Costs/cost-consumers.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"
#include "metagame/Runtime/Commons/Gachas/resource-gacha.h"
#include "metagame/Runtime/Commons/Progression/progression-manager.h"
#include "metagame/Runtime/Commons/Resources/resource-services.h"
#include "metagame/Runtime/Commons/Support/support.h"
#include "metagame/Runtime/Deals/deals.h"
#include "metagame/Runtime/Purchasing/purchase-consumer.h"
#include "metagame/Runtime/Shop/shop-catalogue.h"
#include "platform/analytics-log.h"
#include "platform/cloud-services.h"
#include "platform/controller-haptics.h"
#include "platform/crash-reports.h"
#include "platform/earlier-installation.h"
#include "platform/no-reviews.h"
#include "platform/notifications.h"
#include "platform/trial-ads.h"
#include "platform/trial-auth.h"
#include "platform/trial-remote-config.h"
#include "platform/trial-store.h"
#include "ui/overlay-history.h"

namespace Talvero::Ottrel {

// Settings that every scene may ask for.
class GameSettings : public Settings {
 public:
  std::vector<std::shared_ptr<Settings>> settings;
  DESCRIBE(GameSettings, (), settings)
};
REGISTER(GameSettings)

// Crash reports come first, so that they also tell what goes wrong while all the rest is made.
static void InstallCrashReports(Builder& builder) {
  static std::shared_ptr<Platform::CrashReports> crashReports;
  crashReports = std::make_shared<Platform::CrashReports>();
  crashReports->Initialize();
  crashReports->SetKey("root_scope", "create");
  builder.RegisterInstance(crashReports);
}

// What there must be before anything else. Once the cloud services have started, they are told in this order.
static void InstallFoundation(Builder& builder) {
  InstallCrashReports(builder);
  for (const auto& one : Assets::Load<GameSettings>("game-settings")->settings) builder.RegisterInstance(one);
  for (const auto& config : Assets::Records("remote-configs"))
    builder.RegisterInstance(config).AlsoAs<RemoteConfigBase>();
  builder.Register<LocalIdProvider>();
  builder.Register<Platform::NoEarlierInstallation>();
  builder.Register<Platform::NoCloudServices>();
  builder.Register<CloudServicesController>();
  builder.Register<Platform::AnalyticsLog>();
  builder.Register<CloudAnalyticsController>();
  builder.Register<CrashReportController>();
  builder.Register<Platform::TrialRemoteConfig>();
  builder.Register<CloudRemoteConfigController>();
  builder.Register<AbTestConfigProvider>();
  builder.Register<ServerSettingsProvider>();
  JsonBindings::Configure(builder);
}

// What any game of ours has.
static void InstallCommon(Builder& builder) {
  builder.Register<News>();
  builder.Register<ApplicationFocus>();
  builder.Register<Platform::ControllerHaptics>();
  builder.Register<FeedbackController>();
  AppEventsBindings::Configure(builder);
  builder.Register<Platform::TrialAuth>();
  builder.Register<CloudAuthController>();
  builder.Register<AuthTokenProvider>();
  CloudBindings::Configure(builder);
  builder.Register<RotatingOverlayLogger>();
  PlayerBindings::Configure(builder);
  QualityBindings::Configure(builder);
  TimerBindings::Configure(builder);
  UtilityBindings::Configure(builder);
  CommonResourceBindings::Configure(builder);
  PlayerResourceBindings::Configure(builder);
  RootAssetCatalogBindings::Configure(builder);
  builder.Register<WebClient>();
  builder.Register<Platform::TrialAds>();
  AdBindings::Configure(builder);
  AttributionBindings::Configure(builder);
  Platform::TrialStoreBindings::Configure(builder);
  PurchasingBindings::Configure(builder);
  Platform::NotificationBindings::Configure(builder);
  NotificationsBindings::Configure(builder);
}

static void InstallTimers(Builder& builder) {
  builder.Register<DailyTimerService>();
  RegisterJsonConfig<TimeSettings>(builder);
  builder.Register<ScheduleProvider>();
}

// What the player owns comes before the quests, or they would count his first balances as a gain.
static void InstallGame(Builder& builder) {
  RootWorldBindings::Configure(builder);
  builder.Register<ProgressionManager>();
  ResourcesBindings::Configure(builder);
  FeatureBindings::Configure(builder);
  builder.Register<BasicEmailSupportManager>();
  LootTableBindings::Configure(builder);
  RootPurchasingBindings::Configure(builder);
  RootShopBindings::Configure(builder);
  DealBindings::Configure(builder);
  RootGachaBindings::Configure(builder);
  builder.Register<Platform::NoReviews>();
  RatingsBindings::Configure(builder);
  Talvero::Commons::Events::CommonEventBindings::Configure(builder);
  RootRunBindings::Configure(builder);
  RootVfxBindings::Configure(builder);
  RootStatBindings::Configure(builder);
  Events::RootEventBindings::Configure(builder);
  Events::RootGameplayEventBindings::Configure(builder);
  Events::RootPlinkoBindings::Configure(builder);
  RootSkillBindings::Configure(builder);
  RootProgressBindings::Configure(builder);
  RootCharacterBindings::Configure(builder);
  InstallTimers(builder);
  CommonCostBindings::Configure(builder);
  MetaCostBindings::Configure(builder);
  RootAnalyticsBindings::Configure(builder);
  builder.Register<FtueStepProvider>();
  RootTalentBindings::Configure(builder);
  RootRouletteBindings::Configure(builder);
  RootRewardBindings::Configure(builder);
  RootIdleBindings::Configure(builder);
  RootGachaPullBindings::Configure(builder);
  RootGameFeatureBindings::Configure(builder);
  RootQuestBindings::Configure(builder);
  Gameplay::RootGameplayBindings::Configure(builder);  // may pay a run at once, which quests count
  RootNotificationBindings::Configure(builder);
  MainMenu::RootClubCardBindings::Configure(builder);
  builder.Register<NullSyncedKeyValueStore>();
  builder.Register<ReadingAhead>();
}

[[maybe_unused]] static const bool installed = Scopes::SetRootInstaller([](Builder& builder) {
  InstallFoundation(builder);
  InstallCommon(builder);
  InstallGame(builder);
});

}  // namespace Talvero::Ottrel
