// The popup in which a player who is short of something is offered every deal that sells it.
#pragma once

#include "metagame/Runtime/Deals/deals.h"
#include "ui/ui-factory.h"

namespace Talvero::Metagame::inline Deals {

class DealRequester final : public virtual Service {
 public:
  // Nothing opens when no deal sells the resource.
  bool RequestDeals(std::string_view resourceId);        // whether it has opened
  Task<bool> RequestDealsAsync(std::string resourceId);  // whether something was bought, once it has left

 private:
  Needs<DealPurchasingService> deals;
  Needs<UiFactory> ui;
};

}  // namespace Talvero::Metagame::inline Deals
