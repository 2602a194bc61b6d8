#include "ui/sliding-drawers.h"

#include "engine/describe.h"
#include "engine/time.h"

namespace Talvero::UI {

Vec2 SlidingDrawerContainerView::ShownPosition(size_t slot) const {
  const float way = spacing * static_cast<float>(slot);
  return firstPosition + (isHorizontal ? Vec2(way, 0) : Vec2(0, way));
}

Vec2 SlidingDrawerContainerView::EntryPosition(size_t slot) const {
  const Vec2 shown = ShownPosition(slot);
  return isHorizontal ? Vec2(shown.x, hiddenPosition.y) : Vec2(hiddenPosition.x, shown.y);
}

SlidingDrawerContainerView::Drawer* SlidingDrawerContainerView::Find(const Ref<Rect>& rect) {
  for (Drawer& drawer : visible)
    if (drawer.rect == rect) return &drawer;
  return nullptr;
}

void SlidingDrawerContainerView::AddDrawer(Ref<Rect> drawer, bool startVisible) {
  drawer->object->SetParent(container->object, Keep::Local);
  drawer->object->SetLocalScale(1);
  drawer->position = EntryPosition(visible.size());
  drawer->object->SetActive(startVisible);
  if (startVisible) visible.push_back({drawer});
}

void SlidingDrawerContainerView::ShowDrawer(Ref<Rect> drawer) {
  if (Drawer* known = Find(drawer)) {
    known->exiting = false;
  } else {
    drawer->position = EntryPosition(visible.size());
    drawer->object->SetActive(true);
    visible.push_back({drawer});
  }
}

void SlidingDrawerContainerView::HideDrawer(const Ref<Rect>& drawer) {
  if (Drawer* known = Find(drawer)) known->exiting = true;
}

void SlidingDrawerContainerView::HideAll() {
  for (Drawer& drawer : visible) drawer.exiting = true;
}

void SlidingDrawerContainerView::Sort(const std::vector<Ref<Rect>>& order) {
  const auto place = [&](const Drawer& drawer) { return std::find(order.begin(), order.end(), drawer.rect); };
  std::stable_sort(visible.begin(), visible.end(), [&](auto& a, auto& b) { return place(a) < place(b); });
}

void SlidingDrawerContainerView::Update() {
  std::erase_if(visible, [](const Drawer& drawer) { return !drawer.rect; });
  for (size_t slot = 0; slot < visible.size();)
    if (Slide(visible[slot], slot))
      ++slot;
    else
      visible.erase(visible.begin() + static_cast<ptrdiff_t>(slot));
}

// Whether it is still to be seen.
bool SlidingDrawerContainerView::Slide(const Drawer& drawer, size_t slot) const {
  const Vec2 goal = drawer.exiting ? EntryPosition(slot) : ShownPosition(slot);
  Vec2& position = drawer.rect->position;
  position = MoveTowards(position, goal, moveSpeed * Time::UnscaledDelta());
  const bool isSeen = !drawer.exiting || glm::distance(position, goal) >= 0.01f;
  drawer.rect->object->SetActive(isSeen);
  return isSeen;
}

REGISTER(SlidingDrawerContainerView)

}  // namespace Talvero::UI
