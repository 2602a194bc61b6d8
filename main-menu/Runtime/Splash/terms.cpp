#include "main-menu/Runtime/Splash/terms.h"

#include "engine/data/describe.h"
#include "engine/data/files.h"
#include "engine/data/preferences.h"
#include "metagame/Runtime/Commons/Support/support.h"
#include "ui/text-links.h"

namespace Talvero::Ottrel::MainMenu {

// Over the words that lead to the pages, here and in the settings.
class TermsLinksPresenter final : public Presenter {
 public:
  void Prepare() override {
    links->clicked.Add(*this, [this](const std::string& link) {
      if (link == "tos") OpenAddress(settings->ToSLink);
      if (link == "privacy") OpenAddress(settings->PrivacyPolicyLink);
    });
  }

 private:
  Element<TextLinks> links;
  Needs<TermsSettings> settings;
};
PRESENTER(TermsLinksPresenter)

class TermsPresenter final : public Presenter {
 public:
  void Prepare() override {
    text->text = settings->BodyText;
    accept->clicked.Add(*this, [this] { accepted.Complete(); });
  }
  Task<> WaitForAccept() const { return accepted; }

 private:
  Element<Text> text{"Panel/Body/Text"};
  Element<Button> accept{"Accept"};
  Needs<TermsSettings> settings;
  Source<> accepted{*this};
};
PRESENTER(TermsPresenter, "terms-popup")

// --- the day on which they were accepted

static std::string DateText(DateTime time) {
  const auto day = CalendarDay(time);
  const std::chrono::hh_mm_ss clock(std::chrono::floor<std::chrono::seconds>(TimeOfDay(time)));
  return fmt::format("{:02}/{:02}/{:04} {:02}:{:02}:{:02}", unsigned(day.month()), unsigned(day.day()), int(day.year()),
                     clock.hours().count(), clock.minutes().count(), clock.seconds().count());
}

Task<> TermsAcceptance::ProcessAsync() {
  if (registration->GetRegistrationDate() != DateTime{}) co_return;
  std::shared_ptr<TermsPresenter> popup;
  if (region->IsGdprRegion()) {
    popup = ui->CreateOverlay<TermsPresenter>();
    co_await popup->WaitForAccept();
  }
  Preferences::SetText(RegistrationDateProvider::Preference, DateText(clock->UtcNow()));
  Files::WriteDue();
  news->Tell(TermsPopupPresented{});
  if (popup) co_await popup->Hide();
}

REGISTER(TermsSettings)

}  // namespace Talvero::Ottrel::MainMenu
