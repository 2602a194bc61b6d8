// What the makers want to know of purchases for real money and of adverts.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Commons::inline Analytics {

struct StorePurchaseReport {
  std::string EntryPoint;  // where the player was: "Unknown" when nobody knows
  bool IsFirstPurchase = false;
  float ReferencePriceUsd = 0;
  std::string ProductId, Category;
  std::string StoreTransactionId, InternalTransactionId;  // none when it failed
};

struct IInAppAnalyticsService {
  virtual void SendInAppPurchaseSucceeded(const StorePurchaseReport& purchase) = 0;
  virtual void SendInAppPurchaseFailed(const StorePurchaseReport& purchase, std::string_view failureReason) = 0;
};

struct IAdAnalyticsService {
  virtual void SendAdLoadedEvent(std::string_view placement, std::string_view network) = 0;
  virtual void SendAdLoadedFailedEvent(std::string_view placement, std::string_view error) = 0;
  virtual void SendAdDisplayedEvent(std::string_view placement, std::string_view network) = 0;
  virtual void SendAdClickedEvent(std::string_view placement, std::string_view network) = 0;
  virtual void SendAdRewardReceivedEvent(std::string_view placement, std::string_view network) = 0;
  virtual void SendAdPaidEvent(std::string_view placement, std::string_view network, double amount,
                               std::string_view adFormat) = 0;
};

// Nobody listens yet.
class SilentPurchaseAnalytics final : public virtual Service,
                                      public IInAppAnalyticsService,
                                      public IAdAnalyticsService {
 public:
  void SendInAppPurchaseSucceeded(const StorePurchaseReport& purchase) override {}
  void SendInAppPurchaseFailed(const StorePurchaseReport& purchase, std::string_view failureReason) override {}
  void SendAdLoadedEvent(std::string_view placement, std::string_view network) override {}
  void SendAdLoadedFailedEvent(std::string_view placement, std::string_view error) override {}
  void SendAdDisplayedEvent(std::string_view placement, std::string_view network) override {}
  void SendAdClickedEvent(std::string_view placement, std::string_view network) override {}
  void SendAdRewardReceivedEvent(std::string_view placement, std::string_view network) override {}
  void SendAdPaidEvent(std::string_view placement, std::string_view network, double amount,
                       std::string_view adFormat) override {}
};

}  // namespace Talvero::Commons::inline Analytics
