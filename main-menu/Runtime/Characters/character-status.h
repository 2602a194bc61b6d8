// The heroes side by side, one page for each: what it can do, and what its next level and its next star bring and cost.
// Both are bought here.
#pragma once

#include "commons/Runtime/News/news.h"
#include "game-commons/Runtime/Characters/UI/character-preview.h"
#include "game-commons/Runtime/Characters/character-controller.h"
#include "game-commons/Runtime/Stats/stat-widgets.h"
#include "main-menu/Runtime/Characters/character-collection.h"
#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"
#include "ui/ramping.h"

namespace Talvero::Ottrel::MainMenu {

struct CharacterStatusContext {
  std::string CharacterId;
};

// One page.
class CharacterStatusPresenter final : public Presenter {
 public:
  void Prepare() override;
  void SetSeen(bool seen);  // only the page that is looked at moves and costs time
  Event<bool> Celebrating;  // a star has the window to itself, from true to false

 private:
  const CharacterConfiguration& Hero() const { return *characters->TryGetCharacter(context->CharacterId); }
  const PlayerCharacter& Record() const { return *records->Get(context->CharacterId); }
  void ShowHero();
  void Refresh(bool instantly = false);  // otherwise numbers run to what they are now
  void RefreshLevel(const PlayerCharacter& hero, bool instantly);
  void RefreshStar(const PlayerCharacter& hero);
  void RefreshUnlocking(const PlayerCharacter& hero);
  void LevelUp();
  Task<> StarUp();
  Pause Moment(float seconds) const;  // over at once when the player taps
  void Cheer();
  void SendStrength(int attack, SceneObject& fromAttack, int health, SceneObject& fromHealth);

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
  Needs<HeroPullDefaults> costs;
  Needs<HeroTokenRepository> tokens;
  Needs<PlayerResourceHandler> balances;
  Needs<ResourceIconLoader> icons;
  Needs<IFeedbackController> feedbacks;
  Needs<RewardEmissions> emissions;
  Needs<StatWidgetHandler> widgets;
  Needs<ResourceSettings> resources;
};

struct CharacterSelectionContext {
  std::vector<std::string> Characters;  // their ids
  int SelectionIndex = 0;
  std::function<void()> GoHome;  // none: the way back leads there
};

// Its pages are turned by fingers, or by the arrows beside a hero's name.
class CharacterStatusScreenPresenter final : public Presenter, public ITickable {
 public:
  void Prepare() override;
  Task<> Show() override;
  void Tick() override;
  void OnClosed() override;

 private:
  void Turn(int step);
  void RestOn(int page);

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

}  // namespace Talvero::Ottrel::MainMenu
