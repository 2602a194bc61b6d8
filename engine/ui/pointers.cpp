// Which element gets which pointer. What a finger presses owns it until it goes up, wherever it goes; only a scroll
// view may take it over, as soon as it moves along that view.
#include "engine/data/describe.h"
#include "engine/ui/ui.h"

namespace Engine {

static constexpr float DragStart = 24;  // canvas units; a shorter way is a shaky tap

namespace {

struct Hold {
  Ref<SceneObject> hit;      // what lay under the down
  Ref<SceneObject> pressed;  // who got the down
  Ref<SceneObject> entered;  // who knows that the pointer is on it
  bool scrolls = false;
};

}  // namespace

static std::vector<Hold> holds;  // by pointer

static bool Hears(const SceneObject& object, Hook hook) {
  for (const Component* component : object.Components())
    if (component->IsActive() && TypeOf(*component).hooks & hook) return true;
  return false;
}

// The element that gets a press: of what was hit and all above it in the tree, the nearest that listens. A press within
// a scroll view goes no further up.
static SceneObject* Listener(SceneObject* hit) {
  for (; hit && !hit->Get<ScrollView>(); hit = hit->Parent())
    if (Hears(*hit, HookPointer)) return hit;
  return nullptr;
}

static void Tell(const Ref<SceneObject>& object, void (Component::*hook)(const Pointer&), const Pointer& pointer) {
  if (object) Send(*object, hook, pointer);
}

static void Enter(Hold& hold, SceneObject* object, const Pointer& pointer) {
  if (hold.entered == Ref(object)) return;
  Tell(std::exchange(hold.entered, nullptr), &Component::OnPointerExit, pointer);
  hold.entered = object;
  Tell(hold.entered, &Component::OnPointerEnter, pointer);
}

static void Press(Hold& hold, const Pointer& pointer) {
  hold.hit = Ui::Under(pointer.position);
  for (SceneObject* above = hold.hit.TryGet(); above; above = above->Parent())
    if (const Ref<ScrollView> view = above->Get<ScrollView>()) view->velocity = {0, 0};  // a touch stops a flung list

  SceneObject* listener = Listener(hold.hit.TryGet());
  Enter(hold, listener, pointer);
  hold.pressed = listener;
  Tell(hold.pressed, &Component::OnPointerDown, pointer);
}

static SceneObject* ScrollViewFor(const Hold& hold, const Pointer& pointer) {
  const Vec2 way = pointer.position - pointer.start;
  const Ref<Canvas> canvas = hold.hit->GetInParents<Canvas>();
  if (!canvas || glm::length(way) < DragStart * canvas->ScaleFactor()) return nullptr;
  for (SceneObject* above = hold.hit.TryGet(); above; above = above->Parent()) {
    const Ref<ScrollView> view = above->Get<ScrollView>();
    if (view && view->IsActive() && view->Takes(way)) return above;
  }
  return nullptr;
}

static void LetScroll(Hold& hold, const Pointer& pointer) {
  if (hold.scrolls || !hold.hit || (hold.pressed && Hears(*hold.pressed, HookPointerDrag))) return;
  SceneObject* view = ScrollViewFor(hold, pointer);
  if (!view) return;
  Tell(hold.pressed, &Component::OnPointerUp, pointer);
  Enter(hold, nullptr, pointer);
  hold.pressed = view;
  hold.scrolls = true;
  Tell(hold.pressed, &Component::OnPointerDown, pointer);
}

static void Drag(Hold& hold, const Pointer& pointer) {
  LetScroll(hold, pointer);
  if (!hold.scrolls) {
    SceneObject* under = Listener(Ui::Under(pointer.position));
    Enter(hold, hold.pressed == Ref(under) ? under : nullptr, pointer);
  }
  Tell(hold.pressed, &Component::OnPointerDrag, pointer);
}

static void Release(Hold& hold, const Pointer& pointer) {
  const Ref<SceneObject> pressed = std::exchange(hold.pressed, nullptr);
  const bool isOnIt = pressed && pressed == Ref(Listener(Ui::Under(pointer.position)));
  if (!isOnIt) Enter(hold, nullptr, pointer);  // it left before it let go
  const bool isClick = isOnIt && !hold.scrolls;
  Tell(pressed, &Component::OnPointerUp, pointer);
  if (isClick) Tell(pressed, &Component::OnPointerClick, pointer);
  Enter(hold, nullptr, pointer);
  hold = {};
}

static void TurnWheel(const Pointer& pointer) {
  for (SceneObject* above = Ui::Under(pointer.position); above; above = above->Parent()) {
    const Ref<ScrollView> view = above->Get<ScrollView>();
    if (view && view->IsActive() && (view->Takes({0, 1}) || view->Takes({1, 0}))) return view->TurnWheel(pointer.wheel);
  }
}

void Ui::DispatchPointers() {
  for (const Pointer& pointer : Input::Changes()) {
    if (pointer.id >= int(holds.size())) holds.resize(pointer.id + 1);
    Hold& hold = holds[pointer.id];
    if (pointer.change == PointerChange::Down)
      Press(hold, pointer);
    else if (pointer.change == PointerChange::Up)
      Release(hold, pointer);
    else if (pointer.change == PointerChange::Wheel)
      TurnWheel(pointer);
    else if (pointer.pressed)
      Drag(hold, pointer);
    else
      Enter(hold, Listener(Ui::Under(pointer.position)), pointer);
  }
}

}  // namespace Engine
