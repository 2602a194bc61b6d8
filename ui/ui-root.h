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
  // The topmost that is seen; none on the menu itself. The loading overlay stays there, switched off.
  const SceneObject* TopOverlay() const {
    const SceneObject* top = nullptr;
    for (const SceneObject* overlay : OverlayRoot->Children())
      if (overlay->ActiveSelf()) top = overlay;
    return top;
  }
  DESCRIBE(UiRoot, (Component), Canvas, WindowRoot, OverlayRoot, FtueRoot, InputBlocker)
};

}  // namespace Talvero::UI
