#include "game-commons/Runtime/GachaPulls/UI/reward-card.h"

#include "game-commons/Runtime/Skills/rarity-tag.h"
#include "ui/skip-animations.h"

namespace Talvero::Ottrel::Commons::inline GachaPulls {

static constexpr float skipAnimationSpeed = 3;

void RewardCardPresenter::Prepare() {
  view->object->SetSiblingIndex(0);  // behind the one that is leaving
  amountText->text = std::to_string(context->CardsGiven);
  SetRarity(*light, Rarity());
  isNew->SetActive(false);
  SetSpeed(context->SkipAnimations || SkipAnimationsProvider::SkipAnimations() ? skipAnimationSpeed : 1);
  whenHidden = [this] { ShowAnother(++turned); };
  ShowAnother(turned);
  anywhere->clicked.Add(*this, [this] {
    SetSpeed(skipAnimationSpeed);
    clicked.Complete();
  });
}

void RewardCardPresenter::SetSpeed(float times) {
  speed = times;
  moves->SetFloat("Speed", speed);
  amount->SetFloat("Speed", speed);
}

// The rarer it is, the more faces pass by, ever slower.
Task<> RewardCardPresenter::PlayAcceptAsync() {
  const int turns = 4 + 2 * static_cast<int>(Rarity());
  co_await view->Play(context->SkipAnimations ? "Accept" : "Unpack");
  for (int turn = 1; turn <= turns; ++turn) {
    moves->SetFloat("Pace", speed * glm::mix(1.1f, 0.45f, static_cast<float>(turn) / static_cast<float>(turns)));
    co_await view->Play("Turn");
  }
  if (Rarity() >= Rarity::Epic) co_await view->Play("Suspense");
  co_await view->Play("Reveal");
}

void RewardCardPresenter::OnAnimationEvent(std::string_view event) {
  if (event == "Hidden") return whenHidden();
  if (event != "FinalHidden") return Presenter::OnAnimationEvent(event);
  constexpr std::string_view sounds[] = {"card_common", "card_rare", "card_epic", "card_legendary", "card_legendary"};
  feedbacks->PlayFeedback(sounds[static_cast<int>(Rarity())]);
  Reveal();
  isNew->SetActive(context->CardsInInventory == 0);
  amount->Play("ShowAmount");
}

Task<> RewardCardPresenter::ProgressToAsync(int amountNow) {
  co_await amount->PlayAndWait("HideAmount");
  co_await Progress(amountNow);
}

Task<> RewardCardPresenter::FlipAsync(std::function<void()> change) {
  whenHidden = std::move(change);
  return view->Play("FlipReward");
}

Task<> RewardCardPresenter::WaitForClickAsync() {
  moves->Play("Claim");
  return clicked;
}

PRESENTER(GachaPresenter, "gacha")

}  // namespace Talvero::Ottrel::Commons::inline GachaPulls
