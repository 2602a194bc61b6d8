// Many small short-lived pictures: dust, sparks, leaves; in the room or on a canvas.
#pragma once

#include "engine/drawing/render.h"
#include "engine/event.h"
#include "engine/scene/layers.h"

namespace Engine {

struct FloatSpan {  // authored in short: [min, max]
  float min = 0, max = 0;
};

// Sizes, speeds and the like are in the units of its object. On a canvas it goes on while game time stands still.
class ParticleSystem : public Renderer {
 public:
  std::vector<std::shared_ptr<Sprite>> sprites;  // one is drawn by lot for each particle; none: squares
  std::vector<Color> tints;                      // the same
  float duration = 1;                            // of one emission
  bool loops = false, playOnEnable = true, unscaled = false;
  float rate = 0;  // particles a second
  int burst = 10;  // at once, at the start
  int most = 200;  // alive at the same time
  FloatSpan lifetime{0.5f, 1}, speed{1, 3}, size{0.2f, 0.4f}, rotation{0, 360}, spin{0, 0};
  float direction = 90, spread = 360;  // degrees
  Vec2 area{0, 0};                     // half size of the place where they start
  float gravity = 0;                   // units a second, each second, downwards
  float drag = 0;                      // part of the speed that is lost in a second, about
  float stretch = 0;                   // longer along their way by so many seconds of it: sparks, streaks
  float rim = 0;                       // width in the room of one outline around all that are close together
  Color rimColor;                      // of that outline
  bool worldSpace = true;              // they stay behind when the object moves
  LayerMask lands;                     // they come to lie on what is on these layers of the room
  Gradient colors;                     // over their life
  Curve sizeOverLife = Curve::Linear(1, 0);
  // Where they end their life, and each tells that it has arrived: one after the other, at times that are no chance,
  // since the game may wait for them.
  Ref<SceneObject> target;
  DESCRIBE(ParticleSystem, (Renderer), sprites, tints, duration, loops, playOnEnable, unscaled, rate, burst, most,
           lifetime, speed, size, rotation, spin, direction, spread, area, gravity, drag, stretch, rim, rimColor,
           worldSpace, lands, colors, sizeOverLife, target)

  Event<> stopped;  // once after each start: nothing is left of it, nor of those below it
  Event<> arrived;

  void Play();                                // once more, with those below it
  void Stop(bool clear = false);              // starts no more particles; with those below it
  bool IsPlaying() const { return playing; }  // until it tells that it has stopped
  int Count() const { return static_cast<int>(particles.size()); }

  void OnEnabled() override;
  void OnDisabled() override;
  void LateUpdate() override;
  Box LocalBounds() const override;
  void Draw(DrawList& list) override;

 private:
  struct Particle {
    Vec2 position, velocity;
    float age, lifetime, size, rotation, spin;
    uint16_t sprite, tint;
    bool lies = false;  // on the ground
  };

  void Start();
  void Burst();
  int MostAtOnce() const;
  void Emit(int count, const Placement& from, const Placement& to);
  void Move(float seconds);
  void Land(float seconds);
  Vec2 PlaceOf(const Particle& particle, Vec2 end) const;
  Placement Origin() const;  // from its own space to that of its particles
  Vec2 End() const;          // where the target is, in that space

  std::vector<Particle> particles;
  std::vector<Ref<ParticleSystem>> below;
  Placement last;     // its origin in the frame before
  float emitted = 0;  // seconds of this emission
  float owed = 0;     // parts of a particle
  bool emitting = false, playing = false, onCanvas = false;
  bool waitsForPlace = false;  // it has just come to a canvas, which lays it out before it may burst
};

}  // namespace Engine
