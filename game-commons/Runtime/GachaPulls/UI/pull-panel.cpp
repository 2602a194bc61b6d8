#include "game-commons/Runtime/GachaPulls/UI/pull-panel.h"

#include "engine/data/describe.h"
#include "engine/log.h"
#include "game-commons/Runtime/Stats/stat-ids.h"
#include "metagame/Runtime/Commons/Costs/cost-buttons.h"

namespace Talvero::Ottrel::Commons::inline GachaPulls {

std::string PullView::PityColor(Rarity rarity) const {
  const auto found = pityRarityColours.find(rarity);
  return found == pityRarityColours.end() ? "" : found->second;
}

void PullPresenter::Prepare() {
  const Deal& bundle = deals->Get(settings->purchaseKeysDealId);
  purchaseAmount->text = fmt::format("Open {}", bundle.Rewards.at(0).Amount);
  CreateCostDisplay(*ui, *purchasePrice, {bundle.DealId, bundle.DefaultCost()}, CostDisplaySize::Small);
  keyIcon->sprite = icons->LoadSprite(keyId);
  useKeys->clicked.Add(*this, [this] { Open(CanAffordPull() ? "" : settings->purchaseKeyDealId); });
  purchaseKeys->clicked.Add(*this, [this] { Open(settings->purchaseKeysDealId); });
  balances->PlayerResourceUpdated.Add(*this, [this](auto&) {
    if (!busy && view) Refresh();
  });
  packs->Dealt.Add(*this, [this] {
    if (view) Refresh();
  });
  Refresh();
}

void PullPresenter::Refresh() {
  ShowPity(*epicPity, Rarity::Epic);
  ShowPity(*legendaryPity, Rarity::Legendary);
  const bool hasAll = !gacha->CanPull();
  done->SetActive(hasAll);
  useKeys->object->SetActive(!hasAll);
  purchaseKeys->object->SetActive(!hasAll);
  const bool hasKeys = CanAffordPull();
  const Deal& key = deals->Get(settings->purchaseKeyDealId);
  pip->SetActive(hasKeys);
  const int owned = balances->GetAdjustedResourceAmount(keyId);
  keys->SetActive(owned > 0);
  keyAmount->text = std::to_string(owned);
  useAmount->text = fmt::format("Open {}", hasKeys ? KeysToUse() : key.Rewards.at(0).Amount);
  DestroyChildren(*usePrice);
  usePrice->SetActive(!hasKeys);
  if (!hasKeys) CreateCostDisplay(*ui, *usePrice, {key.DealId, key.DefaultCost()}, CostDisplaySize::Small);
}

void PullPresenter::ShowPity(Text& text, Rarity rarity) const {
  const std::optional<int> opens = gacha->GuaranteedIn(rarity);
  text.text =
      opens ? fmt::format(fmt::runtime(look->pityFormatter), NameOf(rarity), *opens, look->PityColor(rarity)) : "";
}

int PullPresenter::KeysToUse() const {
  const int keys = balances->GetAdjustedResourceAmount(keyId);
  return keys > 0 ? std::min(keys, settings->keysToUse) : settings->keysToUse;  // none at all: they are infinite now
}

// One at a time, and not for players who have everything. After a failure the next try is possible.
Task<> PullPresenter::Open(std::string keysDeal) {
  if (busy || !gacha->CanPull()) co_return;
  busy = true;
  try {
    if (keysDeal.empty() || co_await Buy(keysDeal))
      co_await Pull(keysDeal == settings->purchaseKeysDealId ? deals->Get(keysDeal).Rewards.at(0).Amount : KeysToUse());
  } catch (...) {
    Log::Caught("a pack");
  }
  metaWidgets->SetVisible(true);
  for (const auto stat : {StatIds::MAX_HEALTH, StatIds::ATTACK_POWER}) widgets->Refresh(stat);
  busy = false;
  if (view) Refresh();
}

Task<bool> PullPresenter::Buy(std::string dealId) {
  const auto result = co_await purchases->Purchase(dealId, reports.purchaseSource, 0);
  const auto price = std::dynamic_pointer_cast<const CurrencyCost>(deals->Get(dealId).DefaultCost());
  if (result == DealPurchaseResult::InsufficientFunds && price)  // not awaited: this may be in the shop
    help->MitigateInsufficientFundsAsync(price->ResourceId, price->Amount, reports.purchaseSource);
  co_return result == DealPurchaseResult::Purchased;
}

Task<> PullPresenter::Pull(int count) {
  metaWidgets->SetVisible(false);
  co_await packs->Show(count);
  if (features->HasSeenFtue(reports.claimed)) co_return;
  firstSteps->SendStep(reports.firstClaim);
  features->RecordSeenFtue(reports.claimed);
}

REGISTER(GachaSettings)
REGISTER(PullView)

}  // namespace Talvero::Ottrel::Commons::inline GachaPulls
