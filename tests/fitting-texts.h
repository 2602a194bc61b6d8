// What everybody must be able to read.
#pragma once

#include <set>

#include "engine/ui/ui.h"

namespace Talvero::UI {

using namespace Engine;

// Letters must be seen whole and be no smaller than a 28th of the canvas' height. Those that must fit a narrow place
// may be as small as on a phone.
inline void CheckPlace(const Text& text, float canvasHeight, std::string_view screen, std::set<std::string>& mistakes) {
  const std::string name = fmt::format("{}: \"{}\"", screen, text.text);
  const Vec2 room = text.box.Size() + 1.f, taken = text.TextSize();
  if (taken.x > room.x || taken.y > room.y)
    mistakes.insert(fmt::format("{} needs {}x{}, not {}x{}", name, taken.x, taken.y, room.x, room.y));
  const float smallest = (text.fit ? Canvas::Design.y : canvasHeight) / 28 - 0.1f;
  const float scale = std::abs(text.object->Scale().x / text.object->GetInParents<Canvas>()->object->Scale().x);
  if (text.ShownSize() * scale < smallest)
    mistakes.insert(fmt::format("{} is too small at {}", name, text.ShownSize() * scale));
}

}  // namespace Talvero::UI
