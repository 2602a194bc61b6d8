// For moments that the player should see: the camera comes a little nearer, and when it happens, time goes slowly.
//
//   closeUp->Follow(enemy);      his fuse burns
//   closeUp->Show(place, 0.35f); now he bursts
#pragma once

#include "commons/Runtime/Utilities/glance.h"
#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/drawing/render.h"

namespace Talvero::Ottrel::Gameplay {

class CloseUp final : public virtual Service, public ITickable {
 public:
  static constexpr float LastEnemy = 0.35f, Boss = 0.8f;  // seconds
  static constexpr float Zoom = 0.14f;                    // by which the view gets smaller at most

  void Follow(SceneObject& subject) { followed = &subject; }
  void Show(Vec2 place, float seconds);
  bool IsShowing() const { return followed || isSlow; }
  void Tick() override;

  Box Seen(const Box& calm) const;  // what the camera sees instead of this

 private:
  Ref<SceneObject> followed;
  Vec2 place{0};
  Glance glance;
  bool isSlow = false;
  float way = 0;  // of the camera, 0..1
  Time::Factor speed;
};

}  // namespace Talvero::Ottrel::Gameplay
