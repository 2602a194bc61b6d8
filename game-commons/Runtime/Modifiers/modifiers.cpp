#include "game-commons/Runtime/Modifiers/modifiers.h"

#include <fmt/core.h>

namespace Talvero::Ottrel::Commons::inline Modifiers {

std::string IModifier::GetDescription() const { return std::string(SimpleName(TypeOf(*this))); }
bool IModifier::IsEqual(const IModifier& other) const { return typeid(other) == typeid(*this); }

bool ICharacterModifier::IsEqual(const IModifier& other) const {
  return IModifier::IsEqual(other) && static_cast<const ICharacterModifier&>(other).Character == Character;
}

std::string IStackableModifier::GetDescription() const {
  return fmt::format("{} (Value: {})", IModifier::GetDescription(), Value);
}

std::shared_ptr<IStackableModifier> IStackableModifier::Stack(const IModifier& modifier) const {
  const Type& type = TypeOf(*this);
  if (typeid(modifier) != typeid(*this))
    throw std::invalid_argument(
        fmt::format("Cannot stack modifier of type {} with {}", SimpleName(TypeOf(modifier)), SimpleName(type)));
  auto both = std::shared_ptr<IStackableModifier>(dynamic_cast<IStackableModifier*>(Create(type).release()));
  Copy(type, dynamic_cast<void*>(both.get()), dynamic_cast<const void*>(this));
  both->Value += static_cast<const IStackableModifier&>(modifier).Value;
  return both;
}

REGISTER(IModifier)
REGISTER(ICharacterModifier)
REGISTER(IStackableModifier)
REGISTER(BoostAbilityDuration)
REGISTER(BoostAbilityRange)
REGISTER(BoostAimLineDistance)
REGISTER(BoostBossDamage)
REGISTER(BoostBounce)
REGISTER(BoostCardboardXpGain)
REGISTER(BoostFiringVelocity)
REGISTER(BoostHealingFactor)
REGISTER(BoostIceXpGain)
REGISTER(BoostMass)
REGISTER(BoostProjectileCount)
REGISTER(BoostProjectileDamage)
REGISTER(BoostScale)
REGISTER(BoostStoneXpGain)
REGISTER(BoostWoodXpGain)
REGISTER(BoostXpGain)
REGISTER(BoostXpGainOnLowHealth)
REGISTER(DelayEnemyTurn)
REGISTER(ExplodeOnImpactCharacter)
REGISTER(GainAutoFire)
REGISTER(GainExplosionShockwave)
REGISTER(GainExplosiveProjectiles)
REGISTER(GainGuidedProjectiles)
REGISTER(GainLifeSteal)
REGISTER(HealOnCardDraw)
REGISTER(HealOnCharacterThrow)
REGISTER(HealOnRoomStart)
REGISTER(HealOnThrow)
REGISTER(IBoostMaterialXpGain)
REGISTER(IHealOnEvent)
REGISTER(IStunOnEvent)
REGISTER(InstaKillBalloons)
REGISTER(InstaKillEnemies)
REGISTER(PreventEnemySpawn)
REGISTER(RoomHasWind)
REGISTER(RoomIgnoresFirstAttack)
REGISTER(SlowMotionOnShoot)
REGISTER(StunEnemyParameters)
REGISTER(StunOnCardDraw)
REGISTER(StunOnRoomStart)
REGISTER(StunOnThrow)

}  // namespace Talvero::Ottrel::Commons::inline Modifiers
