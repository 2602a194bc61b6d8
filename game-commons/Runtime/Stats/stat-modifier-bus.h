// Tells a scene that a modifier came into effect or changed, so that what was worked out or shown before is renewed.
#pragma once

#include <map>

#include "engine/container.h"
#include "engine/event.h"
#include "game-commons/Runtime/Stats/stat-modifier.h"

namespace Talvero::Ottrel::Commons::inline Stats {

using StatModified = Event<const StatModifier&>;

class StatModifierMessageBus final : public virtual Service {
 public:
  void Send(const StatModifier& modifier);  // to those who listen to everything, then to those of its stat
  StatModified& OnModified() { return any; }
  StatModified& OnModified(std::string_view statId, std::string_view ownerId = {});  // without owner: as such

 private:
  StatModified any;
  std::map<std::pair<std::string, std::string>, StatModified> byStat;  // and owner
};

}  // namespace Talvero::Ottrel::Commons::inline Stats
