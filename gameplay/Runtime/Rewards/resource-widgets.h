// Counters of what the run has found so far, one for each resource.
#pragma once

#include "commons/Runtime/Resources/resource-view.h"
#include "commons/Runtime/Resources/resources.h"
#include "gameplay/Runtime/Rewards/earned-resources.h"
#include "gameplay/Runtime/Rooms/room-context.h"
#include "ui/pop-text.h"
#include "ui/ramping.h"
#include "ui/sliding-drawers.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Gameplay {

// Its ResourceVisual says for which resource it is.
class AccumulatedResourceWidgetPresenter final : public Presenter {
 public:
  void Prepare() override;
  bool ShowOnInitialize() const override { return room->IsGameplayRoom(); }  // elsewhere there is nothing to find
  const std::string& ResourceId() const { return visual->resourceId; }
  bool IsAnimating() const { return amount->IsAnimating(); }

 private:
  Element<ResourceVisual> visual;
  Element<Image> icon{"Icon"};
  Element<RampingText> amount{"Amount"};
  Needs<RoomContext> room;
  Needs<ResourceAccumulator> accumulator;
  Needs<IReadOnlyResourceRepository> resources;
  Needs<PopTextController> popTexts;
};

// Drawers that come out as resources are found, a new one for each new resource.
class AccumulatedWidgetsPresenter final : public Presenter {
 public:
  void Prepare() override;
  void Open(const std::string& resourceId);  // something is on its way there
  bool IsAnimating() const;                  // payments wait until this is over

 private:
  Element<SlidingDrawerContainerView> drawers;
  Needs<ResourceAccumulator> accumulator;
  Needs<UiFactory> ui;
  std::vector<std::shared_ptr<AccumulatedResourceWidgetPresenter>> widgets;
};

}  // namespace Talvero::Ottrel::Gameplay
