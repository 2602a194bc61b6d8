#include "ui/highlight.h"

#include "engine/describe.h"
#include "engine/log.h"

namespace Talvero::UI {

// Tells of every pointer on its element.
class HighlightArea : public Component {
 public:
  Event<Pointer> down, up, click, enter, exit;
  void OnPointerDown(const Pointer& pointer) override { down.Raise(pointer); }
  void OnPointerUp(const Pointer& pointer) override { up.Raise(pointer); }
  void OnPointerClick(const Pointer& pointer) override { click.Raise(pointer); }
  void OnPointerEnter(const Pointer& pointer) override { enter.Raise(pointer); }
  void OnPointerExit(const Pointer& pointer) override { exit.Raise(pointer); }
  DESCRIBE(HighlightArea, (Component))
};

Task<> HighlightUiPresenter::HighlightTarget(std::string_view targetId, std::string instructions) {
  for (const auto& marker : root->Canvas->object->GetAllInChildren<UI::HighlightTarget>()) {
    if (marker->TargetId != targetId) continue;
    text->text = std::move(instructions);
    SetPointerTarget(marker->object->Get<Rect>());
    button = marker->object->GetInChildren<Button>();
    return done = Source<>(*this);
  }
  Log::Error("HighlightUiPresenter: Target with id '{}' not found.", targetId);
  const Source<> none(*this);
  none.Complete();
  return none;
}

void HighlightUiPresenter::SetHighlightEnabled(bool enabled) {
  group->alpha = enabled ? 1 : 0;
  group->blocksPointer = enabled;
}

void HighlightUiPresenter::SetPointerTarget(Ref<Rect> rectangle) {
  target = rectangle;
  LateTick();
}

void HighlightUiPresenter::Prepare() {
  area->down.Add(*this, [this](const Pointer& pointer) {
    if (IsOnButton(pointer)) Pass(&Component::OnPointerDown, pointer);
  });
  area->enter.Add(*this, [this](const Pointer& pointer) {
    if (IsOnButton(pointer)) Pass(&Component::OnPointerEnter, pointer);
  });
  area->up.Add(*this, [this](const Pointer& pointer) { Pass(&Component::OnPointerUp, pointer); });
  area->exit.Add(*this, [this](const Pointer& pointer) { Pass(&Component::OnPointerExit, pointer); });
  area->click.Add(*this, [this](const Pointer& pointer) { Click(pointer); });
}

// Follows the target, which may move or scroll. The words keep to the other half of the screen.
void HighlightUiPresenter::LateTick() {
  if (!target) return;
  const auto corners = target->Corners();
  const SceneObject& screen = *view->object;
  const Vec2 from = screen.ToLocal(Vec3(corners[0], 0)), to = screen.ToLocal(Vec3(corners[2], 0));
  spotlight->position = (from + to) / 2.f;
  spotlight->sizeDelta = glm::abs(to - from) + 40.f;
  words->position.y = std::abs(words->position.y) * (spotlight->position.y > 0 ? -1.f : 1.f);
}

bool HighlightUiPresenter::IsOnButton(const Pointer& pointer) const {
  return button && button->object->Get<Rect>()->ContainsScreenPoint(pointer.position);
}

void HighlightUiPresenter::Pass(void (Component::*hook)(const Pointer&), const Pointer& pointer) const {
  if (button) Send(*button->object, hook, pointer);
}

void HighlightUiPresenter::Click(const Pointer& pointer) const {
  if (button && !IsOnButton(pointer)) return;
  const Ref<Button> pressed = button;  // whoever waits may point at the next one now
  done.Complete();
  if (pressed) Send(*pressed->object, &Component::OnPointerClick, pointer);
}

REGISTER(HighlightTarget)
REGISTER(HighlightArea)
PRESENTER(HighlightUiPresenter, "highlight")

}  // namespace Talvero::UI
