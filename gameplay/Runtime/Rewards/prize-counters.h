// What is won on a board springs up there and flies to its counter on the screen: one for each resource, from the first
// time on. They only show the prize: the caller has counted it before.
#pragma once

#include <deque>

#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Resources/resources.h"
#include "commons/Runtime/Rewards/rewards.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/drawing/particles.h"
#include "ui/pop-text.h"
#include "ui/presenter.h"
#include "ui/ramping.h"

namespace Talvero::Ottrel::Gameplay {

// Of everything that pays on a board: that of the event, and those below bosses.
class PlinkoVisualSettings : public Settings {
 public:
  EffectName vfxKey;                                     // shown where a reward was won; empty: nothing
  float delayBeforeConsume = 1, delayBeforeNewWave = 1;  // seconds that a wave's rewards can be looked at
  DESCRIBE(PlinkoVisualSettings, (), vfxKey, delayBeforeConsume, delayBeforeNewWave)
};

// Springs up where something was won.
class PrizeFountain final : public virtual Service {
 public:
  void Show(const ResourceAmount& prize, Vec2 place) const;

 private:
  Needs<PlinkoVisualSettings> settings;
  Needs<ResourceIconLoader> icons;
  Needs<VfxPoolManager> vfxPools;
};

class PrizeCountersPresenter final : public Presenter {
 public:
  void Collect(const ResourceAmount& prize, Vec2 place);  // from there in the room
  bool IsAnimating() const;                               // some of it is still on its way, or being added

 private:
  struct Counter {
    std::string ResourceId;
    int Total = 0;
    int Gain = 0;  // that hasn't popped up yet
    Ref<RampingText> Amount;
    Ref<ParticleSystem> Flight;
  };
  Counter& CounterOf(const std::string& resourceId);
  void Receive(Counter& counter);
  void Fit();
  bool IsRow() const { return all->Rules().direction == Direction::Row; }  // along the upper edge

  std::deque<Counter> counters;  // they keep their place
  Needs<PrizeFountain> fountain;
  Needs<ResourceIconLoader> icons;
  Needs<IFeedbackController> feedback;
  Needs<PopTextController> popTexts;
  Element<Layout> all;
};

}  // namespace Talvero::Ottrel::Gameplay
