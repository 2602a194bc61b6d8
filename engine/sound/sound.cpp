#include "engine/sound/sound.h"

#include <SDL2/SDL_audio.h>

#include <cmath>
#include <cstring>
#include <random>

#include "engine/data/assets.h"
#include "engine/data/describe.h"

namespace Engine {

REGISTER(SoundLayer)
REGISTER(SoundPart)
REGISTER(Sound)

namespace {

constexpr float Silent = 0.001f;  // what a fade ends at
constexpr int Block = 32;         // pitch and cutoff slide in steps of so many samples

float Loudness(Vec2 sample) { return std::max(std::abs(sample.x), std::abs(sample.y)); }
int ToSamples(float seconds) { return static_cast<int>(seconds * SampleRate); }

// Slides as the ear hears it: by equal factors. Without a second value it stays.
float Slide(Vec2 ends, float t) { return ends.y > 0 ? ends.x * std::pow(ends.y / ends.x, t) : ends.x; }

class Oscillator {
 public:
  Oscillator(Wave wave, uint32_t seed) : wave(wave), noise(seed * 2654435761u + 1) {}

  void SetPitch(float pitch) { step = std::min(pitch / SampleRate, 0.45f); }

  float Next() {
    phase += step;
    if (phase >= 1) phase -= 1;
    switch (wave) {
      case Wave::Sine:
        return std::sin(phase * 2 * Pi);
      case Wave::Triangle:
        return 4 * std::abs(phase - 0.5f) - 1;
      case Wave::Saw:
        return 2 * phase - 1 - Rounding();
      case Wave::Noise:
        return NextNoise();
    }
    return 0;
  }

 private:
  // Takes the corner off the saw's jump: it would fold back as false tones.
  float Rounding() const {
    if (phase < step) {
      const float t = phase / step;
      return 2 * t - t * t - 1;
    }
    if (phase > 1 - step) {
      const float t = (phase - 1) / step;
      return t * t + 2 * t + 1;
    }
    return 0;
  }

  float NextNoise() {
    noise = noise * 1664525 + 1013904223;
    return static_cast<float>(static_cast<int32_t>(noise)) / 2147483648.0f;
  }

  Wave wave;
  uint32_t noise;
  float phase = 0, step = 0;
};

// A state-variable filter: stable however fast its cutoff slides.
class Sieve {
 public:
  Sieve(SoundFilter kind, float resonance) : kind(kind), damping(2 - 1.9f * Clamp01(resonance)) {}

  void SetCutoff(float cutoff) {
    g = std::tan(Pi * std::min(cutoff / SampleRate, 0.45f));
    scale = 1 / (1 + g * (g + damping));
  }

  float Next(float in) {
    if (kind == SoundFilter::None) return in;
    const float band = scale * (first + g * (in - second));
    const float low = second + g * band;
    first = 2 * band - first;
    second = 2 * low - second;
    if (kind == SoundFilter::Low) return low;
    if (kind == SoundFilter::Band) return band * damping;
    return in - damping * band - low;
  }

