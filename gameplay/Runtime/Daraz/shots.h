// Throws that were asked for: one is carried out in each physics step, the oldest first. What the player throws may
// come with copies of itself, later, and with more heroes fanned out beside it.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "engine/math.h"

namespace Talvero::Ottrel::Gameplay {

// Where a shot comes from. A player's throw can bring further shots with it, a multishot only split shots, and a split
// shot none.
enum class DarazShootFlags { None = 0, ThrownByPlayer = 1, ThrownByMultishot = 2, ThrownBySplitShot = 4 };

struct DarazShootContext {
  Vec2 ShootVector{0};  // the direction, as long as the pull is strong
  DarazShootFlags Flags = DarazShootFlags::None;
  std::string ShootFeedback;  // may be empty
  std::string CharacterId;
};
using DarazShootQueue = ReferenceContextCollectionBase<DarazShootContext>;

// The same throw again, a little later.
struct MultishotContext {
  Vec2 ShootVector{0};
  Vec3 ShootPosition{0};  // where the first hero was
  std::string Id;         // the hero's
  float Delay = 0;        // seconds
  bool Loaded = false;    // the launcher has been told
};
using MultishotQueue = ReferenceContextCollectionBase<MultishotContext>;

// The aims of the heroes beside a throw: up, down, further up ...
Vec2 SplitShotAim(Vec2 aim, int index, float angleStep);

}  // namespace Talvero::Ottrel::Gameplay
