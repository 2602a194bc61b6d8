#include "gameplay/Runtime/Camera/close-up.h"

#include "engine/scene/animation.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

void CloseUp::Show(Vec2 where, float seconds) {
  followed = nullptr;
  place = where;
  glance = Glance(seconds);
  isSlow = true;
}

void CloseUp::Tick() {
  constexpr float Slow = 1.0f / 3, SecondsThere = 0.16f, SecondsBack = 0.4f;
  if (followed) place = Flat(followed->Position());
  if (isSlow && glance.IsOver()) isSlow = false;
  speed.Set(isSlow ? Slow : 1);
  way = MoveTowards(way, IsShowing() ? 1 : 0, Time::UnscaledDelta() / (IsShowing() ? SecondsThere : SecondsBack));
}

float CloseUp::Nearness() const { return Eased(Ease::InOutQuad, way); }

// What is near the edge comes well into the picture, but not much further than the room is painted.
Vec2 CloseUp::Shift(Vec2 from, Vec2 view) const {
  constexpr float Margin = 3, Furthest = 2.5f;
  const Vec2 there = place - from, calm = glm::clamp(there, -Zoom * view, Zoom * view);
  const Vec2 beyond = there - calm, seen = glm::max((1 - Zoom) * view - Margin, Vec2(0));
  return calm + glm::clamp(beyond - glm::clamp(beyond, -seen, seen), Vec2(-Furthest, 0), Vec2(Furthest, Furthest));
}

ROOM_SERVICES(CloseUp)

}  // namespace Talvero::Ottrel::Gameplay
