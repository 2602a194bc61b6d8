#include "main-menu/Runtime/Characters/character-status.h"

namespace Talvero::Ottrel::MainMenu {

void CharacterStatusScreenPresenter::Prepare() {
  purses->AddRequest(*this, {resources->goldResourceId});
  previous->clicked.Add(*this, [this] { Turn(-1); });
  next->clicked.Add(*this, [this] { Turn(1); });
  info->clicked.Add(*this, [this] { previews->ShowAsync(Hero().id); });
  levelUp->clicked.Add(*this, [this] { LevelUp(); });
  starUp->clicked.Add(*this, [this] { StarUp(); });
  balances->PlayerResourceUpdated().Add(*this, [this](auto&) { Refresh(); });
  ShowHero();
}

void CharacterStatusScreenPresenter::Turn(int step) {
  index = std::clamp(index + step, 0, static_cast<int>(context->Characters.size()) - 1);
  ShowHero();
}

void CharacterStatusScreenPresenter::ShowHero() {
  const CharacterConfiguration& hero = Hero();
  title->text = hero.characterName;
  description->text = hero.description;
  blueprintIcon->sprite = icons->LoadSprite(hero.upgradeCurrency);
  shardIcon->sprite = icons->LoadSprite(hero.shardCurrency);
  previous->object->SetActive(index > 0);
  next->object->SetActive(index + 1 < static_cast<int>(context->Characters.size()));
  DestroyChildren(*place);
  card = ui->Create<CharacterCollectionCardPresenter>(&*place, CollectionCardContext{hero.id, false});
  Refresh();
}

void CharacterStatusScreenPresenter::Refresh() {
  const PlayerCharacter& hero = *records->Get(Hero().id);
  RefreshLevel(hero);
  RefreshStar(hero);
  card->Refresh();
}

// What there is of what is needed.
static void ShowNeed(Text& text, int have, int need) {
  text.text = fmt::format("{}/{}", have, need);
  text.color = have >= need ? Color{0.29f, 0.21f, 0.38f, 1} : Color{0.88f, 0.2f, 0.3f, 1};
}

void CharacterStatusScreenPresenter::RefreshLevel(const PlayerCharacter& hero) {
  const bool locked = hero.ConfirmedStars == 0;
  levelUp->interactable = !locked && availability->CanAffordLevel(hero.Id);
  const CharacterLevelUpgradeConfiguration* row = upgrades->NextLevel(hero);
  levelTitle->text = row ? fmt::format("Level {}", row->Level + 1) : "Top level";
  levelUp->object->SetActive(row);
  if (!row) return;
  const CharacterStarUpgradeConfiguration& star = upgrades->StarLevels.at(hero.ConfirmedStars);
  const auto bonus = [&](int boost, float factor) {
    return fmt::format("+{}", locked ? 0 : RoundToInt((1 + factor) * static_cast<float>(boost)));
  };
  levelAttack->text = bonus(row->AttackBoost, star.AttackBoost);
  levelHealth->text = bonus(row->HealthBoost, star.HealthBoost);
  ShowNeed(*gold, balances->GetAdjustedResourceAmount(resources->goldResourceId), row->GoldCost);
  ShowNeed(*blueprints, balances->GetAdjustedResourceAmount(Hero().upgradeCurrency), row->BlueprintCost);
}

void CharacterStatusScreenPresenter::RefreshStar(const PlayerCharacter& hero) {
  const bool atTop = hero.ConfirmedStars >= upgrades->MaxStars();
  starUp->interactable = hero.ConfirmedStars > 0 && availability->CanAffordStar(hero.Id);
  starTitle->text = atTop ? "All stars" : fmt::format("Star {}", hero.ConfirmedStars + 1);
  starUp->object->SetActive(!atTop);
  if (atTop) return;
  const CharacterStarUpgradeConfiguration& row = upgrades->StarLevels.at(hero.ConfirmedStars + 1);
  starAttack->text = fmt::format("+{}%", RoundToInt(row.AttackBoost * 100));
  starHealth->text = fmt::format("+{}%", RoundToInt(row.HealthBoost * 100));
  const ShardProgress way = costs->GetCost(Hero().rarity, hero.ConfirmedStars, ShardsOf(*tokens, hero.Id));
  ShowNeed(*shards, way.remainder, way.tokensInLevel);
  ShowNeed(*neededLevel, hero.Level + 1, row.LevelRequired);
}

void CharacterStatusScreenPresenter::LevelUp() {
  const CharacterStats before = heroes->GetStats(Hero().id);
  if (const CharacterStats* now = controller->PurchaseCharacterLevel(Hero().id))
    Celebrate(before, *now, *levelAttack->object, *levelHealth->object);
}

void CharacterStatusScreenPresenter::StarUp() {
  const CharacterStats before = heroes->GetStats(Hero().id);
  const CharacterStats* now = controller->PurchaseCharacterStar(Hero().id);
  if (!now) return;
  Celebrate(before, *now, *starAttack->object, *starHealth->object);
  card->PlayStarUpgrade();
}

void CharacterStatusScreenPresenter::Celebrate(const CharacterStats& before, const CharacterStats& now,
                                               SceneObject& attack, SceneObject& health) {
  Refresh();
  portraits->Play(Hero().id, "LevelUp");
  feedbacks->PlayFeedback("launcher_stronger");
  burst->SetActive(false);
  burst->SetActive(true);
  popTexts->Show(fmt::format("+{}", now.TotalAttack - before.TotalAttack), attack, {0, -40});
  popTexts->Show(fmt::format("+{}", now.TotalHealth - before.TotalHealth), health, {0, -40});
}

Task<> CharacterUpgradeScreenRequester::ShowUpgradeScreenAsync(std::string characterId) {
  CharacterSelectionContext selection;
  for (const auto& hero : heroes->GetSorted()) {
    if (hero->Id == characterId) selection.SelectionIndex = static_cast<int>(selection.Characters.size());
    selection.Characters.push_back(hero->Id);
  }
  return overlays
      ->CreateOverlay<CharacterStatusScreenPresenter>(Metagame::Commons::OverlayConstants::CharacterStatusScreen,
                                                      selection)
      ->WaitForCloseAsync();
}

PRESENTER(CharacterStatusScreenPresenter, "hero-status")

}  // namespace Talvero::Ottrel::MainMenu
