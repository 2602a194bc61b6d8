#include "gameplay/Runtime/Plinko/plinko-balls.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "engine/data/describe.h"
#include "engine/random.h"
#include "engine/time.h"

namespace Talvero::Ottrel::Gameplay {

void PlinkoBall::Paint(Color color) {
  paint->color = color;
  trail->colors.colors = {{0, color}};
}

// One may come to lie on the top of a peg, or on another ball. It would sleep there, and its wave never end.
void PlinkoBall::FixedUpdate() {
  seconds += Time::FixedDelta;
  still = glm::length(ballBody->Velocity()) < 0.2f ? still + Time::FixedDelta : 0;
  if (still < 0.2f) return;
  ballBody->SetVelocity({Random::Value() < 0.5f ? -1.5f : 1.5f, 1});
  ++pushes;
  still = 0;
}

void PlinkoLaunchArea::SetActive(bool on) {
  active = on;
  if (!on) angle = 0;
  launcherVisuals->SetActive(on);
}

void PlinkoLaunchArea::LateUpdate() {
  if (active && AllowMovement) {
    angle += direction * angularSpeed * Time::Delta();
    const float end = angleRange / 2;
    if (std::abs(angle) >= end) {
      angle = std::clamp(angle, -end, end);
      direction = -direction;
    }
  }
  launcherVisuals->SetLocalRotation(angle);
}

void PlinkoBallKillZone::OnTriggerEnter(Collider& other) {
  if (const Ref<PlinkoBall> ball = other.object->GetInParents<PlinkoBall>())
    MessageBus<PlinkoBallKillContext>::SendMessage({ball});
}

REGISTER(PlinkoBall)
REGISTER(PlinkoLaunchArea)
REGISTER(PlinkoBallKillZone)

}  // namespace Talvero::Ottrel::Gameplay
