// A purse: how much the player has of a resource, and when the next one comes by itself. Its RewardAnchor says of
// which. What still flies towards it counts once it has arrived.
#pragma once

#include "commons/Runtime/PlayerResources/player-resources.h"
#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"
#include "ui/pop-text.h"
#include "ui/presenter.h"
#include "ui/ramping.h"

namespace Talvero::Metagame::Commons::inline Resources {

class ResourceWidgetPresenter final : public Talvero::UI::Presenter, public ITickable {
 public:
  void Prepare() override;
  void Tick() override;

 private:
  void ShowAmount(bool instantly);
  void ShowTime();

  Talvero::UI::Element<RewardAnchor> anchor;
  Talvero::UI::Element<Image> icon{"Icon"};
  Talvero::UI::Element<Talvero::UI::RampingText> amount{"Amount"};
  Talvero::UI::Element<SceneObject> infinite{"Infinite"};
  Talvero::UI::Element<Text> time{"Time"};
  Needs<Talvero::Commons::IReadOnlyResourceRepository> resources;
  Needs<Talvero::Commons::IPlayerResourceHandler> balances;
  Needs<Talvero::Commons::IInfinitePlayerResourceHandler> infinity;
  Needs<Talvero::Commons::IPendingReceipts> pendingReceipts;
  Needs<Talvero::Commons::IDateTimeProvider> clock;
  Needs<Talvero::UI::PopTextController> popTexts;
  const Talvero::Commons::Resource* resource = nullptr;
  int64_t shownSecond = 0;
};

}  // namespace Talvero::Metagame::Commons::inline Resources
