// Every modifier there is.
#pragma once

#include "commons/names.h"
#include "game-commons/Runtime/Blocks/block-material.h"
#include "game-commons/Runtime/Effects/effect.h"
#include "game-commons/Runtime/Enemies/enemy-type.h"
#include "game-commons/Runtime/Modifiers/modifier.h"

namespace Talvero::Ottrel::Commons::inline Modifiers {

#define BOOST(Name)                        \
  class Name : public IStackableModifier { \
   public:                                 \
    DESCRIBE(Name, (IStackableModifier))   \
  };
#define SWITCH(Name)              \
  class Name : public IModifier { \
   public:                        \
    DESCRIBE(Name, (IModifier))   \
  };

// --- the launcher and its player

BOOST(BoostHealingFactor)

class GainLifeSteal : public IModifier {
 public:
  float Factor = 0;
  DESCRIBE(GainLifeSteal, (IModifier), Factor)
};

// The value is the chance that it heals, each time its event happens.
class IHealOnEvent : public IStackableModifier {
 public:
  float factor = 0;
  virtual GameplayEvent Event() const = 0;
  DESCRIBE(IHealOnEvent, (IStackableModifier), factor)
};
class HealOnCharacterThrow : public ICharacterModifier {
 public:
  float Factor = 0;
  DESCRIBE(HealOnCharacterThrow, (ICharacterModifier), Factor)
};

// The same for stunning enemies.
struct StunEnemyParameters {
  int EnemyCount = 0, DurationTurns = 0;
  DESCRIBE(StunEnemyParameters, (), EnemyCount, DurationTurns)
};
class IStunOnEvent : public IStackableModifier {
 public:
  StunEnemyParameters stunParameters;
  virtual GameplayEvent Event() const = 0;
  DESCRIBE(IStunOnEvent, (IStackableModifier), stunParameters)
};

#define ON_EVENT(Name, Base, When)                                       \
  class Name : public Base {                                             \
   public:                                                               \
    GameplayEvent Event() const override { return GameplayEvent::When; } \
    DESCRIBE(Name, (Base))                                               \
  };
ON_EVENT(HealOnRoomStart, IHealOnEvent, RoomStart)
ON_EVENT(HealOnThrow, IHealOnEvent, Throw)
ON_EVENT(HealOnCardDraw, IHealOnEvent, CardDraw)
ON_EVENT(StunOnRoomStart, IStunOnEvent, RoomStart)
ON_EVENT(StunOnThrow, IStunOnEvent, Throw)
ON_EVENT(StunOnCardDraw, IStunOnEvent, CardDraw)

// --- rooms

SWITCH(RoomHasWind)
SWITCH(RoomIgnoresFirstAttack)
class InstaKillBalloons : public IModifier {
 public:
  float Delay = 0.5f;
  DESCRIBE(InstaKillBalloons, (IModifier), Delay)
};

// --- projectiles

BOOST(BoostProjectileCount)
class GainExplosiveProjectiles : public IModifier {
 public:
  Commons::ExplosionParameters ExplosionParameters;
  DESCRIBE(GainExplosiveProjectiles, (IModifier), ExplosionParameters)
};

// --- how heroes fly and what their abilities reach

BOOST(BoostFiringVelocity)
BOOST(BoostAbilityDuration)
BOOST(BoostAbilityRange)

class GainExplosionShockwave : public IModifier {
 public:
  float Duration = 0, ImpulseMultiplier = 0, BonusRadiusMultiplier = 0;
  EffectName Vfx;
  DESCRIBE(GainExplosionShockwave, (IModifier), Duration, ImpulseMultiplier, BonusRadiusMultiplier, Vfx)
};
class ExplodeOnImpactCharacter : public ICharacterModifier {
 public:
  float ImpulseRadius = 0, ImpulseAmount = 0, DamageRadius = 0, DamageAmount = 0;
  EffectName VfxKey;
  DESCRIBE(ExplodeOnImpactCharacter, (ICharacterModifier), ImpulseRadius, ImpulseAmount, DamageRadius, DamageAmount,
           VfxKey)
};

// --- enemies

class InstaKillEnemies : public IModifier {
 public:
  float Delay = 0.5f;
  int Count = 0;
  Commons::ExplosionParameters ExplosionParameters;
  DESCRIBE(InstaKillEnemies, (IModifier), Delay, Count, ExplosionParameters)
};

// --- kinds that nothing in the game acts on: a skill that grants only these does nothing

BOOST(BoostAimLineDistance)
BOOST(BoostBossDamage)
BOOST(BoostBounce)
BOOST(BoostMass)
BOOST(BoostProjectileDamage)
BOOST(BoostScale)
BOOST(BoostXpGain)
BOOST(DelayEnemyTurn)
SWITCH(GainAutoFire)
SWITCH(GainGuidedProjectiles)
SWITCH(SlowMotionOnShoot)

class IBoostMaterialXpGain : public IStackableModifier {
 public:
  virtual Commons::BlockMaterial BlockMaterial() const = 0;
  DESCRIBE(IBoostMaterialXpGain, (IStackableModifier))
};
#define BOOST_MATERIAL(Name, Material)                                                        \
  class Name : public IBoostMaterialXpGain {                                                  \
   public:                                                                                    \
    Commons::BlockMaterial BlockMaterial() const override { return BlockMaterial::Material; } \
    DESCRIBE(Name, (IBoostMaterialXpGain))                                                    \
  };
BOOST_MATERIAL(BoostCardboardXpGain, Cardboard)
BOOST_MATERIAL(BoostWoodXpGain, Wood)
BOOST_MATERIAL(BoostStoneXpGain, Stone)
BOOST_MATERIAL(BoostIceXpGain, Ice)

class BoostXpGainOnLowHealth : public IModifier {
 public:
  float BoostPercentage = 1, HealthThreshold = 0.2f;
  DESCRIBE(BoostXpGainOnLowHealth, (IModifier), BoostPercentage, HealthThreshold)
};
class PreventEnemySpawn : public IModifier {
 public:
  float ChanceToPreventSpawn = 0.5f;
  std::vector<EnemyType> BlockedSizes;
  DESCRIBE(PreventEnemySpawn, (IModifier), ChanceToPreventSpawn, BlockedSizes)
};

#undef BOOST
#undef SWITCH
#undef BOOST_MATERIAL
#undef ON_EVENT

}  // namespace Talvero::Ottrel::Commons::inline Modifiers
