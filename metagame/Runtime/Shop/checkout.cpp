#include "metagame/Runtime/Shop/checkout.h"

#include "engine/log.h"

namespace Talvero::Metagame::inline Shop {

Task<bool> Checkout::BuyAsync(ConsumePurchaseContext wanted, std::function<void()> onPaid) {
  if (std::exchange(busy, true)) co_return false;
  const PurchaseResult purchase = co_await TryToBuyAsync(wanted, onPaid);
  busy = false;
  if (!root) co_return purchase.Success();  // the store has answered after the scene's end
  if (purchase.Success())
    Congratulate(catalogue->Get(wanted.ShopItemId));
  else
    Explain(purchase);
  co_return purchase.Success();
}

// Checks that the item can be given before the player pays.
Task<PurchaseResult> Checkout::TryToBuyAsync(ConsumePurchaseContext wanted, std::function<void()> onPaid) {
  PurchaseResult purchase;
  try {
    consumer->Check(wanted);
    purchase = co_await purchaser->Purchase(wanted.ShopItemId);
    if (!purchase.Success()) co_return purchase;
    onPaid();
    wanted.TransactionId = purchase.TransactionId;
    co_await consumer->ConsumeAsync(wanted);
  } catch (...) {
    Log::Caught("the purchase of " + wanted.ShopItemId);
    purchase = {.ShopItemId = wanted.ShopItemId, .FailReason = "Something went wrong."};
  }
  co_return purchase;
}

// What is owned for good flies nowhere, so words tell of it.
void Checkout::Congratulate(const ShopItemConfig& item) {
  const auto isForGood = [this](const ResourceReward& reward) {
    return resources->Get(reward.ResourceId)->Type == ResourceType::NonConsumable;
  };
  const auto& given = item.ResourceRewards;
  if (!given.empty() && item.TimedRewards.empty() && item.GachaRewards.empty() && std::ranges::all_of(given, isForGood))
    Tell({.Title = "Successful!", .Text = item.DisplayName + ": yours for good!", .YesText = "Nice"});
}

// A player who lacks a currency is sent to the shop that sells it. There is no reason when he has bought as many
// as the game sells him.
void Checkout::Explain(const PurchaseResult& failed) {
  const auto* price = dynamic_cast<const CurrencyCost*>(catalogue->Get(failed.ShopItemId).Cost.get());
  if (failed.Outcome == CostConsumeOutcome::NotEnoughResources && price && IsSold(price->ResourceId))
    shop->RequestShopAsync({.EntryPoint = "shop", .ResourceRequirement = price->ResourceId, .CloseOnConsume = true});
  else
    Tell({.Title = failed.FailTitle,
          .Text = failed.FailReason.empty() ? "You have it already." : failed.FailReason,
          .YesText = "Ok"});
}

// The device's store may sell none now.
bool Checkout::IsSold(std::string_view resourceId) const {
  const auto items = offers->GetAll();
  return std::ranges::any_of(items, [&](const InAppShopItem& item) {
    return item.ShopItem->Category == layouts->PackOf(resourceId) && store->Sells(*item.ShopItem);
  });
}

// Nothing is sold meanwhile, not even by the purses.
void Checkout::Tell(YesNoContext words) { purses->AddRequest(*ui->CreateOverlay<YesNoPresenter>(words), {}); }

}  // namespace Talvero::Metagame::inline Shop
