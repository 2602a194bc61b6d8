// The menu has widgets that show what some of the player's stats are worth. A screen that changes such a stat calls
// Refresh when the number may run to the new value. In scenes without these widgets that does nothing.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/event.h"
#include "engine/scene/scene.h"

namespace Talvero::Ottrel::Commons::inline Stats {

class StatWidgetHandler final : public virtual Service {
 public:
  void Refresh(std::string_view statId) { refreshed.Raise(statId); }
  void PlayCollect(std::string_view statId) { collected.Raise(statId); }  // it takes something in
  Ref<SceneObject> GetEmissionTarget(std::string_view statId) {           // where that flies to; none without a widget
    Ref<SceneObject> target;
    asked.Raise(statId, target);
    return target;
  }
  Event<std::string_view> refreshed, collected;
  Event<std::string_view, Ref<SceneObject>&> asked;
};

}  // namespace Talvero::Ottrel::Commons::inline Stats
