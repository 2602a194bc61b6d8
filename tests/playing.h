// What tests do with the running game:
//
//   The<PlayerResourceHandler>().Update("gold", 5);
//   ButtonCalled("Play")->Click();
//   Frames(60);
#pragma once

#include "engine/application.h"
#include "engine/log.h"
#include "engine/scene/scene-scope.h"
#include "engine/ui/ui.h"

namespace Engine {

// The service that the open scene uses.
template <class T>
T& The() {
  const Ref<SceneScope> scene = Find<SceneScope>();
  return *(scene && scene->GetScope() ? scene->GetScope() : Scopes::Root())->template Get<T>();
}

inline void Frames(int count) {
  for (int i = 0; i < count; ++i) Application::Frame();
}

// Checks that all changes on a canvas were told to it: when everything is arranged anew, it must stay in its place.
inline void CheckLayout() {
  struct Place {
    Ref<Rect> rect;
    Vec2 position, size;
  };
  std::vector<Place> places;
  Ui::LayoutNow();
  for (const Ref<Rect>& rect : FindAll<Rect>())
    places.push_back({rect, Flat(rect->object->LocalPosition()), rect->Size()});
  for (const Ref<Canvas>& canvas : FindAll<Canvas>()) canvas->Changed();
  Ui::LayoutNow();
  for (const auto& [rect, position, size] : places) {
    const Vec2 now = Flat(rect->object->LocalPosition());
    if (glm::distance(now, position) + glm::distance(rect->Size(), size) > 0.01f)
      Log::Error("\"{}\" lay at {}, {} ({} x {}), but belongs to {}, {} ({} x {})", rect->object->name, position.x,
                 position.y, size.x, size.y, now.x, now.y, rect->Size().x, rect->Size().y);
  }
}

inline void Wait(double seconds) {
  for (int frame = 0; frame < seconds * 60; ++frame) Application::Frame();
  CheckLayout();
}

inline Ref<Button> ButtonCalled(std::string_view name) {
  for (const Ref<Button>& button : FindAll<Button>())
    if (button->object->name == name) return button;
  return nullptr;
}

}  // namespace Engine
