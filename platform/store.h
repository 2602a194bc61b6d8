// This platform has no store: nothing can be bought for real money.
#pragma once

#include "commons/Runtime/Purchasing/InApp/in-app.h"
#include "engine/log.h"

namespace Talvero::Platform {

class NoStore final : public virtual Service, public Commons::IInAppController {
 public:
  void StartPurchase(std::string productId, std::string entryPoint) override { Refuse(productId); }

 private:
  Task<> Refuse(std::string productId) {
    co_await NextFrame();
    Log::Warning("[Purchasing] There is no store that sells \"{}\"", productId);
    purchases->list.push_back({.ProductId = productId, .Success = false});
  }

  Needs<Commons::ProcessedIaps> purchases;
};

}  // namespace Talvero::Platform
