// The room shakes: blocks and enemies are thrown about, and so is the camera.
#pragma once

#include <optional>

#include "gameplay/Runtime/Blocks/fragments.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Rooms/room-context.h"

namespace Talvero::Ottrel::Gameplay {

struct ActiveEarthquake {
  EarthquakeParameters Parameters;
  std::optional<Box> Bounds;  // none: it shakes the whole room
  float Elapsed = 0;          // seconds
};
using ActiveEarthquakes = ReferenceContextCollectionBase<ActiveEarthquake>;

// One after the other: the next one begins when the one before is over.
class EarthquakeSystem final : public GameplaySystemBase {
 public:
  EarthquakeSystem(std::shared_ptr<ActiveEarthquakes> earthquakes, std::shared_ptr<RoomBlockContext> blocks,
                   std::shared_ptr<RoomEnemyContext> enemies, std::shared_ptr<IFeedbackController> feedback)
      : earthquakes(std::move(earthquakes)),
        blocks(std::move(blocks)),
        enemies(std::move(enemies)),
        feedback(std::move(feedback)) {}
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  void Shake(const ActiveEarthquake& earthquake) const;

  const std::shared_ptr<ActiveEarthquakes> earthquakes;
  const std::shared_ptr<RoomBlockContext> blocks;
  const std::shared_ptr<RoomEnemyContext> enemies;
  const std::shared_ptr<IFeedbackController> feedback;
};

// A push away from a place, up and to both sides, when its time has come.
struct ActivePushOnImpact {
  float Delay = 0;  // seconds
  Vec2 Position{0};
  Vec2 Area{0};          // width and height of what it reaches
  Vec2 Impulse{0};       // on what is to the right of it
  bool XFalloff = true;  // weaker towards the sides
  Ref<Body> Ignored;
};
using ActivePushesOnImpact = ReferenceContextCollectionBase<ActivePushOnImpact>;

class ActivePushOnImpactSystem final : public GameplaySystemBase {
 public:
  explicit ActivePushOnImpactSystem(std::shared_ptr<ActivePushesOnImpact> pushes) : pushes(std::move(pushes)) {}
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  const std::shared_ptr<ActivePushesOnImpact> pushes;
};

}  // namespace Talvero::Ottrel::Gameplay
