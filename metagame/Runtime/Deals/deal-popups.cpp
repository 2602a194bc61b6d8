#include "metagame/Runtime/Deals/deal-popups.h"

#include <set>

#include "engine/log.h"
#include "metagame/Runtime/Commons/Costs/cost-buttons.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "metagame/Runtime/Commons/Rewards/reward-container.h"
#include "metagame/Runtime/Deals/insufficient-funds.h"
#include "ui/yes-no.h"

namespace Talvero::Metagame::inline Deals {

using DealsContext = std::vector<const Deal*>;

// --- one deal

struct DealPurchaseContext {
  const Deal* Deal;
  int PurchaseCount;  // which tells the price
};

class DealPurchasePresenter final : public Presenter {
 public:
  void Prepare() override {
    for (const ResourceReward& reward : context->Deal->Rewards) rewards->Create(reward, {.ShowPrefix = false});
    const CostPtr& price = context->Deal->GetCost(context->PurchaseCount);
    button = ui->Create<CostButtonPresenter>(&*priceParent, CostInstance{context->Deal->DealId, price});
    button->OnButtonClicked.Add(*this, [this](const CostInstance& price) { Buy(price); });
  }
  Event<> Purchased;

 private:
  Task<> Buy(CostInstance price) {
    button->SetBusy(true);
    const DealPurchaseResult result =
        co_await deals->Purchase(price.InstanceId, "purchase_deal", context->PurchaseCount);
    if (!view) co_return;
    button->SetBusy(false);
    if (result == DealPurchaseResult::Purchased) Purchased.Raise();
    if (result == DealPurchaseResult::InsufficientFunds) Help(price);
  }

  void Help(const CostInstance& price) const {
    const auto currency = std::dynamic_pointer_cast<const CurrencyCost>(price.Cost);
    if (currency && !mitigator->MitigateInsufficientFunds(currency->ResourceId, currency->Amount, "deal_purchase"))
      Log::Error("Failed to mitigate insufficient funds for deal: {} with cost: {}, amount: {}", price.InstanceId,
                 currency->ResourceId, currency->Amount);
  }

  Element<DynamicRewardContainer> rewards{"Rewards"};
  Element<SceneObject> priceParent{"Price"};
  Needs<DealPurchaseContext> context;
  Needs<DealPurchasingService> deals;
  Needs<InsufficientFundsMitigator> mitigator;
  Needs<UiFactory> ui;
  std::shared_ptr<CostButtonPresenter> button;
};
PRESENTER(DealPurchasePresenter, "deal-purchase")

// --- all of them

// Decides true once something is bought.
class DealsPresenter final : public DecisionPresenter<bool> {
 public:
  void Prepare() override {
    close->clicked.Add(*this, [this] { Decide(false); });
    std::set<std::string> resources;
    for (const Deal* deal : *deals) {
      const int count = history->GetPurchaseCount(deal->DealId);
      for (const ResourceReward& reward : deal->Rewards) resources.insert(reward.ResourceId);
      if (const auto price = std::dynamic_pointer_cast<const CurrencyCost>(deal->GetCost(count)))
        resources.insert(price->ResourceId);
      ui->Create<DealPurchasePresenter>(&*entries, DealPurchaseContext{deal, count})->Purchased.Add(*this, [this] {
        Leave();
      });
    }
    purses->AddRequest(*this, {resources.begin(), resources.end()});
  }
  bool IsOffering(const DealsContext& wanted) const { return view && *deals == wanted && !WaitForChoice().IsDone(); }

 private:
  // Waits until the player has seen his purse fill up. Nothing more can be bought meanwhile.
  Task<> Leave() {
    entries->Add<CanvasGroup>().interactable = false;
    co_await RealSeconds(0.4f);
    co_await Decide(true);
  }

  Element<Button> close{"Close"};
  Element<SceneObject> entries{"Deals"};
  Needs<DealsContext> deals;
  Needs<PurchaseDealHistoryProvider> history;
  Needs<DynamicResourceWidgets> purses;
  Needs<UiFactory> ui;
};
PRESENTER(DealsPresenter, "deals")

std::shared_ptr<DealsPresenter> DealRequester::Open(std::string_view resourceId) {
  const DealsContext selling = deals->GetDeals(resourceId);
  if (selling.empty()) return nullptr;
  const auto before = last.lock();
  if (before && before->IsOffering(selling)) return before;
  const auto popup = ui->CreateOverlay<DealsPresenter>(selling);
  last = popup;
  return popup;
}

bool DealRequester::RequestDeals(std::string_view resourceId) { return Open(resourceId) != nullptr; }

Task<bool> DealRequester::RequestDealsAsync(std::string resourceId) {
  const auto popup = Open(resourceId);
  if (!popup) co_return false;
  co_return co_await popup->WaitForDecision();
}

}  // namespace Talvero::Metagame::inline Deals
