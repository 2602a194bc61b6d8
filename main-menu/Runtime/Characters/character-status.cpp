#include "main-menu/Runtime/Characters/character-status.h"

#include "engine/scene/animation.h"
#include "game-commons/Runtime/Analytics/hero-names.h"
#include "game-commons/Runtime/Skills/rarity-tag.h"
#include "game-commons/Runtime/Stats/stat-ids.h"
#include "game-commons/currency-formatter.h"

namespace Talvero::Ottrel::MainMenu {

static constexpr float figureSize = 560;
static constexpr float secondsToLand = 0.34f, secondsToLook = 0.7f, secondsToSend = 0.6f;  // of a new star

// --- one page

void CharacterStatusPresenter::Prepare() {
  const CharacterConfiguration& hero = Hero();
  name->text = hero.characterName;
  description->text = hero.description;
  blueprintIcon->sprite = icons->LoadSprite(hero.upgradeCurrency);
  shardIcon->sprite = icons->LoadSprite(hero.shardCurrency);
  SetRarity(*view->object, hero.rarity);
  info->clicked.Add(*this, [this] { previews->ShowAsync(context->CharacterId); });
  levelUp->clicked.Add(*this, [this] { LevelUp(); });
  starUp->clicked.Add(*this, [this] { StarUp(); });
  night->clicked.Add(*this, [this] { isSkipped = true; });
  balances->PlayerResourceUpdated.Add(*this, [this](auto&) {
    if (isSeen && !isCelebrating) Refresh();
  });
  SetSeen(false);
}

void CharacterStatusPresenter::SetSeen(bool seen) {
  if (std::exchange(isSeen, seen) == seen) return;
  stage->SetActive(seen);
  growing->SetActive(seen);
  if (!seen) return;
  if (figure->Children().empty()) ShowHero();
  Refresh(true);
}

// Itself, and the small scene that tells what it can do.
void CharacterStatusPresenter::ShowHero() {
  const CharacterConfiguration& hero = Hero();
  SceneObject& body = StandAt(*figure, hero, figureSize);
  const bool locked = Record().ConfirmedStars == 0;
  lock->SetActive(locked);
  if (locked)
    for (const Ref<Renderer>& part : body.GetAllInChildren<Renderer>(Inactive::Include))
      part->color = CharacterRenderData::Shadow;
  info->object->SetActive(static_cast<bool>(hero.introVideo));
  if (!hero.introVideo) return;
  SceneObject& power = Clone(*hero.introVideo.Get().Child("Stage"), &*scene);
  portraits->GetRenderData(hero.id).ShowIn(*power.Child("Hero")->Get<TextureImage>());
}

void CharacterStatusPresenter::Refresh(bool instantly) {
  const PlayerCharacter& hero = Record();
  const bool isLocked = hero.ConfirmedStars == 0;
  reached->text = isLocked ? "Locked" : fmt::format("Level {}", hero.Level + 1);
  stars->SetStars(hero.ConfirmedStars, upgrades->MaxStars());
  level->SetActive(!isLocked);
  star->SetActive(!isLocked);
  unlocking->SetActive(isLocked);
  if (isLocked) return RefreshUnlocking(hero);
  RefreshLevel(hero, instantly);
  RefreshStar(hero);
}

void CharacterStatusPresenter::RefreshUnlocking(const PlayerCharacter& hero) {
  const ShardProgress way = costs->GetCost(Hero().rarity, hero.ConfirmedStars, ShardsOf(*tokens, hero.Id));
  const int missing = std::max(way.tokensInLevel - way.remainder, 0);
  missingIcon->sprite = icons->LoadSprite(Hero().shardCurrency);
  missingShards->text = fmt::format("{} more {} and {} joins you! They lie in hero packs.", missing,
                                    missing == 1 ? "shard" : "shards", Hero().characterName);
  found->SetProgress(way.remainder, way.tokensInLevel);
}

static constexpr Color enough{0.29f, 0.21f, 0.38f, 1}, missing{0.88f, 0.2f, 0.3f, 1};

// What there is of what is needed.
static void ShowNeed(Text& text, int have, int need) {
  text.text = fmt::format("{}/{}", FormatShortAmount(have), FormatShortAmount(need));
  text.color = have >= need ? enough : missing;
}

void CharacterStatusPresenter::RefreshLevel(const PlayerCharacter& hero, bool instantly) {
  const CharacterStats& stats = heroes->GetStats(hero.Id);
  attackNow->SetValue(static_cast<float>(stats.TotalAttack), instantly);
  healthNow->SetValue(static_cast<float>(stats.TotalHealth), instantly);
  levelUp->interactable = availability->CanAffordLevel(hero.Id);
  const CharacterLevelUpgradeConfiguration* row = upgrades->NextLevel(hero);
  levelTitle->text = row ? fmt::format("Level {}", row->Level + 1) : "Top level";
  levelUp->object->SetActive(row);
  levelNeeds->SetActive(row);
  levelDone->SetActive(!row);
  levelAttack->object->SetActive(row);
  levelHealth->object->SetActive(row);
  if (!row) return;
  const CharacterStarUpgradeConfiguration& factors = upgrades->StarOf(hero);
  // The difference of two rounded totals, so that the sum is right.
  const auto gain = [&](int base, int boost, float factor, int total) {
    return "+" + FormatShortAmount(RoundToInt((1 + factor) * static_cast<float>(base + boost)) - total);
  };
  levelAttack->text = gain(stats.BaseAttack, row->AttackBoost, factors.AttackBoost, stats.TotalAttack);
  levelHealth->text = gain(stats.BaseHealth, row->HealthBoost, factors.HealthBoost, stats.TotalHealth);
  ShowNeed(*gold, balances->GetAdjustedResourceAmount(resources->goldResourceId), row->GoldCost);
  ShowNeed(*blueprints, balances->GetAdjustedResourceAmount(Hero().upgradeCurrency), row->BlueprintCost);
}

void CharacterStatusPresenter::RefreshStar(const PlayerCharacter& hero) {
  const bool atTop = hero.ConfirmedStars >= upgrades->MaxStars();
  const auto percent = [](float boost) { return fmt::format("+{}%", RoundToInt(boost * 100)); };
  const CharacterStarUpgradeConfiguration& now = upgrades->StarOf(hero);
  starAttackNow->text = percent(now.AttackBoost);
  starHealthNow->text = percent(now.HealthBoost);
  starUp->interactable = availability->CanAffordStar(hero.Id);
  starTitle->text = atTop ? "All stars" : fmt::format("Star {}", hero.ConfirmedStars + 1);
  starUp->object->SetActive(!atTop);
  starNeeds->SetActive(!atTop);
  starDone->SetActive(atTop);
  for (const Ref<Text>& gain : {Ref<Text>(starAttack), Ref<Text>(starHealth)}) {
    gain->object->SetActive(!atTop);
    gain->object->Parent()->Child("Arrow")->SetActive(!atTop);
  }
  if (atTop) return;
  const CharacterStarUpgradeConfiguration& row = upgrades->StarLevels.at(hero.ConfirmedStars + 1);
  starAttack->text = percent(row.AttackBoost);
  starHealth->text = percent(row.HealthBoost);
  const ShardProgress way = costs->GetCost(Hero().rarity, hero.ConfirmedStars, ShardsOf(*tokens, hero.Id));
  ShowNeed(*shards, way.remainder, way.tokensInLevel);
  const bool isReached = hero.Level + 1 >= row.LevelRequired;
  neededLevel->text = fmt::format("Level {}", row.LevelRequired);
  neededLevel->color = isReached ? enough : missing;
  levelReached->SetActive(isReached);
  levelMissing->SetActive(!isReached);
}

void CharacterStatusPresenter::LevelUp() {
  const CharacterStats before = heroes->GetStats(context->CharacterId);
  const CharacterStats* now = controller->PurchaseCharacterLevel(context->CharacterId);
  if (!now) return;
  Refresh();
  view->Play("LevelUp");
  feedbacks->PlayFeedback("launcher_stronger");
  Cheer();
  SendStrength(now->TotalAttack - before.TotalAttack, *newAttack, now->TotalHealth - before.TotalHealth, *newHealth);
}

Pause CharacterStatusPresenter::Moment(float seconds) const {
  const double end = Time::UnscaledNow() + seconds;
  return Until([this, end] { return isSkipped || !view || Time::UnscaledNow() >= end; });
}

// The hero steps into the middle, the star falls into its place, and everybody may look at it for a moment.
Task<> CharacterStatusPresenter::StarUp() {
  if (isCelebrating) co_return;
  const CharacterStats before = heroes->GetStats(context->CharacterId);
  const CharacterStats* now = controller->PurchaseCharacterStar(context->CharacterId);
  if (!now) co_return;
  const int attack = now->TotalAttack - before.TotalAttack, health = now->TotalHealth - before.TotalHealth;
  gainedAttack->text = fmt::format("+{}", attack);
  gainedHealth->text = fmt::format("+{}", health);
  isCelebrating = true;
  isSkipped = false;
  Celebrating.Raise(true);
  co_await view->Play("StarUpEntry");
  stars->PlayStarUpgrade(Record().ConfirmedStars - 1);
  co_await Moment(secondsToLand);
  if (!view) co_return;
  Cheer();
  co_await Moment(secondsToLook);
  if (!view) co_return;
  SendStrength(attack, *gainedAttack->object, health, *gainedHealth->object);
  co_await Moment(secondsToSend);
  if (!view) co_return;
  Refresh();
  co_await view->Play("StarUpExit");
  isCelebrating = false;
  Celebrating.Raise(false);
}

void CharacterStatusPresenter::Cheer() { figure->GetInChildren<Animator>()->Trigger("LevelUp"); }

void CharacterStatusPresenter::SendStrength(int attack, SceneObject& fromAttack, int health, SceneObject& fromHealth) {
  const auto send = [this](std::string_view stat, int amount, const SceneObject& from) {
    const std::shared_ptr<StatWidgetHandler> shown = widgets;
    emissions->EmitAsync(std::string(stat), amount, from.Position(), [shown, stat] { shown->Refresh(stat); });
  };
  send(StatIds::ATTACK_POWER, attack, fromAttack);
  send(StatIds::MAX_HEALTH, health, fromHealth);
}

PRESENTER(CharacterStatusPresenter, "hero-status-page")

// --- all of them

void CharacterStatusScreenPresenter::Prepare() {
  purses->AddRequest(*this, {resources->goldResourceId});
  previous->clicked.Add(*this, [this] { Turn(-1); });
  next->clicked.Add(*this, [this] { Turn(1); });
  home->object->SetActive(static_cast<bool>(context->GoHome));
  home->clicked.Add(*this, [this] {
    context->GoHome();
    Hide();
  });
  for (const std::string& id : context->Characters) {
    pages.push_back(ui->Create<CharacterStatusPresenter>(&*all, CharacterStatusContext{id}));
    pages.back()->Celebrating.Add(*this, [this](bool on) {
      isCelebrating = on;
      scroll->interactable = !on;
    });
  }
}

// What was still on its way counts in the menu.
void CharacterStatusScreenPresenter::OnClosed() {
  for (const auto stat : {StatIds::ATTACK_POWER, StatIds::MAX_HEALTH}) widgets->Refresh(stat);
}

// Pages have their places once they are on the screen.
Task<> CharacterStatusScreenPresenter::Show() {
  const Task<> shown = view->Show();
  scroll->JumpToPage(context->SelectionIndex);
  Tick();
  return shown;
}

// While one page makes room for the next, both are seen.
void CharacterStatusScreenPresenter::Tick() {
  const float place = scroll->Normalized().x * static_cast<float>(pages.size() - 1);
  for (size_t i = 0; i < pages.size(); ++i) pages[i]->SetSeen(std::abs(static_cast<float>(i) - place) < 0.99f);
  const int nearest = RoundToInt(place);
  const bool rests = std::abs(static_cast<float>(nearest) - place) < 0.01f;
  turning->SetActive(rests && !isCelebrating);
  if (rests && nearest != index) RestOn(nearest);
}

void CharacterStatusScreenPresenter::Turn(int step) {
  if (!scroll->InTransition()) scroll->ScrollToPage(index + step);
}

void CharacterStatusScreenPresenter::RestOn(int page) {
  index = page;
  previous->object->SetActive(index > 0);
  next->object->SetActive(index + 1 < static_cast<int>(pages.size()));
  news->Tell(ScreenPresented{fmt::format("hero_{}_screen", HeroAnalyticsName(context->Characters.at(index)))});
}

Task<> CharacterUpgradeScreenRequester::ShowUpgradeScreenAsync(std::string characterId, std::function<void()> goHome) {
  CharacterSelectionContext selection{.GoHome = std::move(goHome)};
  for (const auto& hero : heroes->GetSorted()) {
    if (hero->Id == characterId) selection.SelectionIndex = static_cast<int>(selection.Characters.size());
    selection.Characters.push_back(hero->Id);
  }
  return ui->CreateOverlay<CharacterStatusScreenPresenter>(selection)->WaitForCloseAsync();
}

PRESENTER(CharacterStatusScreenPresenter, "hero-status", ScreenPresented{"hero_upgrades"})

}  // namespace Talvero::Ottrel::MainMenu
