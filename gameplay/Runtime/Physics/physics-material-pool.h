// Materials of their own for bodies that bounce in their own way for a while, such as a thrown seed.
#pragma once

#include "commons/talvero.h"
#include "engine/physics/physics.h"

namespace Talvero::Ottrel::Gameplay {

struct IPhysicsMaterialPool {
  // A copy of this one; of none, a plain one.
  virtual std::shared_ptr<PhysicsMaterial> Get(const std::shared_ptr<PhysicsMaterial>& basic) = 0;
  // Takes its material back, for the next body.
  virtual void TakeFrom(Body& body) = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
