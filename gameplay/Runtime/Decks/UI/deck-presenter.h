// The hand of hero cards at the lower edge. Heroes that have rested lie there face up, ready to be chosen; the others
// wait face down on a pile. After each throw the hand is put in order and the next hero chosen.
#pragma once

#include "commons/Runtime/News/news.h"
#include "game-commons/Runtime/Decks/UI/deck-card.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Decks/deck-controller.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Turns/gameplay-events.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Gameplay {

struct HeroSwitched {};  // news: the player has chosen another one

// How cards that stay in the hand move on to another slot.
class DeckAnimationParameters : public Component {
 public:
  float cardRearrangeDuration = 0;  // seconds for each
  Curve cardRearrangeCurve = Curve::Linear(0, 1);
  DESCRIBE(DeckAnimationParameters, (Component), cardRearrangeDuration, cardRearrangeCurve)
};

class DeckPresenter final : public Presenter, public ITickable {
 public:
  void Prepare() override;
  Task<> Show() override;
  Task<> Hide() override;
  void Tick() override;

  void SelectNextAvailableCard() { refreshRequested = true; }  // as soon as the player sees it
  void ShowShotsLeft(int shots);
  bool WasChosenFrom() const { return chosenFrom; }                                     // the player has tapped a card
  bool CanSelectCard() const { return !enemies->Enemies.empty() && !inFlight->Any(); }  // it is time to think of it
  Ref<SceneObject> ReadyCard() const;  // of another hero than the next one; none: there is no choice

 private:
  using CardPresenter = std::shared_ptr<DeckCardPresenter>;
  using Way = std::function<Vec3(float)>;

  void ShowSelection();
  Task<> Rearrange();
  size_t TakeUpRested();
  Task<> TurnDown(size_t slot);
  Task<> TurnUp(size_t slot);
  Task<> Slide(size_t slot);
  Task<> Fly(CardPresenter card, Ref<SceneObject> target, Way way, float seconds);
  const DeckCardTarget& Slot(size_t index) const { return *slots->Children()[index]->Get<DeckCardTarget>(); }

  Element<SceneObject> slots{"Slots"}, pile{"Pile"};
  Element<DeckCardTarget> firstSlot{"Slots/Slot"};  // the others are made like it
  Element<Image> shelf{"Slots"};                    // behind the cards
  Element<Text> shotsLeft{"ShotsLeft"};
  Element<CanvasGroup> group;
  Element<DeckAnimationParameters> moves;
  Needs<ActiveRun> run;
  Needs<DeckController> deck;
  Needs<ActiveAimContext> aim;
  Needs<GameplayStateHandler> state;
  Needs<News> news;
  Needs<RoomStats> stats;
  Needs<RoomEnemyContext> enemies;
  Needs<InFlightCharacterQueue> inFlight;
  NeedsAll<IGameplayEventListener> listeners;
  Needs<UiFactory> ui;

  std::vector<CardPresenter> faceDown;   // the latest one first
  std::vector<CardPresenter> faceUp;     // one in each slot
  bool wanted = false, visible = false;  // it may still be on its way
  bool refreshRequested = true, chosenFrom = false;
  Task<> rearranging;
};

}  // namespace Talvero::Ottrel::Gameplay
