// What never stands still is softly heard all the time: the wind, a belt, a kettle that boils.
#include "commons/talvero.h"
#include "engine/data/describe.h"
#include "engine/scene/scene.h"
#include "engine/sound/audio.h"
#include "engine/time.h"

namespace Talvero::Ottrel::Gameplay {

class Murmur : public Component {
 public:
  std::shared_ptr<Sound> sound;  // a loop
  void Update() override;
  void OnDisabled() override { Stop(); }
  DESCRIBE(Murmur, (Component), sound)

 private:
  void Stop() { Audio::Stop(std::exchange(voice, 0), 0.3f); }

  Audio::Voice voice = 0;  // two alike that began together share one
};

void Murmur::Update() {
  if (Time::Scale() == 0) return Stop();
  if (!Audio::IsPlaying(voice)) voice = Audio::Play(sound, 1, 1, AudioTrack::Effects, true);
}

REGISTER(Murmur)

}  // namespace Talvero::Ottrel::Gameplay
