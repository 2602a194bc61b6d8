#include "gameplay/Runtime/Plinko/plinko-bumper.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/data/describe.h"
#include "engine/scene/scene-scope.h"

namespace Talvero::Ottrel::Gameplay {

void PlinkoBumper::OnCreated() {
  bumper->hit.Add(*this, [this](int hitsLeft) {
    ShowHealth();
    MessageBus<PlinkoBumperDamageContext>::SendMessage({this});
    if (hitsLeft > 0) return;
    Burst();
    MessageBus<PlinkoBumperDestroyedContext>::SendMessage({this});
  });
}

void PlinkoBumper::SetHealth(int hp, int maxHp) {
  bumper->SetHits(hp, maxHp);
  ShowHealth();
}

void PlinkoBumper::SetProgress(float left) {
  if (progressImage) progressImage->fillAmount = left;
}

void PlinkoBumper::ShowHealth() {
  SetProgress(Left());
  for (size_t i = 0; i < cracks.size(); ++i)
    cracks[i]->SetActive(1 - Left() > static_cast<float>(i) / static_cast<float>(cracks.size()));
}

void PlinkoBumper::DisplayRewards(std::shared_ptr<Sprite> prize, int count) {
  if (!icon) return;
  icon->sprite = std::move(prize);
  amount->text = std::to_string(count);
}

void PlinkoBumper::Burst() {
  Ask<VfxPoolManager>(*this)->Show(burst, object->Position() + Vec3(0, 0, -2));
  Ask<IFeedbackController>(*this)->PlayFeedback(burstFeedback);
}

REGISTER(PlinkoBumper)

}  // namespace Talvero::Ottrel::Gameplay
