// What the makers can change of purchases from afar.
#pragma once

#include "commons/Runtime/RemoteConfigs/remote-config.h"

namespace Talvero::Commons::inline Purchasing::inline InApp {

class InAppSettings : public RemoteConfigBase {
 public:
  int64_t BundleDecayTimeSeconds = 0;  // how long a bundle is offered once the player has seen it; 0: for good
  DESCRIBE(InAppSettings, (RemoteConfigBase), BundleDecayTimeSeconds)
};
class InAppSettingsProvider final : public CachedRemoteConfigProvider<InAppSettings> {
 public:
  using CachedRemoteConfigProvider::CachedRemoteConfigProvider;
};

}  // namespace Talvero::Commons::inline Purchasing::inline InApp
