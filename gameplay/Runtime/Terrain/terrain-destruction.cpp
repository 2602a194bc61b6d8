#include "gameplay/Runtime/Terrain/terrain-destruction.h"

#include "commons/Runtime/Engine/debug-draw.h"
#include "game-commons/Runtime/Effects/room-effects.h"
#include "game-commons/Runtime/Pools/deck-templates.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class DeckCutoutTemplateProvider final : public DeckPoolableTemplateProvider<ProgressiveTerrainCutout> {
 protected:
  std::vector<ProgressiveTerrainCutout*> TemplatesIn(const EffectConfigurationBase& effect) const override {
    ProgressiveTerrainCutout* named = nullptr;
    if (const auto* tunnel = dynamic_cast<const ProgressiveClipDestruction*>(&effect))
      named = tunnel->cutoutTemplate.TryGet();
    if (const auto* hole = dynamic_cast<const GrowthClip*>(&effect)) named = hole->cutoutTemplate.TryGet();
    return named ? std::vector{named} : std::vector<ProgressiveTerrainCutout*>();
  }
};

class ProgressiveTerrainDestructionSystem final : public GameplaySystemBase {
 public:
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  void KeepInSight(const SceneObject& digger) const;

  Needs<GameplayTerrainContext> terrain;
  Needs<ProgressiveDestructionQueue> digging;
  Needs<TerrainCutoutPool> cutouts;
  Needs<ClipDestructionQueue> clips;
  Needs<IDestructionClipHitDetector> hitDetector;
};

class GrowthTerrainDestructionSystem final : public GameplaySystemBase {
 public:
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  Needs<GrowthClips> growing;
  Needs<TerrainCutoutPool> cutouts;
  Needs<ClipDestructionQueue> clips;
  Needs<IDestructionClipHitDetector> hitDetector;
};

class ClipDestructionSystem final : public GameplaySystemBase {
 public:
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  Needs<ClipDestructionQueue> clips;
  Needs<IPolygonClipper> clipper;
};

class ClipDestructionHitDetector final : public virtual Service, public IDestructionClipHitDetector {
 public:
  std::vector<Ref<GameplayTerrainView>> EstablishHits(const PrimitiveClipColliderDescription& clip) override;

 private:
  Needs<TerrainSettings> settings;
};

static void ShowDevelopers(const PrimitiveClipColliderDescription& clip) {
  constexpr float Seconds = 2;
  if (clip.Primitive == ClipColliderPrimitive::Circle)
    DebugDraw::DrawCircle(clip.Position, clip.Size.x, {}, Seconds);
  else
    DebugDraw::DrawCapsule(clip.Position, clip.Size, false, clip.Angle, {}, Seconds);
}

std::vector<Ref<GameplayTerrainView>> ClipDestructionHitDetector::EstablishHits(
    const PrimitiveClipColliderDescription& clip) {
  if (Graphics::ShowsColliders()) ShowDevelopers(clip);
  std::array<Ref<Collider>, 20> buffer;
  const QueryFilter filter{.layers = settings->terrainCutoutCollisionMask};
  const auto found = clip.Primitive == ClipColliderPrimitive::Circle
                         ? Physics::OverlapCircle(clip.Position, clip.Size.x, filter, buffer)
                         : Physics::OverlapCapsule(clip.Position, clip.Size, false, clip.Angle, filter, buffer);
  std::vector<Ref<GameplayTerrainView>> pieces;
  for (const Ref<Collider>& collider : found) {
    if (const Ref<GameplayTerrainView> piece = collider->object->Get<GameplayTerrainView>())
      pieces.push_back(piece);
    else
      Log::Warning("{} is on a layer of the ground, but can't be cut", collider->object->name);
  }
  return pieces;
}

// The ground itself then shows the hole, instead of the picture.
static void CutOut(const Ref<ProgressiveTerrainCutout>& hole, TerrainCutoutPool& cutouts, ClipDestructionQueue& clips,
                   IDestructionClipHitDetector& hitDetector) {
  if (!hole) return;
  const PrimitiveClipColliderDescription clip = hole->GetColliderDescription();
  auto pieces = hitDetector.EstablishHits(clip);
  if (!pieces.empty()) clips.Create({.Clip = clip, .TerrainsClipped = std::move(pieces)});
  cutouts.Discard(hole);
}

// A hero who digs downwards would leave the room through its ground. He goes only as deep as windows of any shape show.
void ProgressiveTerrainDestructionSystem::KeepInSight(const SceneObject& digger) const {
  constexpr float Rim = 1;
  const CameraFocus& shown = *terrain->Terrain->cameraFocuses[0];
  const float deepest = shown.Center().y - shown.Size().y / 2 + Rim;
  const Ref<Body> body = digger.Get<Body>();
  if (body && body->Position().y < deepest) body->SetVelocity({body->Velocity().x, std::max(0.0f, body->Velocity().y)});
}

void ProgressiveTerrainDestructionSystem::FixedUpdate(float fixedDeltaTime) {
  for (const ProgressiveDestructionContext& tunnel : digging->Values()) {
    if (!tunnel.Terminating && tunnel.Source && tunnel.Cutout) {
      KeepInSight(*tunnel.Source);
      tunnel.Cutout->ProgressTo(Flat(tunnel.Source->Position()));
      continue;
    }
    CutOut(tunnel.Cutout, *cutouts, *clips, *hitDetector);
    digging->SafeRemove(tunnel);
  }
}

void GrowthTerrainDestructionSystem::FixedUpdate(float fixedDeltaTime) {
  for (const GrowthClipContext& growth : growing->Values()) {
    if (!growth.Terminating && growth.Caster && growth.Cutout) {
      const SceneObject& hero = *growth.Caster->object;
      const Vec2 size = 2 * growth.Caster->circleCollider->Radius() * hero.Scale();
      growth.Cutout->ProgressTo(Flat(hero.Position()) + Rotated(size * growth.Direction, hero.Rotation()));
      continue;
    }
    CutOut(growth.Cutout, *cutouts, *clips, *hitDetector);
    growing->SafeRemove(growth);
  }
}

// All cuts of a step that reach the same piece are made at once, so that none is lost to another.
void ClipDestructionSystem::FixedUpdate(float fixedDeltaTime) {
  if (!clips->Any()) return;
  std::vector<std::pair<Ref<GameplayTerrainView>, Paths>> cuts;
  for (const ClipDestructionContext& wanted : clips->Values())
    for (const Ref<GameplayTerrainView>& piece : wanted.TerrainsClipped) {
      if (!piece) continue;
      auto cut = std::ranges::find_if(cuts, [&](const auto& known) { return known.first == piece; });
      if (cut == cuts.end()) cut = cuts.insert(cuts.end(), {piece, {}});
      cut->second.push_back(ClipPath(wanted.Clip));
    }
  clips->Clear();
  for (const auto& [piece, paths] : cuts) clipper->Clip(*piece, paths);
}

ROOM_SYSTEMS(ProgressiveTerrainDestructionSystem, GrowthTerrainDestructionSystem, ClipDestructionSystem)
ROOM_SERVICES(ClipDestructionHitDetector, DeckCutoutTemplateProvider, TerrainCutoutPool)
ROOM_QUEUE(ClipDestructionQueue, 6)
ROOM_QUEUE(GrowthClips, 4)
ROOM_QUEUE(ProgressiveDestructionQueue, 4)

}  // namespace Talvero::Ottrel::Gameplay
