// What the player wins once a boss is beaten. It flies to counters, which take the place of all else on the screen.
#pragma once

#include "engine/scene/animation.h"
#include "gameplay/Runtime/Camera/close-up.h"
#include "gameplay/Runtime/Rewards/prize-counters.h"
#include "ui/ui-root.h"

namespace Talvero::Ottrel::Gameplay {

class BossTreasurePresenter final : public Presenter {
 public:
  void Prepare() override;
  Task<> Show() override;

 private:
  Task<> Announce();

  Element<Animator> banner{"Banner"};
  NeedsRef<UiRoot> root;
  Needs<CloseUp> closeUp;
  Needs<IFeedbackController> feedback;
  Needs<PrizeCountersPresenter> counters;
};

}  // namespace Talvero::Ottrel::Gameplay
