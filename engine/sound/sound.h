// What can be heard: short recipes of waves, noise and notes, rendered when first needed, or recorded .wav files.
#pragma once

#include <filesystem>
#include <future>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/types.h"
#include "engine/math.h"

namespace Engine {

constexpr int SampleRate = 44100;

BOOST_DEFINE_ENUM_CLASS(Wave, Sine, Triangle, Saw, Noise)

BOOST_DEFINE_ENUM_CLASS(SoundFilter, None, Low, Band, High)  // which part of the spectrum passes

// One ingredient of a sound. Pitch and cutoff may slide: [440, 220].
struct SoundLayer {
  Wave wave = Wave::Sine;
  Vec2 pitch{440, 0};           // Hz; noise has none
  std::vector<float> partials;  // struck things ring at several multiples of their pitch, the higher the shorter
  Vec2 vibrato{0, 0};           // in semitones, and how often a second
  SoundFilter filter = SoundFilter::None;
  Vec2 cutoff{1000, 0};                          // Hz
  float resonance = 0;                           // 0..1: how much the filter rings at its cutoff
  float at = 0;                                  // seconds after the sound's start
  float attack = 0.002f, hold = 0, fade = 0.3f;  // seconds
  float volume = 1;
  int pieces = 1;     // crumbs and splinters: played so often, each a bit different,
  float scatter = 0;  // within so many seconds, mostly early
  DESCRIBE(SoundLayer, (), wave, pitch, partials, vibrato, filter, cutoff, resonance, at, attack, hold, fade, volume,
           pieces, scatter)
};

class Sound;

// One instrument of a tune.
struct SoundPart {
  std::shared_ptr<Sound> instrument;  // a recipe; as it sounds on its own is its A4
  // Two steps a beat: "C4", "F#4+A4" together, "x" as the instrument is, "." nothing, "-" holds on; "|" only looks
  // tidy. What is shorter than the tune repeats.
  std::string notes;
  float volume = 1;
  float pan = 0;            // -1 left, 1 right
  int from = 0, until = 0;  // steps of the tune between which it plays; 0: to the end
  DESCRIBE(SoundPart, (), instrument, notes, volume, pan, from, until)
};

class Sound : public Asset {
 public:
  std::vector<SoundLayer> layers;
  std::vector<SoundPart> parts;  // a tune, which can loop without a seam
  float tempo = 120;             // beats a minute
  float swing = 0;               // 0..1: how late every second step comes
  float accent = 0;              // 0..1: how much softer every second step is
  float room = 0;                // 0..1: echo of the walls
  float volume = 1;              // of the loudest moment
  std::shared_ptr<Sound> drum;   // of a tune: one more, which joins in when it gets tight. A loop that fits into it
  DESCRIBE(Sound, (), layers, parts, tempo, swing, accent, room, volume, drum)

  // Left and right. A tune takes longer to render than a frame may last: code that can wait asks IsReady first, which
  // has it rendered beside the game.
  const std::vector<Vec2>& Samples() const;
  bool IsReady() const;
  void Forget() const;  // a tune takes 25 MB; it is rendered again when it is needed

  static std::shared_ptr<Object> Recorded(const std::filesystem::path& file);  // from a .wav file
  float Seconds() const { return static_cast<float>(Samples().size()) / SampleRate; }

 private:
  std::vector<Vec2> Render() const;

  mutable std::vector<Vec2> samples;
  mutable std::future<std::vector<Vec2>> rendering;  // the last member, so that it ends before the others
};

}  // namespace Engine
