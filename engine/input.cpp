#include "engine/input.h"

#include <algorithm>
#include <vector>

#include "engine/lists.h"
#include "engine/ui/ui.h"

namespace Engine::Input {

static struct {
  std::vector<Pointer> pointers;  // the last known state, by id
  std::vector<Pointer> changes;
  std::vector<std::string> held, pressed;
  std::string typed;
} state;

std::span<const Pointer> Changes() { return state.changes; }
bool IsDown(int pointer) { return pointer < int(state.pointers.size()) && state.pointers[pointer].pressed; }

static bool IsOnButton(const Pointer& pointer) {
  for (const SceneObject* above = Ui::Under(pointer.position); above; above = above->Parent())
    if (const Ref<Button> button = above->Get<Button>()) return button->Interactable();
  return false;
}
bool Tapped() {
  return std::ranges::any_of(state.changes, [](const Pointer& pointer) {
    return pointer.change == PointerChange::Down && !IsOnButton(pointer);
  });
}

bool IsHeld(std::string_view key) { return IsIn(key, state.held); }
bool WasPressed(std::string_view key) { return IsIn(key, state.pressed); }
const std::string& Typed() { return state.typed; }

void Point(PointerChange change, Vec2 pixels, int id) {
  if (id >= int(state.pointers.size())) state.pointers.resize(id + 1);
  Pointer& pointer = state.pointers[id];
  pointer.id = id;
  pointer.change = change;
  pointer.position = pixels;
  if (change == PointerChange::Down) pointer.start = pixels;
  if (change != PointerChange::Move) pointer.pressed = change == PointerChange::Down;

  // A mouse tells of many small moves in a frame; the last one says it all.
  const bool replaces = change == PointerChange::Move && !state.changes.empty() && state.changes.back().id == id &&
                        state.changes.back().change == PointerChange::Move;
  if (replaces) state.changes.pop_back();
  state.changes.push_back(pointer);
}

void TurnWheel(float turns) {
  if (state.pointers.empty()) return;
  Pointer mouse = state.pointers[0];
  mouse.change = PointerChange::Wheel;
  mouse.wheel = turns;
  state.changes.push_back(mouse);
}

void Press(std::string_view key) {
  if (!IsHeld(key)) state.held.emplace_back(key);
  if (!WasPressed(key)) state.pressed.emplace_back(key);
}

void Release(std::string_view key) { std::erase(state.held, key); }

void Type(std::string_view text) { state.typed += text; }

void ReleaseAll() {
  constexpr Vec2 Nowhere(-1e6f, -1e6f);
  for (const Pointer& pointer : std::vector(state.pointers)) {
    if (pointer.pressed) Point(PointerChange::Up, Nowhere, pointer.id);
  }
  state.held.clear();
}

void EndFrame() {
  state.changes.clear();
  state.pressed.clear();
  state.typed.clear();
}

}  // namespace Engine::Input
