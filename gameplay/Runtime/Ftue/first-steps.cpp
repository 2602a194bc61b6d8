// Tells new players what their finger can do, in the first rooms of the first world.
#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "engine/time.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Decks/UI/deck-presenter.h"
#include "gameplay/Runtime/Ftue/tutorial.h"
#include "gameplay/Runtime/UI/hud.h"
#include "gameplay/Runtime/UI/room-announcement.h"
#include "gameplay/rendering-stack.h"
#include "ui/presenter.h"

namespace Talvero::Ottrel::Gameplay {

class FirstStepsPresenter final : public Presenter, public ITickable {
 public:
  bool ShowOnInitialize() const override {
    return run->RunType == RunType::Main && run->WorldIndex == 0 && !features->HasSeenFtue("allow_second_character");
  }
  void Tick() override {
    if (!view->IsActive()) return;
    const bool isReady = state->State() == GameplayState::Active && daraz->LoadedCharacter;
    const bool teachesThrow = isReady && stats->ShotsFired == 0 && run->CurrentRoomIndex < 2;
    const Ref<SceneObject> card = isReady && !aim->ActiveAim ? CardToChoose() : nullptr;
    pull->SetActive(teachesThrow && !aim->ActiveAim && !card);
    pull->SetPosition(rendering->UiCamera->ViewportToWorld(
        rendering->GameCamera->WorldToViewport(Flat(daraz->Daraz->restPoint->Position()))));
    choose->SetActive(card != nullptr);
    if (card) choose->SetPosition(Flat(card->Position()));
    Say(card ? "Tap a card to choose who flies!" : teachesThrow ? HintForThrow() : HintForFlight());
  }

 private:
  // Until the player has found out that there is a choice.
  Ref<SceneObject> CardToChoose() const {
    return !hand->WasChosenFrom() && hand->CanSelectCard() ? hand->ReadyCard() : nullptr;
  }

  // Above the hand of cards, or where that has been.
  void Say(std::string_view words) {
    constexpr float HandLeaves = 0.25f;  // seconds
    if (hud->IsCovered || banners->IsAnnouncing()) words = "";
    withoutHand = hud->RequestedVisibility ? 0 : withoutHand + Time::UnscaledDelta();
    hint->text = hud->RequestedVisibility ? words : "";
    hintBelow->text = withoutHand > HandLeaves ? words : "";
  }

  const char* HintForThrow() const {
    const auto guided = aim->ActiveAim ? tutorial->TryGetGuidedAim(*aim->ActiveAim) : std::nullopt;
    return !aim->ActiveAim ? "Drag back and let go!" : guided && !guided->isCorrect ? "Pull farther!" : "Let go!";
  }

  // Where a lesson waits on the way, it tells when to tap.
  const char* HintForFlight() const {
    const bool flies = state->State() == GameplayState::Active && inFlight->Any();
    return flies && !tutorial->IsGuideActive() ? "Tap to use its power!" : "";
  }

  Element<Text> hint{"Hint"}, hintBelow{"HintBelow"};
  Element<SceneObject> pull{"Pull"}, choose{"Choose"};
  Needs<ActiveRun> run;
  Needs<RoomStats> stats;
  Needs<InFlightCharacterQueue> inFlight;
  Needs<GameplayStateHandler> state;
  Needs<DarazContext> daraz;
  Needs<ActiveAimContext> aim;
  Needs<Tutorial> tutorial;
  Needs<FeatureAccessTracker> features;
  Needs<HudVisibilityContext> hud;
  Needs<RoomAnnouncementPresenter> banners;  // they stand in the same place
  Needs<DeckPresenter> hand;
  NeedsRef<RenderingStack> rendering;
  float withoutHand = 0;  // seconds
};
PRESENTER(FirstStepsPresenter)

}  // namespace Talvero::Ottrel::Gameplay
