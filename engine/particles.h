// Many small short-lived pictures: dust, sparks, leaves; in the room or on a canvas.
#pragma once

#include "engine/event.h"
#include "engine/render.h"

namespace Engine {

struct FloatSpan {
  float min = 0, max = 0;
  DESCRIBE(FloatSpan, (), min, max)
};

class ParticleSystem : public Renderer {
 public:
  std::vector<std::shared_ptr<Sprite>> sprites;  // one is drawn by lot for each particle
  float duration = 1;      // of one emission
  bool loops = false, playOnEnable = true, unscaled = false;
  float rate = 0;          // particles a second
  int burst = 10;          // at once, at the start
  int most = 200;          // alive at the same time
  FloatSpan lifetime{0.5f, 1}, speed{1, 3}, startSize{0.2f, 0.4f}, startRotation{0, 360}, spin{0, 0};
  float direction = 90, spread = 360;  // degrees
  Vec2 area{0, 0};         // half size of the place where they start
  float gravity = 0, drag = 0;
  bool worldSpace = true;  // they stay behind when the object moves
  Gradient colors;
  Curve sizeOverLife = Curve::Linear(1, 0);
  DESCRIBE(ParticleSystem, (Renderer), sprites, duration, loops, playOnEnable, unscaled, rate, burst, most, lifetime,
           speed, startSize, startRotation, spin, direction, spread, area, gravity, drag, worldSpace, colors,
           sizeOverLife)

  Event<> stopped;         // nothing left alive, of it and of those below it
  void Play();             // with those below it
  void Stop(bool clear = false);
  bool IsPlaying() const;
  int Count() const;

  // Pulls its particles to a target and tells of each that arrives; for icons that fly to a widget.
  void Attract(Ref<SceneObject> target, float seconds);
  Event<> arrived;

  void OnEnabled() override;
  void OnDisabled() override;
  void LateUpdate() override;
  Box LocalBounds() const override;
  void Draw(DrawList& list) override;
};

}  // namespace Engine
