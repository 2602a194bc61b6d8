// After a won run players may be asked what they think of the game. The store asks, and decides how often.
#pragma once

#include "commons/Runtime/RemoteConfigs/remote-config.h"
#include "ui/presenter.h"

namespace Talvero::Metagame::inline Ratings {

// The store's own question, on each platform.
struct IReviewManager {
  virtual Task<bool> RequestReviewFlowAsync() = 0;        // false: not now
  virtual Task<std::string> LaunchReviewFlowAsync() = 0;  // what went wrong; empty: nothing did
  virtual std::string ProductPage() const = 0;            // of the game, in the store
};

class RatingsController final : public virtual Service, public IScreenShownCallback {
 public:
  Task<> ShowRateUs();  // done when the store has asked, or won't
  Task<> OnScreenShown() override { return ShowRateUs(); }
  bool CanSkip() const override { return true; }

 private:
  Needs<IReviewManager> store;
};

class RatingSettings : public RemoteConfigBase {
 public:
  int AvailableAtLevel = 0;
  DESCRIBE(RatingSettings, (RemoteConfigBase), AvailableAtLevel)
};
class RatingSettingsProvider final : public CachedRemoteConfigProvider<RatingSettings> {
 public:
  using CachedRemoteConfigProvider::CachedRemoteConfigProvider;
};

struct RatingsBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Metagame::inline Ratings
