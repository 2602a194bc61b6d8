#include "gameplay/Runtime/Characters/passing-heroes.h"

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

void PassingHeroes::Add(const Character& one, const Character& other) {
  pairs.push_back({one.circleCollider, other.circleCollider, 0.25f});
  Physics::IgnoreContacts(*one.circleCollider, *other.circleCollider, true);
}

void PassingHeroes::FixedTick() {
  std::erase_if(pairs, [](Pair& pair) {
    const auto& [one, other, seconds] = pair;
    if (!one || !other) return true;
    const bool isInPlay = one->IsActive() && other->IsActive();
    if (isInPlay && ((pair.seconds -= Time::FixedDelta) > 0 || Physics::Separate(*one, *other).distance <= 0))
      return false;
    Physics::IgnoreContacts(*one, *other, false);
    return true;
  });
}

ROOM_SERVICES(PassingHeroes)

}  // namespace Talvero::Ottrel::Gameplay
