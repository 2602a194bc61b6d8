#include "ui/feedback-settings.h"

namespace Talvero::UI {

void FeedbackSettingsPresenter::Prepare() {
  Refresh();
  handler->refreshed.Add(*this, [this] { Refresh(); });
  sfxToggle->Toggled.Add(*this, [this](bool on) { audio->SetSfxEnabled(on); });
  hapticsToggle->Toggled.Add(*this, [this](bool on) { haptics->SetHapticsEnabled(on); });
  musicToggle->Toggled.Add(*this, [this](bool on) { audio->SetMusicEnabled(on); });
}

void FeedbackSettingsPresenter::Refresh() {
  hapticsToggle->SetValue(haptics->GetHapticsEnabled());
  sfxToggle->SetValue(audio->GetSfxEnabled());
  musicToggle->SetValue(audio->GetMusicEnabled());
}

PRESENTER(FeedbackSettingsPresenter, "feedback-settings")

}  // namespace Talvero::UI
