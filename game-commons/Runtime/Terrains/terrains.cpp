#include "game-commons/Runtime/Terrains/terrains.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::Commons::inline Terrains {

Vec2 CameraFocus::Center() const { return Flat(object->Position()) + boxCollider->Offset(); }
Vec2 CameraFocus::Size() const { return boxCollider->Size() * Flat(object->LocalScale()); }

std::vector<const TerrainMetadata*> TerrainCollection::GetTerrainsByType(
    const Flags<Commons::TerrainType>& types) const {
  std::vector<const TerrainMetadata*> fitting;
  for (const TerrainMetadata& terrain : terrains)
    if (terrain.TerrainType.AllWithin(types)) fitting.push_back(&terrain);
  return fitting;
}

REGISTER(CameraFocus)
REGISTER(RoomTerrain)
REGISTER(TerrainMetadata)
REGISTER(TerrainCollection)

}  // namespace Talvero::Ottrel::Commons::inline Terrains
