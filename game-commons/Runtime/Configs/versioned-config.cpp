#include "game-commons/Runtime/Configs/versioned-config.h"

#include "engine/data/assets.h"

namespace Talvero::Ottrel::Commons::inline Configs {

std::vector<std::pair<VersionRange, Json>> ReadVersionedConfigs(std::string_view label) {
  std::vector<std::pair<VersionRange, Json>> configs;
  for (const auto& text : Assets::Texts(label)) {
    const Json json = Json::ParseAuthored(text->text, text->address + ".json");
    const VersionRange range{json["MinVersion"].As<Version>(), json["MaxVersion"].As<Version>()};
    configs.emplace_back(range, json["Config"]);
  }
  std::ranges::stable_sort(configs, [](auto& a, auto& b) { return a.first < b.first; });
  return configs;
}

}  // namespace Talvero::Ottrel::Commons::inline Configs
