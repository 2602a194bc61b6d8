// Heroes whistle as they fly, and the faster they fall, the lower.
#include "engine/data/describe.h"
#include "engine/sound/audio.h"
#include "gameplay/Runtime/Characters/character.h"

namespace Talvero::Ottrel::Gameplay {

class FlightWhistle : public Component {
 public:
  std::shared_ptr<Sound> sound;
  void Update() override;
  void OnDisabled() override { Stop(); }
  DESCRIBE(FlightWhistle, (Component), sound)

 private:
  void Stop() { Audio::Stop(std::exchange(voice, 0), 0.08f); }

  Audio::Voice voice = 0;  // of this flight, even when it is over already
};

void FlightWhistle::Update() {
  constexpr float SpeedPerOctave = 16;
  const Character& hero = *object->Get<Character>();
  const Body& body = *hero.characterRigidbody;
  if (!body.Simulated() || hero.Collided || Time::Scale() == 0) return Stop();
  if (voice == 0) voice = Audio::Play(sound);
  Audio::SetPitch(voice, std::exp2(body.Velocity().y / SpeedPerOctave));
}

REGISTER(FlightWhistle)

}  // namespace Talvero::Ottrel::Gameplay
