// What throws bodies back: pads as fast as they came, bumpers always as fast as can be.
//
// A hero that may use its power after such a bounce needs a DoesNotDisableCaster on them.
#pragma once

#include <array>

#include "commons/names.h"
#include "engine/drawing/render.h"
#include "engine/scene/animation.h"

namespace Talvero::Ottrel::Gameplay {

// Its material makes it bounce; this shows the hits, as rings that run over it. The preview of a throw bounces too.
class BouncePad : public Component {
 public:
  static constexpr int MaxHits = 8;  // at the same time

  Ref<Renderer> looks;  // with the effect "Ripple"
  Ref<Animator> animator;
  EffectName hitVfx;
  Curve hitStrengthCurve = Curve::Linear(1, 0);           // over the life of a ring
  Curve velocityToStrengthCurve = Curve::Constant(1);     // how strong it is
  Curve velocityToDurationCurve = Curve::Constant(0.6f);  // how many seconds it lasts
  float minVelocityToRegisterHit = 5, minMassToTriggerHit = 0.5f;
  float hitPositionOffset = 0.1f;  // a ring begins so far before the place of the hit

  // How something goes on that meets a pad on its way; the normal points away from it.
  static Vec2 Bounce(Vec2 velocity, Vec2 normal, float bounciness);

  int HitCount() const { return hitCount; }
  void OnContactBegin(const Contact& contact) override;
  void Update() override;
  DESCRIBE(BouncePad, (Component), looks, animator, hitVfx, hitStrengthCurve, velocityToStrengthCurve,
           velocityToDurationCurve, minVelocityToRegisterHit, minMassToTriggerHit, hitPositionOffset)

 private:
  struct HitInfo {
    Vec2 place;  // in the space of its looks
    float strength, duration, elapsed = 0;
  };
  std::array<HitInfo, MaxHits> hits;  // the first ones run
  int hitCount = 0;
};

class Bumper : public Component {
 public:
  float speed = 14;       // of what leaves it
  float cooldown = 0.1f;  // seconds
  int maxHits = 0;        // after which it is gone; 0: it stays
  Ref<Animator> hitAnimator;
  EffectName hitVfx;
  RewardName hitRewardId;  // what each hit gives; empty: nothing
  Event<int> hit;          // how many more it stands. At the last one it is switched off already

  int HitsLeft() const { return maxHits - hitCount; }
  void SetHits(int left, int of);  // also of one that is gone: switched on again, it is as new

  void OnContactBegin(const Contact& contact) override { Hit(contact); }
  void OnContactStay(const Contact& contact) override { Hit(contact); }
  void FixedUpdate() override;
  DESCRIBE(Bumper, (Component), speed, cooldown, maxHits, hitAnimator, hitVfx, hitRewardId)

 private:
  void Hit(const Contact& contact);
  float remainingCooldown = 0;
  int hitCount = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
