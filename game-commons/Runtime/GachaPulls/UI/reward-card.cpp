#include "game-commons/Runtime/GachaPulls/UI/reward-card.h"

#include "engine/animation.h"

namespace Talvero::Ottrel::Commons::inline GachaPulls {

static constexpr float skipAnimationSpeed = 3, secondsToFill = 0.6f;

void RewardCardPresenter::Prepare() {
  amount->text = fmt::format("+{}", context->CardsGiven);
  isNew->SetActive(context->CardsInInventory == 0);
  ShowProgress(context->CardsInInventory);
  SetSpeed(context->SkipAnimations ? skipAnimationSpeed : 1);
  anywhere->clicked.Add(*this, [this] {
    SetSpeed(skipAnimationSpeed);
    clicked.Complete();
  });
}

void RewardCardPresenter::SetSpeed(float speed) { view->object->Get<Animator>()->SetFloat("Speed", speed); }

void RewardCardPresenter::SetProgress(int reached, int limit) {
  count->text = fmt::format("{}/{}", reached, limit);
  bar->fillAmount = static_cast<float>(reached) / static_cast<float>(std::max(limit, 1));
}

Task<> RewardCardPresenter::ProgressToAsync(int amount) {
  const int before = context->CardsInInventory;
  co_await Animate(
      *bar, context->SkipAnimations ? secondsToFill / skipAnimationSpeed : secondsToFill, Ease::InOutQuad,
      [this, before, amount](float t) { ShowProgress(before + RoundToInt(t * static_cast<float>(amount - before))); });
}

PRESENTER(GachaPresenter, "gacha")

}  // namespace Talvero::Ottrel::Commons::inline GachaPulls
