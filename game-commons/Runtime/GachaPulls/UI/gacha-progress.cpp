#include "game-commons/Runtime/GachaPulls/UI/gacha-progress.h"

#include "commons/Runtime/Feedback/feedback.h"
#include "engine/data/describe.h"
#include "engine/scene/animation.h"
#include "engine/scene/scene-scope.h"

namespace Talvero::Ottrel::Commons::inline GachaPulls {

static constexpr float secondsToFill = 1, secondsAtLeast = 0.35f;

void GachaProgress::SetProgress(int amount, int limit) {
  label->text = fmt::format("{}/{}", amount, limit);
  fill->fillAmount = static_cast<float>(amount) / static_cast<float>(limit);
}

void GachaProgress::SetUpgradeAvailable(bool available) {
  if (!usualColor) usualColor = fill->color;
  fill->color = available ? upgradableColor : *usualColor;
  upgradable->SetActive(available);
}

Task<> GachaProgress::FillAsync(int from, int to, int limit, float speed) {
  const float seconds = std::clamp(secondsToFill * static_cast<float>(to - from) / static_cast<float>(limit),
                                   secondsAtLeast, secondsToFill);
  int shown = from;
  SetProgress(from, limit);
  sparks->Play();
  co_await Animate(*this, seconds / speed, Ease::InOutQuad, [=, this](float part) mutable {
    const int now = from + RoundToInt(part * static_cast<float>(to - from));
    if (now != std::exchange(shown, now)) Ask<IFeedbackController>(*this)->PlayFeedback("score_counted");
    label->text = fmt::format("{}/{}", now, limit);
    fill->fillAmount = glm::mix(static_cast<float>(from), static_cast<float>(to), part) / static_cast<float>(limit);
    sparks->object->SetPosition(fill->FillEdge());
  });
  sparks->Stop();
}

REGISTER(GachaProgress)

}  // namespace Talvero::Ottrel::Commons::inline GachaPulls
