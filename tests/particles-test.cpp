#include "engine/drawing/particles.h"

#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/physics/physics.h"
#include "engine/random.h"
#include "engine/ui/ui.h"

using namespace Engine;

namespace {

class Particles : public testing::Test {
 protected:
  Particles() : system(CreateObject("Dust").Add<ParticleSystem>()) {
    Random::Seed(1);
    system.lifetime = {0.25f, 0.25f};
    system.stopped.Add(system, [this] { ++stops; });
    system.Stop(true);  // what it began with before it was set up
    Frames(1);
    stops = 0;
  }
  ~Particles() override { Scenes::Close(); }

  static void Frames(int count) {
    while (count-- > 0) Application::Frame(0.1);
  }

  ParticleSystem& system;
  int stops = 0;
};

}  // namespace

TEST_F(Particles, ABurstLivesAndStopsOnce) {
  system.burst = 30;
  system.most = 20;
  system.duration = 0.05f;
  system.Play();
  EXPECT_EQ(system.Count(), 20);
  Frames(2);
  EXPECT_TRUE(system.IsPlaying());
  EXPECT_EQ(stops, 0);
  Frames(5);
  EXPECT_FALSE(system.IsPlaying());
  EXPECT_EQ(stops, 1);
}

TEST_F(Particles, AreStoppedWhenThoseBelowAreGone) {
  auto& sparks = CreateObject("Sparks", system.object).Add<ParticleSystem>();
  sparks.Stop(true);
  sparks.lifetime = {0.6f, 0.6f};
  sparks.duration = system.duration = 0.1f;
  system.Play();
  Frames(5);
  EXPECT_EQ(system.Count(), 0);
  EXPECT_GT(sparks.Count(), 0);
  EXPECT_EQ(stops, 0);
  Frames(3);
  EXPECT_EQ(stops, 1);
}

TEST_F(Particles, KeepTheirRateAndEndWhenToldTo) {
  system.burst = 0;
  system.rate = 95;
  system.loops = true;
  system.Play();
  Frames(20);
  EXPECT_NEAR(system.Count(), 95 * 0.25f, 10);
  EXPECT_EQ(stops, 0);
  system.Stop();
  EXPECT_GT(system.Count(), 0);
  Frames(4);
  EXPECT_EQ(stops, 1);
}

TEST_F(Particles, StayBehindOrComeAlong) {
  system.speed = {0, 0};
  for (bool worldSpace : {true, false}) {
    system.worldSpace = worldSpace;
    system.object->SetPosition(Vec2(0));
    system.Play();
    system.object->SetPosition(Vec2(10, 0));
    EXPECT_NEAR(system.Bounds().Center().x, worldSpace ? 0 : 10, 1e-4f);
    system.Stop(true);
  }
}

TEST_F(Particles, ComeToLieOnTheGround) {
  auto& ground = CreateObject("Ground").Add<BoxCollider>();
  ground.SetSize({40, 4});
  ground.SetOffset({0, -4});
  system.gravity = 20;
  system.lifetime = {5, 5};
  system.size = {0.01f, 0.01f};
  system.lands = AllLayers;
  system.Play();
  for (int i = 0; i < 150; ++i) Application::Frame(0.02);
  EXPECT_NEAR(system.LocalBounds().min.y, -2, 0.2f);
  EXPECT_NEAR(system.LocalBounds().max.y, -2, 0.2f);
}

TEST_F(Particles, EachTellsThatItReachedItsTarget) {
  auto& purse = CreateObject("Purse");
  purse.SetPosition(Vec2(50, 20));
  int arrivals = 0;
  system.arrived.Add(system, [&] { ++arrivals; });
  system.burst = 7;
  system.target = &purse;
  system.Play();
  Frames(2);
  Application::Frame(0.049);
  EXPECT_NEAR(system.Bounds().Center().x, 50, 2);
  EXPECT_EQ(arrivals, 0);
  Frames(2);
  EXPECT_EQ(arrivals, 7);
}

// Its canvas gets its scale only when it is laid out.
TEST_F(Particles, HaveTheSizeOfACanvasThatIsNew) {
  auto& camera = CreateObject("Camera").Add<Camera>();
  auto& canvas = CreateObject("Canvas").Add<Canvas>();
  canvas.camera = &camera;
  auto& confetti = CreateObject("Confetti", canvas.object).Add<ParticleSystem>();
  Frames(1);
  ASSERT_GT(confetti.Count(), 0);
  EXPECT_LT(confetti.object->World().Direction(confetti.LocalBounds().Size()).x, 1);

  confetti.Stop(true);
  confetti.burst = 3;
  confetti.Play();
  confetti.Play();
  EXPECT_EQ(confetti.Count(), 6) << "two prizes in one frame fly both";

  auto& stopped = CreateObject("Stopped", canvas.object).Add<ParticleSystem>();
  stopped.Stop(true);
  Frames(1);
  EXPECT_EQ(stopped.Count(), 0);
}
