// Fetches the remote configuration once after each start, and hands them to the providers. The game doesn't wait for
// it: until then, and without a network, the offline records count.
#pragma once

#include <map>

#include "commons/Runtime/Bootstrap/cloud-services.h"
#include "commons/Runtime/RemoteConfigs/remote-config.h"

namespace Talvero::Commons::inline RemoteConfigs {

using RemoteConfigValues = std::map<std::string, RemoteConfigValue, std::less<>>;  // by the names of their classes

// The platform's own part: where the makers keep the values.
struct IRemoteConfigService {
  virtual Task<> SetDefaultsAsync(std::map<std::string, std::string> values) = 0;
  virtual Task<> FetchAsync(TimeSpan cacheExpiry) = 0;  // fails with the reason
  virtual Task<> ActivateAsync() = 0;                   // from now on, what was fetched last counts
  virtual const RemoteConfigValues& AllValues() const = 0;
  virtual Event<const std::vector<std::string>&>& Updated() = 0;  // names of values that have changed meanwhile
};

class CloudRemoteConfigController final : public virtual Service, public ICloudInitializationListener {
 public:
  void OnCloudServicesInitialized() override { FetchAsync(); }
  bool Ready() const { return ready; }  // the values are the makers' latest
  RemoteConfigValue GetValue(std::string_view key) const;
  RemoteConfigValues GetValuesWithPrefix(std::string_view prefix) const;  // none until it is ready

 private:
  Task<> FetchAsync();
  Task<> UpdateAsync(std::vector<std::string> keys);
  void Tell(const std::string& key) const;
  void TellAll() const;

  Needs<IRemoteConfigService> service;
  NeedsAll<RemoteConfigBase> offlineRecords;
  NeedsAll<IRemoteConfigUpdateListener> listeners;
  bool ready = false;
};

}  // namespace Talvero::Commons::inline RemoteConfigs
