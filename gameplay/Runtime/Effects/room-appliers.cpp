/*
 * Carries out abilities that shake the room or turn its blocks into another material. An
 * earthquake effect pushes nothing itself: on activation it queues an earthquake and a screen
 * shake, and the system then works through the earthquakes in fixed steps, pushing blocks and
 * enemies. Swapping materials is done at once, within the effect's own call. Both use the room's
 * random context, but shaking takes unseeded numbers and the choice of material takes seeded ones.
 */
#include "gameplay/Runtime/Effects/room-appliers.h"

#include "commons/Runtime/Feedback/feedback.h"
#include "engine/geometry.h"
#include "engine/time.h"
#include "game-commons/Runtime/Effects/room-effects.h"
#include "game-commons/layer-constants.h"
#include "gameplay/Runtime/Blocks/block-materials.h"
#include "gameplay/Runtime/Blocks/room-blocks.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Rooms/room-random.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// Shakes blocks and enemies. Earthquakes wait for each other.
class EarthquakeSystem final : public GameplaySystemBase {
 public:
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  void Shake(const ActiveEarthquake& earthquake) const;

  Needs<RoomBlockContext> blocks;
  Needs<RoomEnemyContext> enemies;
  Needs<ActiveEarthquakes> earthquakes;
  Needs<IFeedbackController> feedback;
  Needs<RoomRngContext> random;
};

class EarthquakeEffectApplier final : public EffectApplierBase<EarthquakeEffect> {
 protected:
  void ApplyInternal(const EarthquakeEffect& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  Needs<ActiveEarthquakes> earthquakes;
  Needs<ActiveScreenShakes> screenShakes;
};

class ScreenShakeOnActivateApplier final : public EffectApplierBase<ScreenShakeOnActivation> {
 protected:
  void ApplyInternal(const ScreenShakeOnActivation& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override {
    screenShakes->Create({.Parameters = effect.ScreenShake});
  }

 private:
  Needs<ActiveScreenShakes> screenShakes;
};

// Turns all ordinary blocks around the hero into one material, by the room's own lot.
class SwapBlockMaterialsApplier final : public EffectApplierBase<SwapBlockMaterials> {
 protected:
  void ApplyInternal(const SwapBlockMaterials& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override;

 private:
  Needs<IBlockMaterialSwapper> swapper;
  Needs<RoomRngContext> random;
};

// --- shaking

void EarthquakeSystem::FixedUpdate(float fixedDeltaTime) {
  for (ActiveEarthquake& earthquake : earthquakes->Values()) {
    // Elapsed stays at 0 while an earthquake waits behind another, so its feedback plays in the
    // first step that it really shakes.
    if (earthquake.Elapsed <= 0) feedback->PlayFeedback(earthquake.Parameters.ActivationFeedback);
    Shake(earthquake);
    earthquake.Elapsed += fixedDeltaTime;
    // Returning here, rather than going on, is what makes later earthquakes wait. Once one is
    // over, the loop goes on and the next begins in the same step. With steps of 0.02 and a
    // Duration of 0.05, the sums are 0.02, 0.04 and 0.06, so it shakes for three steps.
    if (earthquake.Elapsed < earthquake.Parameters.Duration) return;
    earthquakes->SafeRemove(earthquake);
  }
}

// Gives the same force to each body. Empty references and things without a body are skipped, and
// with bounds it is the centre of mass that has to lie inside, not just an edge.
template <class T>
static void PushAll(const std::vector<Ref<T>>& things, Vec2 force, const std::optional<Box>& bounds) {
  for (const Ref<T>& thing : things) {
    const Ref<Body> body = thing ? thing->GetBody() : nullptr;
    if (body && (!bounds || bounds->Contains(body->CenterOfMass()))) body->Push(force);
  }
}

void EarthquakeSystem::Shake(const ActiveEarthquake& earthquake) const {
  const EarthquakeParameters& wave = earthquake.Parameters;
  // One force is drawn for the whole step, so blocks and enemies sway the same way and differ only
  // by their intensity. The unseeded generator keeps the length of a shake from shifting the
  // room's seeded draws.
  const Vec2 force = wave.ToScreenShakeParameters().Sway(
      wave.Frequency * Time::Now(), {random->UnseededRng->Next(0.0f, 1.0f), random->UnseededRng->Next(0.0f, 1.0f)});
  PushAll(blocks->Blocks, force * wave.BlockIntensity, earthquake.Bounds);
  PushAll(enemies->Enemies, force * wave.EnemyIntensity, earthquake.Bounds);
}

void EarthquakeEffectApplier::ApplyInternal(const EarthquakeEffect& effect, AbilityExecutionContext& ability,
                                            AbilityLifecycle phase) {
  // Without this, the other phases of the same ability would queue further earthquakes.
  if (phase != AbilityLifecycle::Activation) return;
  earthquakes->Create({.Parameters = effect.EarthquakeParameters});
  screenShakes->Create({.Parameters = effect.EarthquakeParameters.ToScreenShakeParameters()});
}

// --- other blocks

void SwapBlockMaterialsApplier::ApplyInternal(const SwapBlockMaterials& effect, AbilityExecutionContext& ability,
                                              AbilityLifecycle phase) {
  if (effect.ToMaterials.empty()) return;
  // Drawn before the radius is looked at, so an ability whose radius comes out as zero still uses
  // up one seeded number.
  const int drawn = random->GetRng(SeedType::Room).Next(0, static_cast<int>(effect.ToMaterials.size()));
  const BlockMaterial wanted = effect.ToMaterials[drawn];
  const float radius = parameters->Get(ability.AbilityCastingContext.Id(), effect.Radius);
  if (radius <= 0) return;
  std::array<Ref<Collider>, 64> buffer;
  for (const Ref<Collider>& collider :
       Physics::OverlapCircle(ability.ActivationPosition, radius, {.layers = LayerConstants::BlocksMask()}, buffer)) {
    const Ref<Block> block = collider->object->Get<Block>();
    // A block that already has the wanted material is left alone, so it isn't swapped for its own
    // kind.
    if (block && !block->IsDead() && IsOrdinary(block->blockMaterial) && block->blockMaterial != wanted)
      swapper->Swap(*block, {.fromMaterial = block->blockMaterial,
                             .toMaterial = wanted,
                             .checkForMeshReplacement = true,
                             .typedEffectVfxKey = effect.VfxKey});
  }
}

ROOM_SYSTEMS(EarthquakeSystem)
ROOM_SERVICES(EarthquakeEffectApplier, ScreenShakeOnActivateApplier, SwapBlockMaterialsApplier)
ROOM_QUEUE(ActiveEarthquakes, 2)

}  // namespace Talvero::Ottrel::Gameplay
