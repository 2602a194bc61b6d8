/*
 * Merges the lists that fit this version into one when constructed.
 */
#include "game-commons/Runtime/Stats/base-stat-modifiers.h"

namespace Talvero::Ottrel::Commons::inline Stats {

VersionedBaseStatModifierProvider::VersionedBaseStatModifierProvider(
    std::shared_ptr<IVersionedConfigProvider<StatModifierList>> lists) {
  // Operation and type don't count: a Set for a stat and owner is dropped if an Additive for the
  // same pair came earlier, even in the same list.
  const auto isNew = [&](const StatModifier& modifier) {
    return std::ranges::none_of(
        modifiers, [&](auto& known) { return known->StatId == modifier.StatId && known->OwnerId == modifier.OwnerId; });
  };
  for (const auto& list : lists->Get(VersionUtility::GetVersion()))
    for (const auto& modifier : list)
      if (isNew(*modifier)) modifiers.push_back(modifier);
}

}  // namespace Talvero::Ottrel::Commons::inline Stats
