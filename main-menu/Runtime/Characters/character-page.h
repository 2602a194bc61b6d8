// One hero's page among all of them. Its levels and stars are bought here.
#pragma once

#include "game-commons/Runtime/Characters/UI/character-preview.h"
#include "game-commons/Runtime/Characters/UI/star-display.h"
#include "game-commons/Runtime/Characters/character-controller.h"
#include "game-commons/Runtime/Stats/stat-widgets.h"
#include "main-menu/Runtime/Characters/character-growth.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"
#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"

namespace Talvero::Ottrel::MainMenu {

struct CharacterStatusContext {
  std::string CharacterId;
};

class CharacterStatusPresenter final : public Presenter {
 public:
  void Prepare() override;
  void SetSeen(bool seen);  // only the page that is looked at moves and costs time
  Event<bool> Celebrating;  // a star has the window to itself, from true to false

 private:
  const CharacterConfiguration& Hero() const { return *characters->TryGetCharacter(context->CharacterId); }
  const PlayerCharacter& Record() const { return *records->Get(context->CharacterId); }
  void ShowHero();
  void Refresh(bool instantly = false);
  void LevelUp();
  Task<> StarUp();
  Pause Moment(float seconds) const;
  void Cheer();
  void SendStrength(int attack, SceneObject& fromAttack, int health, SceneObject& fromHealth);

  const Needs<CharacterStatusContext> context;
  bool isSeen = true, isCelebrating = false, isSkipped = false;

  Element<SceneObject> stage{"Hero"}, figure{"Hero/Figure"}, lock{"Hero/Lock"};
  Element<Text> name{"Hero/Name"}, reached{"Hero/Reached"}, description{"Description"};
  Element<StarDisplay> stars{"Hero/Stars"};
  Element<Button> info{"Info"};
  Element<SceneObject> scene{"Info/Scene"};

  Element<SceneObject> growing{"Growing"};
  NextLevelPanel nextLevel;
  NextStarPanel nextStar;
  UnlockingPanel unlocking;

  Element<Button> night{"Night"};  // behind a new star
  Element<SceneObject> newAttack{"Hero/New attack"}, newHealth{"Hero/New health"};
  Element<Text> gainedAttack{"Gained/Attack/Amount"}, gainedHealth{"Gained/Health/Amount"};

  Needs<CharacterCollection> characters;
  Needs<PlayerCharacterProvider> heroes;
  Needs<PlayerCharacterRepository> records;
  Needs<CharacterUpgrades> upgrades;
  Needs<CharacterController> controller;
  Needs<CharacterRenderDataProvider> portraits;
  Needs<CharacterPreviews> previews;
  Needs<FeatureAccessTracker> features;
  Needs<PlayerResourceHandler> balances;
  Needs<IFeedbackController> feedbacks;
  Needs<RewardEmissions> emissions;
  Needs<StatWidgetHandler> widgets;
};

}  // namespace Talvero::Ottrel::MainMenu
