#include "gameplay/Runtime/Rewards/resource-widgets.h"

namespace Talvero::Ottrel::Gameplay {

void AccumulatedResourceWidgetPresenter::Prepare() {
  if (const Resource* resource = resources->Get(ResourceId())) icon->sprite = resource->Icon;
  amount->SetValue(static_cast<float>(accumulator->GetCurrent(ResourceId())), true);
  accumulator->ResourceUpdated.Add(*this, [this](const std::string& id, int total, int added) {
    if (id != ResourceId()) return;
    amount->SetValue(static_cast<float>(total), false);
    popTexts->Show(fmt::format("+{}", added), *view->object, Vec2(0, -90));
  });
}

void AccumulatedWidgetsPresenter::Prepare() {
  accumulator->ResourceUpdated.Add(*this, [this](const std::string& id, int, int) {
    const auto known = std::find_if(widgets.begin(), widgets.end(), [&](auto& one) { return one->ResourceId() == id; });
    if (known != widgets.end()) return drawers->ShowDrawer((*known)->view->object->Get<Rect>());
    View& widget = Clone(Assets::Component<View>("resource-widget"), view->object);
    widget.object->Get<ResourceVisual>()->resourceId = id;
    widgets.push_back(std::static_pointer_cast<AccumulatedResourceWidgetPresenter>(ui->Fill(widget)));
    drawers->AddDrawer(widget.object->Get<Rect>(), true);
  });
}

bool AccumulatedWidgetsPresenter::IsAnimating() const {
  return std::any_of(widgets.begin(), widgets.end(), [](auto& widget) { return widget->IsAnimating(); });
}

PRESENTER(AccumulatedResourceWidgetPresenter)
PRESENTER(AccumulatedWidgetsPresenter)

}  // namespace Talvero::Ottrel::Gameplay
