// One thing that the shop offers, with its price. A tap anywhere on it buys.
#pragma once

#include "metagame/Runtime/Commons/Costs/cost-buttons.h"
#include "metagame/Runtime/Commons/Rewards/reward-container.h"
#include "metagame/Runtime/Shop/shop-catalogue.h"

namespace Talvero::Metagame::inline Shop {

// A small one shows a pile of one resource, a large one a box of different things, each by itself.
BOOST_DEFINE_ENUM_CLASS(InAppShopItemSize, Small, Large)

class InAppShopItemView : public Component {
 public:
  InAppShopItemSize size = InAppShopItemSize::Small;
  std::shared_ptr<Material> soldOut;  // over everything that can't be bought now
  void SetInteractable(bool interactable);
  DESCRIBE(InAppShopItemView, (Component), size, soldOut)
};

class InAppShopItemPresenter final : public Presenter {
 public:
  void Prepare() override;
  Event<> OnBuyButtonClicked;

 private:
  bool IsPurchasable() const;
  void ShowAmount();
  void ShowResources();
  void ShowOtherRewards();
  template <class TReward>
  void Show(const TReward& reward, std::string_view scaledBy);

  Element<Button> buy;
  Element<InAppShopItemView> tile;
  Element<Text> title{"Title"}, amount{"Amount"}, bannerText{"Banner/Label"};
  Element<Image> icon{"Icon"};
  Element<SceneObject> banner{"Banner"}, price{"Price"};
  Element<DynamicRewardContainer> rewards{"Rewards"};
  Needs<InAppShopItem> offer;
  Needs<InAppShopLayoutConfiguration> layouts;
  Needs<CostLimitController> limits;
  Needs<UiFactory> ui;
};

}  // namespace Talvero::Metagame::inline Shop
