// The menu has widgets that show what some of the player's stats are worth. Whoever changes such a stat during a show
// of his own says when its number may run to what it is now. Elsewhere nobody listens.
#pragma once

#include "engine/container.h"
#include "engine/event.h"

namespace Talvero::Ottrel::Commons::inline Stats {

class StatWidgetHandler final : public virtual Service {
 public:
  void Refresh(std::string_view statId) { refreshed.Raise(statId); }
  Event<std::string_view> refreshed;
};

}  // namespace Talvero::Ottrel::Commons::inline Stats
