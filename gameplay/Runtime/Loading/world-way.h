// The way through a world as one sees it from outside: hills with a stop for each room, and the launcher among them.
#pragma once

#include "engine/data/curve.h"
#include "engine/drawing/render.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"
#include "gameplay/Runtime/Runs/UI/pip-trail.h"

namespace Talvero::Ottrel::Gameplay {

class WorldWay : public Component {
 public:
  Ref<Camera> camera;
  Ref<SceneObject> view;      // carries the camera, and goes along with the launcher for a bit
  Ref<ShapeRenderer> ground;  // gets its outline here
  Ref<LineRenderer> path;     // trodden along it
  Ref<SceneObject> daraz;
  Ref<SceneObject> dust;  // switched on where it lands. Not of particles: they would change the luck of the next room

  // What stands at a stop: a room with a fight, one that was won, those that only give, and where the boss waits.
  std::shared_ptr<Sprite> tower, ruin, tent, gift;
  Ref<SceneObject> seat, farSeat;  // the second one on the horizon, as long as there is some way to go

  Ref<PipTrail> trail;  // of the rooms around, for hops to a special one
  Ref<Rect> walker;     // the launcher on it

  float apart = 3.7f;          // from one stop to the next
  std::vector<float> heights;  // of the stops, again and again; the boss sits on top of the last one
  Curve hopWay = Curve::EaseInOut(), hopHeight, hopStretch = Curve::Constant(1);  // it lands at 1

  void Show(const WorldConfiguration& world, int fromRoom);
  void ShowTrail(const WorldConfiguration& world);
  void HideVerade();     // the launcher, and the dust where it would land
  void Hop(float part);  // to the room after it; from 1 on the launcher comes to rest there
  DESCRIBE(WorldWay, (Component), camera, view, ground, path, daraz, dust, tower, ruin, tent, gift, seat, farSeat,
           trail, walker, apart, heights, hopWay, hopHeight, hopStretch)

 private:
  Vec2 StopOf(int room) const;
  void WalkTrail(float part);
  void ShowWholeLauncher() const;
  void AddStop(const WorldConfiguration& world, int room);
  std::vector<Vec2> Hills() const;
  int from = 0, last = 0;
  Vec2 walkFrom{}, walkTo{};  // on the trail
};

}  // namespace Talvero::Ottrel::Gameplay
