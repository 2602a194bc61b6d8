// Settings that hold for some versions of the game only. All files under a label make one list; each has this form:
//
//   {"MinVersion": "1.0.0.0", "MaxVersion": "9999.0.0.0", "Config": ...}
#pragma once

#include "commons/Runtime/Engine/config-documents.h"
#include "engine/container.h"
#include "game-commons/Runtime/Versioning/version.h"

namespace Talvero::Ottrel::Commons::inline Configs {

// Both ends count.
struct VersionRange {
  Version MinVersion, MaxVersion;
  auto operator<=>(const VersionRange&) const = default;
};

template <class T>
struct VersionedConfig : VersionRange {
  T Config;
  std::string ToJson() const {
    return Json(Json::Members{{"MinVersion", TextForm<Version>::Write(this->MinVersion)},
                              {"MaxVersion", TextForm<Version>::Write(this->MaxVersion)},
                              {"Config", Json::Parse(WriteJson(Config))}})
        .Print();
  }
};

template <class T>
struct IVersionedConfigProvider {
  // All that hold for a version, the one that began first at the front.
  virtual std::vector<T> Get(const Version& version) const = 0;
};

// The files under a label with the versions they are for, in order.
std::vector<std::pair<VersionRange, Json>> ReadVersionedConfigs(std::string_view label);

// Reads the whole list when it is made.
template <class T>
class AddressableVersionedConfigProvider : public virtual Service, public virtual IVersionedConfigProvider<T> {
 public:
  explicit AddressableVersionedConfigProvider(std::string label) {
    for (auto& [range, json] : ReadVersionedConfigs(label)) configs.push_back({range, ReadDocument<T>(json)});
  }

  std::vector<T> Get(const Version& version) const override {
    std::vector<T> fitting;
    for (const VersionedConfig<T>& one : configs)
      if (one.MinVersion <= version && version <= one.MaxVersion) fitting.push_back(one.Config);
    return fitting;
  }

 private:
  std::vector<VersionedConfig<T>> configs;
};

}  // namespace Talvero::Ottrel::Commons::inline Configs
