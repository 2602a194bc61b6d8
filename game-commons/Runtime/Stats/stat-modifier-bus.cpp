/*
 * Passes a modifier on to the general listeners and then to those of its exact stat and owner.
 */
#include "game-commons/Runtime/Stats/stat-modifier-bus.h"

namespace Talvero::Ottrel::Commons::inline Stats {

// The order matters: StatProvider listens to everything and drops its stored value first, so a
// listener for that stat and owner can ask for the new one.
void StatModifierMessageBus::Send(const StatModifier& modifier) {
  any.Raise(modifier);
  const auto listeners = byStat.find({modifier.StatId, modifier.OwnerId});
  if (listeners != byStat.end()) listeners->second.Raise(modifier);
}

// Makes the event if there is none yet. Entries of a std::map don't move, so the reference stays
// good as others are added.
StatModified& StatModifierMessageBus::OnModified(std::string_view statId, std::string_view ownerId) {
  return byStat[{std::string(statId), std::string(ownerId)}];
}

}  // namespace Talvero::Ottrel::Commons::inline Stats
