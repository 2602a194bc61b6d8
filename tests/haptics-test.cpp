#include <SDL2/SDL.h>
#include <gmock/gmock.h>

#include "engine/application.h"
#include "platform/controller-haptics.h"
#include "tests/make.h"

namespace Talvero::Platform {
namespace {

using testing::ElementsAre;

// A game controller that only this program knows.
struct ControllerTest : testing::Test {
  ControllerTest() {
    haptics->SetEnabled(true);
    Plug();
  }
  ~ControllerTest() override {
    Unplug();
    haptics->SetEnabled(false);
  }

  void Plug() {
    SDL_VirtualJoystickDesc controller{};
    controller.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
    controller.type = SDL_JOYSTICK_TYPE_GAMECONTROLLER;
    controller.userdata = this;
    controller.Rumble = [](void* test, Uint16 deep, Uint16 fine) {
      static_cast<ControllerTest*>(test)->felt = {deep / 65535.f, fine / 65535.f};
      return 0;
    };
    place = SDL_JoystickAttachVirtualEx(&controller);
  }
  void Unplug() { SDL_JoystickDetachVirtual(place); }

  std::shared_ptr<ControllerHaptics> haptics = Make<ControllerHaptics>();
  int place = -1;
  Vec2 felt{0};  // by its deep motor and its fine one
};

TEST_F(ControllerTest, FeelsTheStrengthAndTheKind) {
  haptics->Play(HapticType::Emphasis, 0.8f, 0.25f, 0);
  EXPECT_NEAR(felt.x, 0.6f, 1e-3f);
  EXPECT_NEAR(felt.y, 0.2f, 1e-3f);
  haptics->PlayPreset(2);
  EXPECT_NEAR(felt.x + felt.y, 1, 1e-3f);
  haptics->SetEnabled(false);
  EXPECT_EQ(felt, Vec2(0)) << "at once";
  haptics->Play(HapticType::Emphasis, 1, 0, 0);
  EXPECT_EQ(felt, Vec2(0));
}

TEST_F(ControllerTest, AClipGoesOnUntilSomethingElseIsFelt) {
  HapticClip clip;
  clip.strength = Curve::Linear({0, 0.2f}, {1, 1});
  haptics->PlayClip(clip, 1);
  EXPECT_NEAR(felt.x, 0.2f, 1e-3f);
  for (int i = 0; i < 5; ++i) Application::Frame(0.1);
  EXPECT_NEAR(felt.x, 0.6f, 1e-3f);
  haptics->Play(HapticType::Continuous, 1, 0, 1);
  Application::Frame(0.1);
  EXPECT_NEAR(felt.x, 1, 1e-3f);
}

TEST_F(ControllerTest, MayBePluggedInAnew) {
  haptics->Play(HapticType::Emphasis, 1, 0, 0);
  Unplug();
  haptics->Play(HapticType::Emphasis, 0.5f, 0, 0);
  Plug();
  haptics->Play(HapticType::Emphasis, 0.25f, 0, 0);
  EXPECT_NEAR(felt.x, 0.25f, 1e-3f);
}

}  // namespace
}  // namespace Talvero::Platform
