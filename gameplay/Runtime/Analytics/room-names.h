// How analytics call what stands in a room.
#pragma once

#include "commons/Runtime/Utilities/strings.h"
#include "engine/data/types.h"
#include "game-commons/Runtime/Blocks/block-material.h"

namespace Talvero::Ottrel::Gameplay {

// "small" for EnemyType::Small. Put together once for each.
template <class TEnum>
const std::string& AnalyticsNameOf(TEnum value) {
  static std::map<TEnum, std::string> known;
  std::string& name = known[value];
  if (name.empty()) name = StringUtility::ToSnakeCase(NameOf(value));
  return name;
}
template <>
inline const std::string& AnalyticsNameOf(BlockMaterial material) {
  static std::map<BlockMaterial, std::string> known{{BlockMaterial::Explosive, "TNT"}};
  std::string& name = known[material];
  if (name.empty()) name = StringUtility::ToSnakeCase(NameOf(material));
  return name;
}

}  // namespace Talvero::Ottrel::Gameplay
