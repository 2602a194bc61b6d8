// The short names by which analytics know heroes: "WLR".
#pragma once

#include <string>
#include <string_view>

namespace Talvero::Ottrel::Commons::inline Analytics {

std::string HeroAnalyticsName(std::string_view characterId);         // a hero without one goes by its id
std::string HeroCurrencyAnalyticsName(std::string_view resourceId);  // of the hero whose shards these are, or the id

}  // namespace Talvero::Ottrel::Commons::inline Analytics
