#include "commons/Runtime/Feedback/feedback.h"

#include <gmock/gmock.h>

#include "engine/data/preferences.h"
#include "tests/make.h"

namespace Talvero::Commons::inline Feedback {
namespace {

using Haptics::HapticType;
using Utilities::Quality::QualityLevel;

struct Device final : Haptics::IHapticsDevice {
  void SetEnabled(bool on) override { enabled = on; }
  void Play(HapticType, float amplitude, float, float) override { felt.push_back(amplitude); }
  void PlayClip(const Haptics::HapticClip& clip, float level) override { felt.push_back(clip.strength(0) * level); }
  void PlayPreset(int preset) override { felt.push_back(float(preset)); }
  bool enabled = false;
  std::vector<float> felt;
};
struct Machine final : Utilities::Quality::IQualitySettingProvider {
  QualityLevel Level() const override { return level; }
  QualityLevel level = QualityLevel::High;
};

struct FeedbackTest : testing::Test {
  FeedbackTest() {
    Preferences::DeleteAll();
    auto sound = std::make_shared<Sound>();
    sound->layers.emplace_back().hold = 0.5f;
    FeedbackConfiguration thud;
    thud.key = "thud";
    thud.audioClip = sound;
    thud.playMultiple = false;
    thud.hapticType = HapticType::Emphasis;
    thud.hapticAmplitude = 0.5f;
    collection->feedbacks.push_back(thud);
    thud.disabled = true;
    thud.key = "nothing";
    collection->feedbacks.push_back(thud);
    for (const MusicType type : {MusicType::Menu, MusicType::Game}) {
      auto tune = std::make_shared<Sound>();
      tune->layers.emplace_back().hold = type == MusicType::Menu ? 1.0f : 2.0f;
      settings->musicTracks.push_back({type, tune});
    }
  }
  ~FeedbackTest() override { Preferences::DeleteAll(); }

  std::shared_ptr<FeedbackController> Make() {
    auto controller = Engine::Make<FeedbackController>(collection, settings, machine, device);
    controller->Start();
    return controller;
  }

  std::shared_ptr<FeedbackCollection> collection = std::make_shared<FeedbackCollection>();
  std::shared_ptr<AudioSettings> settings = std::make_shared<AudioSettings>();
  std::shared_ptr<Machine> machine = std::make_shared<Machine>();
  std::shared_ptr<Device> device = std::make_shared<Device>();
};

TEST_F(FeedbackTest, AKeyIsHeardAndFelt) {
  const auto controller = Make();
  Audio::Voice voice = 0;
  const auto remember = [&](PlayableFeedback& playable) { voice = playable.voice; };
  controller->PlayFeedback("thud");
  controller->PlayFeedbackCustom("thud", 0.5f, remember);
  EXPECT_TRUE(Audio::IsPlaying(voice));
  const Audio::Voice playing = voice;
  controller->PlayFeedbackCustom("thud", 1, remember);
  EXPECT_EQ(voice, playing) << "one that may not play over itself";
  controller->PlayFeedback("nothing");
  controller->PlayFeedback("no such key");
  EXPECT_THAT(device->felt, testing::ElementsAre(0.5f, 0.25f, 0.5f));
  Audio::Stop(voice);
}

TEST_F(FeedbackTest, SwitchesAreKept) {
  machine->level = QualityLevel::Low;
  auto controller = Make();
  EXPECT_FALSE(device->enabled) << "off on weak machines, until the player says otherwise";
  controller->SetHapticsEnabled(true);
  controller->SetMusicEnabled(false);
  controller.reset();
  controller = Make();
  EXPECT_TRUE(device->enabled);
  EXPECT_FALSE(controller->GetMusicEnabled());
  EXPECT_TRUE(controller->GetSfxEnabled());
}

}  // namespace
}  // namespace Talvero::Commons::inline Feedback
