// The canvas of a scene and what hangs on it, from the back to the front. The template "ui" brings all of it; a scene
// puts its own views into the windows:
//
//   {"template": "ui", "position": [0, -500], "inside": {"Canvas/Windows": {"children": [{"template": "hud"}]}}}
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/ui/ui.h"

namespace Talvero::UI {

class UiRoot : public Component {
 public:
  Ref<Engine::Canvas> Canvas;
  Ref<SceneObject> WindowRoot;    // what belongs to the scene
  Ref<SceneObject> OverlayRoot;   // what opens above it; the last one is the topmost
  Ref<SceneObject> FtueRoot;      // what leads a new player by the hand
  Ref<SceneObject> InputBlocker;  // takes every tap while it is switched on

  // The topmost one that is seen; nullptr when there is none. Some stay there, switched off.
  const SceneObject* TopOverlay() const {
    const auto overlays = OverlayRoot->Children();
    const auto top = std::find_if(overlays.rbegin(), overlays.rend(), [](auto* each) { return each->ActiveSelf(); });
    return top == overlays.rend() ? nullptr : *top;
  }
  DESCRIBE(UiRoot, (Component), Canvas, WindowRoot, OverlayRoot, FtueRoot, InputBlocker)
};

}  // namespace Talvero::UI
