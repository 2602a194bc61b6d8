// Buttons of the menu that show a pip while something waits behind them. The play button shows one when no other does.
#pragma once

#include "game-commons/Runtime/Gameplay/gameplay-settings.h"
#include "ui/presenter.h"

namespace Talvero::Ottrel::MainMenu {

class PlayRunButtonPresenter;

class PipButton : public UI::Presenter {
 public:
  virtual bool IsPipActive() const = 0;

 protected:
  void RefreshPip();

 private:
  UI::Element<SceneObject> pip{"Pip"};
  Lazy<PlayRunButtonPresenter> playButton;
};

class PlayRunButtonPresenter final : public UI::Presenter {
 public:
  void Prepare() override;
  void RefreshPip();

 private:
  UI::Element<Text> cost{"Cost"};
  UI::Element<SceneObject> pip{"Pip"};
  Needs<Commons::GameplaySettings> settings;
  NeedsAll<PipButton> others;
};

}  // namespace Talvero::Ottrel::MainMenu
