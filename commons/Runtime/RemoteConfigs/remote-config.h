// Remote configuration: records that the game ships, and that the cloud can override without a new release. Each is an
// asset with its offline values; the cloud's values come under the name of its class.
#pragma once

#include "commons/Runtime/Json/json-serializer.h"
#include "engine/event.h"

namespace Talvero::Commons::inline RemoteConfigs {

class RemoteConfigBase : public Asset {
 public:
  DESCRIBE(RemoteConfigBase, ())
};

enum class RemoteConfigSource {
  Default,  // the offline record
  Remote,
  Static,  // the service knows nothing of it
};

struct RemoteConfigValue {
  std::string text;  // JSON
  RemoteConfigSource source;
};

// Hears of every value that the service has, after each fetch.
struct IRemoteConfigUpdateListener {
  virtual void OnRemoteConfigUpdated(const std::string& key, const RemoteConfigValue& value) = 0;
};

template <class T>
struct CachedRemoteConfig {
  RemoteConfigSource Origin = RemoteConfigSource::Default;
  std::shared_ptr<const T> Config;
};

template <class T>
struct ICachedRemoteConfigProvider {
  virtual CachedRemoteConfig<T> Value() const = 0;
  virtual Event<>& OnConfigChanged() = 0;  // with one listener: Set it

  std::shared_ptr<const T> Get() const { return Value().Config; }
};

// Holds the offline record until the service delivers another one that can be read.
template <class T>
class CachedRemoteConfigProvider : public virtual Service,
                                   public virtual ICachedRemoteConfigProvider<T>,
                                   public virtual IRemoteConfigUpdateListener {
 public:
  CachedRemoteConfigProvider(std::shared_ptr<const T> offlineConfig,
                             std::shared_ptr<Persistence::ConfiguredJsonSerializer> serializer)
      : cached{RemoteConfigSource::Default, std::move(offlineConfig)}, serializer(std::move(serializer)) {}

  CachedRemoteConfig<T> Value() const override { return cached; }
  Event<>& OnConfigChanged() override { return configChanged; }

  void OnRemoteConfigUpdated(const std::string& key, const RemoteConfigValue& value) override {
    if (key != SimpleNameOf<T>() || value.source == RemoteConfigSource::Default) return;
    std::shared_ptr<const T> config;
    Log::Guarded("Failed to deserialize config of type " + key, [&] { config = Deserialize(value); });
    if (!config) return;  // a value without content is none
    cached = {value.source, std::move(config)};
    configChanged.Raise();
  }

 protected:
  virtual std::shared_ptr<const T> Deserialize(const RemoteConfigValue& value) const {
    return serializer->template Deserialize<std::shared_ptr<T>>(value.text);
  }

 private:
  CachedRemoteConfig<T> cached;
  const std::shared_ptr<Persistence::ConfiguredJsonSerializer> serializer;
  Event<> configChanged;
};

// --- which variant of the game this player tries

class AbTestConfig : public RemoteConfigBase {
 public:
  std::string TestId;
  DESCRIBE(AbTestConfig, (RemoteConfigBase), TestId)
};

struct IAbTestConfigProvider : virtual ICachedRemoteConfigProvider<AbTestConfig> {};

class AbTestConfigProvider final : public CachedRemoteConfigProvider<AbTestConfig>,
                                   public virtual IAbTestConfigProvider {
 public:
  using CachedRemoteConfigProvider::CachedRemoteConfigProvider;
};

}  // namespace Talvero::Commons::inline RemoteConfigs
