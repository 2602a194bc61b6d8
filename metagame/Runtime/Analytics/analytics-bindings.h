// Analytics: what services outside the game hear of purchases and adverts, and of how players were found.
#pragma once

#include "commons/Runtime/Analytics/outside-services.h"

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
