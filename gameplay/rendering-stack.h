// What a room is seen through. Stands in the scene of a room, where its fields are set.
#pragma once

#include "commons/talvero.h"
#include "engine/ui/ui.h"

namespace Talvero::Ottrel::Gameplay {

class RenderingStack : public Component {
 public:
  Ref<SceneObject> CameraRoot;  // shakes what the game camera shows
  Ref<Camera> GameCamera;
  Ref<Camera> UiCamera;
  Ref<SpriteRenderer> BackgroundRenderer;
  Ref<Canvas> UiCanvas;
  Ref<SceneObject> FastForwardEffect;  // on while the game runs fast
  DESCRIBE(RenderingStack, (Component), CameraRoot, GameCamera, UiCamera, BackgroundRenderer, UiCanvas,
           FastForwardEffect)
};

}  // namespace Talvero::Ottrel::Gameplay
