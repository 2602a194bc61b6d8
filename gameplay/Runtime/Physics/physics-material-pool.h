// Materials of their own for bodies that bounce in their own way for a while, such as a thrown seed.
#pragma once

#include "engine/physics/physics.h"
#include "gameplay/gameplay.h"

namespace Talvero::Ottrel::Gameplay {

struct IPhysicsMaterialPool {
  virtual std::shared_ptr<PhysicsMaterial> Get(
      const std::shared_ptr<PhysicsMaterial>& basic) = 0;  // a copy; none: plain
  virtual void TakeFrom(Body& body) = 0;                   // its material, for the next one
};

}  // namespace Talvero::Ottrel::Gameplay
