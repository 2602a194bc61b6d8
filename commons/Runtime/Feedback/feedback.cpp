#include "commons/Runtime/Feedback/feedback.h"

#include "engine/data/describe.h"
#include "engine/data/preferences.h"
#include "engine/lists.h"
#include "engine/random.h"
#include "engine/scene/animation.h"
#include "engine/scene/scene-scope.h"
#include "engine/ui/ui.h"

namespace Talvero::Commons::inline Feedback {

using Haptics::HapticType;

constexpr std::string_view HapticsEnabledKey = "HapticsEnabled";
constexpr std::string_view SfxEnabledKey = "SfxEnabled";
constexpr std::string_view MusicEnabledKey = "MusicEnabled";

FeedbackController::FeedbackController(std::shared_ptr<FeedbackCollection> collection) {
  for (const FeedbackConfiguration& feedback : collection->feedbacks)
    if (!feedback.disabled) playableFeedbacks.push_back({feedback});
}

void FeedbackController::Start() {
  SetMusicEnabled(GetMusicEnabled());
  SetSfxEnabled(GetSfxEnabled());
  haptics->SetEnabled(GetHapticsEnabled());
}

PlayableFeedback* FeedbackController::Find(std::string_view key) {
  for (PlayableFeedback& playable : playableFeedbacks)
    if (playable.feedback.key == key) return &playable;
  return nullptr;
}

void FeedbackController::PlayFeedbackCustom(std::string_view key, float intensity,
                                            const std::function<void(PlayableFeedback&)>& feedbackModifier) {
  PlayableFeedback* playable = Find(key);
  if (!playable) return;
  if (feedbackModifier) feedbackModifier(*playable);
  if (std::isnan(intensity)) intensity = 1;
  if (playable->feedback.delay > 0)
    PlaySoundLater(playable->feedback.key, intensity, playable->feedback.delay);
  else
    PlaySound(*playable, intensity);
  Tremble(playable->feedback, intensity);
}

Task<> FeedbackController::PlaySoundLater(std::string key, float intensity, float seconds) {
  co_await Seconds(seconds);
  PlaySound(*Find(key), intensity);
}

void FeedbackController::PlaySound(PlayableFeedback& playable, float intensity) {
  const FeedbackConfiguration& feedback = playable.feedback;
  if (feedback.audioClip && (feedback.playMultiple || !Audio::IsPlaying(playable.voice))) {
    // Ten blocks that break at once are one crack, not one of each kind.
    constexpr float AtOnce = 0.03f;
    const double now = Time::UnscaledNow();
    if (now - std::exchange(playable.last, now) > AtOnce) ++playable.turn;
    const size_t turn = playable.turn % (1 + feedback.moreClips.size());
    playable.voice =
        Audio::Play(turn == 0 ? feedback.audioClip : feedback.moreClips[turn - 1], feedback.volume * intensity,
                    Random::ForShow().Range(feedback.pitch, std::max(feedback.pitch, feedback.pitchMax)));
  }
}

void FeedbackController::Tremble(const FeedbackConfiguration& feedback, float intensity) {
  const float amplitude = feedback.hapticAmplitude * intensity;
  if (feedback.hapticType == HapticType::Clip && feedback.hapticClip)
    haptics->PlayClip(*feedback.hapticClip, amplitude);
  else if (feedback.hapticType != HapticType::None)
    haptics->Play(feedback.hapticType, amplitude, feedback.hapticFrequency, feedback.hapticDuration);
  if (feedback.HapticPreset != -1) haptics->PlayPreset(feedback.HapticPreset);
}

bool FeedbackController::GetSfxEnabled() const { return Preferences::GetInt(SfxEnabledKey, 1) == 1; }
bool FeedbackController::GetMusicEnabled() const { return Preferences::GetInt(MusicEnabledKey, 1) == 1; }
bool FeedbackController::GetHapticsEnabled() const {
  return Preferences::GetInt(HapticsEnabledKey, quality->Level() != Utilities::Quality::QualityLevel::Low) == 1;
}

void FeedbackController::SetSfxEnabled(bool enabled) {
  Preferences::SetInt(SfxEnabledKey, enabled);
  Audio::SetTrackMuted(AudioTrack::Effects, !enabled);
  if (enabled) Audio::SetTrackVolume(AudioTrack::Effects, audioSettings->sfxTrackVolume);
}

void FeedbackController::SetMusicEnabled(bool enabled) {
  Preferences::SetInt(MusicEnabledKey, enabled);
  if (enabled) Audio::SetTrackVolume(AudioTrack::Music, audioSettings->musicTrackVolume);
  Audio::SetTrackMuted(AudioTrack::Music, !enabled);
}

void FeedbackController::SetHapticsEnabled(bool enabled) {
  Preferences::SetInt(HapticsEnabledKey, enabled);
  haptics->SetEnabled(enabled);
}

void FeedbackController::PlayMusic(MusicType type, const std::shared_ptr<Sound>& own) {
  SetTight(false);
  SetSoft(false);
  std::vector<std::shared_ptr<Sound>> tunes;
  if (own) tunes.push_back(own);
  for (const MusicTrack& track : audioSettings->musicTracks)
    if (!own && track.type == type) tunes.push_back(track.sound);
  for (const auto& [tune, voice] : music)
    if (!IsIn(tune, tunes)) Audio::Stop(voice, 0.5f);
  for (const auto& tune : tunes)
    if (Audio::Voice& voice = music[tune]; !Audio::IsPlaying(voice))
      voice = Audio::Play(tune, 1, 1, AudioTrack::Music, true);
}

void FeedbackController::SetTight(bool isTight) {
  if (isTight == Audio::IsPlaying(drum)) return;
  Audio::Stop(drum, 0.3f);
  for (const auto& [tune, voice] : music)
    if (isTight && tune->drum && Audio::IsPlaying(voice)) drum = Audio::PlayAlong(voice, tune->drum);
}

void FeedbackController::SetSoft(bool isSoft) {
  constexpr float Softly = 0.3f, Seconds = 0.6f;
  for (const auto& [tune, voice] : music) Audio::SetVolume(voice, isSoft ? Softly : 1, Seconds);
}

void ButtonFeedback::OnCreated() {
  const Ref<Animator> animator = object->Get<Animator>();
  animator->entered.Add(*this, [this](std::string_view state) {
    if (state == "Pressed") Ask<IFeedbackController>(*this)->PlayFeedback("ButtonPress");
  });
  animator->left.Add(*this, [this](std::string_view state) {
    if (state == "Pressed") Ask<IFeedbackController>(*this)->PlayFeedback("ButtonRelease");
  });
  if (!tapped.empty())
    object->Get<Button>()->clicked.Add(*this, [this] { Ask<IFeedbackController>(*this)->PlayFeedback(tapped); });
}

void AnimatorFeedbackReceiver::OnAnimationEvent(std::string_view name) {
  for (const AnimationEventFeedbackPair& pair : animationEventFeedbacks)
    if (pair.AnimationEventName == name) return Ask<IFeedbackController>(*this)->PlayFeedback(pair.FeedbackName);
}

REGISTER(HapticClip)
REGISTER(FeedbackConfiguration)
REGISTER(FeedbackCollection)
REGISTER(MusicTrack)
REGISTER(AudioSettings)
REGISTER(ButtonFeedback)
REGISTER(AnimationEventFeedbackPair)
REGISTER(AnimatorFeedbackReceiver)

}  // namespace Talvero::Commons::inline Feedback
