/*
 * Flattens the scene tree below a canvas into one list, has it arranged, draws it and finds what
 * lies under a point. Collect writes parents before their children and notes where each subtree
 * ends, so the flat list still serves as a tree. Settle refills it when needed and hands it to the
 * layout; Draw and Under then pass opacity, touch and clipping down it. The Ui functions at the
 * end go through the enabled canvases.
 */
#include "engine/data/describe.h"
#include "engine/drawing/draw-list.h"
#include "engine/scene/stage.h"
#include "engine/ui/ui-elements.h"
#include "engine/window.h"

namespace Engine {

REGISTER(Canvas)
REGISTER(CanvasGroup)

static std::vector<Canvas*> canvases;  // the active ones

Canvas::Canvas() = default;
Canvas::~Canvas() = default;

// LocalBounds and FillView use this Rect without asking whether there is one.
void Canvas::OnCreated() {
  if (!object->Get<Rect>()) object->Add<Rect>();
}
void Canvas::OnEnabled() {
  canvases.push_back(this);
  Changed();  // it hears nothing of what is switched below it while it is off itself
}
void Canvas::OnDisabled() { std::erase(canvases, this); }

Ref<Camera> Canvas::SeenBy() const { return camera ? camera : Camera::Main(); }

// Window pixels for one canvas unit, or 1 without a camera: a window 1080 high, a view 10 high and
// a scale of 0.01 give 1080 / 10 * 0.01 = 1.08. The abs is for a mirrored canvas.
float Canvas::ScaleFactor() const {
  const Ref<Camera> seenBy = SeenBy();
  return seenBy ? Window::Size().y / seenBy->View().Size().y * std::abs(object->Scale().y) : 1;
}

Box Canvas::LocalBounds() const { return object->Get<Rect>()->Local(); }

// --- what is on it

static void Take(UiElement& element, Component& component) {
  if (auto* rect = As<Rect>(component))  // most are
    element.rect = rect;
  else if (auto* layout = As<Layout>(component))
    element.layout = &layout->Rules();
  else if (auto* wishes = As<LayoutElement>(component))
    element.wishes = wishes;
  else if (auto* group = As<CanvasGroup>(component))
    element.group = group;
  else if (auto* window = As<ScrollView>(component))
    element.window = window;
}

static void Show(UiElement& element, Renderer& renderer) {
  element.renderer = &renderer;
  element.graphic = As<Graphic>(renderer);
  element.text = As<Text>(renderer);
}

void Canvas::Collect(SceneObject& below, int parent) {
  const int place = int(elements.size());
  elements.push_back({.object = &below, .parent = parent});
  // An element holds one renderer. A further one on the same object gets an entry of its own below
  // it, without a rect, so that layouts pass it over.
  for (Component* component : below.Components()) {
    auto* renderer = As<Renderer>(*component);
    if (!component->enabled || component == this) continue;
    if (!renderer)
      Take(elements[place], *component);
    else if (!elements[place].renderer)
      Show(elements[place], *renderer);
    else
      Show(elements.emplace_back(UiElement{.object = &below, .parent = place, .next = int(elements.size()) + 1}),
           *renderer);
  }
  if (elements[place].rect) elements[place].rect->StandOn(*this);
  if (elements[place].wishes && elements[place].text) texts.push_back(place);
  for (SceneObject* child : below.Children())
    if (child->ActiveSelf()) Collect(*child, place);
  // Known only after the children are in: at place 3 with four entries below it, this is 8.
  elements[place].next = int(elements.size());
}

void Canvas::FillView() {
  if (!camera) return;
  const Box view = camera->View();
  // The smaller ratio makes the canvas at least as large as Design both ways: a view of 20 by 10
  // and a design of 1000 by 1000 give a unit of 0.01 and a canvas of 2000 by 1000.
  const Vec2 fitting = view.Size() / Design;
  const float unit = std::min(fitting.x, fitting.y);
  elements.front().rect->SetSizeDelta(view.Size() / unit);
  if (Flat(object->Position()) != view.Center()) object->SetPosition(view.Center());
  if (object->LocalScale().x != unit) object->SetLocalScale(unit);
}

static Box Around(const Rect& rect) { return rect.object->World().Around(rect.Local()); }

// Opacity, touch and clipping, from each element to those below it.
static void PassDown(std::span<UiElement> elements) {
  static const UiElement top{.clipBelow = Everywhere};
  // Parents come first in the list, so one pass is enough. A group at 0.5 within another at 0.5
  // leaves a quarter of the opacity.
  for (UiElement& element : elements) {
    const UiElement& parent = element.parent >= 0 ? elements[element.parent] : top;
    element.alpha = parent.alpha * (element.group ? element.group->alpha : 1);
    element.touchable = parent.touchable && !(element.group && !element.group->blocksPointer);
    element.clip = element.clipBelow = parent.clipBelow;
    if (element.window && element.rect) element.clipBelow = element.clip.Within(Around(*element.rect));
  }
}

void Canvas::Settle() {
  if (!std::exchange(isCollected, true)) {
    elements.clear();
    texts.clear();
    Collect(*object, -1);
  }
  FillView();
  for (const int i : texts)
    if (elements[i].wishes->NoteText(*elements[i].text)) Ui::Rearrange(*elements[i].object);
  if (isSettled) return;
  Engine::Settle(elements);
  // Set last, since the layout itself reports changes to the canvas through Rect::Changed.
  isSettled = true;
}

// --- what is seen and touched of it

static bool IsHidden(const UiElement& element) {
  if (element.alpha <= 0) return true;
  return element.rect && element.clip != Everywhere && !element.clip.Overlaps(Around(*element.rect));
}

void Canvas::Draw(DrawList& list) {
  if (!isCollected) Settle();
  PassDown(elements);
  const Box clip = list.clip;
  const float alpha = list.color.a;
  list.restScale = glm::length(object->World().x);
  for (const UiElement& element : elements) {
    if (!element.renderer || IsHidden(element)) continue;
    list.clip = element.clip.Within(clip);
    list.Add(*element.renderer, alpha * element.alpha);
  }
  list.restScale = 0;
  list.clip = clip;
}

SceneObject* Canvas::Under(Vec2 pixels) {
  Settle();
  PassDown(elements);
  const Ref<Camera> seenBy = SeenBy();
  if (!seenBy) return nullptr;
  const Vec2 point = seenBy->ScreenToWorld(pixels);
  // Backwards, so that what is drawn last, and so on top, is hit first.
  for (size_t i = elements.size(); i-- > 0;) {
    const UiElement& element = elements[i];
    if (element.graphic && element.graphic->touchable && element.touchable && element.clip.Contains(point) &&
        element.object->Get<Rect>()->Contains(point))
      return element.object;
  }
  return nullptr;
}

// --- all of them

void Ui::LayoutNow() {
  for (Canvas* canvas : canvases)
    if (canvas->IsActive()) canvas->Settle();
}

// Compared as a pair: the camera's order decides, the canvas's own only between equal ones, so {1,
// 0} beats {0, 5}.
static std::pair<int, int> OrderOf(const Canvas& canvas) {
  const Ref<Camera> seenBy = canvas.SeenBy();
  return {seenBy ? seenBy->order : 0, canvas.order};
}

SceneObject* Ui::Under(Vec2 pixels) {
  SceneObject* found = nullptr;
  std::pair<int, int> order;
  for (Canvas* canvas : canvases) {
    // At equal order a canvas that was enabled later is still asked, and its hit replaces the
    // earlier one.
    if (!canvas->IsActive() || (found && OrderOf(*canvas) < order)) continue;
    SceneObject* hit = canvas->Under(pixels);
    if (!hit) continue;
    found = hit;
    order = OrderOf(*canvas);
  }
  return found;
}

}  // namespace Engine
