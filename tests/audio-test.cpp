#include "engine/sound/audio.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/application.h"
#include "engine/data/assets.h"
#include "engine/data/files.h"
#include "tests/errors.h"

using namespace Engine;

namespace {

std::shared_ptr<Sound> Beep(float seconds = 0.1f) {
  auto sound = std::make_shared<Sound>();
  sound->layers = {{.hold = seconds, .fade = 0.01f}};
  return sound;
}

class AudioTest : public testing::Test {
 protected:
  AudioTest() { Audio::Close(); }  // a scene may have left something behind
  ~AudioTest() override { Audio::Close(); }

  // The loudest of the next seconds.
  float Hear(float seconds) {
    std::vector<Vec2> heard(static_cast<size_t>(seconds * SampleRate));
    Audio::Listen(heard);
    float loudest = 0;
    for (Vec2 sample : heard) {
      EXPECT_TRUE(std::isfinite(sample.x) && std::isfinite(sample.y));
      loudest = std::max({loudest, std::abs(sample.x), std::abs(sample.y)});
    }
    return loudest;
  }
};

}  // namespace

TEST_F(AudioTest, PlaysOnceAtItsVolumeAndEnds) {
  const auto voice = Audio::Play(Beep(), 0.5f);
  EXPECT_NEAR(Hear(0.05f), 0.5f, 0.01f);
  EXPECT_TRUE(Audio::IsPlaying(voice));
  Hear(0.1f);
  EXPECT_FALSE(Audio::IsPlaying(voice));
  EXPECT_EQ(Hear(0.1f), 0);
  EXPECT_EQ(Audio::Play(nullptr), 0);
}

TEST_F(AudioTest, HigherPitchIsOverSooner) {
  const auto voice = Audio::Play(Beep(), 1, 2);
  Hear(0.07f);
  EXPECT_FALSE(Audio::IsPlaying(voice));
}

TEST_F(AudioTest, LoopsUntilItHasFadedOut) {
  const auto music = Audio::Play(Beep(), 1, 1, AudioTrack::Music, true);
  Hear(1);
  EXPECT_GT(Hear(0.1f), 0.9f);
  Audio::Stop(music, 0.2f);
  EXPECT_FALSE(Audio::IsPlaying(music));  // it only fades
  EXPECT_GT(Hear(0.1f), 0.5f);
  Hear(0.11f);
  EXPECT_EQ(Hear(0.1f), 0);
}

TEST_F(AudioTest, ALoopJoinsAnotherInStepWithIt) {
  const auto rattle = [](const char* notes) {
    auto sound = std::make_shared<Sound>();
    sound->tempo = 300;  // a tenth of a second a step
    sound->parts = {{.instrument = Beep(0.02f), .notes = notes}};
    return sound;
  };
  const auto tune = Audio::Play(rattle(". . . . . . . ."), 1, 1, AudioTrack::Music, true);
  Hear(0.25f);
  Audio::PlayAlong(tune, rattle("x . . ."), 0.5f);
  EXPECT_EQ(Hear(0.14f), 0);
  EXPECT_GT(Hear(0.05f), 0.4f) << "with the tune's fifth step";
}

TEST_F(AudioTest, ALoopThatBeginsInItsMiddleDoesNotClick) {
  const auto hum = [] { return Beep(1); };
  const auto tune = Audio::Play(hum(), 0, 1, AudioTrack::Music, true);
  Hear(0.5f);
  Audio::PlayAlong(tune, hum());
  EXPECT_LT(Hear(0.001f), 0.3f);
  EXPECT_GT(Hear(0.01f), 0.9f);
}

