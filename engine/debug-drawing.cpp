#include <algorithm>

#include "engine/draw-list.h"
#include "engine/physics.h"
#include "engine/time.h"

namespace Engine {

struct DebugMark {
  Vec2 from, to;
  Color color;
  double until;
};
static std::vector<DebugMark> marks;

void Graphics::DebugLine(Vec2 from, Vec2 to, Color color, float seconds) {
  marks.push_back({from, to, color, Time::UnscaledNow() + seconds});
}

void AddDebugDrawing(DrawList& list) {
  list.color = {};
  list.material = nullptr;
  list.cut = nullptr;
  const float width = 2 * list.Pixel();
  list.place = {};
  for (const DebugMark& mark : marks) list.AddLine(std::array{mark.from, mark.to}, width, mark.color);
  std::erase_if(marks, [](const DebugMark& mark) { return mark.until <= Time::UnscaledNow(); });
}

}  // namespace Engine
