#include "commons/Runtime/Utilities/utility-bindings.h"

#include "commons/Runtime/Utilities/Fps/frame-rate.h"
#include "commons/Runtime/Utilities/Numerics/random.h"
#include "commons/Runtime/Utilities/loading-timer.h"
#include "commons/Runtime/Utilities/tasks.h"

namespace Talvero::Commons::inline Utilities {

void UtilityBindings::Configure(Builder& builder) {
  builder.Register<RandomFactory>();
  const auto device = std::make_shared<SystemDateTimeProvider>();
  builder.RegisterInstance(device).AsSelf();  // for reminders and the challenge of a date
  builder.Register<SteadyClock>().With(device);
  builder.Register<SyncedDateTimeProvider>().As<ISyncedDateTimeProvider>();
  builder.Register<ActionTracker>();
  builder.Register<LoadingTimer>();
  builder.Register<LoadingRecords>();
  builder.Register<FpsController>();
}

std::shared_ptr<ScaledTimeProvider> UtilityBindings::CreateScaledTimeProvider() {
  return std::make_shared<ScaledTimeProvider>(1, std::make_shared<SystemDateTimeProvider>());
}

}  // namespace Talvero::Commons::inline Utilities
