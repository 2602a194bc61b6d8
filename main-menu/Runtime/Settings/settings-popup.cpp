#include "main-menu/Runtime/Settings/settings-popup.h"

#include "engine/application.h"
#include "engine/window.h"
#include "ui/skip-animations.h"

namespace Talvero::Ottrel::MainMenu {

void SettingsPopupPresenter::Prepare() {
  version->text = fmt::format("v{}", Application::Version());
  id->text = ids->Get();
  copy->clicked.Add(*this, [this] { Window::CopyText(id->text); });
  fastCards->SetValue(UI::SkipAnimationsProvider::SkipAnimations());
  fastCards->Toggled.Add(*this, [](bool fast) { UI::SkipAnimationsProvider::SetSkipAnimations(fast); });
}

PRESENTER(SettingsPopupPresenter, "settings-popup")

}  // namespace Talvero::Ottrel::MainMenu
