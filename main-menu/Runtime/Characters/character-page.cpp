#include "main-menu/Runtime/Characters/character-page.h"

#include "engine/scene/animation.h"
#include "game-commons/Runtime/Skills/rarity-tag.h"
#include "game-commons/Runtime/Stats/stat-ids.h"

namespace Talvero::Ottrel::MainMenu {

static constexpr float figureSize = 560;
static constexpr float secondsToLand = 0.34f, secondsToLook = 0.7f, secondsToSend = 0.6f;  // of a new star

void CharacterStatusPresenter::Prepare() {
  const CharacterConfiguration& hero = Hero();
  name->text = hero.characterName;
  description->text = hero.description;
  SetRarity(*view->object, hero.rarity);
  info->clicked.Add(*this, [this] { previews->ShowAsync(context->CharacterId); });
  nextLevel.buy->clicked.Add(*this, [this] { LevelUp(); });
  nextStar.buy->clicked.Add(*this, [this] { StarUp(); });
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
  reached->text = hero.ConfirmedStars == 0 ? "Locked" : fmt::format("Level {}", hero.Level + 1);
  stars->SetStars(hero.ConfirmedStars, upgrades->MaxStars());
  nextLevel.Refresh(hero, instantly);
  nextStar.Refresh(hero);
  unlocking.Refresh(hero);
}

// --- buying

void CharacterStatusPresenter::LevelUp() {
  const CharacterStats before = heroes->GetStats(context->CharacterId);
  const CharacterStats* now = controller->PurchaseCharacterLevel(context->CharacterId);
  if (!now) return;
  features->RecordSeenFtue("hero_grown");
  Refresh();
  view->Play("LevelUp");
  feedbacks->PlayFeedback("launcher_stronger");
  Cheer();
  SendStrength(now->TotalAttack - before.TotalAttack, *newAttack, now->TotalHealth - before.TotalHealth, *newHealth);
}

// The hero steps into the middle, the star falls into its place, and stays in sight for a moment.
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

// Over at once when the player taps.
Pause CharacterStatusPresenter::Moment(float seconds) const {
  const double end = Time::UnscaledNow() + seconds;
  return Until([this, end] { return isSkipped || !view || Time::UnscaledNow() >= end; });
}

void CharacterStatusPresenter::Cheer() { figure->GetInChildren<Animator>()->Play("LevelUp"); }

void CharacterStatusPresenter::SendStrength(int attack, SceneObject& fromAttack, int health, SceneObject& fromHealth) {
  const auto send = [this](std::string_view stat, int amount, const SceneObject& from) {
    const std::shared_ptr<StatWidgetHandler> shown = widgets;
    emissions->EmitAsync(std::string(stat), amount, from.Position(), [shown, stat] { shown->Refresh(stat); });
  };
  send(StatIds::ATTACK_POWER, attack, fromAttack);
  send(StatIds::MAX_HEALTH, health, fromHealth);
}

PRESENTER(CharacterStatusPresenter, "hero-status-page")

}  // namespace Talvero::Ottrel::MainMenu
