// A change that an animation is still to show. The balance is stored already; widgets leave the change out until the
// animation has arrived and confirms it.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/event.h"
#include "engine/lists.h"

namespace Talvero::Commons::inline PlayerResources {

struct IResourceReceipt {
  std::string Id, ResourceId, Payload;
  virtual ~IResourceReceipt() = default;
};
struct TransactionReceipt final : IResourceReceipt {
  int AmountBefore = 0, AmountAfter = 0;
  int Delta() const { return AmountAfter - AmountBefore; }
};
struct MultiplierReceipt final : IResourceReceipt {
  bool Stacking = false;
  int Multiplier = 0, DurationInSeconds = 0;
};
using ResourceReceiptPtr = std::shared_ptr<const IResourceReceipt>;

class PendingReceipts final : public virtual Service {
 public:
  // Adds those of a resource that aren't in the list yet, and with a payload only those that have it. Whether anything
  // at all is pending for the resource.
  template <class TReceipt>
  bool TryGetReceipts(std::string_view resourceId, std::vector<std::shared_ptr<const TReceipt>>& receipts,
                      std::string_view payload = "") const {
    bool any = false;
    for (const ResourceReceiptPtr& receipt : Receipts()) {
      if (receipt->ResourceId != resourceId) continue;
      any = true;
      auto fitting = std::dynamic_pointer_cast<const TReceipt>(receipt);
      if (!fitting || (!payload.empty() && receipt->Payload != payload)) continue;
      if (!IsIn(fitting, receipts)) receipts.push_back(fitting);
    }
    return any;
  }
  Event<ResourceReceiptPtr>& ReceiptCreated() { return created; }
  Event<ResourceReceiptPtr>& ReceiptConfirmed() { return confirmed; }
  const std::vector<ResourceReceiptPtr>& Receipts() const { return receipts; }  // the oldest first
  void Add(ResourceReceiptPtr receipt);
  void Confirm(const ResourceReceiptPtr& receipt);
  int Sum(std::string_view resourceId) const;  // of what transactions changed

 private:
  std::vector<ResourceReceiptPtr> receipts;
  Event<ResourceReceiptPtr> created, confirmed;
};

}  // namespace Talvero::Commons::inline PlayerResources
