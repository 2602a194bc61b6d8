#include "metagame/Runtime/Commons/Resources/resource-widgets.h"

#include "commons/Runtime/Utilities/duration-texts.h"

namespace Talvero::Metagame::Commons::inline Resources {

using namespace Talvero::Commons;

void ResourceWidgetPresenter::Prepare() {
  resource = resources->Get(anchor->resourceId);
  if (!resource) throw std::invalid_argument("there is no resource \"" + anchor->resourceId + "\" for a purse");
  icon->sprite = resource->Icon;
  ShowAmount(true);
  ShowTime();
  balances->PlayerResourceUpdated().Add(*this, [this](const PlayerResourceUpdate& update) {
    if (update.ResourceId == resource->Id) ShowAmount(false);
  });
  pendingReceipts->ReceiptConfirmed().Add(*this, [this](const ResourceReceiptPtr& receipt) {
    if (receipt->ResourceId != resource->Id) return;
    ShowAmount(false);
    if (const auto change = std::dynamic_pointer_cast<const TransactionReceipt>(receipt))
      popTexts->Show(fmt::format("+{}", change->Delta()), *view->object, Vec2(0, -90));
  });
}

void ResourceWidgetPresenter::ShowAmount(bool instantly) {
  amount->SetValue(static_cast<float>(balances->GetAdjustedResourceAmount(resource->Id)), instantly);
}

void ResourceWidgetPresenter::Tick() {
  if (std::exchange(shownSecond, clock->EpochNow()) != clock->EpochNow()) ShowTime();
}

void ResourceWidgetPresenter::ShowTime() {
  DateTime end;
  const bool isInfinite = infinity->IsInfinite(resource->Id, end);
  infinite->SetActive(isInfinite);
  amount->object->SetActive(!isInfinite);
  const auto balance = balances->GetPlayerResource(resource->Id);
  time->text = "";
  if (isInfinite)
    time->text = FormattedTime(end - clock->UtcNow(), false);
  else if (resource->FillRateSeconds > 0 && balance && balance->Amount >= resource->ReplenishThreshold)
    time->text = "Full";
  else if (balance && balance->NextRefill)
    time->text = FormattedTimePrecise(std::max(*balance->NextRefill - clock->UtcNow(), TimeSpan()));
}

PRESENTER(ResourceWidgetPresenter)

}  // namespace Talvero::Metagame::Commons::inline Resources
