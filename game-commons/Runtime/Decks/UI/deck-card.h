// A hero's card in the hand of a run.
#pragma once

#include "commons/Runtime/Trajectories/trajectories.h"
#include "engine/scene/animation.h"
#include "game-commons/Runtime/Characters/character-portraits.h"
#include "game-commons/Runtime/Decks/deck.h"
#include "ui/presenter.h"

namespace Talvero::Ottrel::Commons::inline Decks {

// A number in a colour that tells how high it is.
class LevelText : public Component {
 public:
  struct LevelColor {
    int upTo = 0;
    Engine::Color color;
    DESCRIBE(LevelColor, (), upTo, color)
  };
  std::vector<LevelColor> levelColors;  // the last one is also for all above
  void SetLevel(int level);
  DESCRIBE(LevelText, (Component), levelColors)
};

class DeckCardPresenter final : public Presenter {
 public:
  void Prepare() override;
  void OnEnabled(bool enabled) override;
  Task<> SetVisible(bool visible);  // done when it has turned over
  void ToggleSelection(bool selected) { selection->Play(selected ? "Selected" : "Resting"); }

  const Needs<Card> card;
  Event<> OnSelect;

 private:
  Element<Animator> turning, selection{"Selection"};
  Element<Button> button{"Card"};
  Element<TextureImage> portrait{"Portrait"};
  Element<LevelText> level{"Level"};
  Needs<CharacterCollection> characters;
  Needs<PlayerCharacterProvider> heroes;
  Needs<CharacterRenderDataProvider> portraits;
  bool faceUp = true;
};

// Where cards fly to and from.
class DeckCardTarget : public Component {
 public:
  Vec3 controlPoint1{0}, controlPoint2{0};  // from here; cards leave by the first and arrive by the second
  float animationDuration = 0.3f;
  // Both ends may move while a card flies.
  FuncCubicBezierTrajectory GetTrajectory(Ref<SceneObject> start, Ref<SceneObject> target, bool enteringTarget) const;
  DESCRIBE(DeckCardTarget, (Component), controlPoint1, controlPoint2, animationDuration)
};

}  // namespace Talvero::Ottrel::Commons::inline Decks
