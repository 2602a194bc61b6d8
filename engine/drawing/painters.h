// Threads that draw what is seen for the first time, while the rest of the frame is listed.
#pragma once

#include <functional>

#include "engine/drawing/atlas.h"

namespace Engine::Painters {

struct Painting {
  Atlas::Spot spot;
  std::vector<Atlas::Raster> sizes;  // as Atlas::Fill takes them
};

// One thread draws all that this gives, so small pictures come together.
void Begin(std::function<std::vector<Painting>()> paint);

void Await();  // before the frame is drawn: all that was begun is in its place then

}  // namespace Engine::Painters
