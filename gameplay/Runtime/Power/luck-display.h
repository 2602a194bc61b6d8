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
  LuckDisplaySystem(std::shared_ptr<LuckDisplayQueue> lucky, std::shared_ptr<DarazContext> daraz,
                    std::shared_ptr<FloatingTextRequests> texts)
      : lucky(std::move(lucky)), daraz(std::move(daraz)), texts(std::move(texts)) {}
  void Update(float deltaTime) override;

 private:
  const std::shared_ptr<LuckDisplayQueue> lucky;
  const std::shared_ptr<DarazContext> daraz;
  const std::shared_ptr<FloatingTextRequests> texts;
};

}  // namespace Talvero::Ottrel::Gameplay