TEST_F(AudioTest, TracksAreMutedApartAndGoOnUnheard) {
  const auto music = Audio::Play(Beep(), 0.5f, 1, AudioTrack::Music, true);
  Audio::SetTrackMuted(AudioTrack::Music, true);
  EXPECT_EQ(Hear(0.2f), 0) << "it was muted before it began";
  EXPECT_TRUE(Audio::IsPlaying(music));
  Audio::Play(Beep(), 0.5f);
  EXPECT_GT(Hear(0.1f), 0.4f);
  Audio::SetTrackMuted(AudioTrack::Music, false);
  Audio::SetTrackVolume(AudioTrack::Music, 0.5f);
  Hear(0.2f);
  EXPECT_NEAR(Hear(0.1f), 0.25f, 0.01f);
}

TEST_F(AudioTest, APauseFadesOutAndEndsWhereItBegan) {
  const auto sound = Audio::Play(Beep(0.5f));
  Hear(0.1f);
  Audio::SetPaused(true);
  EXPECT_GT(Hear(0.01f), 0.8f) << "a sudden end would click";
  Hear(0.1f);
  EXPECT_EQ(Hear(10), 0);
  Audio::SetPaused(false);
  EXPECT_LT(Hear(0.01f), 0.2f);
  EXPECT_GT(Hear(0.15f), 0.9f);
  EXPECT_TRUE(Audio::IsPlaying(sound));
}

TEST_F(AudioTest, ACrowdNeverClips) {
  for (int i = 0; i < 200; ++i) {
    Audio::Play(Beep(1));
    EXPECT_LT(Hear(0.001f), 1);
  }
  const float crowd = Hear(0.2f);
  EXPECT_LT(crowd, 1);
  EXPECT_GT(crowd, 0.5f);
}

TEST_F(AudioTest, TheSameSoundAtOnceIsOneSound) {
  const auto crack = Beep();
  EXPECT_EQ(Audio::Play(crack, 0.2f), Audio::Play(crack, 0.4f));
  Hear(0.02f);
  EXPECT_NEAR(Hear(0.02f), 0.4f, 0.01f);
  Hear(0.02f);
  const auto later = Audio::Play(crack);
  EXPECT_NE(later, Audio::Play(Beep()));
}

TEST_F(AudioTest, WhatWouldBeHeardIsWrittenDown) {
  const std::string file = Files::Data() / "heard.wav";
  std::filesystem::create_directories(Files::Data());
  Audio::Record(file);
  Audio::Play(Beep(), 0.5f);
  Application::Frame(0.1);
  Application::Frame(0.1);
  Audio::Close();
  const auto heard = std::dynamic_pointer_cast<Sound>(Sound::Recorded(file));
  EXPECT_NEAR(heard->Seconds(), 0.2f, 0.01f);
  float loudest = 0;
  for (const Vec2 sample : heard->Samples()) loudest = std::max(loudest, sample.x);
  EXPECT_NEAR(loudest, 0.5f, 0.01f);
  std::filesystem::remove(file);
}

TEST_F(AudioTest, ASoundBeginsWhenItHasBeenRenderedBesideTheGame) {
  Audio::Open();  // loudspeakers that nobody hears
  const auto broken = std::make_shared<Sound>();
  broken->parts = {{.instrument = Beep(), .notes = "H4"}};
  const auto voice = Audio::Play(Beep(5)), silenced = Audio::Play(Beep(5)), wrong = Audio::Play(broken);
  Audio::Stop(silenced);
  while (TakeErrors() == 0) Audio::Frame();
  EXPECT_TRUE(Audio::IsPlaying(voice));
  EXPECT_FALSE(Audio::IsPlaying(silenced));
  EXPECT_FALSE(Audio::IsPlaying(wrong));
}

