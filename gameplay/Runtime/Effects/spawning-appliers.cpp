/*
 * Carries out abilities that throw projectiles, copy templates or send out copies of the hero. A
 * projectile volley is made by the base class loop, which calls Spawn for each body and records it
 * in AbilitySpawns under the ability's serial. The wave appliers find their bodies by that serial,
 * so they have to run after the effect that made them. SpawnInRadius also has to come before
 * SpawnImpulse and SpawnSpeed, which aim by the Orientation it writes. Copies of the hero bypass
 * these records and are launched and activated directly.
 */
#include "gameplay/Runtime/Effects/spawning-appliers.h"

#include "engine/random.h"
#include "game-commons/Runtime/Effects/body-effects.h"
#include "game-commons/Runtime/Effects/spawning-effects.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "gameplay/Runtime/Characters/caster-discards.h"
#include "gameplay/Runtime/Characters/character-properties.h"
#include "gameplay/Runtime/Characters/passing-heroes.h"
#include "gameplay/Runtime/Daraz/shots.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/Physics/physics-material-pool.h"
#include "gameplay/Runtime/Power/power.h"
#include "gameplay/Runtime/Projectiles/projectiles.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class SpawnProjectilesApplier final : public SpawnPoolableObjectsApplier<SpawnProjectiles> {
 protected:
  // Added to the effect's own count before the wave is made, so a SpawnCount of 3 with a bonus of
  // 2 gives five projectiles, each with a WaveSize of 5.
  int BonusCount() const override { return modifiers->GetIntValue<BoostProjectileCount>(); }
  Ref<Body> Spawn(const SpawnProjectiles& effect, const Caster& caster, Vec2 place) override;
  void OnAllSpawned(const std::vector<Ref<Body>>& volley) override;

 private:
  void ExplodeOnCollision(const SpawnProjectiles& effect, ActiveProjectileContext& projectile,
                          const Ref<SceneObject>& indicator);

  Needs<ProjectilePool> pool;
  Needs<ActiveProjectilesQueue> active;
  Needs<IgnoreProjectileCollisions> ignored;
  Needs<ModifierCache> modifiers;
  Needs<IExplosionExecutor> explosions;
  Needs<IPhysicsMaterialPool> materials;
  Needs<IPowerScaleProvider> powerScale;
};

