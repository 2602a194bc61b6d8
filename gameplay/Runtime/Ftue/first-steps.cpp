// Tells new players what their finger can do, in the first rooms of the first world.
#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Ftue/guide-line.h"
#include "gameplay/rendering-stack.h"
#include "ui/presenter.h"

namespace Talvero::Ottrel::Gameplay {

class FirstStepsPresenter final : public Presenter, public ITickable {
 public:
  bool ShowOnInitialize() const override { return run->WorldIndex == 0 && run->CurrentRoomIndex < 2; }
  void Tick() override {
    const bool plays = state->State() == GameplayState::Active;
    const bool throws = plays && stats->ShotsFired == 0 && daraz->LoadedCharacter;
    hand->SetActive(throws && !aim->ActiveAim);
    if (throws)
      hand->SetPosition(rendering->UiCamera->ViewportToWorld(
          rendering->GameCamera->WorldToViewport(Flat(daraz->Daraz->restPoint->Position()))));
    hint->text = plays && inFlight->Any() ? "Tap: it uses its power!" : throws ? HintForThrow() : "";
  }

 private:
  const char* HintForThrow() const {
    const auto guided = aim->ActiveAim ? guide->TryGetGuidedAim(*aim->ActiveAim) : std::nullopt;
    return !aim->ActiveAim ? "Drag back and let go!" : guided && !guided->isCorrect ? "Farther!" : "Let go!";
  }

  Element<Text> hint{"Hint"};
  Element<SceneObject> hand{"Hand"};
  Needs<ActiveRun> run;
  Needs<RoomStats> stats;
  Needs<InFlightCharacterQueue> inFlight;
  Needs<IGameplayStateHandler> state;
  Needs<DarazContext> daraz;
  Needs<ActiveAimContext> aim;
  Needs<IGuideLineEvaluator> guide;
  NeedsRef<RenderingStack> rendering;
};
PRESENTER(FirstStepsPresenter)

}  // namespace Talvero::Ottrel::Gameplay
