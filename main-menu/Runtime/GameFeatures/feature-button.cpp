#include "main-menu/Runtime/GameFeatures/feature-button.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::MainMenu {

// A hidden one stays away until the menu is made anew.
void GameFeatureButton::SetState(GameFeatureState state, int unlocksAtWorld) {
  isOpen = state == GameFeatureState::Unlocked;
  if (state == GameFeatureState::Hidden) {
    object->SetActive(false);
  } else {
    if (button) button->interactable = isOpen;
    for (const Ref<SceneObject>& part : lockedObjects) part->SetActive(!isOpen);
    for (const Ref<SceneObject>& part : unlockedObjects) part->SetActive(isOpen);
    if (lockedText && !isOpen) lockedText->text = fmt::format("Beat World {}", unlocksAtWorld - 1);
    if (lockedShape && icon) lockedShape->sprite = icon->sprite;
  }
  changed.Raise();
}

REGISTER(GameFeatureButton)

}  // namespace Talvero::Ottrel::MainMenu
