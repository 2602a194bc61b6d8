// The two letters by which analytics know a skill. A skill without a code goes by its id.
#pragma once

#include <string>
#include <string_view>

namespace Talvero::Ottrel::Gameplay {

std::string SkillAnalyticsName(std::string_view skillId);

}  // namespace Talvero::Ottrel::Gameplay
