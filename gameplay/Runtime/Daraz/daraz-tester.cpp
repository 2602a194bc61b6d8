// A scene to tune the launcher in: two sliders pose it, a button throws a ball, another one slows time down.
#include "engine/data/describe.h"
#include "engine/ui/ui.h"
#include "gameplay/Runtime/Daraz/daraz.h"

namespace Talvero::Ottrel::Gameplay {

class DarazTester : public Component {
 public:
  Ref<Slider> powerSlider, angleSlider;  // both to 1: a full pull, and straight up
  Ref<Button> testButton, slowMoButton;
  Ref<Gameplay::Daraz> daraz;
  Ref<Body> testBall;   // a template
  float velocity = 16;  // metres a second

  void OnStart() override {
    testButton->clicked.Add(*this, [this] { Throw(); });
    slowMoButton->clicked.Add(*this, [this] { time.Set(time.Get() > 0.5f ? 0.25f : 1); });
    for (const Ref<Slider>& slider : {powerSlider, angleSlider}) slider->changed.Add(*this, [this](float) { Pose(); });
  }
  DESCRIBE(DarazTester, (Component), powerSlider, angleSlider, testButton, slowMoButton, daraz, testBall, velocity)

 private:
  Vec2 Direction() const { return Rotated({1, 0}, angleSlider->Value() * 90); }
  void Pose() { daraz->SetPowerAndAim(powerSlider->Value(), Direction(), true); }

  Task<> Throw() {
    Pose();
    co_await Seconds(0.1f);
    daraz->SetPowerAndAim(0, {1, 0}, false);
    Clone(*testBall, daraz->firePoint->Position(), 0).SetVelocity(Direction() * velocity);
  }

  Time::Factor time;
};

REGISTER(DarazTester)

}  // namespace Talvero::Ottrel::Gameplay
