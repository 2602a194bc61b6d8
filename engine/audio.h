// Sounds and music on two tracks, each with its own volume and mute.
#pragma once

#include <memory>
#include <string>

#include "engine/types.h"

namespace Engine {

// Loaded by address from a small file (.wav, .ogg) or rendered from a recipe (see content/README.md).
class Sound : public Asset {
 public:
  std::string name;
  float seconds = 0;
  ~Sound() override;
  struct Samples;
  std::unique_ptr<Samples> samples;
  Sound();
};

enum class AudioTrack { Effects, Music };

namespace Audio {

using Voice = int;  // 0: none

// Pitch 2 is an octave up. Sounds beyond what the ear can tell apart are left out, the oldest first.
Voice Play(std::shared_ptr<Sound> sound, float volume = 1, float pitch = 1, AudioTrack track = AudioTrack::Effects,
           bool loops = false);
void Stop(Voice voice, float fadeSeconds = 0);
bool IsPlaying(Voice voice);
void SetVolume(Voice voice, float volume);

void SetTrackVolume(AudioTrack track, float volume);
void SetTrackMuted(AudioTrack track, bool muted);

}  // namespace Audio
}  // namespace Engine
