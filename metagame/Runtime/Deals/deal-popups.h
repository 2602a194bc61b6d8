// The popup in which a player who is short of something is offered every deal that sells it.
#pragma once

#include "metagame/Runtime/Deals/deals.h"
#include "ui/ui-factory.h"

namespace Talvero::Metagame::inline Deals {

class DealsPresenter;

class DealRequester final : public virtual Service {
 public:
  // Nothing opens when no deal sells the resource. Where its deals are open already, as below the "+" of its purse,
  // they stay the only ones.
  bool RequestDeals(std::string_view resourceId);        // whether it is open
  Task<bool> RequestDealsAsync(std::string resourceId);  // whether something was bought, once it has left

 private:
  std::shared_ptr<DealsPresenter> Open(std::string_view resourceId);

  std::weak_ptr<DealsPresenter> last;
  Needs<DealPurchasingService> deals;
  Needs<UiFactory> ui;
};

}  // namespace Talvero::Metagame::inline Deals
