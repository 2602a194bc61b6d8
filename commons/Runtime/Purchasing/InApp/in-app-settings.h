// What the makers can change of purchases from afar.
#pragma once

#include "commons/Runtime/RemoteConfigs/remote-config.h"

namespace Talvero::Commons::inline Purchasing::inline InApp {

class InAppSettings : public RemoteConfigBase {
 public:
  int64_t BundleDecayTimeSeconds = 0;  // how long a bundle is offered; 0: as long as the shop lists it
  DESCRIBE(InAppSettings, (RemoteConfigBase), BundleDecayTimeSeconds)
};
class InAppSettingsProvider final : public CachedRemoteConfigProvider<InAppSettings> {
 public:
  using CachedRemoteConfigProvider::CachedRemoteConfigProvider;
};

}  // namespace Talvero::Commons::inline Purchasing::inline InApp
