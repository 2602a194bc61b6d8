#include "gameplay/Runtime/Rewards/prize-counters.h"

#include "engine/data/assets.h"
#include "engine/data/describe.h"
#include "engine/lists.h"
#include "engine/scene/animation.h"
#include "gameplay/announce.h"
#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"

namespace Talvero::Ottrel::Gameplay {

void PrizeFountain::Show(const ResourceAmount& prize, Vec2 place) const {
  const Ref<PoolableVfx> shown = vfxPools->Show(settings->vfxKey, Vec3(place, -3));
  if (!shown) return;
  ParticleSystem& particles = *shown->object->Get<ParticleSystem>();
  particles.sprites = {icons->LoadSprite(prize.ResourceId)};
  particles.burst = std::clamp(prize.Amount, 1, particles.most);
}

void PrizeCountersPresenter::Collect(const ResourceAmount& prize, Vec2 place) {
  constexpr int MostIcons = 4;
  fountain->Show(prize, place);
  Counter& counter = CounterOf(prize.ResourceId);
  if (counter.Total > 0) counter.Gain += prize.Amount;  // the first prize is all that a counter shows
  counter.Total += prize.Amount;
  const Ref<Canvas> canvas = view->object->GetInParents<Canvas>();
  counter.Flight->object->SetPosition(canvas->camera->ScreenToWorld(Camera::Main()->WorldToScreen(place)));
  counter.Flight->burst = std::clamp(prize.Amount, 1, MostIcons);
  counter.Flight->Play();
}

bool PrizeCountersPresenter::IsAnimating() const {
  return std::ranges::any_of(counters, [](const Counter& counter) {
    return counter.Amount && (counter.Flight->IsPlaying() || counter.Amount->IsAnimating());
  });
}

PrizeCountersPresenter::Counter& PrizeCountersPresenter::CounterOf(const std::string& resourceId) {
  if (Counter* known = FindBy(&Counter::ResourceId, resourceId, counters)) return *known;
  SceneObject& object = Clone(Assets::NeedTemplate("prize-counter"), view->object);
  const std::shared_ptr<Sprite> icon = icons->LoadSprite(resourceId);
  object.Get<RewardAnchor>()->ids = {resourceId};
  object.Child("Icon")->Get<Image>()->sprite = icon;
  Counter& counter = counters.emplace_back(Counter{.ResourceId = resourceId,
                                                   .Amount = object.Get<RampingText>(),
                                                   .Flight = object.Child("Flight")->Get<ParticleSystem>()});
  counter.Flight->sprites = {icon};
  counter.Flight->arrived.Add(*this, [this, &counter] { Receive(counter); });
  object.Get<Animator>()->Play(IsRow() ? "FromAbove" : "FromLeft");
  Fit();
  return counter;
}

// Once nothing flies there any more, its gain pops up beside it, or below when another counter stands beside it.
void PrizeCountersPresenter::Receive(Counter& counter) {
  SceneObject& object = *counter.Amount->object;
  object.Get<Animator>()->Play("Receive");
  counter.Amount->SetValue(static_cast<float>(counter.Total), false);
  feedback->PlayFeedback("reward_collected");
  if (counter.Flight->Count() > 0 || counter.Gain == 0) return;
  const std::string gain = std::to_string(std::exchange(counter.Gain, 0));
  if (IsRow())
    popTexts->Show(gain, object, Vec2(0, -120));
  else
    popTexts->ShowBeside(gain, object);
}

// A sack of blueprints brings a counter for each hero: a column of so many would leave the screen.
void PrizeCountersPresenter::Fit() {
  constexpr float Margin = 36;  // below the last one
  Ui::LayoutNow();
  const Rect& all = *view->object->Get<Rect>();
  const float room = view->object->Parent()->Get<Rect>()->Size().y + all.Position().y - Margin;
  if (all.Size().y > room) view->object->SetLocalScale(room / all.Size().y);
}

REGISTER(PlinkoVisualSettings)

PRESENTER(PrizeCountersPresenter)
ROOM_SERVICES(PrizeFountain)

}  // namespace Talvero::Ottrel::Gameplay
