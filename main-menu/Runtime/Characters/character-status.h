// One hero after the other, with what its next level and its next star bring and cost. Both are bought here.
#pragma once

#include "game-commons/Runtime/Characters/UI/character-preview.h"
#include "game-commons/Runtime/Characters/character-controller.h"
#include "main-menu/Runtime/Characters/character-collection.h"
#include "ui/pop-text.h"

namespace Talvero::Ottrel::MainMenu {

struct CharacterSelectionContext {
  std::vector<std::string> Characters;  // their ids
  int SelectionIndex = 0;
};

class CharacterStatusScreenPresenter final : public UI::Presenter {
 public:
  void Prepare() override;

 private:
  const CharacterConfiguration& Hero() const { return *characters->TryGetCharacter(context->Characters.at(index)); }
  void Turn(int step);
  void ShowHero();
  void Refresh();
  void RefreshLevel(const PlayerCharacter& hero);
  void RefreshStar(const PlayerCharacter& hero);
  void LevelUp();
  void StarUp();
  void Celebrate(const CharacterStats& before, const CharacterStats& now, SceneObject& attack, SceneObject& health);

  const Needs<CharacterSelectionContext> context;
  int index = context->SelectionIndex;
  std::shared_ptr<CharacterCollectionCardPresenter> card;

  UI::Element<Text> title{"Title"}, description{"Description"};
  UI::Element<SceneObject> place{"Place"}, burst{"Burst"};
  UI::Element<Button> previous{"Previous"}, next{"Next"}, info{"Info"};

  UI::Element<Text> levelTitle{"Level/Heading"}, levelAttack{"Level/Attack/Amount"}, levelHealth{"Level/Health/Amount"};
  UI::Element<Text> gold{"Level/Gold/Amount"}, blueprints{"Level/Blueprints/Amount"};
  UI::Element<Image> blueprintIcon{"Level/Blueprints/Icon"}, shardIcon{"Star/Shards/Icon"};
  UI::Element<Button> levelUp{"Level/Buy"};

  UI::Element<Text> starTitle{"Star/Heading"}, starAttack{"Star/Attack/Amount"}, starHealth{"Star/Health/Amount"};
  UI::Element<Text> shards{"Star/Shards/Amount"}, neededLevel{"Star/NeededLevel/Amount"};
  UI::Element<Button> starUp{"Star/Buy"};

  Needs<UI::UiFactory> ui;
  Needs<UI::PopTextController> popTexts;
  Needs<ICharacterCollection> characters;
  Needs<PlayerCharacterProvider> heroes;
  Needs<PlayerCharacterRepository> records;
  Needs<CharacterUpgrades> upgrades;
  Needs<CharacterUpgradeAvailability> availability;
  Needs<CharacterController> controller;
  Needs<CharacterRenderDataProvider> portraits;
  Needs<CharacterPreviews> previews;
  Needs<HeroPullDefaults> costs;
  Needs<HeroTokenRepository> tokens;
  Needs<Talvero::Commons::IPlayerResourceHandler> balances;
  Needs<Talvero::Commons::IResourceIconLoader> icons;
  Needs<Talvero::Commons::IFeedbackController> feedbacks;
  Needs<Metagame::Commons::DynamicResourceWidgets> purses;
  Needs<Metagame::Commons::ResourceSettings> resources;
};

}  // namespace Talvero::Ottrel::MainMenu
