#include "ui/highlight.h"

#include "engine/data/describe.h"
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

Task<> HighlightUiPresenter::HighlightTarget(std::string_view id, std::string instructions) {
  targetId = id;
  if (FindTarget()) {
    text->text = std::move(instructions);
    host->Play("Pop");
    LateTick();
    return done = Source<>(*this);
  }
  Log::Error("HighlightUiPresenter: Target with id '{}' not found.", id);
  const Source<> none(*this);
  none.Complete();
  return none;
}

bool HighlightUiPresenter::FindTarget() {
  for (const auto& marker : root->Canvas->object->GetAllInChildren<UI::HighlightTarget>()) {
    if (marker->TargetId != targetId) continue;
    target = marker->object->Get<Rect>();
    button = marker->object->GetInChildren<Button>();
    wasReady = false;
    return true;
  }
  return false;
}

void HighlightUiPresenter::SetHighlightEnabled(bool enabled) {
  group->blocksPointer = enabled;
  fade.Stop();
  fade = Animate(*group, 0.2f, Ease::OutQuad, [group = group, from = group->alpha, to = float(enabled)](float t) {
    group->alpha = Lerp(from, to, t);
  });
}

void HighlightUiPresenter::SetPointerTarget(Ref<Rect> rectangle) {
  target = rectangle;
  LateTick();
}

void HighlightUiPresenter::Prepare() {
  area->down.Add(*this, [this](const Pointer& pointer) {
    wasReady = IsReady(pointer);
    if (IsOnButton(pointer)) Pass(&Component::OnPointerDown, pointer);
  });
  area->enter.Add(*this, [this](const Pointer& pointer) {
    if (IsOnButton(pointer)) Pass(&Component::OnPointerEnter, pointer);
  });
  area->up.Add(*this, [this](const Pointer& pointer) { Pass(&Component::OnPointerUp, pointer); });
  area->exit.Add(*this, [this](const Pointer& pointer) { Pass(&Component::OnPointerExit, pointer); });
  area->click.Add(*this, [this](const Pointer& pointer) { Click(pointer); });
}

// Follows the target, which may move or scroll. Hand and words are on the side of it where there is more room. Its
// corners stand on whole pixels, so that the dark parts around it meet without a seam.
void HighlightUiPresenter::LateTick() {
  if (!target && !(group->blocksPointer && FindTarget())) return;
  constexpr float Around = 20;
  const SceneObject& screen = *view->object;
  const Camera& camera = *root->Canvas->SeenBy();
  const auto corners = target->Corners();
  const auto corner = [&](Vec2 world, float beyond) -> Vec2 {
    const Vec2 wanted = screen.ToWorld(screen.ToLocal(Vec3(world, 0)) + Vec3(beyond, beyond, 0));
    return screen.ToLocal(Vec3(camera.ScreenToWorld(glm::round(camera.WorldToScreen(wanted))), 0));
  };
  const Vec2 from = corner(corners[0], -Around), to = corner(corners[2], Around);
  const Vec2 middle = (from + to) / 2.f;
  spotlight->SetPosition(middle);
  spotlight->SetSizeDelta(to - from);
  const bool isLow = middle.y < 0;
  hand->SetAnchors({0.5f, isLow ? 1.f : 0.f});
  hand->object->SetLocalRotation(isLow ? 180.f : 0.f);
  constexpr float Beyond = 300, Highest = 400;
  const float away = (to.y - from.y) / 2 + Beyond;
  const float height = std::clamp(middle.y + (isLow ? away : -away), -Highest, Highest);
  words->SetPosition({words->Position().x, height});
}

bool HighlightUiPresenter::IsOnButton(const Pointer& pointer) const {
  return button && button->object->Get<Rect>()->ContainsScreenPoint(pointer.position);
}

// Otherwise the button won't answer, and the next step would look for what it hasn't opened.
bool HighlightUiPresenter::IsReady(const Pointer& pointer) const {
  return IsOnButton(pointer) && button->Interactable();
}

void HighlightUiPresenter::Pass(void (Component::*hook)(const Pointer&), const Pointer& pointer) const {
  if (button) Send(*button->object, hook, pointer);
}

void HighlightUiPresenter::Click(const Pointer& pointer) const {
  if (button && !(wasReady && IsReady(pointer))) return host->Play("Bounce");  // "here!"
  const Ref<Button> pressed = button;  // the flow that waits may point at the next target now
  done.Complete();
  if (pressed) Send(*pressed->object, &Component::OnPointerClick, pointer);
}

REGISTER(HighlightTarget)
REGISTER(HighlightArea)
PRESENTER(HighlightUiPresenter, "highlight")

}  // namespace Talvero::UI