 private:
  SoundFilter kind;
  float damping, g = 0, scale = 1, first = 0, second = 0;
};

// How a layer is played this time.
struct Strike {
  float at = 0;     // seconds
  float pitch = 1;  // times its own
  float hold = 0;   // seconds beyond its own; what is struck or plucked has none, and rings out
  float volume = 1;
  float pan = 0;  // -1 left, 1 right
  uint32_t seed = 1;
};

void Render(const SoundLayer& layer, float partial, float volume, const Strike& strike, std::vector<Vec2>& out) {
  const float fade = layer.fade / std::sqrt(partial);
  const int attack = std::max(ToSamples(layer.attack), 1),
            hold = layer.hold > 0 ? ToSamples(layer.hold + strike.hold) : 0;
  const int length = attack + hold + ToSamples(fade);
  const int start = ToSamples(layer.at + strike.at);
  if (out.size() < static_cast<size_t>(start + length)) out.resize(start + length);

  Oscillator oscillator(layer.wave, strike.seed);
  Sieve sieve(layer.filter, layer.resonance);
  const Vec2 sides = Vec2(std::min(1 - strike.pan, 1.0f), std::min(1 + strike.pan, 1.0f)) * volume;
  const float fading = std::pow(Silent, 1.0f / std::max(ToSamples(fade), 1));
  const float lowest = Silent / (1 - Silent);  // taken off so that the fade ends at nothing
  float level = 1;
  for (int i = 0; i < length; ++i) {
    if (i % Block == 0) {
      const float seconds = static_cast<float>(i) / SampleRate, t = static_cast<float>(i) / length;
      const float vibrato = layer.vibrato.x * std::sin(seconds * layer.vibrato.y * 2 * Pi);
      oscillator.SetPitch(Slide(layer.pitch, t) * partial * strike.pitch * std::exp2(vibrato / 12));
      sieve.SetCutoff(Slide(layer.cutoff, t) * strike.pitch);
    }
    if (i >= attack + hold) level *= fading;
    const float shape = i < attack ? static_cast<float>(i) / attack : level - (1 - level) * lowest;
    out[start + i] += sides * (shape * sieve.Next(oscillator.Next()));
  }
}

void Render(const SoundLayer& layer, const Strike& strike, std::vector<Vec2>& out) {
  static const std::vector<float> one = {1};
  const std::vector<float>& partials = layer.partials.empty() ? one : layer.partials;
  float volume = layer.volume * strike.volume;
  for (float partial : partials) {
    Render(layer, partial, volume, strike, out);
    volume *= 0.6f;
  }
}

// Every layer in all its pieces.
void Render(const std::vector<SoundLayer>& layers, const Strike& strike, std::vector<Vec2>& out) {
  std::minstd_rand chance(7);
  const auto draw = [&](float from, float to) { return from + (to - from) * (chance() % 10000) / 9999.0f; };
  for (const SoundLayer& layer : layers) {
    for (int piece = 0; piece < layer.pieces; ++piece) {
      Strike each = strike;
      each.seed = chance();
      if (layer.pieces > 1) {
        const float when = draw(0, 1) * draw(0, 1);
        each.at += when * layer.scatter;
        each.pitch *= std::exp2(draw(-0.5f, 0.5f));
        each.volume *= draw(0.3f, 1) * (1 - 0.7f * when);
        each.pan += draw(-0.6f, 0.6f);
      }
      Render(layer, each, out);
    }
  }
}

// --- echo

class Delay {
 public:
  Delay(int length) : line(length) {}
  float& Next() {
    if (++at == line.size()) at = 0;
    return line[at];
  }

 private:
  std::vector<float> line;
  size_t at = 0;
};

// The echo of a small room on one ear: delays that feed back, then two that blur them.
class Room {
 public:
  explicit Room(int spread) {
    for (int length : {1116, 1277, 1422, 1617}) combs.push_back({Delay(length + spread), 0});
    for (int length : {556, 225}) blurs.emplace_back(length + spread);
  }

  float Next(float in) {
    float sum = 0;
    for (auto& [delay, soft] : combs) {
      float& late = delay.Next();
      sum += late;
      soft += 0.6f * (late - soft);  // walls swallow the high tones
      late = in + soft * 0.72f;
    }
    for (Delay& delay : blurs) {
      float& late = delay.Next();
      const float blurred = late - sum;
      late = sum + late * 0.5f;
      sum = blurred;
    }
    return sum * 0.25f;
  }

