// What happens each time the menu opens, before anything is shown of it, and when a day begins while it is open.
#pragma once

#include "engine/scene/scene.h"
#include "game-commons/Runtime/GameFeatures/game-features.h"
#include "game-commons/Runtime/Quests/timed-quests.h"
#include "main-menu/Runtime/Events/event-buttons.h"

namespace Talvero::Ottrel::MainMenu {

class PlayScreenInitializer final : public virtual Service {
 public:
  void InitializePlayScreen(const SceneObject& screen) {
    timedQuests->Refresh();  // what is done from now on counts for the new day
    quests->SendProgress(QuestType::Login, 1);
    events->Show(*screen.Child("Events"));
    ShowWhatIsOpen(screen);
  }

 private:
  // GetState also tells the feature's handler that it is open, so it is called for features without a button, too.
  void ShowWhatIsOpen(const SceneObject& screen) {
    const auto buttons = screen.GetAllInChildren<IGameFeatureButton>(Inactive::Include);
    for (const GameFeatureUnlock& unlock : settings->FeatureUnlocks()) {
      const auto [state, unlocksAtWorld] = features->GetState(unlock.Id);
      const auto button =
          std::ranges::find_if(buttons, [&](const auto& button) { return button->FeatureId() == unlock.Id; });
      if (button != buttons.end()) (*button)->SetState(state, unlocksAtWorld);
    }
  }

  Needs<TimedQuestsController> timedQuests;
  Needs<QuestMessageBus> quests;
  Needs<EventButtons> events;
  Needs<GameFeatureController> features;
  Needs<IGameFeatureSettings> settings;
};

}  // namespace Talvero::Ottrel::MainMenu
