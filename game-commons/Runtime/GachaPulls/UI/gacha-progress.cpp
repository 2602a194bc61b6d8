#include "game-commons/Runtime/GachaPulls/UI/gacha-progress.h"

#include "commons/Runtime/Feedback/feedback.h"
#include "engine/data/describe.h"
#include "engine/scene/animation.h"
#include "engine/scene/scene-scope.h"

namespace Talvero::Ottrel::Commons::inline GachaPulls {

void GachaProgress::SetProgress(int amount, int limit) {
  label->text = fmt::format("{}/{}", amount, limit);
  fill->fillAmount = static_cast<float>(amount) / static_cast<float>(limit);
}

void GachaProgress::SetUpgradeAvailable(bool available) {
  if (!usualColor) usualColor = fill->color;
  fill->color = available ? upgradableColor : *usualColor;
  if (available && !upgradable->ActiveSelf() && !upgradeAvailableFeedback.empty())
    Ask<IFeedbackController>(*this)->PlayFeedback(upgradeAvailableFeedback);
  upgradable->SetActive(available);
}

Task<> GachaProgress::FillAsync(int from, int to, int limit, float speed) {
  constexpr float SecondsAtLeast = 0.35f;
  const float whole = fillCurve.Duration();
  const float seconds =
      std::min(whole, std::max(SecondsAtLeast, whole * static_cast<float>(to - from) / static_cast<float>(limit)));
  int shown = from;
  SetProgress(from, limit);
  sparks->Play();
  co_await Animate(*this, seconds / speed, Ease::Linear, [=, this](float t) mutable {
    const float part = fillCurve(t * whole);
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
