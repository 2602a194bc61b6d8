// Which events and resources quests are about.
#pragma once

#include "game-commons/Runtime/Quests/quest-message-bus.h"
#include "game-commons/names.h"

namespace Talvero::Ottrel::Commons::inline Quests {

struct QuestEventMapping {
  Commons::QuestType QuestType{};
  GameFeatureName EventId;
  DESCRIBE(QuestEventMapping, (), QuestType, EventId)
};

BOOST_DEFINE_ENUM_CLASS(ResourceChangeType, Spend, Earn)
struct QuestResourceChangeMapping {
  Commons::QuestType QuestType{};
  ResourceName ResourceId;
  ResourceChangeType ChangeType{};
  DESCRIBE(QuestResourceChangeMapping, (), QuestType, ResourceId, ChangeType)
};

struct QuestResourceMapping {
  Commons::QuestType QuestType{};
  ResourceName ResourceId;
  DESCRIBE(QuestResourceMapping, (), QuestType, ResourceId)
};

// In each list the first one that fits counts.
class QuestToIdMapping : public Settings {
 public:
  std::vector<QuestEventMapping> eventMappings;
  std::vector<QuestResourceChangeMapping> resourceChangeMappings;  // one for each resource: others aren't looked at
  std::vector<QuestResourceMapping> resourceMappings;              // where the shop opens for a quest

  std::optional<std::string> TryGetEventId(QuestType type) const;
  std::optional<QuestType> TryGetQuestForEventId(std::string_view eventId) const;
  std::optional<QuestType> TryGetQuestForResourceChange(std::string_view resourceId, int delta) const;
  std::optional<std::string> TryGetResourceForQuest(QuestType type) const;
  DESCRIBE(QuestToIdMapping, (), eventMappings, resourceChangeMappings, resourceMappings)
};

}  // namespace Talvero::Ottrel::Commons::inline Quests
