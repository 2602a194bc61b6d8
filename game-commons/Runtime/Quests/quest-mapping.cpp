#include "game-commons/Runtime/Quests/quest-mapping.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::Commons::inline Quests {

// What the first mapping with this key leads to.
template <class TMapping, class TKey, class TValue>
static std::optional<TValue> Find(const std::vector<TMapping>& mappings, TKey TMapping::*key, const auto& wanted,
                                  TValue TMapping::*value) {
  const auto found = std::find_if(mappings.begin(), mappings.end(), [&](auto& each) { return each.*key == wanted; });
  return found == mappings.end() ? std::nullopt : std::optional((*found).*value);
}

std::optional<std::string> QuestToIdMapping::TryGetEventId(QuestType type) const {
  return Find(eventMappings, &QuestEventMapping::QuestType, type, &QuestEventMapping::EventId);
}
std::optional<QuestType> QuestToIdMapping::TryGetQuestForEventId(std::string_view eventId) const {
  return Find(eventMappings, &QuestEventMapping::EventId, eventId, &QuestEventMapping::QuestType);
}
std::optional<std::string> QuestToIdMapping::TryGetResourceForQuest(QuestType type) const {
  return Find(resourceMappings, &QuestResourceMapping::QuestType, type, &QuestResourceMapping::ResourceId);
}

std::optional<QuestType> QuestToIdMapping::TryGetQuestForResourceChange(std::string_view resourceId, int delta) const {
  using Mapping = QuestResourceChangeMapping;
  const auto change = Find(resourceChangeMappings, &Mapping::ResourceId, resourceId, &Mapping::ChangeType);
  if (!change || (delta > 0 && change != ResourceChangeType::Earn) ||
      (delta < 0 && change != ResourceChangeType::Spend))
    return std::nullopt;
  return Find(resourceChangeMappings, &Mapping::ResourceId, resourceId, &Mapping::QuestType);
}

REGISTER(QuestEventMapping)
REGISTER(QuestResourceChangeMapping)
REGISTER(QuestResourceMapping)
REGISTER(QuestToIdMapping)

}  // namespace Talvero::Ottrel::Commons::inline Quests
