#include "engine/sound/audio.h"

#include <SDL2/SDL.h>

#include <array>
#include <cmath>
#include <fstream>

#include "engine/log.h"
#include "engine/time.h"

namespace Engine::Audio {

namespace {

constexpr float Smooth = 1.0f / (0.005f * SampleRate);  // changes of volume take 5 ms: a jump would click
constexpr float Loudest = 0.95f;

struct Playing {
  Voice voice = 0;   // 0: it has ended
  Voice inStep = 0;  // with this one
  std::shared_ptr<Sound> sound;
  const Vec2* samples = nullptr;  // none: they are still being rendered, or there is no sound device
  double at = 0, length = 0, step = 1;
  AudioTrack track = AudioTrack::Effects;
  bool loops = false, stopping = false;
  float volume = 0, target = 0, change = Smooth;

  void Begin();
  void Add(std::span<Vec2> heard, float trackVolume);
  void Skip(size_t count);  // the same without a listener
};

struct Track {
  float volume = 1, heard = 1;
  bool muted = false;
  float Wanted() const { return muted ? 0 : volume; }
};

// The start of a .wav file with 16 bits for each side.
struct WavHead {
  explicit WavHead(uint32_t bytes) : all(bytes + 36), bytes(bytes) {}
  char riff[4]{'R', 'I', 'F', 'F'};
  uint32_t all;
  char format[8]{'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
  uint32_t formatBytes = 16;
  uint16_t kind = 1, sides = 2;
  uint32_t rate = SampleRate, bytesPerSecond = SampleRate * 4;
  uint16_t bytesPerSample = 4, bits = 16;
  char data[4]{'d', 'a', 't', 'a'};
  uint32_t bytes;
};

// Shared with the thread that feeds the loudspeakers: change it only while a Hold is there.
struct {
  SDL_AudioDeviceID device = 0;
  std::array<Playing, 40> playing;
  std::vector<std::shared_ptr<Sound>> tunes;  // in memory, the one that was wanted last at the end
  std::array<Track, 2> tracks;
  Voice last = 0;
  float gain = 1;
  float unheard = 0;  // samples that have gone by without a device, less than one between frames
  bool wantsDevice = false;
  double nextSearch = 0;  // for a device
  bool paused = false;
  float fade = 1;  // 0 while paused
  std::ofstream record;
} mixer;

// Keeps the device's own thread out. Without a device there is none, and asking for it would cost more than a sound.
struct Hold {
  Hold() {
    if (mixer.device != 0) SDL_LockAudioDevice(mixer.device);
  }
  ~Hold() {
    if (mixer.device != 0) SDL_UnlockAudioDevice(mixer.device);
  }
};

void Playing::Add(std::span<Vec2> heard, float trackVolume) {
  for (Vec2& out : heard) {
    const auto index = static_cast<size_t>(at);
    const size_t next = index + 1 < length ? index + 1 : loops ? 0 : index;
    volume = MoveTowards(volume, target, change);
    out +=
        (samples[index] + (samples[next] - samples[index]) * static_cast<float>(at - index)) * (volume * trackVolume);
    at += step;
    if (at >= length && loops) at -= length;
    if (at >= length || (stopping && volume == 0)) {
      voice = 0;
      return;
    }
  }
}

void Playing::Skip(size_t count) {
  volume = MoveTowards(volume, target, change * static_cast<float>(count));
  at += step * static_cast<double>(count);
  if (loops) at = std::fmod(at, length);
  if (at >= length || (stopping && volume == 0)) voice = 0;
}

Playing* Find(Voice voice) {
  for (Playing& playing : mixer.playing)
    if (voice != 0 && playing.voice == voice) return &playing;
  return nullptr;
}

void Playing::Begin() {
  const Voice own = std::exchange(voice, 0);  // it has ended already, should its recipe be wrong
  const std::vector<Vec2>& rendered = sound->Samples();
  samples = rendered.data();
  length = static_cast<double>(rendered.size());
  if (rendered.empty()) return;
  if (const Playing* other = Find(inStep)) {
    at = std::fmod(other->at, length);
    volume = 0;  // it begins in its middle
  }
  voice = own;
}

// A free place, or that of the oldest effect.
Playing& Place() {
  Playing* oldest = nullptr;
  for (Playing& playing : mixer.playing) {
    if (playing.voice == 0) return playing;
    if (!playing.loops && (!oldest || playing.voice < oldest->voice)) oldest = &playing;
  }
  return oldest ? *oldest : mixer.playing.front();
}

// The same sound, begun less than 30 ms ago: ten blocks that break at once are one crack.
Playing* Twin(const Sound& sound) {
  for (Playing& playing : mixer.playing)
    if (playing.voice != 0 && playing.sound.get() == &sound && !playing.stopping && playing.at < 0.03 * SampleRate)
      return &playing;
  return nullptr;
}

void Remember(const std::shared_ptr<Sound>& tune) {
  std::erase(mixer.tunes, tune);
  mixer.tunes.push_back(tune);
}

}  // namespace

static Voice Play(std::shared_ptr<Sound> sound, float volume, float pitch, AudioTrack track, bool loops, Voice inStep) {
  if (!sound) return 0;
  Hold hold;
  if (track == AudioTrack::Music && inStep == 0) Remember(sound);
  if (Playing* twin = Twin(*sound)) {
    twin->target = std::max(twin->target, volume);
    return twin->voice;
  }
  Playing& place = Place();
  place = {.voice = ++mixer.last,
           .inStep = inStep,
           .sound = std::move(sound),
           .step = std::clamp(pitch, 0.01f, 100.0f),
           .track = track,
           .loops = loops,
           .volume = volume,
           .target = volume};
  // Without a device a loop needs no samples: it is neither heard nor ever over.
  if (mixer.device == 0 ? !loops : place.sound->IsReady()) Log::Guarded("a sound", [&] { place.Begin(); });
  return place.voice;
}

Voice Play(std::shared_ptr<Sound> sound, float volume, float pitch, AudioTrack track, bool loops) {
  return Play(std::move(sound), volume, pitch, track, loops, 0);
}

Voice PlayAlong(Voice other, std::shared_ptr<Sound> sound, float volume) {
  return Play(std::move(sound), volume, 1, AudioTrack::Music, true, other);
}

void Stop(Voice voice, float fadeSeconds) {
  Hold hold;
  if (Playing* playing = Find(voice)) {
    playing->stopping = true;
    if (!playing->samples) playing->voice = 0;
    playing->target = 0;
    playing->change = fadeSeconds > 0 ? std::min(playing->volume / (fadeSeconds * SampleRate), Smooth) : Smooth;
  }
}

bool IsPlaying(Voice voice) {
  Hold hold;
  const Playing* playing = Find(voice);
  return playing && !playing->stopping;
}

void SetVolume(Voice voice, float volume, float fadeSeconds) {
  Hold hold;
  Playing* playing = Find(voice);
  if (!playing || playing->stopping) return;
  playing->target = volume;
  const float way = std::abs(volume - playing->volume);
  playing->change = fadeSeconds > 0 ? std::min(way / (fadeSeconds * SampleRate), Smooth) : Smooth;
}

void SetPitch(Voice voice, float pitch) {
  Hold hold;
  if (Playing* playing = Find(voice)) playing->step = std::clamp(pitch, 0.01f, 100.0f);
}

void SetTrackVolume(AudioTrack track, float volume) {
  Hold hold;
  mixer.tracks[static_cast<int>(track)].volume = volume;
}

void SetTrackMuted(AudioTrack track, bool muted) {
  Hold hold;
  mixer.tracks[static_cast<int>(track)].muted = muted;
}

static bool Waits(const Playing& playing) { return playing.voice != 0 && !playing.samples; }

// A pause comes and ends within a moment: a sudden one would click.
static void Fade(std::span<Vec2> heard) {
  constexpr float Change = 1 / (0.1f * SampleRate);
  for (Vec2& sample : heard) sample *= mixer.fade = MoveTowards(mixer.fade, mixer.paused ? 0 : 1, Change);
}

// A track fades to another volume, but at once where nothing plays: a sound that begins after it was muted isn't heard.
static void SettleSilentTracks() {
  for (Track& track : mixer.tracks) {
    const auto isOnIt = [&](const Playing& playing) {
      return playing.voice != 0 && playing.samples && &mixer.tracks[static_cast<int>(playing.track)] == &track;
    };
    if (std::ranges::none_of(mixer.playing, isOnIt)) track.heard = track.Wanted();
  }
}

void Listen(std::span<Vec2> heard) {
  constexpr size_t Chunk = 256;  // tracks change their volume in steps of so many samples
  SettleSilentTracks();
  for (Playing& playing : mixer.playing)
    if (mixer.device == 0 && Waits(playing)) playing.Begin();
  std::ranges::fill(heard, Vec2(0));
  if (mixer.paused && mixer.fade == 0) return;
  for (size_t from = 0; from < heard.size(); from += Chunk) {
    const std::span<Vec2> chunk = heard.subspan(from, std::min(Chunk, heard.size() - from));
    for (Track& track : mixer.tracks) track.heard = MoveTowards(track.heard, track.Wanted(), 0.1f);
    for (Playing& playing : mixer.playing)
      if (playing.voice != 0 && playing.samples)
        playing.Add(chunk, mixer.tracks[static_cast<int>(playing.track)].heard);
    float loudest = 0;
    for (const Vec2 sample : chunk) loudest = std::max({loudest, std::abs(sample.x), std::abs(sample.y)});
    if (mixer.gain == 1 && loudest <= Loudest) continue;
    for (Vec2& sample : chunk) {  // a crowd gets quieter instead of clipping
      const float loud = std::max(std::abs(sample.x), std::abs(sample.y));
      mixer.gain = std::min(mixer.gain + 0.5f / SampleRate, 1.0f);
      if (loud * mixer.gain > Loudest) mixer.gain = Loudest / loud;
      sample *= mixer.gain;
    }
  }
  Fade(heard);
}

// Whether there is one. The sound system starts anew each time: it would go on asking a server that has ended.
static bool FindDevice() {
  SDL_AudioSpec wanted{};
  wanted.freq = SampleRate;
  wanted.format = AUDIO_F32SYS;
  wanted.channels = 2;
  wanted.samples = 512;
  wanted.callback = [](void*, Uint8* bytes, int size) {
    Listen({reinterpret_cast<Vec2*>(bytes), static_cast<size_t>(size) / sizeof(Vec2)});
  };
  // SDL counts: to quit it once too often would take the window's mouse away.
  if (SDL_WasInit(SDL_INIT_AUDIO)) SDL_QuitSubSystem(SDL_INIT_AUDIO);
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) mixer.device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
  if (mixer.device != 0) SDL_PauseAudioDevice(mixer.device, 0);
  return mixer.device != 0;
}

void Open() {
  mixer.wantsDevice = true;
  if (!FindDevice()) Log::Warning("No sound: {}", SDL_GetError());
}

void Lose(uint32_t device) {
  if (device != mixer.device) return;
  SDL_CloseAudioDevice(mixer.device);
  mixer.device = 0;
}

static void LookForDevice() {
  constexpr double Seconds = 3;
  if (!mixer.wantsDevice || mixer.device != 0 || mixer.paused || Time::UnscaledNow() < mixer.nextSearch) return;
  mixer.nextSearch = Time::UnscaledNow() + Seconds;
  // Of the sound server only: this takes no time, while ALSA would fill the terminal with complaints.
  SDL_SetHint(SDL_HINT_AUDIODRIVER, "pulseaudio");
  FindDevice();
}

template <class T>
static void Write(const T& value) {
  mixer.record.write(reinterpret_cast<const char*>(&value), sizeof(value));
}

void Record(const std::string& file) {
  mixer.record.open(file, std::ios::binary);
  if (!mixer.record) throw std::runtime_error(fmt::format("{} can't be written.", file));
  Write(WavHead(UINT32_MAX - 36));  // all there is, should the game fail
}

static void WriteNext(size_t count) {
  std::vector<Vec2> heard(count);
  Listen(heard);
  for (const Vec2 sample : heard)
    for (const float side : {sample.x, sample.y}) Write(static_cast<int16_t>(std::lround(side * 32767)));
}

static void EndRecord() {
  const auto bytes = static_cast<uint32_t>(mixer.record.tellp()) - sizeof(WavHead);
  mixer.record.seekp(0);
  Write(WavHead(bytes));
}

static void BeginRendered() {
  for (Playing& playing : mixer.playing) {
    if (!Waits(playing) || !playing.sound->IsReady()) continue;
    Hold hold;
    playing.Begin();
  }
}

// Rooms and the menu take turns, so the last two tunes stay as they are.
static void ForgetOldTunes() {
  constexpr size_t Kept = 2;
  if (mixer.tunes.size() <= Kept) return;
  Hold hold;
  const auto isNeeded = [](const std::shared_ptr<Sound>& tune) {
    if (mixer.device != 0 && !tune->IsReady()) return true;  // it is just being rendered, and can't be stopped
    return std::ranges::any_of(mixer.playing,
                               [&](const Playing& playing) { return playing.voice != 0 && playing.sound == tune; });
  };
  const auto recent = std::partition(mixer.tunes.begin(), mixer.tunes.end() - Kept, isNeeded);
  for (auto tune = recent; tune != mixer.tunes.end() - Kept; ++tune) (*tune)->Forget();
  mixer.tunes.erase(recent, mixer.tunes.end() - Kept);
}

void Frame() {
  LookForDevice();
  ForgetOldTunes();
  if (mixer.device != 0) return Log::Guarded("a sound", BeginRendered);
  mixer.unheard += Time::UnscaledDelta() * SampleRate;
  const auto count = static_cast<size_t>(mixer.unheard);
  mixer.unheard -= static_cast<float>(count);
  if (mixer.record.is_open()) return Log::Guarded("a sound", [=] { WriteNext(count); });
  for (Playing& playing : mixer.playing)
    if (playing.voice != 0 && playing.samples) playing.Skip(count);
}

void SetPaused(bool paused) {
  Hold hold;
  mixer.paused = paused;
}

void Close() {
  if (mixer.device != 0) SDL_CloseAudioDevice(mixer.device);
  if (mixer.record.is_open()) EndRecord();
  mixer = {};
}

}  // namespace Engine::Audio
