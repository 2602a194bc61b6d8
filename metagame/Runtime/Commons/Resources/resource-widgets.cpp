#include "metagame/Runtime/Commons/Resources/resource-widgets.h"

#include "engine/lists.h"
#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"
#include "metagame/Runtime/Commons/Rewards/reward-previews.h"
#include "ui/sliding-drawers.h"
#include "ui/ui-factory.h"

namespace Talvero::Metagame::Commons::inline Resources {

struct DynamicResourceWidgets::Standing final : Owned {
  Standing(DynamicResourceWidgets& all, const Owner& requester, ResourceWidgetDisplayRequest request)
      : all(all), requester(requester), request(std::move(request)) {
    requester.Own(*this);
  }
  void End() override { all.RemoveRequest(requester); }

  DynamicResourceWidgets& all;
  const Owner& requester;
  const ResourceWidgetDisplayRequest request;
};

void DynamicResourceWidgets::AddRequest(const Owner& requester, std::vector<std::string> resourceIds) {
  const bool isAbove = root->TopOverlay();
  const auto before = std::ranges::find_if(requests, [&](auto& one) { return &one->requester == &requester; });
  (before == requests.end() ? requests.emplace_back() : *before) =
      std::make_shared<Standing>(*this, requester, ResourceWidgetDisplayRequest{std::move(resourceIds), isAbove});
  Changed.Raise();
}

void DynamicResourceWidgets::RemoveRequest(const Owner& requester) {
  const auto kept = requests;  // the one that ends is still in use
  if (std::erase_if(requests, [&](auto& standing) { return &standing->requester == &requester; })) Changed.Raise();
}

const ResourceWidgetDisplayRequest& DynamicResourceWidgets::Current() const {
  static const ResourceWidgetDisplayRequest none;
  return requests.empty() ? none : requests.back()->request;
}

// The bar. Each purse is made when it is first wanted, and slides in and out.
class DynamicResourceWidgetsPresenter final : public Presenter {
 public:
  void Prepare() override {
    home = view->object->Get<Rect>()->Position();
    requests->Changed.Add(*this, [this] {
      if (view) Arrange();
    });
    Arrange();
  }

 private:
  void Arrange() {
    const std::vector<std::string>& wanted = requests->Current().ResourceIds;
    std::vector<Ref<Rect>> shown;
    for (auto id = wanted.rbegin(); id != wanted.rend(); ++id)
      if (const Ref<Rect> purse = PurseOf(*id); !IsIn(purse, shown)) shown.push_back(purse);
    for (const Ref<RewardAnchor>& purse : purses)
      if (const Ref<Rect> drawer = purse->object->Get<Rect>(); !IsIn(drawer, shown)) drawers->HideDrawer(drawer);
    for (const Ref<Rect>& purse : shown) drawers->ShowDrawer(purse);
    drawers->Sort(shown);
    if (shown.empty()) return;
    KeepCloseButtonsInSight();
    MakeRoomFor(shown.size());
    PutAboveOverlays(requests->Current().IsAboveOverlays);
  }

  // Beside a popup's close button that lies where the first purse hangs.
  void KeepCloseButtonsInSight() {
    const SceneObject& canvas = *view->object->Parent();
    const float width = std::abs(drawers->spacing);
    const Vec2 corner = canvas.Get<Rect>()->Local().max;
    const Box first = Box::Around(corner + home, {width, 100});
    Vec2 place = home;
    for (const SceneObject* overlay : root->OverlayRoot->Children())
      if (const Ref<View> popup = overlay->Get<View>())
        for (const Ref<Button>& close : popup->closeButtons) {
          const auto corners = close->object->Get<Rect>()->Corners();
          const Box button{canvas.World().InversePoint(corners[0]), canvas.World().InversePoint(corners[2])};
          if (button.Overlaps(first)) place.x = std::min(place.x, button.min.x - corner.x - width / 2);
        }
    view->object->Get<Rect>()->SetPosition(place);
  }

  // More than there is room for become smaller. A canvas has its width from its first frame on; it is never narrower
  // than its design.
  void MakeRoomFor(size_t count) {
    const float width = std::max(view->object->Parent()->Get<Rect>()->Size().x, Canvas::Design.x);
    const float room = width + view->object->Get<Rect>()->Position().x;
    view->object->SetLocalScale(std::min(1.0f, room / (static_cast<float>(count) * std::abs(drawers->spacing))));
  }

  // Resources that look the same share one.
  Ref<Rect> PurseOf(const std::string& resourceId) {
    for (const Ref<RewardAnchor>& purse : purses)
      if (IsIn(resourceId, purse->ids)) return purse->object->Get<Rect>();
    SceneObject& made = Clone(Assets::NeedTemplate("purse"), view->object);
    made.name = resourceId;
    const Ref<RewardAnchor> purse = purses.emplace_back(made.Get<RewardAnchor>());
    purse->ids = {resourceId};
    if (const ResourceCombination* alike = combinations->GetCombination(resourceId))
      purse->ids.assign(alike->ResourceIds.begin(), alike->ResourceIds.end());
    ui->Fill(*made.Get<View>());
    drawers->AddDrawer(made.Get<Rect>(), false);
    return made.Get<Rect>();
  }

  void PutAboveOverlays(bool above) {
    view->object->MoveToFirst();
    view->object->SetSiblingIndex(root->OverlayRoot->SiblingIndex() - (above ? 0 : 1));
  }

  Element<SlidingDrawerContainerView> drawers;
  Needs<DynamicResourceWidgets> requests;
  Needs<ResourceCombinations> combinations;
  Needs<UiFactory> ui;
  NeedsRef<UiRoot> root;
  std::vector<Ref<RewardAnchor>> purses;
  Vec2 home{0};  // of the first purse
};
PRESENTER(DynamicResourceWidgetsPresenter)

}  // namespace Talvero::Metagame::Commons::inline Resources
