// What makes the launcher's health grow: abilities, pickups, skills.
#pragma once

#include "commons/talvero.h"

namespace Talvero::Ottrel::Gameplay {

struct MaxHealthChanged {  // news
  int Now = 0;
};

struct IDarazHealing {
  virtual void HealRelative(float factor) = 0;  // by this part of the most health
  virtual void AddShield(int amount) = 0;       // so many hits cost nothing
  virtual void ShowHealed(int health) = 0;      // above the launcher, for code that heals by itself
};

}  // namespace Talvero::Ottrel::Gameplay
