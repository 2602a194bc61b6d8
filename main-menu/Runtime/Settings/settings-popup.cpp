#include "main-menu/Runtime/Settings/settings-popup.h"

#include "engine/application.h"

namespace Talvero::Ottrel::MainMenu {

void SettingsPopupPresenter::Prepare() { version->text = fmt::format("v{}", Application::Version()); }

PRESENTER(SettingsPopupPresenter, "settings-popup")

}  // namespace Talvero::Ottrel::MainMenu
