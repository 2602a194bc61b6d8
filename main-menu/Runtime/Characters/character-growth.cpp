#include "main-menu/Runtime/Characters/character-growth.h"

#include "game-commons/currency-formatter.h"

namespace Talvero::Ottrel::MainMenu {

static constexpr Color enough{0.29f, 0.21f, 0.38f, 1}, missing{0.88f, 0.2f, 0.3f, 1};

// What there is of what is needed.
static void ShowNeed(Text& text, int have, int need) {
  text.text = fmt::format("{}/{}", FormatShortAmount(have), FormatShortAmount(need));
  text.color = have >= need ? enough : missing;
}

void NextLevelPanel::Refresh(const PlayerCharacter& hero, bool instantly) {
  panel->SetActive(hero.ConfirmedStars > 0);
  if (hero.ConfirmedStars == 0) return;
  const CharacterStats& stats = heroes->GetStats(hero.Id);
  attackNow->SetValue(static_cast<float>(stats.TotalAttack), instantly);
  healthNow->SetValue(static_cast<float>(stats.TotalHealth), instantly);
  const CharacterLevelUpgradeConfiguration* next = upgrades->NextLevel(hero);
  title->text = next ? fmt::format("Level {}", next->Level + 1) : "Top level";
  buy->interactable = availability->CanAffordLevel(hero.Id);
  buy->object->SetActive(next);
  needs->SetActive(next);
  done->SetActive(!next);
  attackGain->object->SetActive(next);
  healthGain->object->SetActive(next);
  if (!next) return;
  ShowGain(stats, *next, hero);
  const std::string& blueprint = characters->TryGetCharacter(hero.Id)->upgradeCurrency;
  blueprintIcon->sprite = icons->LoadSprite(blueprint);
  ShowNeed(*gold, balances->GetAdjustedResourceAmount(resources->goldResourceId), next->GoldCost);
  ShowNeed(*blueprints, balances->GetAdjustedResourceAmount(blueprint), next->BlueprintCost);
}

// The difference of two rounded totals, so that the sum is right.
void NextLevelPanel::ShowGain(const CharacterStats& now, const CharacterLevelUpgradeConfiguration& next,
                              const PlayerCharacter& hero) {
  const auto gain = [](int base, float boost, int total) {
    return "+" + FormatShortAmount(RoundToInt((1 + boost) * static_cast<float>(base)) - total);
  };
  const CharacterStarUpgradeConfiguration& star = upgrades->StarOf(hero);
  attackGain->text = gain(now.BaseAttack + next.AttackBoost, star.AttackBoost, now.TotalAttack);
  healthGain->text = gain(now.BaseHealth + next.HealthBoost, star.HealthBoost, now.TotalHealth);
}

void NextStarPanel::Refresh(const PlayerCharacter& hero) {
  panel->SetActive(hero.ConfirmedStars > 0);
  if (hero.ConfirmedStars == 0) return;
  const auto percent = [](float boost) { return fmt::format("+{}%", RoundToInt(boost * 100)); };
  const CharacterStarUpgradeConfiguration& now = upgrades->StarOf(hero);
  attackNow->text = percent(now.AttackBoost);
  healthNow->text = percent(now.HealthBoost);
  const bool atTop = hero.ConfirmedStars >= upgrades->MaxStars();
  title->text = atTop ? "All stars" : fmt::format("Star {}", hero.ConfirmedStars + 1);
  buy->interactable = availability->CanAffordStar(hero.Id);
  buy->object->SetActive(!atTop);
  needs->SetActive(!atTop);
  done->SetActive(atTop);
  for (const Ref<Text>& next : {Ref<Text>(attackNext), Ref<Text>(healthNext)}) {
    next->object->SetActive(!atTop);
    next->object->Parent()->Child("Arrow")->SetActive(!atTop);
  }
  if (atTop) return;
  const CharacterStarUpgradeConfiguration& next = upgrades->StarLevels.at(hero.ConfirmedStars + 1);
  attackNext->text = percent(next.AttackBoost);
  healthNext->text = percent(next.HealthBoost);
  const ShardProgress way = heroes->GetShardProgress(hero.Id);
  shardIcon->sprite = icons->LoadSprite(characters->TryGetCharacter(hero.Id)->shardCurrency);
  ShowNeed(*shards, way.remainder, way.tokensInLevel);
  const bool isReached = hero.Level + 1 >= next.LevelRequired;
  level->text = fmt::format("Level {}", next.LevelRequired);
  level->color = isReached ? enough : missing;
  levelReached->SetActive(isReached);
  levelMissing->SetActive(!isReached);
}

void UnlockingPanel::Refresh(const PlayerCharacter& hero) {
  panel->SetActive(hero.ConfirmedStars == 0);
  if (hero.ConfirmedStars > 0) return;
  const CharacterConfiguration& known = *characters->TryGetCharacter(hero.Id);
  const ShardProgress way = heroes->GetShardProgress(hero.Id);
  const int more = std::max(way.tokensInLevel - way.remainder, 0);
  icon->sprite = icons->LoadSprite(known.shardCurrency);
  words->text = fmt::format("{} more {} and {} joins you! They lie in hero packs.", more,
                            more == 1 ? "shard" : "shards", known.characterName);
  found->SetProgress(way.remainder, way.tokensInLevel);
}

}  // namespace Talvero::Ottrel::MainMenu
