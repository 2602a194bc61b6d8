#include "ui/toggle-button.h"

#include "engine/data/describe.h"

namespace Talvero::UI {

void ToggleButton::OnCreated() {
  button->clicked.Add(*this, [this] { Toggle(); });
}

// What was switched off while it stood on the screen forgot what it played.
void ToggleButton::OnEnabled() { wasSet ? SetValue(value) : Take(value); }

void ToggleButton::Take(bool newValue) {
  value = newValue;
  if (offObject) offObject->SetActive(!value);
}

void ToggleButton::Toggle() {
  Take(!value);
  animator->Play(value ? "ToggleOn" : "ToggleOff");
  Toggled.Raise(value);
}

void ToggleButton::SetValue(bool newValue) {
  Take(newValue);
  wasSet = true;
  animator->Play(value ? "Enable" : "Disable");
}

void ToggleButton::SetInteractable(bool interactable) {
  button->interactable = interactable;
  if (interactable)
    SetValue(value);
  else
    animator->Play("DisabledVisually");
}

REGISTER(ToggleButton)

}  // namespace Talvero::UI
