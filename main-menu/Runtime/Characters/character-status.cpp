#include "main-menu/Runtime/Characters/character-status.h"

#include "commons/Runtime/News/news.h"
#include "engine/scene/animation.h"
#include "game-commons/Runtime/Analytics/hero-names.h"
#include "game-commons/Runtime/Characters/UI/character-preview.h"
#include "game-commons/Runtime/Characters/UI/star-display.h"
#include "game-commons/Runtime/Characters/character-controller.h"
#include "game-commons/Runtime/GachaPulls/UI/gacha-progress.h"
#include "game-commons/Runtime/Skills/rarity-tag.h"
#include "game-commons/Runtime/Stats/stat-ids.h"
#include "game-commons/Runtime/Stats/stat-widgets.h"
#include "game-commons/currency-formatter.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"
#include "ui/ramping.h"

namespace Talvero::Ottrel::MainMenu {

// --- one page

static constexpr float figureSize = 560;
static constexpr float secondsToLand = 0.34f, secondsToLook = 0.7f, secondsToSend = 0.6f;  // of a new star
static constexpr Color enough{0.29f, 0.21f, 0.38f, 1}, missing{0.88f, 0.2f, 0.3f, 1};

// What there is of what is needed.
static void ShowNeed(Text& text, int have, int need) {
  text.text = fmt::format("{}/{}", FormatShortAmount(have), FormatShortAmount(need));
  text.color = have >= need ? enough : missing;
}

struct CharacterStatusContext {
  std::string CharacterId;
};

class CharacterStatusPresenter final : public Presenter {
 public:
  void Prepare() override {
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

  // Only the page that is looked at moves and costs time.
  void SetSeen(bool seen) {
    if (std::exchange(isSeen, seen) == seen) return;
    stage->SetActive(seen);
    growing->SetActive(seen);
    if (!seen) return;
    if (figure->Children().empty()) ShowHero();
    Refresh(true);
  }
  Event<bool> Celebrating;  // a star has the window to itself, from true to false

 private:
  const CharacterConfiguration& Hero() const { return *characters->TryGetCharacter(context->CharacterId); }
  const PlayerCharacter& Record() const { return *records->Get(context->CharacterId); }
  // Itself, and the small scene that tells what it can do.
  void ShowHero() {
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

  // Numbers run to what they are now, or jump.
  void Refresh(bool instantly = false) {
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

  void RefreshLevel(const PlayerCharacter& hero, bool instantly) {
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

  void RefreshStar(const PlayerCharacter& hero) {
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

  void RefreshUnlocking(const PlayerCharacter& hero) {
    const ShardProgress way = costs->GetCost(Hero().rarity, hero.ConfirmedStars, ShardsOf(*tokens, hero.Id));
    const int missing = std::max(way.tokensInLevel - way.remainder, 0);
    missingIcon->sprite = icons->LoadSprite(Hero().shardCurrency);
    missingShards->text = fmt::format("{} more {} and {} joins you! They lie in hero packs.", missing,
                                      missing == 1 ? "shard" : "shards", Hero().characterName);
    found->SetProgress(way.remainder, way.tokensInLevel);
  }

  void LevelUp() {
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

  // The hero steps into the middle, the star falls into its place, and everybody may look at it for a moment.
  Task<> StarUp() {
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
  Pause Moment(float seconds) const {
    const double end = Time::UnscaledNow() + seconds;
    return Until([this, end] { return isSkipped || !view || Time::UnscaledNow() >= end; });
  }
  void Cheer() { figure->GetInChildren<Animator>()->Trigger("LevelUp"); }
  void SendStrength(int attack, SceneObject& fromAttack, int health, SceneObject& fromHealth) {
    const auto send = [this](std::string_view stat, int amount, const SceneObject& from) {
      const std::shared_ptr<StatWidgetHandler> shown = widgets;
      emissions->EmitAsync(std::string(stat), amount, from.Position(), [shown, stat] { shown->Refresh(stat); });
    };
    send(StatIds::ATTACK_POWER, attack, fromAttack);
    send(StatIds::MAX_HEALTH, health, fromHealth);
  }

  const Needs<CharacterStatusContext> context;
  bool isSeen = true, isCelebrating = false, isSkipped = false;

  Element<SceneObject> stage{"Hero"}, figure{"Hero/Figure"}, lock{"Hero/Lock"};
  Element<Text> name{"Hero/Name"}, reached{"Hero/Reached"};
  Element<StarDisplay> stars{"Hero/Stars"};
  Element<SceneObject> newAttack{"Hero/New attack"}, newHealth{"Hero/New health"};
  Element<Text> gainedAttack{"Gained/Attack/Amount"}, gainedHealth{"Gained/Health/Amount"};

  Element<Button> night{"Night"};  // behind a new star

  Element<SceneObject> growing{"Growing"}, scene{"Info/Scene"}, level{"Growing/Level"}, star{"Growing/Star"};
  Element<Text> description{"Description"};
  Element<Button> info{"Info"};

  Element<SceneObject> levelNeeds{"Level/Needs"}, levelDone{"Level/Done"};
  Element<Text> levelTitle{"Level/Heading"};
  Element<RampingText> attackNow{"Level/Attack/Now"}, healthNow{"Level/Health/Now"};
  Element<Text> levelAttack{"Level/Attack/Gain"}, levelHealth{"Level/Health/Gain"};
  Element<Text> gold{"Level/Gold/Amount"}, blueprints{"Level/Blueprints/Amount"};
  Element<Image> blueprintIcon{"Level/Blueprints/Icon"}, shardIcon{"Star/Shards/Icon"};
  Element<Button> levelUp{"Level/Buy"};

  Element<SceneObject> starNeeds{"Star/Needs"}, starDone{"Star/Done"};
  Element<Text> starTitle{"Star/Heading"}, starAttackNow{"Star/Attack/Now"}, starHealthNow{"Star/Health/Now"};
  Element<Text> starAttack{"Star/Attack/Gain"}, starHealth{"Star/Health/Gain"};
  Element<Text> shards{"Star/Shards/Amount"}, neededLevel{"Star/NeededLevel/Amount"};
  Element<SceneObject> levelMissing{"Star/NeededLevel/Icon"}, levelReached{"Star/NeededLevel/Reached"};
  Element<Button> starUp{"Star/Buy"};

  // In place of both, for one who can't be thrown yet.
  Element<SceneObject> unlocking{"Unlocking"};
  Element<Image> missingIcon{"Unlocking/Icon"};
  Element<Text> missingShards{"Unlocking/Words"};
  Element<GachaProgress> found{"Unlocking/Progress"};

  Needs<CharacterCollection> characters;
  Needs<PlayerCharacterProvider> heroes;
  Needs<PlayerCharacterRepository> records;
  Needs<CharacterUpgrades> upgrades;
  Needs<CharacterUpgradeAvailability> availability;
  Needs<CharacterController> controller;
  Needs<CharacterRenderDataProvider> portraits;
  Needs<CharacterPreviews> previews;
  Needs<FeatureAccessTracker> features;
  Needs<HeroPullDefaults> costs;
  Needs<HeroTokenRepository> tokens;
  Needs<PlayerResourceHandler> balances;
  Needs<ResourceIconLoader> icons;
  Needs<IFeedbackController> feedbacks;
  Needs<RewardEmissions> emissions;
  Needs<StatWidgetHandler> widgets;
  Needs<ResourceSettings> resources;
};
PRESENTER(CharacterStatusPresenter, "hero-status-page")

// --- all of them

struct CharacterSelectionContext {
  std::vector<std::string> Characters;  // their ids
  int SelectionIndex = 0;
  std::function<void()> GoHome;  // none: the way back leads there
};

// Its pages are turned by fingers, or by the arrows beside a hero's name.
class CharacterStatusScreenPresenter final : public Presenter, public ITickable {
 public:
  void Prepare() override {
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

  // Pages have their places once they are on the screen.
  Task<> Show() override {
    const Task<> shown = view->Show();
    scroll->JumpToPage(context->SelectionIndex);
    Tick();
    return shown;
  }

  // While one page makes room for the next, both are seen.
  void Tick() override {
    const float place = scroll->Normalized().x * static_cast<float>(pages.size() - 1);
    for (size_t i = 0; i < pages.size(); ++i) pages[i]->SetSeen(std::abs(static_cast<float>(i) - place) < 0.99f);
    const int nearest = RoundToInt(place);
    const bool rests = std::abs(static_cast<float>(nearest) - place) < 0.01f;
    turning->SetActive(rests && !isCelebrating);
    if (rests && nearest != index) RestOn(nearest);
  }

  // What was still on its way counts in the menu.
  void OnClosed() override {
    for (const auto stat : {StatIds::ATTACK_POWER, StatIds::MAX_HEALTH}) widgets->Refresh(stat);
  }

 private:
  void Turn(int step) {
    if (!scroll->InTransition()) scroll->ScrollToPage(index + step);
  }
  void RestOn(int page) {
    index = page;
    previous->object->SetActive(index > 0);
    next->object->SetActive(index + 1 < static_cast<int>(pages.size()));
    news->Tell(ScreenPresented{fmt::format("hero_{}_screen", HeroAnalyticsName(context->Characters.at(index)))});
  }

  const Needs<CharacterSelectionContext> context;
  int index = -1;  // of the page that it rests on
  bool isCelebrating = false;
  std::vector<std::shared_ptr<CharacterStatusPresenter>> pages;

  Element<ScrollView> scroll{"Pages"};
  Element<SceneObject> all{"Pages/All"}, turning{"Turning"};
  Element<Button> previous{"Previous"}, next{"Next"}, home{"Home"};
  Needs<UiFactory> ui;
  Needs<News> news;
  Needs<DynamicResourceWidgets> purses;
  Needs<StatWidgetHandler> widgets;
  Needs<ResourceSettings> resources;
};
PRESENTER(CharacterStatusScreenPresenter, "hero-status", ScreenPresented{"hero_upgrades"})

Task<> CharacterUpgradeScreenRequester::ShowUpgradeScreenAsync(std::string characterId, std::function<void()> goHome) {
  CharacterSelectionContext selection{.GoHome = std::move(goHome)};
  for (const auto& hero : heroes->GetSorted()) {
    if (hero->Id == characterId) selection.SelectionIndex = static_cast<int>(selection.Characters.size());
    selection.Characters.push_back(hero->Id);
  }
  return ui->CreateOverlay<CharacterStatusScreenPresenter>(selection)->WaitForCloseAsync();
}

}  // namespace Talvero::Ottrel::MainMenu