 private:
  std::vector<std::pair<Delay, float>> combs;
  std::vector<Delay> blurs;
};

void AddEcho(std::vector<Vec2>& samples, float amount, bool loops) {
  Room left(0), right(23);
  if (loops) {  // the end still rings at the start
    for (size_t i = samples.size() - std::min<size_t>(samples.size(), SampleRate); i < samples.size(); ++i)
      left.Next(samples[i].x), right.Next(samples[i].y);
  } else {
    samples.resize(samples.size() + ToSamples(0.7f));
  }
  for (Vec2& sample : samples) sample += amount * Vec2(left.Next(sample.x), right.Next(sample.y));
}

// --- tunes

struct Note {
  int step = 0, steps = 1;  // when and how long
  float pitch = 1;          // times A4
};

struct Score {
  std::vector<Note> notes;
  int steps = 0;
};

float PitchOf(std::string_view name) {
  if (name == "x") return 1;
  constexpr std::string_view letters = "C D EF G A B";
  const size_t letter = name.empty() ? std::string_view::npos : letters.find(name[0]);
  const bool sharp = name.size() == 3 && name[1] == '#', flat = name.size() == 3 && name[1] == 'b';
  if (letter == std::string_view::npos || name[0] == ' ' || (name.size() != 2 && !sharp && !flat) ||
      !std::isdigit(static_cast<unsigned char>(name.back())))
    throw std::runtime_error(fmt::format("\"{}\" is no note like C4, F#4 or Bb3", name));
  const int octave = name.back() - '0';
  return std::exp2((static_cast<int>(letter) + sharp - flat + 12 * octave - 57) / 12.0f);
}

Score Read(std::string_view text) {
  Score score;
  std::vector<Note> last;
  while (!text.empty()) {
    const std::string_view word = text.substr(0, text.find(' '));
    text.remove_prefix(std::min(word.size() + 1, text.size()));
    if (word.empty() || word == "|") continue;
    if (word == "-") {
      for (auto note = score.notes.rbegin(); note != score.notes.rend() && note->step + note->steps == score.steps;
           ++note)
        ++note->steps;
    } else if (word != ".") {
      for (size_t from = 0, to; from <= word.size(); from = to + 1) {
        to = std::min(word.find('+', from), word.size());
        score.notes.push_back({score.steps, 1, PitchOf(word.substr(from, to - from))});
      }
    }
    ++score.steps;
  }
  return score;
}

std::vector<Vec2> RenderTune(const Sound& tune) {
  std::vector<Score> scores;
  for (const SoundPart& part : tune.parts) scores.push_back(Read(part.notes));
  int steps = 0;
  for (size_t i = 0; i < scores.size(); ++i)
    steps = std::max({steps, tune.parts[i].from + scores[i].steps, tune.parts[i].until});

  const float stepSeconds = 30 / tune.tempo;
  std::vector<Vec2> samples(ToSamples(steps * stepSeconds));
  for (size_t i = 0; i < scores.size(); ++i) {
    const SoundPart& part = tune.parts[i];
    std::map<std::pair<float, int>, std::vector<Vec2>> known;  // tunes say the same again and again
    const int until = part.until > 0 ? part.until : steps;
    for (int start = part.from; start < until && scores[i].steps > 0; start += scores[i].steps) {
      for (const Note& note : scores[i].notes) {
        if (start + note.step >= until) break;
        std::vector<Vec2>& sound = known[{note.pitch, note.steps}];
        if (sound.empty())
          Render(part.instrument->layers,
                 {.pitch = note.pitch, .hold = (note.steps - 1) * stepSeconds, .volume = part.volume, .pan = part.pan},
                 sound);
        const int step = start + note.step;
        size_t at = ToSamples((step + (step % 2) * tune.swing * 0.5f) * stepSeconds);
        const float loudness = step % 2 ? 1 - tune.accent : 1;
        for (Vec2 sample : sound) {  // the last notes fade over the start
          if (at >= samples.size()) at = 0;
          samples[at++] += sample * loudness;
        }
      }
    }
  }
  return samples;
}

}  // namespace

std::vector<Vec2> Sound::Render() const {
  std::vector<Vec2> samples;
  if (parts.empty())
    Engine::Render(layers, {}, samples);
  else
    samples = RenderTune(*this);
  if (room > 0) AddEcho(samples, room, !parts.empty());

  float loudest = 1e-6f;
  for (Vec2 sample : samples) loudest = std::max(loudest, Loudness(sample));
  for (Vec2& sample : samples) sample *= volume / loudest;
  while (parts.empty() && !samples.empty() && Loudness(samples.back()) < Silent / 2) samples.pop_back();
  return samples;
}

const std::vector<Vec2>& Sound::Samples() const {
  if (samples.empty()) samples = rendering.valid() ? rendering.get() : Render();
  return samples;
}

bool Sound::IsReady() const {
  if (!samples.empty()) return true;
  if (!rendering.valid()) rendering = std::async(std::launch::async, &Sound::Render, this);
  return rendering.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

void Sound::Forget() const {
  if (parts.empty()) return;
  rendering = {};
  samples = std::vector<Vec2>();  // "{}" would keep the memory
  if (drum) drum->Forget();
}

std::shared_ptr<Object> Sound::Recorded(const std::filesystem::path& file) {
  SDL_AudioSpec spec;
  Uint8* bytes = nullptr;
  Uint32 size = 0;
  if (!SDL_LoadWAV(file.c_str(), &spec, &bytes, &size))
    throw std::runtime_error(fmt::format("{}: {}", file.string(), SDL_GetError()));

  SDL_AudioCVT change;
  SDL_BuildAudioCVT(&change, spec.format, spec.channels, spec.freq, AUDIO_F32SYS, 2, SampleRate);
  std::vector<Uint8> buffer(size * change.len_mult);
  std::copy_n(bytes, size, buffer.begin());
  SDL_FreeWAV(bytes);
  change.buf = buffer.data();
  change.len = change.len_cvt = static_cast<int>(size);
  if (change.needed) SDL_ConvertAudio(&change);

  auto sound = std::make_shared<Sound>();
  sound->samples.resize(change.len_cvt / sizeof(Vec2));
  std::memcpy(sound->samples.data(), buffer.data(), sound->samples.size() * sizeof(Vec2));
  return sound;
}

[[maybe_unused]] static const bool soundsAreLoaded = Assets::AddLoader<Sound>({".wav"}, Sound::Recorded);

}  // namespace Engine
