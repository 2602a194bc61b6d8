#include "game-commons/Runtime/Analytics/common-analytics.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::Commons::inline Analytics {

std::string HeroAnalyticsName(std::string_view characterId) {
  static constexpr std::pair<std::string_view, std::string_view> names[] = {
      {"watermelon", "WLR"},  {"blowfish", "BRT"}, {"pomegranate", "PMY"}, {"coconut", "BGO"},
      {"hotcrossbun", "BUN"}, {"carrot", "PET"},   {"bamboo", "SPT"},
  };
  for (const auto& [id, name] : names)
    if (id == characterId) return std::string(name);
  return std::string(characterId);
}

REGISTER(HeroesPresented)
REGISTER(HeroSelected)
REGISTER(HeroUpgraded)
REGISTER(HeroAscended)
REGISTER(HeroUnlocked)
REGISTER(TalentLearned)
REGISTER(FtueStep)

}  // namespace Talvero::Ottrel::Commons::inline Analytics
