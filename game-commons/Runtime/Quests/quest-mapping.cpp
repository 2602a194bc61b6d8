#include "game-commons/Runtime/Quests/quest-mapping.h"

#include "engine/data/describe.h"
#include "engine/lists.h"

namespace Talvero::Ottrel::Commons::inline Quests {

std::optional<std::string> QuestToIdMapping::TryGetEventId(QuestType type) const {
  const auto* mapping = FindBy(&QuestEventMapping::QuestType, type, eventMappings);
  return mapping ? std::optional(mapping->EventId) : std::nullopt;
}
std::optional<QuestType> QuestToIdMapping::TryGetQuestForEventId(std::string_view eventId) const {
  const auto* mapping = FindBy(&QuestEventMapping::EventId, eventId, eventMappings);
  return mapping ? std::optional(mapping->QuestType) : std::nullopt;
}
std::optional<std::string> QuestToIdMapping::TryGetResourceForQuest(QuestType type) const {
  const auto* mapping = FindBy(&QuestResourceMapping::QuestType, type, resourceMappings);
  return mapping ? std::optional(mapping->ResourceId) : std::nullopt;
}

std::optional<QuestType> QuestToIdMapping::TryGetQuestForResourceChange(std::string_view resourceId, int delta) const {
  const auto* mapping = FindBy(&QuestResourceChangeMapping::ResourceId, resourceId, resourceChangeMappings);
  if (!mapping || (delta > 0 && mapping->ChangeType != ResourceChangeType::Earn) ||
      (delta < 0 && mapping->ChangeType != ResourceChangeType::Spend))
    return std::nullopt;
  return mapping->QuestType;
}

REGISTER(QuestEventMapping)
REGISTER(QuestResourceChangeMapping)
REGISTER(QuestResourceMapping)
REGISTER(QuestToIdMapping)

}  // namespace Talvero::Ottrel::Commons::inline Quests
