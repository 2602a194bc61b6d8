// What modifiers make of a stat: all that is added up, times the percentages; or what the last one sets it to.
#pragma once

#include "game-commons/Runtime/Stats/stat-modifier.h"

namespace Talvero::Ottrel::Commons::inline Stats {

// The modifiers must all be of this type; without any, the value is 0. Fails when a whole number gets too large.
StatValue CalculateStat(StatType type, const StatModifierList& modifiers);

}  // namespace Talvero::Ottrel::Commons::inline Stats
