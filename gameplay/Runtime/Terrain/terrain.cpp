#include "gameplay/Runtime/Terrain/terrain.h"

#include "engine/data/describe.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class PolygonClipper final : public virtual Service, public IPolygonClipper {
 public:
  void Clip(GameplayTerrainView& piece, const Paths& clips) override;

 private:
  void AddPiece(const GameplayTerrainView& origin, const Paths& paths);

  Needs<TerrainSettings> terrainSettings;
  Needs<DestructionSettings> settings;
};

void GameplayTerrainView::OnCreated() {
  if (!terrainCollider) terrainCollider = object->Get<PolygonCollider>();
  if (!terrainRenderer) terrainRenderer = object->Get<ShapeRenderer>();
  if (terrainCollider->GetPaths().size() > 1)
    terrainCollider->SetPaths(Wound(terrainCollider->GetPaths()));  // for the cuts
  if (terrainRenderer) terrainRenderer->paths = terrainRenderer->grown = terrainCollider->GetPaths();
  if (depth) depth->paths = terrainCollider->GetPaths();
}

static Paths ToWorld(const SceneObject& object, Paths paths) {
  for (Path& path : paths)
    for (Vec2& point : path) point = object.World().Point(point);
  return paths;
}

static Paths FromWorld(const SceneObject& object, Paths paths) {
  for (Path& path : paths)
    for (Vec2& point : path) point = object.World().InversePoint(point);
  return paths;
}

Paths GameplayTerrainView::GetPaths() const { return ToWorld(*object, terrainCollider->GetPaths()); }

void GameplayTerrainView::SetPaths(const Paths& world) {
  Paths paths = FromWorld(*object, world);
  if (terrainRenderer) terrainRenderer->paths = paths;
  terrainCollider->SetPaths(std::move(paths));
}

void GameplayTerrainMask::AddCutoutGraphic(SceneObject& graphic) {
  graphic.SetParent(cutoutContainer.TryGet());
  graphic.SetLocalPosition(Vec3(Flat(graphic.LocalPosition()), 0));
  const Ref<CutMask> mask = cutoutContainer->Get<CutMask>();
  if (!mask) return;
  mask->cuts.clear();
  for (const Ref<GameplayTerrainView>& piece : FindAll<GameplayTerrainView>())
    mask->cuts.push_back(piece->terrainRenderer);
}

// --- the outline of a cut

Path ClipPath(const PrimitiveClipColliderDescription& clip) {
  Path path;
  if (clip.Primitive == ClipColliderPrimitive::Circle) {
    AddArc(path, clip.Position, clip.Size.x, 0, 337.5f, 15);
  } else if (clip.Primitive == ClipColliderPrimitive::HorizontalCapsule) {
    const float radius = clip.Size.y / 2;
    const Vec2 half = (clip.Size.x / 2 - radius) * Rotated(Vec2(1, 0), clip.Angle);
    AddArc(path, clip.Position + half, radius, clip.Angle - 90, clip.Angle + 90, 6);
    AddArc(path, clip.Position - half, radius, clip.Angle + 90, clip.Angle + 270, 6);
  } else {
    throw std::invalid_argument("Only circles and capsules are cut out of the ground");
  }
  return path;
}

// --- cutting

// An outer outline and the holes within it.
static std::vector<Paths> Parts(const Paths& paths) {
  std::vector<Paths> parts;
  for (const Path& path : paths)
    if (SignedArea(path) > 0) parts.push_back({path});
  for (const Path& hole : paths) {
    if (SignedArea(hole) >= 0) continue;
    // An island lies within the piece that it was cut from: its own outline is the smaller one.
    Paths* around = nullptr;
    for (Paths& part : parts)
      if (Contains(part[0], hole[0]) && (!around || SignedArea(part[0]) < SignedArea((*around)[0]))) around = &part;
    if (around) around->push_back(hole);
  }
  return parts;
}

static float Area(const Paths& part) {
  float area = 0;
  for (const Path& path : part) area += SignedArea(path);
  return area;
}

void PolygonClipper::Clip(GameplayTerrainView& piece, const Paths& clips) {
  std::vector<Paths> parts = Parts(Difference(piece.GetPaths(), clips));
  std::erase_if(parts, [&](const Paths& part) { return Area(part) < settings->minChunkArea; });
  piece.SetPaths(parts.empty() ? Paths() : parts[0]);
  for (size_t i = 1; i < parts.size(); ++i) AddPiece(piece, parts[i]);
}

void PolygonClipper::AddPiece(const GameplayTerrainView& origin, const Paths& paths) {
  // At the same place, so that the layers of the ground and what is buried there go on as they were.
  const SceneObject& place = *origin.object;
  GameplayTerrainView& piece = Clone(terrainSettings->TerrainTemplate.Get(), place.Position(), 0, place.Parent());
  if (piece.depth) Destroy(*piece.depth->object);  // that of the whole ground is still there
  if (piece.terrainRenderer && origin.terrainRenderer) {
    piece.terrainRenderer->surface = origin.terrainRenderer->surface;
    piece.terrainRenderer->grown = FromWorld(*piece.object, ToWorld(*origin.object, origin.terrainRenderer->grown));
  }
  piece.terrainCollider->SetMaterial(origin.terrainCollider->Material());
  piece.SetPaths(paths);
}

REGISTER(GameplayTerrainView)
REGISTER(TerrainSettings)
REGISTER(DestructionSettings)
REGISTER(GameplayTerrainMask)

ROOM_SERVICES(PolygonClipper)
ROOM_CONTEXTS(GameplayTerrainContext)

}  // namespace Talvero::Ottrel::Gameplay
