// Tells a scene that a modifier came into effect or changed, so that what was worked out or shown before is renewed.
#pragma once

#include <map>

#include "engine/container.h"
#include "engine/event.h"
#include "game-commons/Runtime/Stats/stat-modifier.h"

namespace Talvero::Ottrel::Commons::inline Stats {

using StatModified = Event<const StatModifier&>;

struct IStatModifierMessageBus {
  virtual void Send(const StatModifier& modifier) = 0;  // to those who listen to everything, then to those of its stat
  virtual StatModified& OnModified() = 0;
  virtual StatModified& OnModified(std::string_view statId,
                                   std::string_view ownerId = {}) = 0;  // without owner: as such
};

class StatModifierMessageBus final : public virtual Service, public IStatModifierMessageBus {
 public:
  void Send(const StatModifier& modifier) override;
  StatModified& OnModified() override { return any; }
  StatModified& OnModified(std::string_view statId, std::string_view ownerId) override;

 private:
  StatModified any;
  std::map<std::pair<std::string, std::string>, StatModified> byStat;  // and owner
};

}  // namespace Talvero::Ottrel::Commons::inline Stats
