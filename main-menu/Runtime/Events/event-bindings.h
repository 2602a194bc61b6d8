// Live events in the menu.
#pragma once

#include "game-commons/Runtime/Events/events.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::MainMenu {

class EventEntry;

// A ticket for each event that runs.
class EventButtons final : public virtual Service {
 public:
  void Show(SceneObject& parent) const;

 private:
  Needs<EventEntry> entry;
  Needs<Events::EventController> events;
  Needs<Events::EventUiSettings> settings;
  Needs<UiFactory> ui;
};

struct EventBindings {
  static void Configure(Builder& builder);
};
struct EventStarterBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::MainMenu
