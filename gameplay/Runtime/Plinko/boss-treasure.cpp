#include "gameplay/Runtime/Plinko/boss-treasure.h"

#include "engine/data/assets.h"
#include "engine/drawing/particles.h"
#include "gameplay/Runtime/Rewards/run-rewards.h"

namespace Talvero::Ottrel::Gameplay {

void BossTreasurePresenter::Prepare() {
  MessageBus<GameplayRewardContext>::RegisterListener(
      *this, [this](const GameplayRewardContext& won) { Collect(won.Reward, won.Position); });
}

// Nothing lies over him while he bursts.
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

Task<> BossTreasurePresenter::Collect(ResourceAmount prize, Vec2 place) {
  ++underway;
  feedback->PlayFeedback("slot_paid");
  if (const Ref<PoolableVfx> fountain = vfxPools->Show("prize-fountain", Vec3(place, 0)))
    fountain->object->Get<ParticleSystem>()->sprites = {icons->LoadSprite(prize.ResourceId)};
  const Ref<RampingText> counter = CounterOf(prize.ResourceId);
  const Vec2 from = root->Canvas->camera->ScreenToWorld(Camera::Main()->WorldToScreen(place));
  const int count = prize.Amount < 10 ? prize.Amount : prize.Amount / 10;  // of heaps, one for ten
  co_await emissions->EmitAsync(prize.ResourceId, count, Vec3(from, 0), [counter, amount = prize.Amount] {
    if (counter) counter->SetValue(counter->TargetValue() + static_cast<float>(amount), false);
  });
  --underway;
}

Ref<RampingText> BossTreasurePresenter::CounterOf(const std::string& resourceId) {
  for (const Ref<Metagame::Commons::RewardAnchor>& anchor :
       counters->GetAllInChildren<Metagame::Commons::RewardAnchor>())
    if (anchor->resourceId == resourceId) return anchor->object->GetInChildren<RampingText>();
  SceneObject& counter = Clone(Assets::NeedTemplate("treasure-counter"), &*counters);
  Metagame::Commons::RewardAnchor& anchor = *counter.Get<Metagame::Commons::RewardAnchor>();
  anchor.resourceId = resourceId;
  anchor.arrived.Add(anchor, [animator = counter.Get<Animator>()] { animator->Trigger("Receive"); });
  counter.Child("Icon")->Get<Image>()->sprite = icons->LoadSprite(resourceId);
  return counter.GetInChildren<RampingText>();
}

PRESENTER(BossTreasurePresenter, "boss-treasure")

}  // namespace Talvero::Ottrel::Gameplay
