/*
 * Gives out entity numbers from 0 upwards and takes them back for reuse: after 0 and 1 were made
 * and 0 destroyed, Create returns 0 again. Destroy empties the number in all stores, so its next
 * owner inherits no components.
 */
#include "commons/Runtime/Ecs/world.h"
#include "engine/lists.h"

namespace Talvero::Commons::Ecs {

EntityId World::Create() {
  if (entitiesCount == capacity) throw std::logic_error("No more entities can be created.");
  if (deactivatedEntities.empty()) return entitiesCount++;
  const EntityId id = deactivatedEntities.back();
  deactivatedEntities.pop_back();
  return id;
}

void World::Destroy(EntityId id) {
  // DeactivatedEntityId fails here too, as no count exceeds it.
  if (id >= entitiesCount) throw std::logic_error(fmt::format("There never was an entity with eid: {}.", id));
  if (IsIn(id, deactivatedEntities))
    throw std::logic_error(fmt::format("Entity is already destroyed with eid: {}.", id));
  deactivatedEntities.push_back(id);
  for (auto& [type, store] : stores) store->RemoveIfContains(id);
}

bool World::HasComponent(EntityId id, const std::type_info& type) const {
  // Unlike the template, this makes no store for a type that has none.
  const auto found = stores.find(type);
  return found != stores.end() && found->second->Contains(id);
}

}  // namespace Talvero::Commons::Ecs
