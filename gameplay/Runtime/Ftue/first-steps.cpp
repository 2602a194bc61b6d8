// Tells new players what their finger can do, in the first rooms of the first world.
#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "ui/presenter.h"

namespace Talvero::Ottrel::Gameplay {

class FirstStepsPresenter final : public Presenter, public ITickable {
 public:
  bool ShowOnInitialize() const override { return run->WorldIndex == 0 && run->CurrentRoomIndex < 2; }
  void Prepare() override { hint->text.clear(); }
  void Tick() override {
    const bool throws = state->State() == GameplayState::Active && stats->ShotsFired == 0;
    hint->text = inFlight->Any() ? "Tap: it uses its power!" : throws ? "Drag back and let go!" : "";
  }

 private:
  Element<Text> hint;
  Needs<ActiveRun> run;
  Needs<RoomStats> stats;
  Needs<InFlightCharacterQueue> inFlight;
  Needs<IGameplayStateHandler> state;
};
PRESENTER(FirstStepsPresenter)

}  // namespace Talvero::Ottrel::Gameplay
