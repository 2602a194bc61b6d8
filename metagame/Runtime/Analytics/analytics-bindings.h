// Analytics: what services outside the game hear of purchases and adverts, and of how players were found.
#pragma once

#include "commons/Runtime/Analytics/outside-services.h"
#include "commons/Runtime/News/news.h"
#include "metagame/Runtime/Ads/ad-service.h"

namespace Talvero::Metagame {

// The social network. Until it has started it hears nothing.
class AppEventsController final : public virtual Service, public IInitializable {
 public:
  void Initialize() override { StartAsync(); }
  void SendEvent(std::string_view name, const EventParameters& parameters = {},
                 std::optional<float> value = std::nullopt) const;

 private:
  Task<> StartAsync();
  Needs<IAppEvents> service;
};

// The service that finds out which advert has brought a player. It hears of the start, adverts and purchases by itself,
// and of anything else by SendEvent.
class AttributionController final : public virtual Service, public IInitializable {
 public:
  void Initialize() override;
  void SendEvent(std::string_view name, const EventParameters& attributes = {}) const;

 private:
  void Tell(const AdNotice& notice) const;

  Needs<News> news;
  Needs<IAttribution> service;
  bool started = false;
};

// Each brings those who write for one of these services.
struct AppEventsBindings {
  static void Configure(Builder& builder);
};
struct CloudBindings {
  static void Configure(Builder& builder);
};
struct AttributionBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Metagame
