#include "game-commons/Runtime/Analytics/hero-names.h"

#include <fmt/core.h>

namespace Talvero::Ottrel::Commons::inline Analytics {

struct HeroCode {
  std::string_view hero, shards, code;
};
static constexpr HeroCode heroCodes[] = {
    {"watermelon", "watermelon", "WLR"}, {"blowfish", "blowfish", "BRT"}, {"pomegranate", "pomegranate", "PMY"},
    {"coconut", "coconut", "BGO"},       {"hotcrossbun", "bun", "BUN"},   {"carrot", "carrot", "PET"},
    {"bamboo", "bamboo", "SPT"},
};

std::string HeroAnalyticsName(std::string_view characterId) {
  for (const HeroCode& one : heroCodes)
    if (one.hero == characterId) return std::string(one.code);
  return std::string(characterId);
}

std::string HeroCurrencyAnalyticsName(std::string_view resourceId) {
  for (const HeroCode& one : heroCodes)
    if (resourceId == fmt::format("{}_shard", one.shards) || resourceId == fmt::format("shard_{}", one.shards))
      return std::string(one.code);
  return std::string(resourceId);
}

}  // namespace Talvero::Ottrel::Commons::inline Analytics
