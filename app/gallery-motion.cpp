// What moves on the gallery's pages.
#include "commons/talvero.h"
#include "engine/data/describe.h"
#include "engine/drawing/particles.h"
#include "engine/random.h"
#include "engine/scene/animation.h"
#include "engine/sound/audio.h"
#include "engine/ui/ui.h"

namespace Talvero::Ottrel {

// Its button plays a state of an animator, which is also the text on its label.
class Mover : public Component {
 public:
  Ref<Animator> animator;
  Ref<Text> label;
  std::string state, back;  // the second one brings back what the first has taken away
  void OnStart() override {
    label->text = state;
    object->Get<Button>()->clicked.Add(*this, [this] { Move(); });
  }
  DESCRIBE(Mover, (Component), animator, label, state, back)

 private:
  Task<> Move() {
    co_await animator->PlayAndWait(state);
    if (!back.empty()) animator->Play(back);
  }
};
REGISTER(Mover)

// Starts an animator in another state than its first one.
class Pose : public Component {
 public:
  Ref<Animator> animator;
  std::string state;
  void OnStart() override { animator->Play(state); }
  DESCRIBE(Pose, (Component), animator, state)
};
REGISTER(Pose)

// Plays the particles at and below its object again and again.
class Replay : public Component {
 public:
  float seconds = 1;
  void OnStart() override { Run(); }
  DESCRIBE(Replay, (Component), seconds)

 private:
  Task<> Run() {
    for (;;) {
      co_await Seconds(seconds);
      object->Get<ParticleSystem>()->Play();
    }
  }
};
REGISTER(Replay)

// Its button throws coins, which fly to the purse and are counted there.
class CoinThrower : public Component {
 public:
  Ref<ParticleSystem> coins;
  Ref<Animator> purse;
  Ref<Text> total;
  std::shared_ptr<Sound> sound;
  void OnStart() override {
    object->Get<Button>()->clicked.Add(*this, [this] { coins->Play(); });
    coins->arrived.Add(*this, [this] {
      total->text = std::to_string(++count);
      purse->Play("Squash");
      Audio::Play(sound, 0.5f, Random::Range(0.95f, 1.1f));
    });
  }
  DESCRIBE(CoinThrower, (Component), coins, purse, total, sound)

 private:
  int count = 0;
};
REGISTER(CoinThrower)

// Its button starts a sound, or ends it while it plays.
class SoundButton : public Component {
 public:
  std::shared_ptr<Sound> sound;
  bool music = false;
  void OnStart() override {
    object->Get<Button>()->clicked.Add(*this, [this] {
      if (music && Audio::IsPlaying(voice))
        Audio::Stop(voice, 0.5f);
      else
        voice = Audio::Play(sound, 1, 1, music ? AudioTrack::Music : AudioTrack::Effects, music);
    });
  }
  void OnDisabled() override {
    if (music) Audio::Stop(voice, 0.5f);
  }
  DESCRIBE(SoundButton, (Component), sound, music)

 private:
  Audio::Voice voice = 0;
};
REGISTER(SoundButton)

}  // namespace Talvero::Ottrel