TEST(Sound, ATuneLastsItsStepsAndShorterPartsRepeat) {
  Sound tune;
  tune.tempo = 60;  // half a second a step
  tune.parts = {{.instrument = Beep(), .notes = "C4 - | . E4+G4"}, {.instrument = Beep(0.02f), .notes = ". x"}};
  EXPECT_NEAR(tune.Seconds(), 2, 0.001f);
  const auto loudest = [&](float from) {
    float loudest = 0;
    for (int i = 0; i < SampleRate / 10; ++i) loudest = std::max(loudest, tune.Samples()[from * SampleRate + i].x);
    return loudest;
  };
  EXPECT_GT(loudest(0), 0.1f);
  EXPECT_GT(loudest(0.5f), 0.1f);  // held on
  EXPECT_EQ(loudest(1.2f), 0);
  EXPECT_GT(loudest(1.5f), 0.1f);

  tune.parts = {{.instrument = Beep(), .notes = "C4", .from = 1, .until = 3},
                {.instrument = Beep(), .notes = ". . . ."}};
  tune.Forget();
  EXPECT_EQ(loudest(0), 0);
  EXPECT_GT(loudest(1), 0.1f);
  EXPECT_EQ(loudest(1.5f), 0) << "only in its section";

  for (const char* wrong : {"H4", "C", "C##4", " C4 4", "C4+"}) {
    Sound broken;
    broken.parts = {{.instrument = Beep(), .notes = wrong}};
    EXPECT_THROW(broken.Samples(), std::runtime_error) << wrong;
  }
}

TEST(Sound, RecordedFilesSoundAtTheirOwnSpeed) {
  std::filesystem::create_directories(Files::Data());
  const auto file = Files::Data() / "recorded.wav";
  std::ofstream out(file, std::ios::binary);
  const auto put = [&](uint32_t number, int bytes) { out.write(reinterpret_cast<const char*>(&number), bytes); };
  constexpr int Rate = 11025, Count = Rate / 2;  // half a second on one side, 8 bits each
  out << "RIFF", put(36 + Count, 4), out << "WAVEfmt ", put(16, 4), put(1, 2), put(1, 2), put(Rate, 4), put(Rate, 4);
  put(1, 2), put(8, 2), out << "data", put(Count, 4);
  for (int i = 0; i < Count; ++i) put(192, 1);
  out.close();

  const auto sound = std::dynamic_pointer_cast<Sound>(Sound::Recorded(file));
  EXPECT_NEAR(sound->Seconds(), 0.5f, 0.01f);
  EXPECT_NEAR(sound->Samples()[SampleRate / 4].x, 0.5f, 0.01f);
  EXPECT_NEAR(sound->Samples()[SampleRate / 4].y, 0.5f, 0.01f);
  std::filesystem::remove(file);
  EXPECT_THROW(Sound::Recorded(file), std::runtime_error);
}

TEST(Content, SoundsAreHeardWithoutClicks) {
  for (const auto& record : Assets::Records("sounds")) {
    const auto& sound = dynamic_cast<const Sound&>(*record);
    float loudest = 0;
    for (Vec2 sample : sound.Samples()) {
      ASSERT_TRUE(std::isfinite(sample.x + sample.y));
      loudest = std::max({loudest, std::abs(sample.x), std::abs(sample.y)});
    }
    EXPECT_NEAR(loudest, sound.volume, 0.001f);
    EXPECT_LE(loudest, 1);
    EXPECT_LT(std::abs(sound.Samples().back().x), 0.01f);
    EXPECT_LT(std::abs(sound.Samples().front().x), 0.1f);
  }
}

// A phone's speaker gives next to nothing below 450 Hz.
TEST(Content, SoundsAreHeardOnAPhone) {
  constexpr float Cutoff = 0.062f;  // of a sample's way
  for (const auto& file : std::filesystem::directory_iterator(Files::Content() / "sounds")) {
    const std::string name = file.path().stem();
    float first = 0, second = 0, all = 0, heard = 0;
    for (Vec2 sample : Assets::Load<Sound>(name)->Samples()) {
      const float whole = sample.x + sample.y;
      first += Cutoff * (whole - first);
      second += Cutoff * (whole - first - second);
      const float left = whole - first - second;
      all += whole * whole;
      heard += left * left;
    }
    EXPECT_GT(heard / all, 0.12f) << name;
  }
}
