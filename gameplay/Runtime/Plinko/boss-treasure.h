// What the player wins once a boss is beaten. It flies to counters, which take the place of all else on the screen.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Resources/resources.h"
#include "commons/Runtime/Rewards/rewards.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/scene/animation.h"
#include "gameplay/Runtime/Camera/close-up.h"
#include "gameplay/gameplay.h"
#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"
#include "ui/presenter.h"
#include "ui/ramping.h"

namespace Talvero::Ottrel::Gameplay {

class BossTreasurePresenter final : public Presenter {
 public:
  void Prepare() override;
  Task<> Show() override;
  bool IsCollecting() const { return underway > 0; }

 private:
  Task<> Announce();
  Task<> Collect(ResourceAmount prize, Vec2 place);  // from a place in the room
  Ref<RampingText> CounterOf(const std::string& resourceId);

  Element<SceneObject> counters{"Counters"};
  Element<Animator> banner{"Banner"};
  NeedsRef<Talvero::UI::UiRoot> root;
  Needs<CloseUp> closeUp;
  Needs<IResourceIconLoader> icons;
  Needs<IFeedbackController> feedback;
  Needs<IVfxPoolManager> vfxPools;
  Needs<Metagame::Commons::RewardEmissions> emissions;
  int underway = 0;  // prizes
};

}  // namespace Talvero::Ottrel::Gameplay
