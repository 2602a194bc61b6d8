#include "game-commons/Runtime/Characters/character-controller.h"

#include "game-commons/Runtime/Analytics/hero-names.h"
#include "game-commons/Runtime/Stats/stat-ids.h"

namespace Talvero::Ottrel::Commons::inline Characters {

void CharacterController::Initialize() {
  for (const auto& hero : catalogue->characters)
    if (shards->CanUnlock(hero->rarity, ShardsOf(*tokens, hero->id))) UnlockCharacter(hero->id);
}

const CharacterStats* CharacterController::PurchaseCharacterLevel(const std::string& characterId) {
  if (!availability->CanAffordLevel(characterId)) return nullptr;
  const auto hero = characters->Get(characterId);
  const CharacterLevelUpgradeConfiguration& next = *upgrades->NextLevel(*hero);
  hero->Level = next.Level;
  characters->Update(hero);

  const PlayerResourceHandler::Options payment{
      .changeContext = ResourceChangeContext{.Source = "hero_level_" + HeroAnalyticsName(characterId)}};
  balances->Update(resources->goldResourceId, -next.GoldCost, payment);
  const std::string& currency = catalogue->TryGetCharacter(characterId)->upgradeCurrency;
  balances->Update(currency, -next.BlueprintCost, payment);

  SendStats(next.AttackBoost, next.HealthBoost);
  news->Tell(HeroUpgraded{characterId, hero->Level, next.AttackBoost, next.HealthBoost, currency, next.BlueprintCost});
  const CharacterStats& stats = provider->GetStats(characterId);
  CharacterUpgraded.Raise(*hero, stats);
  return &stats;
}

const CharacterStats* CharacterController::PurchaseCharacterStar(const std::string& characterId) {
  if (!availability->CanAffordStar(characterId)) return nullptr;
  const auto hero = characters->Get(characterId);
  const StarGain gain = Ascend(hero, hero->ConfirmedStars + 1);
  news->Tell(HeroAscended{characterId, hero->ConfirmedStars, gain.attack, gain.health});
  return &gain.stats;
}

const CharacterStats* CharacterController::UnlockCharacter(const std::string& characterId) {
  const auto hero = characters->Get(characterId);
  if (!hero || hero->ConfirmedStars > 0) return nullptr;
  hero->ConfirmedStars = 1;
  const StarGain gain = Ascend(hero, 1);
  news->Tell(HeroUnlocked{characterId});
  return &gain.stats;
}

CharacterController::StarGain CharacterController::Ascend(const std::shared_ptr<PlayerCharacter>& hero, int stars) {
  const auto &before = upgrades->StarLevels.at(hero->ConfirmedStars), &after = upgrades->StarLevels.at(stars);
  hero->ConfirmedStars = stars;
  characters->Update(hero);
  const CharacterStats& stats = provider->GetStats(hero->Id);
  const auto change = [](float from, float to, int base) {
    return RoundToInt((to + 1) * static_cast<float>(base) - (from + 1) * static_cast<float>(base));
  };
  const StarGain gain{stats, change(before.AttackBoost, after.AttackBoost, stats.BaseAttack),
                      change(before.HealthBoost, after.HealthBoost, stats.BaseHealth)};
  SendStats(gain.attack, gain.health);
  CharacterUpgraded.Raise(*hero, stats);
  return gain;
}

void CharacterController::SendStats(int attack, int health) {
  statChanges->Send(IntStatModifier(StatIds::ATTACK_POWER, attack));
  statChanges->Send(IntStatModifier(StatIds::MAX_HEALTH, health));
}

}  // namespace Talvero::Ottrel::Commons::inline Characters
