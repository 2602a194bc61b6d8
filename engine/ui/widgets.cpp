#include <cmath>

#include "engine/data/describe.h"
#include "engine/recording.h"
#include "engine/scene/animation.h"
#include "engine/time.h"
#include "engine/ui/ui.h"

namespace Engine {

REGISTER(Button)
REGISTER(Toggle)
REGISTER(ToggleGroup)
REGISTER(Slider)
REGISTER(TextInput)

static bool GroupsAllow(const SceneObject& object) {
  for (const SceneObject* above = &object; above; above = above->Parent())
    if (const Ref<CanvasGroup> group = above->Get<CanvasGroup>(); group && !group->interactable) return false;
  return true;
}

// --- button

bool Button::Interactable() const { return interactable && GroupsAllow(*object); }

static int answering = 0;
bool Button::IsAnswering() { return answering > 0; }

static int drops = 1;
void Button::DropTouches() { ++drops; }

void Button::Click() {
  ++answering;
  clicked.Raise();  // what listeners throw doesn't come here
  --answering;
}

void Button::OnPointerDown(const Pointer& pointer) {
  held = Interactable();
  dropsBefore = held ? drops : 0;
  Show();
}
void Button::OnPointerUp(const Pointer& pointer) {
  held = false;
  Show();
}
void Button::OnPointerClick(const Pointer& pointer) {
  if (std::exchange(dropsBefore, 0) == drops && Interactable()) Click();
}

// A key is seen and heard like a finger.
void Button::Update() {
  const bool isKeyPressed = !key.empty() && Input::WasPressed(key) && PlaceToTap(*this);
  held |= isKeyPressed;
  Show();
  if (!isKeyPressed) return;
  held = false;
  Click();
}
void Button::OnDisabled() {
  held = false;
  shown = "Normal";  // its animator begins anew, too
}

void Button::Show() {
  const std::string_view look = !interactable ? "Disabled" : held ? "Pressed" : "Normal";
  if (look == shown) return;
  shown = look;
  if (const Ref<Animator> animator = object->Get<Animator>()) animator->Play(look);
}

// --- toggles

void Toggle::OnCreated() { Show(); }

void Toggle::Show() {
  if (mark) mark->SetActive(on);
  if (offMark) offMark->SetActive(!on);
}

void Toggle::OnPointerClick(const Pointer& pointer) {
  if (!interactable || !GroupsAllow(*object)) return;
  const Ref<ToggleGroup> group = object->GetInParents<ToggleGroup>();
  if (!on || !group || group->mayBeEmpty) Set(!on);
}

void Toggle::Set(bool nowOn, bool tell) {
  if (on == nowOn) return;
  if (nowOn) {
    if (const Ref<ToggleGroup> group = object->GetInParents<ToggleGroup>())
      for (const Ref<Toggle> other : group->object->GetAllInChildren<Toggle>(Inactive::Include))
        other->Set(false, tell);
  }
  on = nowOn;
  Show();
  if (tell) changed.Raise(on);
}

// --- slider

void Slider::OnCreated() { Show(); }

void Slider::Set(float wanted, bool tell) {
  const float rounded = whole ? std::nearbyint(wanted) : wanted;
  const float next = std::clamp(rounded, min, max);
  if (next == value) return;
  value = next;
  Show();
  if (tell) changed.Raise(value);
}

void Slider::Show() {
  const float part = max > min ? (value - min) / (max - min) : 0;
  if (bar) bar->fillAmount = part;
  if (knob) knob->SetAnchorsX(part, part);
}

void Slider::OnPointerDown(const Pointer& pointer) { OnPointerDrag(pointer); }

void Slider::OnPointerDrag(const Pointer& pointer) {
  if (!interactable || !GroupsAllow(*object)) return;
  const Ref<Rect> track = (knob ? knob->object->Parent() : object)->Get<Rect>();
  const Box box = track->Local();
  const float part = Clamp01((track->FromScreen(pointer.position).x - box.min.x) / box.Size().x);
  Set(Lerp(min, max, part));
}

// --- text input

static Ref<TextInput> focused;

bool TextInput::IsFocused() const { return focused.GetId() == GetId(); }
void TextInput::OnPointerClick(const Pointer& pointer) { focused = this; }

static void RemoveLastCharacter(std::string& text) {
  while (!text.empty() && (text.back() & 0xC0) == 0x80) text.pop_back();
  if (!text.empty()) text.pop_back();
}

void TextInput::Update() {
  if (IsFocused()) TakeKeys();
  const bool caret = IsFocused() && std::fmod(Time::UnscaledNow(), 1) < 0.5;
  if (label) label->text = caret ? value + "|" : value;
}

void TextInput::OnDisabled() {
  if (IsFocused()) focused = nullptr;
}

void TextInput::TakeKeys() {
  std::string next = value + Input::Typed();
  if (Input::WasPressed("Backspace")) RemoveLastCharacter(next);
  if (next != value) {
    value = next;
    changed.Raise(value);
  }
  bool left = Input::WasPressed("Return");
  for (const Pointer& pointer : Input::Changes())
    left |= pointer.change == PointerChange::Down && !object->Get<Rect>()->ContainsScreenPoint(pointer.position);
  if (left) focused = nullptr;
}

}  // namespace Engine
