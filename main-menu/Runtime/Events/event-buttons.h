// A ticket in the menu for each live event that runs.
#pragma once

#include "game-commons/Runtime/Events/events.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::MainMenu {

class EventEntry;

class EventButtons final : public virtual Service {
 public:
  void Show(SceneObject& parent) const;

 private:
  Needs<EventEntry> entry;
  Needs<Events::EventController> events;
  Needs<Events::EventUiSettings> settings;
  Needs<UiFactory> ui;
};

}  // namespace Talvero::Ottrel::MainMenu
