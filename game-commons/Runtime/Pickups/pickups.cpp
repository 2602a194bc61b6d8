/*
 * Finds pickups by id, and on loading refuses a collection in which an id is empty or occurs
 * twice.
 */
#include "game-commons/Runtime/Pickups/pickups.h"

#include "engine/data/describe.h"
#include "engine/lists.h"

namespace Talvero::Ottrel::Commons::inline Pickups {

const PickupConfiguration& PickupCollection::GetConfiguration(std::string_view pickupId) const {
  if (const auto* configuration = FindBy(&PickupConfiguration::id, pickupId, configurations)) return *configuration;
  throw std::out_of_range("There is no pickup " + std::string(pickupId));
}

void PickupCollection::OnLoaded() {
  // A lookup gives one address for an id, so when two entries share it, at least one differs from
  // what it gets back.
  for (const PickupConfiguration& configuration : configurations)
    if (configuration.id.empty() || &GetConfiguration(configuration.id) != &configuration)
      throw std::runtime_error("Pickups need ids of their own, not \"" + configuration.id + "\"");
}

REGISTER(PickupConfiguration)
REGISTER(PickupCollection)

}  // namespace Talvero::Ottrel::Commons::inline Pickups
