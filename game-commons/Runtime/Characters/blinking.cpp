// Eyes that shut for a moment now and then, everybody's at another time.
#include <random>

#include "commons/talvero.h"
#include "engine/data/describe.h"
#include "engine/drawing/render.h"
#include "engine/time.h"

namespace Talvero::Ottrel::Commons::inline Characters {

// Beside the picture of a face.
class Blinking : public Component {
 public:
  std::shared_ptr<Sprite> shut;  // the same face with its eyes shut

  void OnEnabled() override { seconds = UntilNext(); }
  void OnDisabled() override { SetShut(false); }
  void Update() override {
    seconds -= Time::UnscaledDelta();
    if (seconds > 0) return;
    SetShut(!isShut);
    seconds = isShut ? 0.1f : UntilNext();
  }
  DESCRIBE(Blinking, (Component), shut)

 private:
  void SetShut(bool wanted) {
    if (std::exchange(isShut, wanted) != wanted) std::swap(object->Get<SpriteRenderer>()->sprite, shut);
  }
  // With a generator of its own, so that blinking changes no other chance in a room.
  static float UntilNext() {
    static std::minstd_rand chance;
    return std::uniform_real_distribution(1.5f, 5.0f)(chance);
  }

  float seconds = 0;
  bool isShut = false;
};

REGISTER(Blinking)

}  // namespace Talvero::Ottrel::Commons::inline Characters
