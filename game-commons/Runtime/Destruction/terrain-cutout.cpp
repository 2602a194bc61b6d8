#include "game-commons/Runtime/Destruction/terrain-cutout.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::Commons::inline Destruction {

void CapsuleTerrainCutout::Initialize(Vec2 worldPosition, Vec2 size) {
  thickness = size.y;
  startCircle->SetPosition(Vec3(worldPosition, 0));
  startCircle->SetLocalScale(Vec3(thickness, thickness, 1));
  endCircle->SetLocalScale(Vec3(thickness, thickness, 1));
  ProgressTo(worldPosition);
}

void CapsuleTerrainCutout::ProgressTo(Vec2 worldPosition) {
  const Vec2 start = Flat(startCircle->Position()), way = worldPosition - start;
  const float length = glm::length(way);
  joiningRectangle->SetPosition((start + worldPosition) / 2.0f);
  if (length > 0) joiningRectangle->SetRight(way / length);
  joiningRectangle->SetLocalScale(Vec3(length, thickness, 1));
  endCircle->SetPosition(worldPosition);
}

PrimitiveClipColliderDescription CapsuleTerrainCutout::GetColliderDescription() const {
  const float length = glm::distance(Flat(startCircle->Position()), Flat(endCircle->Position()));
  return {.Position = Flat(joiningRectangle->Position()),
          .Primitive = ClipColliderPrimitive::HorizontalCapsule,
          .Size = {std::abs(thickness + length), std::abs(thickness)},
          .Angle = joiningRectangle->Rotation()};
}

REGISTER(TerrainCutout)
REGISTER(ProgressiveTerrainCutout)
REGISTER(CapsuleTerrainCutout)
REGISTER(BlastConfiguration)
REGISTER(BlastConfigurationCollection)

}  // namespace Talvero::Ottrel::Commons::inline Destruction
