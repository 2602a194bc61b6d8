// What is heard and felt: every sound effect and tremble goes by a key, and music by where the player is.
#pragma once

#include <functional>
#include <limits>

#include "commons/Runtime/Haptics/haptics.h"
#include "commons/Runtime/Utilities/Quality/quality-level.h"
#include "commons/names.h"
#include "engine/data/assets.h"
#include "engine/sound/audio.h"

namespace Talvero::Commons::inline Feedback {

BOOST_DEFINE_ENUM_CLASS(MusicType, Menu, Game, Boss, Lost, None)

class FeedbackConfiguration : public Object {
 public:
  std::string key;
  bool disabled = false;
  std::shared_ptr<Sound> audioClip;
  std::vector<std::shared_ptr<Sound>> moreClips;  // take turns with it
  float volume = 1, pitch = 1, pitchMax = 1;      // a pitch is drawn between both each time
  bool playMultiple = true;                       // false: not while it still plays
  float delay = 0;                                // seconds
  Haptics::HapticType hapticType = Haptics::HapticType::None;
  float hapticAmplitude = 1, hapticFrequency = 1, hapticDuration = 1;
  std::shared_ptr<Haptics::HapticClip> hapticClip;
  int HapticPreset = -1;  // -1: none
  DESCRIBE(FeedbackConfiguration, (), key, disabled, audioClip, moreClips, volume, pitch, pitchMax, playMultiple, delay,
           hapticType, hapticAmplitude, hapticFrequency, hapticDuration, hapticClip, HapticPreset)
};

class FeedbackCollection : public Settings {
 public:
  std::vector<FeedbackConfiguration> feedbacks;
  DESCRIBE(FeedbackCollection, (), feedbacks)
};

struct MusicTrack {
  MusicType type = MusicType::Menu;
  std::shared_ptr<Sound> sound;
  DESCRIBE(MusicTrack, (), type, sound)
};

class AudioSettings : public Settings {
 public:
  float sfxTrackVolume = 1, musicTrackVolume = 1;
  std::vector<MusicTrack> musicTracks;
  DESCRIBE(AudioSettings, (), sfxTrackVolume, musicTrackVolume, musicTracks)
};

// A key's feedback as it plays now. A change to it also holds when it is played again.
struct PlayableFeedback {
  FeedbackConfiguration feedback;
  Audio::Voice voice = 0;
  int turn = -1;            // of its clips
  double last = -INFINITY;  // when it was played, whatever game time does
};

struct IFeedbackController {
  static constexpr float AsAuthored = std::numeric_limits<float>::quiet_NaN();

  virtual void PlayFeedback(std::string_view key) = 0;  // an unknown key is silent
  virtual void PlayFeedbackCustom(std::string_view key, float intensity = AsAuthored,
                                  const std::function<void(PlayableFeedback&)>& feedbackModifier = nullptr) = 0;
};

// The player's switches are kept among the preferences.
struct IAudioManager {
  virtual bool GetSfxEnabled() const = 0;
  virtual void SetSfxEnabled(bool enabled) = 0;
  virtual bool GetMusicEnabled() const = 0;
  virtual void SetMusicEnabled(bool enabled) = 0;
};
struct IHapticsManager {
  virtual bool GetHapticsEnabled() const = 0;
  virtual void SetHapticsEnabled(bool enabled) = 0;
};
struct IMusicManager {
  // What plays already, goes on. A place may have a tune of its own instead of the one for its type.
  virtual void PlayMusic(MusicType type, const std::shared_ptr<Sound>& own = nullptr) = 0;
  // Until they are taken back, or something else is to be played.
  virtual void SetTight(bool isTight) = 0;  // the tune's own drum joins in
  virtual void SetSoft(bool isSoft) = 0;    // it steps back behind a question
};

class FeedbackController final : public virtual Service,
                                 public IFeedbackController,
                                 public IAudioManager,
                                 public IHapticsManager,
                                 public IMusicManager,
                                 public IStartable {
 public:
  explicit FeedbackController(std::shared_ptr<FeedbackCollection> collection);

  void Start() override;
  void PlayFeedback(std::string_view key) override { PlayFeedbackCustom(key); }
  void PlayFeedbackCustom(std::string_view key, float intensity = AsAuthored,
                          const std::function<void(PlayableFeedback&)>& feedbackModifier = nullptr) override;

  bool GetSfxEnabled() const override;
  void SetSfxEnabled(bool enabled) override;
  bool GetMusicEnabled() const override;
  void SetMusicEnabled(bool enabled) override;
  bool GetHapticsEnabled() const override;
  void SetHapticsEnabled(bool enabled) override;
  void PlayMusic(MusicType type, const std::shared_ptr<Sound>& own = nullptr) override;
  void SetTight(bool isTight) override;
  void SetSoft(bool isSoft) override;

 private:
  void PlaySound(PlayableFeedback& playable, float intensity);
  Task<> PlaySoundLater(std::string key, float intensity, float seconds);
  void Tremble(const FeedbackConfiguration& feedback, float intensity);
  PlayableFeedback* Find(std::string_view key);

  std::vector<PlayableFeedback> playableFeedbacks;
  std::map<std::shared_ptr<Sound>, Audio::Voice> music;  // every tune that has played
  Audio::Voice drum = 0;
  Needs<AudioSettings> audioSettings;
  Needs<Utilities::Quality::IQualitySettingProvider> quality;
  Needs<Haptics::IHapticsDevice> haptics;
};

// On a button with an animator: it clicks when it is pressed and when it is let go.
class ButtonFeedback : public Component {
 public:
  FeedbackName tapped;  // what is heard besides, when a tap brings something
  void OnCreated() override;
  DESCRIBE(ButtonFeedback, (Component), tapped)
};

struct AnimationEventFeedbackPair {
  std::string AnimationEventName;
  Talvero::FeedbackName FeedbackName;
  DESCRIBE(AnimationEventFeedbackPair, (), AnimationEventName, FeedbackName)
};

// Beside an animator: plays a feedback when an animation reaches a mark.
class AnimatorFeedbackReceiver : public Component {
 public:
  std::vector<AnimationEventFeedbackPair> animationEventFeedbacks;
  void OnAnimationEvent(std::string_view name) override;
  DESCRIBE(AnimatorFeedbackReceiver, (Component), animationEventFeedbacks)
};

}  // namespace Talvero::Commons::inline Feedback
