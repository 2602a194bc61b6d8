// Where the run is in its world: the launcher among the rooms just behind and ahead, or among the last ones.
#include "engine/drawing/render.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Worlds/room-list.h"
#include "gameplay/Runtime/Runs/UI/pip-trail.h"
#include "ui/presenter.h"

namespace Talvero::Ottrel::Gameplay {

// A short world needs no map, and where gifts are given nobody looks at it.
static bool NeedsMap(const WorldConfiguration& world, const ActiveRun& run) {
  const auto& room = RoomConfigurationProvider::GetRoomConfigurationForIndex(world, run.CurrentRoomIndex);
  return world.RoomCount() >= 5 && !dynamic_cast<const RewardRoomConfiguration*>(room.get());
}

class RunProgressBarPresenter final : public Presenter {
 public:
  void Prepare() override {
    constexpr int ShownRooms = 2;  // on either side of the present one
    const int room = run->CurrentRoomIndex, rooms = run->TotalRoomCount;
    if (!ShowOnInitialize()) return;
    const bool isNearEnd = room >= rooms - ShownRooms;
    const int last = isNearEnd ? rooms - 1 : room + ShownRooms;
    const int first = std::max(0, isNearEnd ? last - 2 * ShownRooms : room - ShownRooms);
    trail->SetupPips(*world, *skillPools, first, last - first + 1);
    bigBoss->SetActive(!isNearEnd && dynamic_cast<const BossRoomConfiguration*>(world->rooms.back().get()));
    trail->SetNumber(room - first, "");  // the launcher stands there
    roomText->text = std::to_string(RoomConfigurationProvider::GetRoomVisualIndex(*world, room));
    totalRooms->text = std::to_string(run->VisualRoomCount);
    launcher->SetPosition({trail->GetPipPosition(room - first).x, launcher->Position().y});
  }

  bool ShowOnInitialize() const override { return NeedsMap(*world, *run); }

 private:
  Element<PipTrail> trail{"Trail"};
  Element<Text> roomText{"Where/Room"}, totalRooms{"Where/TotalRooms"};
  Element<Rect> launcher{"Daraz"};
  Element<SceneObject> bigBoss{"BigBoss"};
  Needs<ActiveRun> run;
  Needs<WorldConfiguration> world;
  Needs<SkillPoolCategorizations> skillPools;
};

// Only the numbers, where there is no map.
class MinimizedRunProgressBarPresenter final : public Presenter {
 public:
  void Prepare() override {
    room->text = std::to_string(RoomConfigurationProvider::GetRoomVisualIndex(*world, run->CurrentRoomIndex));
    totalRooms->text = fmt::format("/{}", run->VisualRoomCount);
  }
  bool ShowOnInitialize() const override { return !NeedsMap(*world, *run); }

 private:
  Element<Text> room{"Room"}, totalRooms{"TotalRooms"};
  Needs<ActiveRun> run;
  Needs<WorldConfiguration> world;
};

PRESENTER(RunProgressBarPresenter)
PRESENTER(MinimizedRunProgressBarPresenter)

}  // namespace Talvero::Ottrel::Gameplay
