#include <cmath>

#include "engine/data/describe.h"
#include "engine/time.h"
#include "engine/ui/ui.h"

namespace Engine {

REGISTER(ScrollView)

static constexpr float Friction = 2, Pull = 12;  // how fast a flung content slows down, and springs back; per second
static constexpr float Fling = 600;              // units a second that turn a page
static constexpr float WheelPush = 500;          // units a second from one notch of the wheel

static float Part(float rate, float seconds) { return 1 - std::exp(-rate * seconds); }

Box ScrollView::View() const { return object->Get<Rect>()->Local(); }

Box ScrollView::Content() const {
  const Box box = content->Local();
  const Vec2 place = Flat(content->object->LocalPosition());
  return {box.min + place, box.max + place};
}

void ScrollView::Move(Vec2 way) {
  if (way != Vec2(0)) content->object->SetLocalPosition(Flat(content->object->LocalPosition()) + way);
}

// How far the content would leave the edge it should keep to, once it has moved on. A short one keeps to the left and
// the top.
Vec2 ScrollView::Beyond(Vec2 way) const {
  const Box view = View(), inside = Content();
  const Vec2 low = inside.min + way - view.min, high = inside.max + way - view.max;
  const Vec2 spare = view.Size() - inside.Size();
  Vec2 beyond(0);
  if (horizontal) beyond.x = spare.x >= 0 || low.x > 0 ? low.x : std::min(high.x, 0.f);
  if (vertical) beyond.y = spare.y >= 0 || high.y < 0 ? high.y : std::max(low.y, 0.f);
  return beyond;
}

Vec2 ScrollView::Normalized() const {
  const Vec2 hidden = Content().Size() - View().Size(), way = View().min - Content().min;
  return {hidden.x > 0 ? Clamp01(way.x / hidden.x) : 0, hidden.y > 0 ? Clamp01(way.y / hidden.y) : 1};
}

void ScrollView::SetNormalized(Vec2 part) {
  Ui::LayoutNow();
  const Vec2 hidden = glm::max(Content().Size() - View().Size(), Vec2(0));
  const Vec2 way = View().min - Content().min - part * hidden;
  Move({horizontal ? way.x : 0, vertical ? way.y : 0});
  Move(-Beyond());
  velocity = {0, 0};
}

// --- dragged and flung

bool ScrollView::Takes(Vec2 drag) const {
  const int axis = std::abs(drag.x) > std::abs(drag.y) ? 0 : 1;
  const bool scrolls = axis == 0 ? horizontal : vertical;
  return interactable && scrolls && content && (paged || Content().Size()[axis] > View().Size()[axis]);
}

void ScrollView::OnPointerDown(const Pointer& pointer) {
  finger = pointer.id;
  goal = -1;
  velocity = {0, 0};
  before = Flat(content->object->LocalPosition());
  grip = before - object->Get<Rect>()->FromScreen(pointer.position);
}

void ScrollView::OnPointerDrag(const Pointer& pointer) {
  if (pointer.id != finger || !content) return;
  const Vec2 way = object->Get<Rect>()->FromScreen(pointer.position) + grip - Flat(content->object->LocalPosition());
  Move({horizontal ? way.x : 0, vertical ? way.y : 0});
  Move(-Beyond() * 0.5f);  // past its edge it follows only half the way
}

void ScrollView::OnPointerUp(const Pointer& pointer) {
  if (pointer.id != finger) return;
  finger = -1;
  if (paged)
    goal = PageAfter(glm::length(velocity) > Fling ? Engine::Normalized(velocity) * View().Size() * 0.5f : Vec2(0));
}

void ScrollView::TurnWheel(float turns) {
  if (paged) return ScrollToPage((goal >= 0 ? goal : Page()) + (turns < 0 ? 1 : -1));
  goal = -1;
  velocity += Vec2(horizontal, -vertical) * turns * WheelPush;
}

void ScrollView::LateUpdate() {
  const float seconds = Time::UnscaledDelta();
  if (!content || seconds <= 0) return;
  if (paged) FitPages();
  if (finger >= 0) {
    const Vec2 now = Flat(content->object->LocalPosition());
    velocity += ((now - before) / seconds - velocity) * Part(20, seconds);
    before = now;
  } else if (paged || goal >= 0) {
    TurnPage(seconds);
  } else {
    Glide(seconds);
  }
}

void ScrollView::Glide(float seconds) {
  if (velocity == Vec2(0) && Beyond() == Vec2(0)) return;
  Ui::LayoutNow();  // what is seen there may be new
  const Vec2 beyond = Beyond();
  for (int axis = 0; axis < 2; ++axis) velocity[axis] *= 1 - Part(beyond[axis] == 0 ? Friction : 2 * Pull, seconds);
  if (glm::length(velocity) < 5) velocity = {0, 0};
  const bool isClose = glm::length(beyond) < 0.5f;
  Move(velocity * seconds - beyond * (isClose ? 1 : Part(Pull, seconds)));
}

// --- pages

template <class Visit>
static void EachPage(const Rect& content, const Visit& visit) {
  int number = 0;
  for (SceneObject* child : content.object->Children())
    if (const Ref<Rect> page = child->Get<Rect>(); page && child->ActiveSelf()) visit(number++, *page);
}

void ScrollView::FitPages() {
  const Vec2 size = View().Size();
  EachPage(*content, [&](int, Rect& page) {
    if (page.Size() != size) page.SetSize(size);
  });
}

// How the content must move to show a page in the middle.
Vec2 ScrollView::WayTo(int page) const {
  Vec2 way(0);
  EachPage(*content, [&](int number, const Rect& at) {
    if (number == page) way = WayTo(at);
  });
  return way;
}
Vec2 ScrollView::WayTo(const Rect& page) const {
  const Vec2 place = Flat(content->object->LocalPosition()) + Flat(page.object->LocalPosition());
  const Vec2 middle = View().Center() - place - page.Local().Center();
  const Vec2 way(horizontal ? middle.x : 0, vertical ? middle.y : 0);
  return paged ? way : way - Beyond(way);
}

// The page nearest to the middle once the content has moved on.
int ScrollView::PageAfter(Vec2 way) const {
  int nearest = 0;
  float least = INFINITY;
  EachPage(*content, [&](int number, const Rect& page) {
    const float distance = glm::length(WayTo(page) - way);
    if (distance >= least) return;
    least = distance;
    nearest = number;
  });
  return nearest;
}

int ScrollView::Page() const { return PageAfter({0, 0}); }

void ScrollView::JumpToPage(int page) {
  Ui::LayoutNow();
  if (paged) FitPages();
  Ui::LayoutNow();
  Move(WayTo(page));
  goal = -1;
}

void ScrollView::ScrollToPage(int page) {
  int last = 0;
  EachPage(*content, [&](int number, const Rect&) { last = number; });
  goal = std::clamp(page, 0, last);
  velocity = {0, 0};
}

void ScrollView::TurnPage(float seconds) {
  const int wanted = goal >= 0 ? goal : Page();
  if (goal >= 0 || WayTo(wanted) != Vec2(0)) Ui::LayoutNow();  // what is seen there may be new
  const Vec2 way = WayTo(wanted);
  const bool arrives = goal < 0 || glm::length(way) < 1;  // at rest it only follows a new layout
  Move(way * (arrives ? 1 : Part(Pull, seconds)));
  if (!arrives || goal < 0) return;
  goal = -1;
  pageReached.Raise(wanted);
}

}  // namespace Engine
