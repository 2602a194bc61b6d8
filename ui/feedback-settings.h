// The player's switches for sounds, music and trembling, as the pause popup and the settings show them.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "ui/presenter.h"
#include "ui/toggle-button.h"

namespace Talvero::UI {

class FeedbackSettingsPresenter : public Presenter {
 public:
  void Prepare() override;
  void Refresh();  // when they may have been changed elsewhere

 private:
  Element<ToggleButton> sfxToggle{"SfxRow/Switch"}, hapticsToggle{"HapticsRow/Switch"}, musicToggle{"MusicRow/Switch"};
  Needs<Commons::IAudioManager> audio;
  Needs<Commons::IHapticsManager> haptics;
};

}  // namespace Talvero::UI
