// The player's switches for sounds, music and trembling, as the pause popup and the settings show them.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "ui/presenter.h"
#include "ui/toggle-button.h"

namespace Talvero::UI {

// Reaches the switches wherever they are shown.
class FeedbackSettingsHandler final : public virtual Service {
 public:
  void Refresh() { refreshed.Raise(); }  // when they may have been changed elsewhere
  Event<> refreshed;
};

class FeedbackSettingsPresenter : public Presenter {
 public:
  void Prepare() override;
  void Refresh();

 private:
  Element<ToggleButton> sfxToggle{"SfxRow/Switch"}, hapticsToggle{"HapticsRow/Switch"}, musicToggle{"MusicRow/Switch"};
  Needs<Commons::IAudioManager> audio;
  Needs<Commons::IHapticsManager> haptics;
  Needs<FeedbackSettingsHandler> handler;
};

}  // namespace Talvero::UI
