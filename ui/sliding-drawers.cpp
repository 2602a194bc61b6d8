#include "ui/sliding-drawers.h"

#include "engine/data/describe.h"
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
  drawer->SetPosition(EntryPosition(visible.size()));
  drawer->object->SetActive(startVisible);
  if (startVisible) visible.push_back({drawer});
}

void SlidingDrawerContainerView::ShowDrawer(Ref<Rect> drawer) {
  if (Drawer* known = Find(drawer)) {
    known->exiting = false;
  } else {
    drawer->SetPosition(EntryPosition(visible.size()));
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
  const auto place = [&](const Drawer& drawer) { return std::ranges::find(order, drawer.rect); };
  std::ranges::stable_sort(visible, [&](auto& a, auto& b) { return place(a) < place(b); });
}

void SlidingDrawerContainerView::Update() {
  std::erase_if(visible, [](const Drawer& drawer) { return !drawer.rect; });
  Turn turn = Turn::Enter;
  for (size_t slot = 0; slot < visible.size(); ++slot) turn = std::min(turn, TurnOf(slot));
  for (size_t slot = 0; slot < visible.size(); ++slot)
    if (TurnOf(slot) == turn) Slide(slot);
  std::erase_if(visible, [this](const Drawer& drawer) {
    const bool hasLeft = drawer.exiting && IsOutside(*drawer.rect);
    if (hasLeft) drawer.rect->object->SetActive(false);
    return hasLeft;
  });
}

bool SlidingDrawerContainerView::IsOutside(const Rect& rect) const {
  return isHorizontal ? rect.Position().y == hiddenPosition.y : rect.Position().x == hiddenPosition.x;
}

SlidingDrawerContainerView::Turn SlidingDrawerContainerView::TurnOf(size_t slot) const {
  const Rect& rect = *visible[slot].rect;
  if (visible[slot].exiting) return Turn::Leave;
  const Vec2 way = ShownPosition(slot) - rect.Position();
  return !IsOutside(rect) && (isHorizontal ? way.x : way.y) != 0 ? Turn::MoveUp : Turn::Enter;
}

// Drawers leave and come straight through the line.
void SlidingDrawerContainerView::Slide(size_t slot) {
  Rect& rect = *visible[slot].rect;
  Vec2 position = rect.Position(), goal = ShownPosition(slot);
  if (visible[slot].exiting)
    goal = isHorizontal ? Vec2(position.x, hiddenPosition.y) : Vec2(hiddenPosition.x, position.y);
  else if (IsOutside(rect))
    position = EntryPosition(slot);
  rect.SetPosition(MoveTowards(position, goal, moveSpeed * Time::UnscaledDelta()));
}

REGISTER(SlidingDrawerContainerView)

}  // namespace Talvero::UI
