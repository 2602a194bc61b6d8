// What tests do with the running game:
//
//   The<PlayerResourceHandler>().Update("gold", 5);
//   ButtonCalled("Play")->clicked.Raise();
//   Frames(60);
#pragma once

#include "engine/application.h"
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
inline void Wait(double seconds) {
  for (int frame = 0; frame < seconds * 60; ++frame) Application::Frame();
}

inline Ref<Button> ButtonCalled(std::string_view name) {
  for (const Ref<Button>& button : FindAll<Button>())
    if (button->object->name == name) return button;
  return nullptr;
}

}  // namespace Engine
