// A device's store that does what a test tells it.
#pragma once

#include "commons/Runtime/Purchasing/InApp/store-service.h"

namespace Talvero::Commons {

struct HandStore final : virtual Service, IStoreService {
  Task<> ConnectAsync() override {
    if (!isOnline) throw std::runtime_error("no network");
    ++connections;
    co_return;
  }
  Task<std::vector<StoreProduct>> FetchProductsAsync(std::vector<std::string> productIds) override {
    std::vector<StoreProduct> products;
    for (const std::string& id : productIds)
      if (id != missing) products.push_back({id, id, "1 €"});
    co_return products;
  }
  Task<std::vector<StoreOrder>> FetchPurchasesAsync() override {
    if (!knowsPurchases) throw PurchasesFetchFailure(PurchaseFailureReason::SignatureInvalid, "who are you?");
    co_return owned;
  }
  void Purchase(std::string productId) override { asked.push_back(productId); }
  void Confirm(std::string transactionId) override { confirmed.push_back(transactionId); }
  Event<const StoreOrder&>& PurchasePending() override { return pending; }
  Event<const FailedOrder&>& PurchaseFailed() override { return failed; }
  Event<const StoreDisconnection&>& Disconnected() override { return disconnected; }

  std::vector<StoreOrder> owned;
  std::vector<std::string> asked, confirmed;
  std::string missing;  // a product
  bool isOnline = true, knowsPurchases = true;
  int connections = 0;
  Event<const StoreOrder&> pending;
  Event<const FailedOrder&> failed;
  Event<const StoreDisconnection&> disconnected;
};

}  // namespace Talvero::Commons
