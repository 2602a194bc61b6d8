// What the makers want to know of how the game is played.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Commons::inline Analytics {

struct CurrencyChange {
  std::string CurrencyType, ChangeType;  // "Gained" or "Spent"
  int ChangeAmount = 0;
  std::string Source, TransactionId, EventId;
};

struct IAnalyticsService {
  virtual void SendCurrencyChange(const CurrencyChange& change) = 0;
  virtual void SendItemPurchased(std::string_view purchaseId) = 0;
};

struct IUIAnalyticsService {
  virtual void TrackScreenPresented(std::string_view screenName) = 0;
  virtual void TrackPopupOpened(std::string_view popupName) = 0;
};

struct ILoadingAnalyticsService {
  virtual void SendLoadingStep(std::string_view step, std::string_view phase) = 0;  // "start" or "end"
  virtual void SendLoginComplete(bool success, float seconds) = 0;
  virtual void SendStartupTimeout(std::string_view scopesPresent) = 0;
};

// Nobody listens yet.
class SilentAnalytics final : public virtual Service,
                              public IAnalyticsService,
                              public ILoadingAnalyticsService,
                              public IUIAnalyticsService {
 public:
  void SendCurrencyChange(const CurrencyChange& change) override {}
  void SendItemPurchased(std::string_view purchaseId) override {}
  void SendLoadingStep(std::string_view step, std::string_view phase) override {}
  void SendLoginComplete(bool success, float seconds) override {}
  void SendStartupTimeout(std::string_view scopesPresent) override {}
  void TrackScreenPresented(std::string_view screenName) override {}
  void TrackPopupOpened(std::string_view popupName) override {}
};

}  // namespace Talvero::Commons::inline Analytics
