#include "gameplay/Runtime/Mechanics/bouncing.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/data/describe.h"
#include "engine/scene/scene-scope.h"
#include "gameplay/Runtime/Rewards/room-rewards.h"

namespace Talvero::Ottrel::Gameplay {

// --- pads

Vec2 BouncePad::Bounce(Vec2 velocity, Vec2 normal, float bounciness) {
  const float approach = glm::dot(velocity, normal);
  return approach < 0 ? velocity - normal * (approach * (1 + bounciness)) : velocity;
}

void BouncePad::OnContactBegin(const Contact& contact) {
  if (animator) animator->Play("Hit");
  const float speed = glm::length(contact.relativeVelocity);
  if (!contact.otherBody || !contact.pointCount || speed <= minVelocityToRegisterHit ||
      contact.otherBody->Mass() < minMassToTriggerHit)
    return;
  const Vec2 place = (contact.points[0] + contact.points[contact.pointCount - 1]) / 2.0f;
  Ask<VfxPoolManager>(*this)->Show(hitVfx, Vec3(place, object->Position().z - 1));
  const Vec2 before = place - Normalized(contact.relativeVelocity) * hitPositionOffset;
  if (hitCount < MaxHits)
    hits[hitCount++] = {.place = looks->object->World().InversePoint(before),
                        .strength = velocityToStrengthCurve(speed),
                        .duration = velocityToDurationCurve(speed)};
}

void BouncePad::Update() {
  if (!hitCount) return;
  for (int i = hitCount; i-- > 0;)
    if ((hits[i].elapsed += Time::Delta()) >= hits[i].duration) hits[i] = hits[--hitCount];

  std::array<Vec4, MaxHits> places{}, strengths{};
  for (int i = 0; i < hitCount; ++i) {
    const HitInfo& hit = hits[i];
    places[i] = Vec4(hit.place, 0, 0);
    strengths[i].x = hit.strength * hitStrengthCurve(hit.elapsed / hit.duration);
  }
  Material& material = looks->OwnMaterial();
  material.SetVectors("_Hits", places);
  material.SetVectors("_HitStrengths", strengths);
}

// --- bumpers

void Bumper::FixedUpdate() { remainingCooldown -= Time::FixedDelta; }

void Bumper::SetHits(int left, int of) {
  maxHits = of;
  hitCount = of - left;
}

void Bumper::Hit(const Contact& contact) {
  const bool isSpent = maxHits > 0 && hitCount >= maxHits;
  if (remainingCooldown > 0 || isSpent || !contact.otherBody || !contact.pointCount) return;
  contact.otherBody->SetVelocity(-contact.normal * speed);
  remainingCooldown = cooldown;
  if (hitAnimator) hitAnimator->Play("BumperHit");
  Ask<VfxPoolManager>(*this)->Show(hitVfx, Vec3(contact.points[0], object->Position().z - 1));
  if (!hitRewardId.empty())
    MessageBus<GameplayRewardKeyContext>::SendMessage(
        {.RewardId = hitRewardId, .Position = contact.points[0], .ShowPop = true});
  ++hitCount;
  if (hitCount == maxHits) object->SetActive(false);
  hit.Raise(HitsLeft());
}

REGISTER(BouncePad)
REGISTER(Bumper)

}  // namespace Talvero::Ottrel::Gameplay
