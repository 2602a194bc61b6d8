// Figures of heroes without their bodies: for what only looks like them.
#pragma once

#include "gameplay/Runtime/Characters/character.h"

namespace Talvero::Ottrel::Gameplay {

struct ICharacterVisualsPool : virtual IGamePoolOf<CharacterVisuals> {};  // by the hero's id

// A pale copy of a hero, as large as it is now.
struct CharacterCapture {
  std::string CharacterId;
  Ref<SceneObject> Capture;  // holds the figure; the caller gives it its place
  Ref<CharacterVisuals> Visuals;
};
struct ICharacterCapturePool {
  virtual CharacterCapture Get(const Character& character) = 0;
  virtual void Return(const CharacterCapture& capture) = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
