// What is only seen or heard draws from dice of its own: however they fall, a seeded room goes the same way.
#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "engine/physics/physics.h"
#include "engine/random.h"
#include "game-commons/Runtime/Progress/game-progress.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Daraz/loading.h"
#include "gameplay/Runtime/Daraz/shots.h"
#include "gameplay/Runtime/Effects/room-appliers.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Score/UI/score-display.h"
#include "gameplay/Runtime/UI/floating-texts.h"
#include "gameplay/gameplay-scope.h"
#include "tests/own-data.h"
#include "tests/playing.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

using Story = std::vector<Vec3>;  // the middle of everything solid, and how long one could play, frame by frame

// A player who never taps to hurry anything: he waits for all that is shown before the room goes on.
class Onlooker {
 public:
  Story Watch(const std::string& scene, uint64_t show) {
    const OwnData data;
    Application::StartHeadless();
    The<IGameProgressController>().FinishCurrentWorld();  // in the next one, a run begins with the wheel
    Scenes::Load(scene);
    Story story;
    while (story.size() < 520) {
      for (const char* offer : {"Play", "Card", "Spin", "Skill"})
        if (const Ref<Button> button = ButtonCalled(offer); button && button->interactable && inRoom == 0)
          button->Click();
      if (IsInRoom()) Act(++inRoom);
      Random::ForShow().Seed(show + story.size());
      Application::Frame(Time::FixedDelta);
      story.emplace_back(MiddleOfAll(), inRoom);
    }
    return story;
  }

 private:
  static bool IsInRoom() {
    const Ref<GameplayLifetimeScope> room = Find<GameplayLifetimeScope>();
    return room && room->GetScope() && The<GameplayStateHandler>().State() == GameplayState::Active;
  }

  // A coconut is thrown, the earth quakes, and the enemies that are left burst. The score has a long way to go, and
  // goes it slowly.
  static void Act(int frame) {
    if (frame == 1) The<DarazLoadingQueue>().Create({.CharacterId = "coconut"});
    if (frame == 30) The<IDarazShootController>().Shoot({0.9f, 0.35f});
    if (frame == 60) {
      The<RoomScorePresenter>().ShowDamage({-6, -3}, 10);
      The<ActiveEarthquakes>().Create(
          {.Parameters = {.Duration = 0.5f, .BlockIntensity = 1, .AmplitudeX = 5, .AmplitudeNoiseX = {-1, 1}}});
    }
    for (const Ref<FloatingText>& number : FindAll<FloatingText>()) number->flySpeed = 8;
    if (frame == 100)
      for (const Ref<Enemy>& enemy : FindAll<Enemy>()) enemy->InstaKill();
  }

  static Vec2 MiddleOfAll() {
    const std::vector<Ref<Collider>> all = FindAll<Collider>();
    Vec2 sum(0);
    for (const Ref<Collider>& one : all) sum += Flat(one->object->Position());
    return sum / static_cast<float>(all.size() + 1);
  }

  int inRoom = 0;  // frames
};

// These dice make a difference wherever they are let: to the wheel's turns, the camera's bounds, the way of the score,
// the last prize.
size_t FramesTogether(const std::string& scene) {
  const Story one = Onlooker().Watch(scene, 1), other = Onlooker().Watch(scene, 12345);
  return std::mismatch(one.begin(), one.end(), other.begin()).first - one.begin();
}

TEST(SeededRooms, GoTheSameWayHoweverTheyLook) {
  EXPECT_EQ(FramesTogether("Main"), 520);
  setenv("ROOM", "1 8 1 1", true);  // the last one of a boss
  EXPECT_EQ(FramesTogether("Gameplay"), 520);
  unsetenv("ROOM");
}

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
