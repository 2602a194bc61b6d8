// Whether cards come fast, for players who know their show by heart. They choose it in the settings.
#pragma once

#include "engine/data/preferences.h"

namespace Talvero::UI::SkipAnimationsProvider {

constexpr std::string_view preference = "ShowHints";

inline bool SkipAnimations() { return Engine::Preferences::GetInt(preference) == 1; }
inline void SetSkipAnimations(bool skip) { Engine::Preferences::SetInt(preference, skip); }

}  // namespace Talvero::UI::SkipAnimationsProvider
