#include "gameplay/Runtime/UI/room-announcement.h"

#include "engine/data/describe.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/Runtime/Turns/turn-evaluator.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

void RoomAnnouncementPresenter::ShowAnnouncement(RoomAnnouncementType type, std::string_view text) {
  if (shown) shown->SetActive(false);
  shown = &view->Part(NameOf(type));
  shown->SetActive(true);
  shown->GetInChildren<Text>()->text = text;
  shown->Get<Animator>()->Play("Announce");
}

void RoomAnnouncementPresenter::HideAnnouncement(RoomAnnouncementType type) {
  view->Part(NameOf(type)).SetActive(false);
}

void RoomAnnouncementPresenter::MakeRoom() {
  if (!IsAnnouncing()) return;
  Animator& moves = *shown->Get<Animator>();
  if (moves.State() == "Announce" && moves.HasState("Leave")) moves.Play("Leave");
}

// Says when it begins, and lets the enemies charge when the last throw comes up.
class RoomAnnouncementSystem final : public GameplaySystemBase {
 public:
  void OnGameplayStarted() override {
    if (!UsesAttempts(*room, *settings)) return;
    remaining = RemainingShots();
    const bool isLast = run->RunType == RunType::GameplayEvent && run->CurrentRoomIndex + 1 == world->RoomCount();
    const bool isFirstStep =
        run->RunType != RunType::GameplayEvent && run->WorldIndex == 0 && run->CurrentRoomIndex < 2;
    if (isLast)
      announcements->ShowAnnouncement(RoomAnnouncementType::FinalRoom, "Final room!");
    else if (!isFirstStep)
      announcements->ShowAnnouncement(RoomAnnouncementType::RoomStart, "Go!");
  }

  void LateUpdate(float deltaTime) override {
    if (aim->ActiveAim) announcements->MakeRoom();
    if (!UsesAttempts(*room, *settings) || remaining == RemainingShots() || turn->IsTurnActive()) return;
    remaining = RemainingShots();
    if (remaining > 1) return;
    for (const Ref<Enemy>& enemy : enemies->Enemies)
      if (enemy) enemy->SetChargingState(EnemyFiringState::Charging);
  }

 private:
  int RemainingShots() const { return room->NumberOfAttempts - stats->ShotsFired; }

  Needs<RoomContext> room;
  Needs<RoomStats> stats;
  Needs<GameplaySettings> settings;
  Needs<ActiveRun> run;
  Needs<WorldConfiguration> world;
  Needs<TurnEvaluator> turn;
  Needs<RoomEnemyContext> enemies;
  Needs<ActiveAimContext> aim;
  Lazy<RoomAnnouncementPresenter> announcements;
  int remaining = 0;
};

PRESENTER(RoomAnnouncementPresenter)
ROOM_SYSTEMS(RoomAnnouncementSystem)

}  // namespace Talvero::Ottrel::Gameplay
