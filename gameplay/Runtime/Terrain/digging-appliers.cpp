// Abilities that dig.
#include "game-commons/Runtime/Effects/body-effects.h"
#include "game-commons/Runtime/Effects/room-effects.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/Terrain/terrain-destruction.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// A hole in the ground, at once.
class InstantClipDestructionApplier final : public EffectApplierBase<InstantClipDestruction> {
 protected:
  void ApplyInternal(const InstantClipDestruction& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override;

 private:
  Needs<ModifierCache> modifiers;
  Needs<IDestructionClipHitDetector> hitDetector;
  Needs<ClipDestructionQueue> clips;
};

// A tunnel behind the hero.
class ProgressiveDestructionApplier final : public EffectApplierBase<ProgressiveClipDestruction> {
 protected:
  void ApplyInternal(const ProgressiveClipDestruction& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override;

 private:
  Needs<ProgressiveDestructionQueue> digging;
  Needs<TerrainCutoutPool> cutouts;
  Needs<GameplayTerrainContext> terrain;
};

// A hole that grows with the hero.
class GrowthClipApplier final : public EffectApplierBase<GrowthClip> {
 protected:
  void ApplyInternal(const GrowthClip& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  Needs<GrowthClips> growing;
  Needs<TerrainCutoutPool> cutouts;
  Needs<GameplayTerrainContext> terrain;
};

void InstantClipDestructionApplier::ApplyInternal(const InstantClipDestruction& effect,
                                                  AbilityExecutionContext& ability, AbilityLifecycle phase) {
  const Ref<Caster>& caster = ability.AbilityCastingContext.Caster;
  if (!caster) return;
  const auto circle = As<CircleCollider>(effect.BlastShape);
  const Vec2 size = effect.Size.baseValue * modifiers->GetFloatMultiplierValue<BoostAbilityRange>();
  const PrimitiveClipColliderDescription clip{
      .Position = ability.ActivationPosition,
      .Primitive = circle ? ClipColliderPrimitive::Circle : ClipColliderPrimitive::HorizontalCapsule,
      .Size = circle ? size * circle->Radius() : size,
      .Angle = caster->object->Rotation()};
  auto pieces = hitDetector->EstablishHits(clip);
  if (!pieces.empty()) clips->Create({.Clip = clip, .TerrainsClipped = std::move(pieces)});
}

// Its picture, until the ground itself is cut.
template <class TEffect>
static Ref<ProgressiveTerrainCutout> StartHole(const TEffect& effect, const Caster& caster, TerrainCutoutPool& cutouts,
                                               const GameplayTerrainContext& terrain) {
  const Ref<ProgressiveTerrainCutout> hole = cutouts.GetCopy(*effect.cutoutTemplate);
  hole->Initialize(Flat(caster.object->Position()), effect.size);
  if (terrain.Mask) terrain.Mask->AddCutoutGraphic(*hole->object);
  return hole;
}

void ProgressiveDestructionApplier::ApplyInternal(const ProgressiveClipDestruction& effect,
                                                  AbilityExecutionContext& ability, AbilityLifecycle phase) {
  const Ref<Caster>& caster = ability.AbilityCastingContext.Caster;
  if (phase == AbilityLifecycle::Activation && caster) {
    digging->Create({.Source = caster->object, .Cutout = StartHole(effect, *caster, *cutouts, *terrain)});
  } else if (phase == AbilityLifecycle::End && caster) {
    ProgressiveDestructionContext* tunnel = digging->FirstOrDefault([&](const ProgressiveDestructionContext& dug) {
      return dug.Source.TryGet() == caster->object && !dug.Terminating;
    });
    if (tunnel) tunnel->Terminating = true;
  }
}

static Vec2 GrowthDirection(const AbilityExecutionContext& ability) {
  for (const AbilityEffect& entry : *ability.Effects)
    if (const auto* growth = dynamic_cast<const Grow*>(entry.effect.get())) return growth->direction;
  return {0, 1};
}

void GrowthClipApplier::ApplyInternal(const GrowthClip& effect, AbilityExecutionContext& ability,
                                      AbilityLifecycle phase) {
  const Ref<Caster>& caster = ability.AbilityCastingContext.Caster;
  if (phase == AbilityLifecycle::Activation && caster) {
    growing->Create({.Caster = caster,
                     .Cutout = StartHole(effect, *caster, *cutouts, *terrain),
                     .Direction = GrowthDirection(ability)});
  } else if (phase == AbilityLifecycle::End) {
    GrowthClipContext* hole =
        growing->FirstOrDefault([&](const GrowthClipContext& dug) { return dug.Caster == caster && !dug.Terminating; });
    if (hole) hole->Terminating = true;
  }
}

ROOM_SERVICES(InstantClipDestructionApplier, ProgressiveDestructionApplier, GrowthClipApplier)

}  // namespace Talvero::Ottrel::Gameplay
