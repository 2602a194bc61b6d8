// Plays sounds and music on two tracks, each with its own volume and mute.
#pragma once

#include <span>

#include "engine/sound/sound.h"

namespace Engine {

enum class AudioTrack { Effects, Music };

namespace Audio {

using Voice = int;  // one sound being played; 0: none

// Pitch 2 is an octave up. What the ear can't tell apart is left out: the same sound twice at once, and the oldest of
// very many.
Voice Play(std::shared_ptr<Sound> sound, float volume = 1, float pitch = 1, AudioTrack track = AudioTrack::Effects,
           bool loops = false);
// A loop in step with another one, as if both had begun together. The other one is a multiple of its length.
Voice PlayAlong(Voice other, std::shared_ptr<Sound> sound, float volume = 1);
void Stop(Voice voice, float fadeSeconds = 0);
bool IsPlaying(Voice voice);
void SetVolume(Voice voice, float volume, float fadeSeconds = 0);
void SetPitch(Voice voice, float pitch);

void SetTrackVolume(AudioTrack track, float volume);
void SetTrackMuted(AudioTrack track, bool muted);  // what plays on it goes on unheard

// --- for the main loop

void Open();                           // the loudspeakers, now or once there are some; without them all goes on unheard
void Record(const std::string& file);  // without them: what they would play becomes a .wav file
void Lose(uint32_t device);            // it was unplugged, or its server ended
void Frame();                          // begins what has been rendered meanwhile, and lets unheard sounds go on
void SetPaused(bool paused);           // all sounds fade out and stand still
void Close();

void Listen(std::span<Vec2> heard);  // the next samples, left and right: what the loudspeakers ask for

}  // namespace Audio
}  // namespace Engine
