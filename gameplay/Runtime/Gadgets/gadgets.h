// Gadgets: bodies with an ability of their own, which stand in the room or are thrown into it by heroes. They fire when
// something hits them hard enough, a few times, or as soon as they are there.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "gameplay/Runtime/Bodies/bodies.h"

namespace Talvero::Ottrel::Gameplay {

class GadgetPool final : public PoolableTemplatePool<Gadget> {
 public:
  using PoolableTemplatePool::PoolableTemplatePool;
};

// Jumps when something touches it.
class Plinky : public Gadget {
 public:
  Ref<Animator> hitAnimator;
  void OnContactBegin(const Contact& contact) override;
  DESCRIBE(Plinky, (Gadget), hitAnimator)
};

struct ActiveGadgetContext {
  Ref<Gameplay::Gadget> Gadget;
  int SkillActivationCount = 0;
  float RemainingCooldown = 0;  // seconds
};
using ActiveGadgetsQueue = ReferenceContextCollectionBase<ActiveGadgetContext>;

}  // namespace Talvero::Ottrel::Gameplay
