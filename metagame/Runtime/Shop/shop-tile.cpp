/*
 * Fills a tile from one offered item and raises an event when it is tapped; the purchase itself is
 * left to whoever listens. Prepare sets texts, icon, marks and price, adds the rewards in the way
 * the tile's size asks for, and then lets the view grey out what can't be bought.
 */
#include "metagame/Runtime/Shop/shop-tile.h"

#include "engine/data/describe.h"
#include "engine/data/format.h"
#include "engine/scene/animation.h"
#include "metagame/Runtime/Shop/shop-screen.h"

namespace Talvero::Metagame::inline Shop {

// What can't be bought now stands there still and in grey. Its name and its price stay readable.
void InAppShopItemView::SetInteractable(bool interactable) {
  object->Get<Button>()->interactable = interactable;
  // Hidden parts are included, so they look right if they are shown later. nullptr takes the grey
  // material away again.
  for (const Ref<Image>& image : object->GetAllInChildren<Image>(Inactive::Include))
    image->material = interactable ? nullptr : soldOut;
  for (const char* part : {"Amount", "Rewards"})
    for (const Ref<Text>& text : object->Child(part)->GetAllInChildren<Text>(Inactive::Include))
      text->color.a = interactable ? 1 : 0.4f;
  for (const Ref<Animator>& moves : object->Child("Window")->GetAllInChildren<Animator>(Inactive::Include))
    moves->SetEnabled(interactable);
}

// What was bought as often as it may be today waits for the next day in grey.
bool InAppShopItemPresenter::IsPurchasable() const {
  // An item without a cost counts as one that can't be bought.
  return offer->ShopItem->Cost && !limits->IsCostLimited(*offer->ShopItem->Cost, offer->ShopItem->Id);
}

void InAppShopItemPresenter::Prepare() {
  const ShopItemConfig& item = *offer->ShopItem;
  const bool isLarge = tile->size == InAppShopItemSize::Large;
  title->text = item.DisplayName;
  icon->sprite = (isLarge ? item.IconAddressLarge : item.IconAddressSmall).Get();
  banner->SetActive(!item.BannerText.empty());
  bannerText->text = item.BannerText;
  for (const Ref<ShopTag>& mark : view->object->GetAllInChildren<ShopTag>(Inactive::Include))
    mark->object->SetActive(mark->tag == item.Tag);
  if (item.Cost) CreateCostDisplay(*ui, *price, {item.Id, item.Cost}, CostDisplaySize::Large);
  isLarge ? ShowResources() : ShowAmount();
  ShowOtherRewards();
  // After the price and the rewards are in place: it goes over the children that exist now, and
  // later ones would miss the grey.
  tile->SetInteractable(IsPurchasable());
  buy->clicked.Add(*this, [this] { OnBuyButtonClicked.Raise(); });
}

void InAppShopItemPresenter::ShowAmount() {
  const auto& rewards = offer->ShopItem->ResourceRewards;
  // Speaks for the first reward alone; an item without resources counts as 1.
  amount->text = FormatText("{0:# ##0}", {rewards.empty() ? 1 : rewards.front().Amount});
}

void InAppShopItemPresenter::ShowResources() {
  for (const ResourceReward& reward : offer->ShopItem->ResourceRewards) Show(reward, reward.ResourceId);
}

void InAppShopItemPresenter::ShowOtherRewards() {
  const ShopItemConfig& item = *offer->ShopItem;
  // Each timed reward must name at least one resource; the first decides the scale of the icon.
  for (const TimedReward& reward : item.TimedRewards) Show(reward, reward.AffectedResources.at(0));
  for (const GachaReward& reward : item.GachaRewards) Show(reward, reward.TableId);
}

template <class TReward>
void InAppShopItemPresenter::Show(const TReward& reward, std::string_view scaledBy) {
  // An item without such rewards leaves the container as the template has it.
  rewards->object->SetActive(true);
  rewards->Create(reward, {.ShowDaysAsHours = true}).object->SetLocalScale(layouts->ScaleOf(scaledBy));
}

REGISTER(InAppShopItemView)
PRESENTER(InAppShopItemPresenter, "shop-item-small")

}  // namespace Talvero::Metagame::inline Shop
