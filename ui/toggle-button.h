// A switch that is animated. A tap plays "ToggleOn" or "ToggleOff"; what the game itself sets, "Enable" or "Disable".
#pragma once

#include "commons/talvero.h"
#include "engine/scene/animation.h"
#include "engine/ui/ui.h"

namespace Talvero::UI {

class ToggleButton : public Component {
 public:
  Ref<Button> button;
  Ref<Animator> animator;
  Ref<SceneObject> offObject;  // seen while it is off; may be none

  Event<bool> Toggled;  // by a tap
  bool Value() const { return value; }
  void SetValue(bool value);
  void SetInteractable(bool interactable);  // when it isn't, it plays "DisabledVisually"

  void OnCreated() override;
  void OnEnabled() override;
  DESCRIBE(ToggleButton, (Component), button, animator, offObject)

 private:
  void Toggle();
  void Take(bool newValue);
  bool value = false;
  bool wasSet = false;
};

}  // namespace Talvero::UI
