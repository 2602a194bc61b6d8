#include "gameplay/Runtime/Plinko/boss-treasure.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "gameplay/Runtime/Rewards/room-rewards.h"

namespace Talvero::Ottrel::Gameplay {

void BossTreasurePresenter::Prepare() {
  MessageBus<GameplayRewardContext>::RegisterListener(*this, [this](const GameplayRewardContext& won) {
    feedback->PlayFeedback("slot_paid");
    counters->Collect(won.Reward, won.Position);
  });
}

// The banner waits until the boss has burst, or it would cover him.
Task<> BossTreasurePresenter::Announce() {
  co_await Until([this] { return !closeUp->IsShowing(); });
  if (!banner) co_return;
  banner->object->SetActive(true);
  banner->Play("Announce");
}

Task<> BossTreasurePresenter::Show() {
  Announce();
  const Ref<CanvasGroup> others = root->WindowRoot->Get<CanvasGroup>();
  Animate(*view, 0.3f, Ease::Linear, [others](float part) { others->alpha = 1 - part; });
  return Presenter::Show();
}

PRESENTER(BossTreasurePresenter, "boss-treasure")

}  // namespace Talvero::Ottrel::Gameplay
