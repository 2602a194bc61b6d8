#include "commons/Runtime/Vfx/vfx.h"

#include <gmock/gmock.h>

#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/Utilities/clocks.h"
#include "commons/Runtime/Vfx/vfx-graph-preloader.h"
#include "engine/application.h"
#include "engine/drawing/particles.h"
#include "engine/time.h"
#include "metagame/Runtime/Commons/Rendering/fog.h"
#include "tests/own-data.h"
#include "tests/playing.h"

namespace Talvero::Commons::inline Vfx {
namespace {

struct VfxTest : testing::Test {
  VfxTest() {
    splash.Add<PoolableVfx>();
    splash.Add<ParticleSystem>();
    settings->PoolWarmupCount = 1;
    settings->PoolMaxCount = 2;
    provider->Initialize({splash.Get<PoolableVfx>().TryGet()});
    provider->Initialize({});
    manager = std::make_shared<VfxPoolManager>(settings, provider);
  }
  ~VfxTest() override {
    manager.reset();
    Scenes::Close();
  }

  SceneObject& splash = CreateTemplate("splash");
  std::shared_ptr<VfxPoolSettings> settings = std::make_shared<VfxPoolSettings>();
  std::shared_ptr<PoolableVfxProvider> provider = std::make_shared<PoolableVfxProvider>();
  std::shared_ptr<VfxPoolManager> manager;
};

TEST_F(VfxTest, ReturnsByItselfAndIsUsedAgain) {
  EXPECT_FALSE(manager->Show("no such effect", Vec3(0)));
  const Ref<PoolableVfx> vfx = manager->Show("splash", {1, 2, 3});
  ASSERT_TRUE(vfx);
  SceneObject& object = *vfx->object;
  EXPECT_EQ(object.Position(), Vec3(1, 2, 3));
  EXPECT_TRUE(object.IsActive());
  int finished = 0;
  vfx->Finished.Add(*vfx, [&](PoolableVfx&) { ++finished; });
  object.Get<ParticleSystem>()->Stop(true);
  object.Get<ParticleSystem>()->LateUpdate();
  EXPECT_EQ(finished, 1);
  EXPECT_FALSE(object.IsActive());
  EXPECT_FALSE(vfx) << "who follows it lets it go";

  manager->Return(vfx);
  EXPECT_EQ(manager->Show("splash", Vec3(0))->object, &object);
  manager->Return(vfx);
  EXPECT_TRUE(object.Get<ParticleSystem>()->IsPlaying()) << "it is somebody else's now";

  PoolableVfx& authored = CreateObject("Waterfall").Add<PoolableVfx>();
  manager->Return(&authored);
  EXPECT_TRUE(authored.object->IsActive()) << "it belongs to the scene and has no pool";
}

TEST_F(VfxTest, KeepsOnlyAsManyAsItMay) {
  std::vector<Ref<PoolableVfx>> shown;
  for (int i = 0; i < 3; ++i) shown.push_back(manager->Show("splash", Vec3(0)));
  std::vector<Ref<SceneObject>> objects;
  for (const auto& vfx : shown) objects.push_back(vfx->object);
  for (const auto& vfx : shown) manager->Return(vfx);
  EXPECT_TRUE(objects[0] && objects[1]);
  EXPECT_FALSE(objects[2]);
}

struct VfxGraphPreloaderTest : testing::Test, OwnData {};

TEST_F(VfxGraphPreloaderTest, PlaysEachEffectOnceOnAMachine) {
  Application::StartHeadless();
  const auto scope = Scope::Build(nullptr, [](Builder& builder) {
    Persistence::JsonBindings::Configure(builder);
    builder.Register<SystemDateTimeProvider>();
    Persistence::RegisterPrivateRepository<PreloadVfxKeyRepository>(builder);
    builder.Register<VfxGraphPreloader>();
  });
  const auto preloader = scope->Get<VfxGraphPreloader>();
  const Task<> first = preloader->PreloadAsync("effects");
  EXPECT_EQ(FindAll<ParticleSystem>().size(), 5) << "so many at once";
  Frames(130 * static_cast<int>(Assets::Templates("effects").size()));
  EXPECT_TRUE(first.IsDone());
  EXPECT_TRUE(FindAll<ParticleSystem>().empty());
  EXPECT_TRUE(preloader->PreloadAsync("effects").IsDone());
  scope->Dispose();
  Application::Close();
}

TEST_F(VfxTest, TwoOfOneNameAreAMistake) {
  auto twice = std::make_shared<PoolableVfxProvider>();
  twice->Initialize({splash.Get<PoolableVfx>().TryGet(), splash.Get<PoolableVfx>().TryGet()});
  EXPECT_THROW(VfxPoolManager(settings, twice), std::logic_error);
}

TEST(FogTest, CoversWhatIsFarAwayAndSetsTheSky) {
  struct Case {
    FogMode mode;
    float distance, covered;
  };
  for (const Case& at : {Case{FogMode::Linear, 20, 0}, Case{FogMode::Linear, 60, 0.5f}, Case{FogMode::Linear, 300, 1},
                         Case{FogMode::Exponential, -5, 0}, Case{FogMode::Exponential, 100, 0.632f},
                         Case{FogMode::ExponentialSquared, 50, 0.221f}}) {
    Graphics::Around().FogStart = 7;
    SceneObject &hill = CreateObject("Hill"), &eye = CreateObject("MainCamera");
    hill.SetPosition(Vec3(0, 0, at.distance));
    const auto file = eye.Add<Camera>().sky = std::make_shared<Material>();
    auto& fog = hill.Add<Metagame::Commons::FogSettingsController>();
    fog.fogMode = at.mode;
    fog.fogStartDistance = 40;
    fog.fogEndDistance = 80;
    Application::Frame();
    EXPECT_NEAR(Graphics::Around().FogBefore(hill).a, at.covered, 0.001f) << NameOf(at.mode) << " at " << at.distance;
    EXPECT_EQ(Graphics::Around().FogStart, at.mode == FogMode::Linear ? 40 : 7);
    EXPECT_FLOAT_EQ(eye.Get<Camera>()->sky->GetFloat("_Exposure"), 1.3f);
    EXPECT_EQ(file->GetFloat("_Exposure"), 0) << "what is shared stays as it was read";
    Scenes::Close();
  }
}

}  // namespace
}  // namespace Talvero::Commons::inline Vfx
