// Heroes that start together don't push each other off their ways, which cross in front of the launcher: they pass
// through each other for a moment, and until they are apart.
#pragma once

#include "gameplay/Runtime/Characters/character.h"

namespace Talvero::Ottrel::Gameplay {

class PassingHeroes final : public virtual Service, public IFixedTickable {
 public:
  void Add(const Character& one, const Character& other);
  void FixedTick() override;

 private:
  struct Pair {
    Ref<CircleCollider> one, other;
    float seconds;  // at least
  };
  std::vector<Pair> pairs;
};

}  // namespace Talvero::Ottrel::Gameplay
