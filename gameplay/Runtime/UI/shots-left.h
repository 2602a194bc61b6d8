// A dot for each throw of the room. Those that are made go out, and the one that is aimed throbs.
#pragma once

#include "commons/talvero.h"
#include "engine/scene/animation.h"

namespace Talvero::Ottrel::Gameplay {

class ShotsLeftView : public Component {
 public:
  Ref<SceneObject> firstDot;  // of this row; the others are made like it
  void Show(int left, int ofAll, bool aims);
  DESCRIBE(ShotsLeftView, (Component), firstDot)
};

}  // namespace Talvero::Ottrel::Gameplay
