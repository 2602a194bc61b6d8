// Makes a service for a test, with stand-ins for what it needs:
//
//   const auto provider = Make<PowerScaleProvider>(configuration, stats, world);
#pragma once

#include "engine/container.h"

namespace Engine {

// Its scope lives as long as the service is held. Hooks such as Initialize() are the test's to call.
template <class T, class... StandIn>
std::shared_ptr<T> Make(StandIn... standIns) {
  const auto scope = Scope::Build(nullptr, [&](Builder& builder) {
    (builder.RegisterInstance(standIns), ...);
    builder.Register<T>().With(standIns...).AsSelf();
  });
  return std::shared_ptr<T>(scope, scope->template Get<T>().get());
}

}  // namespace Engine
