#include "gameplay/Runtime/Rewards/resource-widgets.h"

#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"

namespace Talvero::Ottrel::Gameplay {

void AccumulatedResourceWidgetPresenter::Prepare() {
  if (const Resource* resource = resources->Get(ResourceId())) icon->sprite = resource->Icon;
  amount->SetValue(static_cast<float>(accumulator->GetCurrent(ResourceId())), true);
  accumulator->ResourceUpdated.Add(*this, [this](const std::string& id, int total, int added) {
    if (id != ResourceId()) return;
    amount->SetValue(static_cast<float>(total), false);
    if (added != 0) popTexts->ShowBeside(std::to_string(added), *view->object);  // a lost run may bring nothing more
  });
}

void AccumulatedWidgetsPresenter::Prepare() {
  accumulator->ResourceUpdated.Add(*this, [this](const std::string& id, int, int) { Open(id); });
}

void AccumulatedWidgetsPresenter::Open(const std::string& resourceId) {
  for (const auto& widget : widgets)
    if (widget->ResourceId() == resourceId) return drawers->ShowDrawer(widget->view->object->Get<Rect>());
  View& widget = Clone(Assets::Component<View>("found-resource"), view->object);
  widget.object->Get<ResourceVisual>()->resourceId = resourceId;
  widget.object->Get<RewardAnchor>()->ids = {resourceId};
  widgets.push_back(std::static_pointer_cast<AccumulatedResourceWidgetPresenter>(ui->Fill(widget)));
  drawers->AddDrawer(widget.object->Get<Rect>(), true);
}

bool AccumulatedWidgetsPresenter::IsAnimating() const {
  return std::ranges::any_of(widgets, [](auto& widget) { return widget->IsAnimating(); });
}

PRESENTER(AccumulatedResourceWidgetPresenter)
PRESENTER(AccumulatedWidgetsPresenter)

}  // namespace Talvero::Ottrel::Gameplay
