#include "metagame/Runtime/scene-bindings.h"

#include "commons/Runtime/Rewards/reward-views.h"
#include "metagame/Runtime/Ads/ad-button.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "metagame/Runtime/Commons/Rewards/main-menu-reward-flows.h"
#include "metagame/Runtime/Commons/Rewards/reward-previews.h"
#include "metagame/Runtime/Deals/insufficient-funds.h"
#include "metagame/Runtime/Purchasing/purchase-consumer.h"
#include "metagame/Runtime/Purchasing/restore-purchases.h"
#include "metagame/Runtime/Shop/shop-screen.h"

namespace Talvero::Metagame {

void SceneBindings::Configure(Builder& builder) {
  builder.Register<RewardViewDisplayHandler>();
  builder.Register<CombinedResourceRewardViewFactory>();
  builder.Register<RewardEmissions>();
  builder.Register<RewardClaimer>();
  builder.Register<GoldRewardFlowProvider>();
  builder.Register<DynamicResourceWidgets>();
  builder.Register<AdButtonHandler>();
  builder.Register<AdViewCounter>();
  builder.Register<PurchaseConsumer>();
  builder.Register<PurchaseRestoreHandler>();
  builder.Register<DealRequester>();
  builder.Register<InsufficientFundsMitigator>();
  builder.Register<WidgetPurchasingHandler>();
  SceneShopBindings::Configure(builder);
}

}  // namespace Talvero::Metagame
