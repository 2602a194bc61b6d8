// Pupils that follow something within their eyes.
#pragma once

#include "commons/talvero.h"
#include "engine/scene/scene.h"

namespace Talvero::Ottrel::Gameplay {

class Gaze : public Component {
 public:
  float reach = 0.05f;  // how far they move
  void LookAt(Vec2 place) { target = place; }
  void LookAhead() { target.reset(); }
  void Update() override;
  DESCRIBE(Gaze, (Component), reach)

 private:
  std::optional<Vec2> target;
};

}  // namespace Talvero::Ottrel::Gameplay
