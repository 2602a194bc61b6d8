// Tells the player when only luck made it happen.
#pragma once

#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/UI/floating-texts.h"

namespace Talvero::Ottrel::Gameplay {

struct LuckDisplayContext {
  Vec2 Position{0};
  float Delay = 0;            // seconds
  bool WithFeedback = false;  // the launcher rejoices too
};
using LuckDisplayQueue = ReferenceContextCollectionBase<LuckDisplayContext>;

class LuckDisplaySystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<LuckDisplayQueue> lucky;
  Needs<DarazContext> daraz;
  Needs<FloatingTextRequests> texts;
};

}  // namespace Talvero::Ottrel::Gameplay
