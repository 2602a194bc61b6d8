// While the last throw is still to come, the music has one drum more. It holds its breath as soon as the hero flies.
#include "commons/Runtime/Feedback/feedback.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class LastThrowDrum final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override {
    constexpr float Patience = 1;  // seconds, in which what still falls may win the room
    seconds = IsLastThrow() ? seconds + deltaTime : 0;
    music->SetTight(seconds > Patience);
  }

 private:
  bool IsLastThrow() const {
    // In a room with a single throw the drum would play from the start.
    return UsesAttempts(*room, *settings) && room->NumberOfAttempts > 1 &&
           stats->ShotsFired == room->NumberOfAttempts - 1 && daraz->LoadedCharacter && !completion->Result &&
           run->HealthContext.CurrentHealth > 0 && enemies->AnyLeft();
  }

  Needs<RoomContext> room;
  Needs<GameplaySettings> settings;
  Needs<RoomStats> stats;
  Needs<DarazContext> daraz;
  Needs<RoomCompletionContext> completion;
  Needs<ActiveRun> run;
  Needs<RoomEnemyContext> enemies;
  Needs<IMusicManager> music;
  float seconds = 0;  // since it is the last throw's turn
};

ROOM_SYSTEMS(LastThrowDrum)

}  // namespace Talvero::Ottrel::Gameplay
