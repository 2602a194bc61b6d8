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

// As near as it can be with the launcher in sight, whose left end is the same in every room. What flies high comes well
// into the picture, but not much further than the room is painted.
Box CloseUp::Seen(const Box& calm) const {
  constexpr float Launcher = -11.6f, Margin = 3, Highest = 2.5f;
  if (way == 0) return calm;
  const float left = std::max(Launcher, calm.min.x), right = std::clamp(place.x + Margin, left, calm.max.x);
  const float part = std::clamp((right - left) / calm.Size().x, 1 - Zoom, 1.0f);
  const Vec2 half = calm.Extents() * part, spare = calm.Extents() - half;
  const float x =
      std::clamp(place.x, std::max(right - half.x, calm.min.x + half.x), std::max(left + half.x, right - half.x));
  const float y = calm.Center().y + std::clamp(place.y - calm.Center().y, -spare.y, spare.y);
  const float higher = std::clamp(place.y + Margin - (y + half.y), 0.0f, Highest);
  const Box near = Box::Around({x, y + higher}, 2.0f * half);
  const float nearness = Eased(Ease::InOutQuad, way);
  return {glm::mix(calm.min, near.min, nearness), glm::mix(calm.max, near.max, nearness)};
}

ROOM_SERVICES(CloseUp)

}  // namespace Talvero::Ottrel::Gameplay
