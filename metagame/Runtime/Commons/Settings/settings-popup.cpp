#include "metagame/Runtime/Commons/Settings/settings-popup.h"

#include "commons/Runtime/Notifications/notifications.h"
#include "commons/Runtime/RemoteConfigs/remote-config.h"
#include "engine/application.h"
#include "engine/window.h"
#include "metagame/Runtime/Commons/Progression/progression-manager.h"
#include "metagame/Runtime/Commons/Support/support.h"
#include "ui/blocking-text.h"
#include "ui/skip-animations.h"
#include "ui/toggle-button.h"
#include "ui/ui-factory.h"
#include "ui/yes-no.h"

namespace Talvero::Metagame::Commons {

// The settings themselves, in a popup or on a page of a scrolling menu. Whenever they come into sight they are up to
// date.
class SettingsPresenter final : public Presenter {
 public:
  void Prepare() override {
    copy->clicked.Add(*this, [this] { Copy(); });
    fastCards->Toggled.Add(*this, [](bool fast) { SkipAnimationsProvider::SetSkipAnimations(fast); });
    reminders->Toggled.Add(*this, [this](bool on) { SwitchReminders(on); });
    help->object->SetActive(support->HasAddress());
    help->clicked.Add(*this, [this] { support->OpenSupport(); });
    deleteAll->clicked.Add(*this, [this] { Delete(); });
    if (const Ref<ScrollView> menu = view->object->GetInParents<ScrollView>())
      menu->pageReached.Add(*this, [this](int) { Refresh(); });
  }
  void OnEnabled(bool enabled) override {
    if (enabled) Refresh();
  }

 private:
  void Refresh() {
    const std::string test = tests->Get()->TestId;
    const bool isTested = test.find_first_not_of(" \t\r\n") != test.npos;
    version->text = fmt::format("v{}{}", Application::Version(), isTested ? fmt::format(" ({})", test) : "");
    id->text = ids->Get();
    fastCards->SetValue(SkipAnimationsProvider::SkipAnimations());
    reminders->SetValue(notifications->Enabled());
  }

  Task<> Copy() {
    constexpr float SecondsToRead = 1.5f;
    Window::CopyText(ids->Get());
    id->text = "Copied!";
    co_await RealSeconds(SecondsToRead);
    if (id) id->text = ids->Get();
  }

  // The device may refuse.
  Task<> SwitchReminders(bool on) {
    const bool areOn = co_await notifications->SetNotificationsEnabledAsync(on);
    if (on && !areOn && reminders) reminders->SetValue(false);
  }

  // The large green button, YesText, is the one that fingers find by themselves. So it says "No" and keeps everything.
  Task<> Delete() {
    const auto question = ui->CreateOverlay<YesNoPresenter>(
        YesNoContext{.Title = "Delete?",
                     .Text = "Are you sure? You will lose all your progress and purchases",
                     .YesText = "No",
                     .NoText = "Yes"});
    const bool keep = co_await question->WaitForDecision();
    if (keep) co_return;
    progression->DeleteProgression();
    ui->CreateOverlay<BlockingTextPresenter>(
        BlockingTextContext{.Title = "Deleted", .Body = "Your account has been deleted. Please restart the game."});
  }

  Element<Text> version{"Version"}, id{"Player/Id"};
  Element<Button> copy{"Player/Copy"}, help{"Help"}, deleteAll{"Player/Delete"};
  Element<ToggleButton> fastCards{"FastCards/Switch"}, reminders{"Notifications/Switch"};
  Needs<NotificationsController> notifications;
  Needs<UiFactory> ui;
  Needs<ILocalIdProvider> ids;
  Needs<IAbTestConfigProvider> tests;
  Needs<BasicEmailSupportManager> support;
  Needs<ProgressionManager> progression;
};

PRESENTER(SettingsPresenter)
PRESENTER(SettingsPopupPresenter, "settings-popup", ScreenPresented{"settings_screen"})

}  // namespace Talvero::Metagame::Commons