// Copies of any template. They stay where they are made, and belong to no pool.
class SpawnObjectApplier final : public EffectApplierBase<SpawnObjectEffect> {
 protected:
  void ApplyInternal(const SpawnObjectEffect& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override;
};

// Copies of the hero fan out beside it. They do all that it does, but make no copies themselves.
class DuplicateAbilityApplier final : public EffectApplierBase<DuplicateAbility> {
 protected:
  void ApplyInternal(const DuplicateAbility& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  Needs<ICharacterPool> pool;
  Needs<PassingHeroes> passing;
  Needs<CharacterCollection> characters;
  Needs<ICharacterProperties> properties;
  Needs<ModifierCache> modifiers;
  Needs<AbilityActivationQueue> activations;
  Needs<CasterDiscardQueue> discards;
};

// What an Arrange overload may use besides its effect and the body. It holds references only and
// is meant to live no longer than the call.
struct WaveAction {
  const Caster& caster;
  const IParameterProvider& parameters;
  const ModifierCache& modifiers;
};

// Runs one kind of arranging effect over the wave of its own ability. The effect's type picks the
// Arrange overload further down, so a new kind needs both an overload and an entry in the list of
// services at the end.
template <class TEffect>
class WaveApplier final : public EffectApplierBase<TEffect> {
 protected:
  void ApplyInternal(const TEffect& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override {
    const Ref<Caster>& caster = ability.AbilityCastingContext.Caster;
    if (!caster) return;
    // The collection can hold waves of several abilities at once, and the serial keeps this effect
    // to its own.
    for (AbilitySpawnedObject& spawned : spawns->Values())
      if (spawned.SourceAbility == ability.Serial)
        Arrange(effect, spawned, WaveAction{*caster, *this->parameters, *modifiers});
  }

 private:
  Needs<AbilitySpawns> spawns;
  Needs<ModifierCache> modifiers;
};

// --- a volley

Ref<Body> SpawnProjectilesApplier::Spawn(const SpawnProjectiles& effect, const Caster& caster, Vec2 place) {
  const std::string address = parameters->Get(caster.id, effect.templateAddress).address;
  // A projectile from the pool may have flown before, so scale, place, mass, gravity and material
  // are all set anew.
  const Ref<Projectile> projectile = pool->GetByAddress(address);
  projectile->object->SetLocalScale(parameters->Get(caster.id, effect.Scale));
  projectile->object->SetPosition(Vec3(place, 0));

  const Ref<Body>& body = projectile->rigidbody2d;
  body->SetMass(parameters->Get(caster.id, effect.Mass) * powerScale->Get());
  body->SetGravityScale(parameters->Get(caster.id, effect.GravityScale));
  // The template's own material picks the one taken from the pool. It has to be on the body before
  // the next line, which writes the bounciness to whatever material the body has then.
  body->SetMaterial(materials->Get(Assets::Component<Projectile>(address).rigidbody2d->Material()));
  body->Material()->bounciness = parameters->Get(caster.id, effect.Bounciness);

  ActiveProjectileContext& context = active->Create({.Projectile = projectile});
  const bool explodes = parameters->Get(caster.id, effect.ExplodeOnCollision);
  const std::string& key = effect.ExplosionIndicatorKey;
  const Ref<SceneObject> indicator = key.empty() ? nullptr : projectile->object->Child(key);
  // Set both ways, because a reused projectile may still show the indicator from an earlier
  // flight.
  if (indicator) indicator->SetActive(explodes);
  if (explodes) ExplodeOnCollision(effect, context, indicator);
  return body;
}

void SpawnProjectilesApplier::ExplodeOnCollision(const SpawnProjectiles& effect, ActiveProjectileContext& projectile,
                                                 const Ref<SceneObject>& indicator) {
  // Captures copies, not references to the effect or the context, because it runs long after this
  // call has returned. The projectile itself comes in as the argument.
  projectile.OnCollisionCallback = [explosions = explosions, explosion = effect.CollisionExplosion, indicator,
                                    removes = effect.ExplosionRemovesProjectile](ActiveProjectileContext& hit) {
    // Only the hit that brings the count to 1 explodes; later bounces do nothing.
    if (hit.CollisionCount != 1) return;
    explosions->Execute(explosion, hit.Projectile->object->Position(), hit.Projectile->rigidbody2d);
    if (indicator) indicator->SetActive(false);
    // Takes the body out of the physics simulation. Handing the projectile back to its pool is not
    // done here.
    if (removes) hit.Projectile->rigidbody2d->SetSimulated(false);
  };
}

void SpawnProjectilesApplier::OnAllSpawned(const std::vector<Ref<Body>>& volley) {
  constexpr float FreeOfEachOther = 1;  // seconds
  // All of a volley start at the caster's position and would knock each other away at once. Taking
  // only j below i gives each pair one entry: four projectiles make 0 + 1 + 2 + 3 = 6.
  for (size_t i = 0; i < volley.size(); ++i)
    for (size_t j = 0; j < i; ++j)
      ignored->Create({.Projectile1 = volley[i]->object->Get<Projectile>(),
                       .Projectile2 = volley[j]->object->Get<Projectile>(),
                       .RemainingTime = FreeOfEachOther});
}

void SpawnObjectApplier::ApplyInternal(const SpawnObjectEffect& effect, AbilityExecutionContext& ability,
                                       AbilityLifecycle phase) {
  const Ref<Caster>& caster = ability.AbilityCastingContext.Caster;
  // BasePosition is added as it is, along the world's axes, and doesn't turn with the caster.
  if (caster && effect.Template.TryGet()) Clone(*effect.Template, caster->object->Position() + effect.BasePosition, 0);
}

// --- more of the hero

static AbilityEffectList WithoutDuplicates(const AbilityEffects& ability) {
  // Filters a copy of the list, so the character's configuration keeps its duplicate effect for
  // the next cast. If the copies kept it, each of them would make more copies, without end.
  const auto rest = std::make_shared<std::vector<AbilityEffect>>(ability.effects);
  std::erase_if(*rest, [](const AbilityEffect& entry) {
    return dynamic_cast<const DuplicateAbility*>(entry.effect.get()) != nullptr;
  });
  return rest;
}

void DuplicateAbilityApplier::ApplyInternal(const DuplicateAbility& effect, AbilityExecutionContext& ability,
                                            AbilityLifecycle phase) {
  constexpr float Lifetime = 5;  // seconds at rest, for those that don't leave by themselves
  const Ref<Character> hero = As<Character>(ability.AbilityCastingContext.Caster);
  const CharacterConfiguration* configuration = hero ? characters->TryGetCharacter(hero->id) : nullptr;
  if (!configuration) return;
  const AbilityEffects& whole = configuration->ability->abilityEffects;
  const AbilityEffectList effects = WithoutDuplicates(whole);
  const auto* removal = whole.Find<RemoveCaster>();
  // Tells whether the copies go away through their own ability: it must have a RemoveCaster
  // effect, and that must be enabled for this hero. Otherwise they are queued for discarding
  // below.
  const bool leaves = removal && parameters->Get(hero->id, removal->Enabled);
  const Body& body = *hero->characterRigidbody;
  const float angle = parameters->Get(hero->id, effect.OffsetAngle);
  // Starts with the hero, so that each copy is paired with it as well as with the copies before
  // it.
  std::vector<Ref<Character>> all{hero};
  for (int i = parameters->Get(hero->id, effect.Count); i > 0; --i) {
    const Ref<Character> copy = pool->Get(hero->id);
    // The size less one leaves out the hero: the first copy is aimed with index 0, the second with
    // 1. All of them start from the hero's present position and velocity.
    Launch(*copy, *properties, body.Position(), SplitShotAim(body.Velocity(), static_cast<int>(all.size()) - 1, angle));
    // They overlap at the start, so each pair has to be let through. The copy joins the list only
    // at the end of the pass and so is never paired with itself. Three copies make 1 + 2 + 3 = 6
    // pairs.
    for (const Ref<Character>& other : all) passing->Add(*copy, *other);
    // The copy is the caster of its own activation, so what the effects do to their caster happens
    // to the copy and not to the hero.
    activations->Create({.Effects = effects,
                         .Duration = parameters->Get(hero->id, whole.duration) *
                                     modifiers->GetFloatMultiplierValue<BoostAbilityDuration>(),
                         .Caster = copy,
                         .Position = body.Position()});
    if (!leaves) discards->Create({.Caster = copy, .DiscardDelay = Lifetime});
    all.push_back(copy);
  }
}

// --- what happens to it

static void Arrange(const SpawnInRadius& effect, AbilitySpawnedObject& spawned, const WaveAction& by) {
  // Dividing by the size, not by the gaps, keeps the last from landing on the first in a full
  // circle: a spread of 360 with four gives 0, 90, 180 and 270 degrees. WaveSize is at least 1,
  // since an empty wave leaves no records.
  const float step = effect.spread / static_cast<float>(spawned.WaveSize);
  spawned.Orientation = Random::Range(-effect.noise, effect.noise) + effect.angleFromForward +
                        step * static_cast<float>(spawned.SpawnIndex) +
                        (effect.locallyOriented ? by.caster.object->Rotation() : 0);
  Body& body = *spawned.SpawnedBody;
  body.SetRotation(spawned.Orientation);
  // Moves the body outwards from where it was spawned, so it has to run just once for each body.
  body.SetPosition(body.Position() + effect.radius * Rotated(Vec2(1, 0), spawned.Orientation));
}

static void Arrange(const SpawnImpulse& effect, AbilitySpawnedObject& spawned, const WaveAction& by) {
  const float impulse = by.parameters.Get(by.caster.id, effect.impulse);
  spawned.SpawnedBody->Push(Rotated(Vec2(1, 0), spawned.Orientation + effect.angle) * impulse *
                                by.modifiers.GetFloatMultiplierValue<BoostFiringVelocity>(),
                            Force::Impulse);
}

static void Arrange(const SpawnSpeed& effect, AbilitySpawnedObject& spawned, const WaveAction& by) {
  // Replaces the velocity outright, so an impulse given earlier in the same ability would be lost.
  spawned.SpawnedBody->SetVelocity(Rotated(Vec2(1, 0), spawned.Orientation) *
                                   by.parameters.Get(by.caster.id, effect.speed));
}

static void Arrange(const SpawnRetainCasterVelocity& effect, AbilitySpawnedObject& spawned, const WaveAction& by) {
  const Vec2 kept = by.caster.characterRigidbody->Velocity() * by.parameters.Get(by.caster.id, effect.multiplier);
  // The caster's velocity is passed on with its direction, and minSpeed has no say here.
  if (!effect.ignoreDirection) return spawned.SpawnedBody->SetVelocity(kept);
  // Only the speed is kept. A caster moving at (3, 4) with a multiplier of 0.5 gives 2.5, or 4 if
  // a minSpeed of 4 is forced. The direction is the spawned object's own right, not the stored
  // Orientation.
  const float speed = effect.forceMinSpeed ? std::max(glm::length(kept), effect.minSpeed) : glm::length(kept);
  spawned.SpawnedBody->SetVelocity(spawned.SpawnedBody->object->Right() * speed);
}

ROOM_SERVICES(SpawnProjectilesApplier, SpawnObjectApplier, DuplicateAbilityApplier, WaveApplier<SpawnInRadius>,
              WaveApplier<SpawnImpulse>, WaveApplier<SpawnSpeed>, WaveApplier<SpawnRetainCasterVelocity>)
ROOM_QUEUE(AbilitySpawns, 6)

}  // namespace Talvero::Ottrel::Gameplay
