// What the player may switch on and off.
#pragma once

#include "commons/Runtime/Engine/local-id.h"
#include "ui/presenter.h"
#include "ui/toggle-button.h"

namespace Talvero::Ottrel::MainMenu {

class SettingsPopupPresenter final : public UI::Presenter {
 public:
  void Prepare() override;

 private:
  UI::Element<Text> version{"Version"}, id{"Player/Id"};
  UI::Element<Button> copy{"Player/Copy"};
  UI::Element<UI::ToggleButton> fastCards{"FastCards/Switch"};
  Needs<Talvero::Commons::ILocalIdProvider> ids;
};

}  // namespace Talvero::Ottrel::MainMenu
