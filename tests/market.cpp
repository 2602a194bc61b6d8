#include "tests/market.h"

#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/Purchasing/shop-purchaser.h"
#include "commons/Runtime/Utilities/utility-bindings.h"
#include "engine/application.h"
#include "engine/scene/scene-scope.h"
#include "metagame/Runtime/Ads/ad-config.h"
#include "metagame/Runtime/Ads/ads.h"
#include "metagame/Runtime/Commons/Costs/cost-consumers.h"
#include "metagame/Runtime/Commons/Resources/resource-services.h"
#include "metagame/Runtime/Commons/UI/main-menu-info.h"
#include "metagame/Runtime/Deals/deals.h"
#include "metagame/Runtime/Purchasing/purchase-consumer.h"
#include "metagame/Runtime/scene-bindings.h"
#include "platform/crash-reports.h"

namespace Talvero::Metagame {

using namespace Talvero::Commons;

struct SilentFeedbacks final : virtual Service, IFeedbackController {
  void PlayFeedback(std::string_view) override {}
  void PlayFeedbackCustom(std::string_view, float, const std::function<void(PlayableFeedback&)>&) override {}
};

void InstallEconomy(Builder& builder) {
  for (const char* settings : {"resources", "resource-settings", "reward-sprites"})
    builder.RegisterInstance(Assets::Load<Settings>(settings));
  JsonBindings::Configure(builder);
  UtilityBindings::Configure(builder);
  PlayerBindings::Configure(builder);
  PlayerResourceBindings::Configure(builder);
  RegisterJsonConfig<TimeSettings>(builder);
  builder.Register<DailyTimerService>();
  builder.Register<ScheduleProvider>();
  builder.Register<Talvero::Commons::News>();
  builder.RegisterInstance(std::make_shared<Platform::CrashReports>());
  PurchasingBindings::Configure(builder);
  CommonCostBindings::Configure(builder);
  Metagame::Commons::MetaCostBindings::Configure(builder);
  Metagame::Commons::ResourcesBindings::Configure(builder);
  Metagame::Commons::RootGachaBindings::Configure(builder);
  DealBindings::Configure(builder);
}

class Market final : public SceneScope {
 public:
  DESCRIBE(Market, (SceneScope))

 private:
  void Configure(Builder& builder) override {
    InstallEconomy(builder);
    CommonResourceBindings::Configure(builder);
    builder.RegisterInstance(Assets::Load<AdConfig>("ad-config"));
    builder.RegisterInstance(Assets::Load<PlacementsConfiguration>("ad-placements"));
    builder.Register<SilentFeedbacks>();
    builder.Register<NullSyncedKeyValueStore>();
    AdBindings::Configure(builder);
    RootPurchasingBindings::Configure(builder);
    UI::SceneUiBindings::Configure(builder);
    builder.Register<Metagame::Commons::MainMenuInfoProvider>();
    SceneBindings::Configure(builder);
    builder.Register<UnclaimedPurchases>();
  }
};

REGISTER(Market)

std::shared_ptr<Scope> OpenMarket(std::vector<Instance> outside) {
  Application::Close();
  Application::StartHeadless();
  SceneObject& screen = Clone(Assets::NeedTemplate("ui"));
  Clone(Assets::NeedTemplate("ad-button"), &*screen.Get<UI::UiRoot>()->WindowRoot);
  Market& market = screen.Add<Market>();
  const auto install = [&](Builder& builder) {
    for (const auto& one : outside) builder.RegisterInstance(one);
  };
  return market.Build(nullptr, install).shared_from_this();
}

Task<bool> BuyAsync(std::shared_ptr<Scope> game, std::string item) {
  const PurchaseResult purchase = co_await game->Get<ShopPurchaser>()->Purchase(item);
  if (purchase.Success())
    co_await game->Get<PurchaseConsumer>()->ConsumeAsync({purchase.ShopItemId, purchase.TransactionId});
  co_return purchase.Success();
}

static void Tap(std::string_view name) {
  for (const Ref<Button>& button : FindAll<Button>())
    if (button->object->name == name) button->Click();
}
void TapRewards() { Tap("Shade"); }
void TapAdButton() { Tap("ad-button"); }

}  // namespace Talvero::Metagame
