#include "main-menu/Runtime/paid-starter.h"

namespace Talvero::Ottrel::MainMenu {

static Task<bool> No() { co_return false; }

Task<bool> PaidStarter::PlayRunAsync() {
  if (IsStarting()) return No();
  return starting = PlayRun();
}

Task<bool> PaidStarter::PlayRun() {
  co_return co_await energy->CheckForEnergyAsync() &&
      co_await runs->BeginAsync([this] { energy->Pay(); }, [this] { energy->GiveBack(); });
}

Task<bool> PaidStarter::PlayEventAsync(CostInstance price, bool isTaken,
                                       std::function<Task<>(CostConsumeResult)> load) {
  if (IsStarting()) return No();
  return starting = PlayEvent(std::move(price), isTaken, std::move(load));
}

Task<bool> PaidStarter::PlayEvent(CostInstance price, bool isTaken, std::function<Task<>(CostConsumeResult)> load) {
  const CostConsumeResult paid = co_await PayAsync(price, isTaken);
  if (paid.Outcome != CostConsumeOutcome::Success || !CostAllowsEntry(price.Cost.get())) co_return false;
  const bool hasBegun =
      co_await runs->BeginOtherAsync([load, paid] { return load(paid); },
                                     [this, price, paid] { costs->GiveBack(*price.Cost, price.InstanceId, paid); });
  if (hasBegun) store->SettlePayment(*price.Cost, price.InstanceId);
  co_return hasBegun;
}

Task<CostConsumeResult> PaidStarter::PayAsync(CostInstance price, bool isTaken) const {
  const auto currency = std::dynamic_pointer_cast<const CurrencyCost>(price.Cost);
  CostConsumeResult result{CostConsumeOutcome::Success};
  if (isTaken || !currency)
    result = co_await costs->ConsumeAsync(price.Cost, price.InstanceId);
  else if (!currency->CanEnterWithAnyAmount && !costs->CanAfford(*currency))
    result.Outcome = CostConsumeOutcome::NotEnoughResources;
  if (currency && result.Outcome == CostConsumeOutcome::NotEnoughResources)
    co_await mitigator->MitigateInsufficientFundsAsync(currency->ResourceId, currency->Amount, "event_entry");
  co_return result;
}

}  // namespace Talvero::Ottrel::MainMenu
