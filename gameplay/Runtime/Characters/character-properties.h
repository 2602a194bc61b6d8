// Heroes as numbers of a throw.
#pragma once

#include "gameplay/Runtime/Characters/character.h"

namespace Talvero::Ottrel::Gameplay {

struct ICharacterProperties {
  virtual float GetMass(std::string_view characterId) const = 0;
  virtual float GetFiringSpeed() const = 0;      // of a full pull
  virtual float GetAimLineDistance() const = 0;  // how far the preview goes: an x of the view, 0..1
  virtual float GetBounciness(std::string_view characterId) const = 0;
  virtual float GetScale(std::string_view characterId) const = 0;
};

// Into play, with the mass, size and bounce that it has in this run.
void Launch(Character& hero, const ICharacterProperties& properties, Vec2 from, Vec2 velocity);

}  // namespace Talvero::Ottrel::Gameplay
