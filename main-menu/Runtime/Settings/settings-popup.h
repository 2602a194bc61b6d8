// What the player may switch on and off.
#pragma once

#include "ui/presenter.h"
#include "ui/toggle-button.h"

namespace Talvero::Ottrel::MainMenu {

class SettingsPopupPresenter final : public UI::Presenter {
 public:
  void Prepare() override;

 private:
  UI::Element<Text> version{"Version"};
  UI::Element<UI::ToggleButton> fastCards{"FastCards/Switch"};
};

}  // namespace Talvero::Ottrel::MainMenu
