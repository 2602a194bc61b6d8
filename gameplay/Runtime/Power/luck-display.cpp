#include "gameplay/Runtime/Power/luck-display.h"

#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/UI/floating-texts.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class LuckDisplaySystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<LuckDisplayQueue> lucky;
  Needs<DarazContext> daraz;
  Needs<FloatingTextRequests> texts;
};

void LuckDisplaySystem::Update(float deltaTime) {
  for (LuckDisplayContext& luck : lucky->Values()) {
    luck.Delay -= deltaTime;
    if (luck.Delay > 0) continue;
    if (luck.WithFeedback) daraz->Daraz->animator->Play("Luck");
    texts->Create({.Template = "lucky-text", .Position = luck.Position});
    lucky->SafeRemove(luck);
  }
}

ROOM_SYSTEMS(LuckDisplaySystem)
ROOM_QUEUE(LuckDisplayQueue, 4)

}  // namespace Talvero::Ottrel::Gameplay
