// What abilities do, from their first physics step to their last: to the hero, and to the room around it.
#include "game-commons/Runtime/Effects/body-effects.h"
#include "game-commons/Runtime/Effects/room-effects.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "gameplay/Runtime/Blocks/fragments.h"
#include "gameplay/Runtime/Blocks/room-blocks.h"
#include "gameplay/Runtime/Effects/room-appliers.h"
#include "gameplay/Runtime/Effects/spawning-appliers.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/Power/power.h"
#include "gameplay/Runtime/Terrain/terrain.h"
#include "tests/cast.h"
#include "tests/errors.h"
#include "tests/make.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

// Each time the effect acts, the hero gets twice as fast.
TEST_F(AbilityTest, ActsInItsPhases) {
  using enum AbilityLifecycle;
  const struct {
    AbilityLifecycle when;
    float seconds, speed;
  } cases[] = {{Activation, 0, 2},     {Update, 0, 1},      {End, 0, 2},
               {Activation, 0.09f, 2}, {Update, 0.09f, 16}, {End, 0.09f, 2}};
  for (const auto& one : cases) {
    hero.object->SetPosition(Vec2(0, 8));
    body.SetVelocity({0.1f, 0});
    Cast(hero, one.seconds, {Effect<SetRelativeSpeed>(one.when, [](auto& effect) { effect.speedMultiplier = 2; })});
    Run(0.2f);
    EXPECT_NEAR(body.Velocity().x, one.speed * 0.1f, 1e-3f) << NameOf(one.when) << " of " << one.seconds;
    EXPECT_FALSE(The<AbilityExecutionQueue>().Any());
  }
}

TEST_F(AbilityTest, TakesBackWhatItChanged) {
  using enum AbilityLifecycle;
  body.SetGravityScale(0.5f);
  const auto state = [&] {
    return std::tuple(body.Mass(), body.GravityScale(), body.FixedRotation(), body.Type(),
                      hero.circleCollider->IsTrigger(), hero.object->LocalScale().x, FindAll<PoolableVfx>().size());
  };
  const auto before = state();
  for (const bool early : {false, true}) {
    SCOPED_TRACE(early ? "stopped early" : "until its end");
    Cast(hero, early ? 5 : 0.5f,
         {Effect<MultiplyMass>(Activation, [](auto& effect) { effect.Multiplier = 3; }),
          Effect<SetGravityMultiplier>(Activation, [](auto& effect) { effect.gravityMultiplier = 2; }),
          Effect<FreezeRotation>(Activation), Effect<BecomeKinematic>(Activation), Effect<BecomeTrigger>(Activation),
          Effect<MultiplyScale>(Update,
                                [](auto& effect) {
                                  effect.Multiplier = 2;
                                  effect.Curve = Curve::Constant(1);
                                  effect.RevertCurve = Curve::Linear(1, 0);
                                }),
          Effect<PlayVfx>(Activation, [](auto& effect) { effect.vfxKey = "heart-flight"; })});
    Run(0.1f);
    EXPECT_EQ(state(), std::tuple(3 * std::get<0>(before), 1.0f, true, BodyType::Kinematic, true, 2.0f,
                                  std::get<6>(before) + 1));
    if (early) StopAll();
    Run(0.6f);
    EXPECT_EQ(state(), before);
  }
}

// An effect that was over is shown again by another ability: the first one mustn't take it away.
TEST_F(AbilityTest, TakesBackOnlyItsOwnVfx) {
  const auto puff = [] {
    return Effect<PlayVfx>(AbilityLifecycle::Activation, [](auto& effect) { effect.vfxKey = "speed-streaks"; });
  };
  Cast(hero, 1.5f, {puff()});
  Run(0.1f);
  const Ref<PoolableVfx> vfx = hero.object->GetInChildren<PoolableVfx>();
  ASSERT_TRUE(vfx);
  Run(1.2f);
  ASSERT_FALSE(vfx->object->IsActive()) << "it ends by itself";
  Character& other = PutHero("coconut", {3, 8});
  Cast(other, 1, {puff()});
  Run(0.1f);
  ASSERT_EQ(other.object->GetInChildren<PoolableVfx>(), vfx);
  Run(0.3f);
  EXPECT_TRUE(vfx->object->IsActive());
}

TEST_F(AbilityTest, ForgetsWhomItPickedAndWhatItThrew) {
  for (const bool early : {false, true}) {
    Cast(hero, early ? 5 : 0.3f, {});
    Run(0);
    const int ability = The<AbilityExecutionQueue>().First()->Serial;
    The<AbilityTargets>().Add({.SourceAbility = ability, .Target = &Put("wood-box", {3, 8})});
    The<AbilitySpawns>().Create({.SourceAbility = ability});
    Run(0);
    EXPECT_EQ(The<AbilityTargets>().GetTargets(ability).size(), 1u);
    if (early) StopAll();
    Run(0.4f);
    EXPECT_TRUE(The<AbilityTargets>().GetTargets(ability).empty());
    EXPECT_FALSE(The<AbilitySpawns>().Any());
  }
}

TEST_F(AbilityTest, GoesOnWhenAnEffectFails) {
  Cast(hero, 0,
       {Effect<SetVelocity>(AbilityLifecycle::Activation, [](auto& effect) { effect.Velocity = Vec2(NAN); }),
        Effect<SetVelocity>(AbilityLifecycle::Activation, [](auto& effect) { effect.Velocity = Vec2(0, 1); })});
  Run(0.1f);
  EXPECT_EQ(body.Velocity(), Vec2(0, 1));
  EXPECT_EQ(TakeErrors(), 1);
  EXPECT_FALSE(The<AbilityExecutionQueue>().Any());
}

// Skills and enemies have abilities too, but no body.
TEST_F(AbilityTest, DoesWithoutACaster) {
  using enum AbilityLifecycle;
  const std::vector<AbilityEffect> effects{
      Effect<MultiplyMass>(Activation),
      Effect<ExplosionEffect>(Activation),
      Effect<InstantClipDestruction>(Activation, [](auto& effect) { effect.Enabled = true; }),
      Effect<ProgressiveClipDestruction>(Activation),
      Effect<MultiplyScale>(Update),
      Effect<SetGravityMultiplier>(Activation),
      Effect<RemoveCaster>(Activation),
      Effect<PlayVfx>(Activation, [](auto& effect) { effect.vfxKey = "heart-flight"; })};
  The<AbilityExecutionQueue>().Create({.Duration = 0.1f,
                                       .Effects = std::make_shared<const std::vector<AbilityEffect>>(effects),
                                       .ActivationReason = ActivationReason::Skill,
                                       .AbilityCastingContext = {.OverrideId = "a skill"}});
  Run(0.05f);
  EXPECT_EQ(FindAll<PoolableVfx>().size(), 1u);
  Run(0.2f);
  EXPECT_TRUE(FindAll<PoolableVfx>().empty());
}

// --- the room

// A hole through the ground behind a hero, or as far as it grows. The ground is cut at the end.
TEST_F(AbilityTest, Digs) {
  using enum AbilityLifecycle;
  SceneObject& plan = CreateTemplate("hole");
  auto& hole = plan.Add<CapsuleTerrainCutout>();
  for (Ref<SceneObject>* part : {&hole.startCircle, &hole.endCircle, &hole.joiningRectangle})
    *part = &CreateObject("part", &plan);
  const auto fill = [&](auto& effect) {
    effect.cutoutTemplate = &hole;
    effect.size = {1, 1};
  };
  const std::vector<AbilityEffect> cases[] = {
      {Effect<ProgressiveClipDestruction>(Activation, fill),
       Effect<SetVelocity>(Update, [](auto& effect) { effect.Velocity = Vec2(0, 8); })},
      {Effect<GrowthClip>(Activation, fill), Effect<SetScale>(Activation, [](auto& effect) { effect.Multiplier = 4; })},
  };
  for (const auto& effects : cases) {
    hero.object->SetPosition(Vec2(0, 8));
    body.SetVelocity(Vec2(0));
    GameplayTerrainView& ground = Clone(Assets::Component<GameplayTerrainView>("ground-piece"), Vec3(0, 10, 0), 0);
    ground.SetPaths({{{-4, 9}, {4, 9}, {4, 10}, {-4, 10}}});
    Physics::IgnoreContacts(*ground.terrainCollider, *hero.circleCollider, true);
    Cast(hero, 0.4f, effects);
    Run(0.2f);
    const size_t pieces = FindAll<GameplayTerrainView>().size();
    EXPECT_EQ(FindAll<CapsuleTerrainCutout>().size(), 1u);
    Run(0.3f);
    EXPECT_EQ(FindAll<GameplayTerrainView>().size(), pieces + 1);
    EXPECT_TRUE(FindAll<CapsuleTerrainCutout>().empty());
    for (const Ref<GameplayTerrainView>& piece : FindAll<GameplayTerrainView>())
      if (piece->object->Position().y > 5) Destroy(*piece->object);
  }
}

TEST_F(AbilityTest, TheCarrotDrillsThroughAHill) {
  Character& carrot = PutHero("carrot", {0, 8});
  GameplayTerrainView& hill = Clone(Assets::Component<GameplayTerrainView>("ground-piece"), Vec3(0, 10, 0), 0);
  hill.SetPaths({{{4, 5}, {6, 5}, {6, 11}, {4, 11}}});
  const size_t pieces = FindAll<GameplayTerrainView>().size();
  const AbilityEffects& power = The<CharacterCollection>().TryGetCharacter("carrot")->ability->abilityEffects;
  Cast(carrot, power.duration.baseValue, power.effects);
  Run(power.duration.baseValue + 0.1f);
  EXPECT_GT(carrot.characterRigidbody->Position().x, 6);
  EXPECT_EQ(FindAll<GameplayTerrainView>().size(), pieces + 1) << "what is above the tunnel, and what is below";
}

TEST_F(AbilityTest, TheCarrotStaysInTheRoomThoughItDrillsDownwards) {
  Character& carrot = PutHero("carrot", {0, 0});
  carrot.characterRigidbody->SetVelocity({1, -10});
  const AbilityEffects& power = The<CharacterCollection>().TryGetCharacter("carrot")->ability->abilityEffects;
  Cast(carrot, power.duration.baseValue, power.effects);
  Run(power.duration.baseValue + 0.5f);
  const float surface = -2.7f, height = carrot.characterRigidbody->Position().y;
  EXPECT_LT(height, surface - 1);
  EXPECT_GT(height, Find<RoomTerrain>()->cameraFocuses[0]->boxCollider->Bounds().min.y);
}

TEST_F(AbilityTest, Grows) {
  const float radius = hero.circleCollider->Radius();
  Cast(hero, 0.5f, {Effect<Grow>(AbilityLifecycle::Activation, [](auto& effect) {
         effect.direction = {1, 1};
         effect.rate = 2;
       })});
  Run(1);
  EXPECT_NEAR(hero.circleCollider->Radius(), 2 * radius, 0.1f * radius);
}

TEST_F(AbilityTest, ShakesTheRoom) {
  Block &near = Put("wood-box", {3, 8}), &strange = Put("wood-box", {6, 8});
  The<RoomBlockContext>().Blocks = {&near};
  const auto quake = [](float strength) {
    return Effect<EarthquakeEffect>(AbilityLifecycle::Activation, [=](auto& effect) {
      effect.Enabled = true;
      effect.EarthquakeParameters.Duration = 0.2f;
      effect.EarthquakeParameters.BlockIntensity = 1;
      effect.EarthquakeParameters.AmplitudeX = strength;
    });
  };
  Cast(hero, 0, {quake(5), quake(0)});
  Run(0.1f);
  EXPECT_GT(near.GetBody()->Velocity().x, 0.2f);
  EXPECT_EQ(strange.GetBody()->Velocity(), Vec2(0));
  EXPECT_EQ(The<ActiveEarthquakes>().Count(), 2) << "the second one waits for the first";
  Run(0.2f);
  EXPECT_EQ(The<ActiveEarthquakes>().Count(), 1);
  Run(0.2f);
  EXPECT_FALSE(The<ActiveEarthquakes>().Any());
}

TEST_F(AbilityTest, TurnsBlocksIntoOthers) {
  Block &wood = Put("wood-box", {2, 8}), &iron = Put("iron-box", {-2, 8}), &far = Put("wood-box", {9, 8});
  wood.GetBody()->SetMass(0.6f);
  Cast(hero, 0, {Effect<SwapBlockMaterials>(AbilityLifecycle::Activation, [](auto& effect) {
         effect.ToMaterials = {BlockMaterial::Stone};
         effect.Radius = 4;
       })});
  Run(0);
  EXPECT_EQ(wood.blockMaterial, BlockMaterial::Stone);
  EXPECT_FLOAT_EQ(wood.GetBody()->Mass(), 1.5f);
  EXPECT_FLOAT_EQ(wood.hp, 22);
  EXPECT_EQ(wood.Shape()->surface, Assets::Component<ShapeRenderer>("stone-box").surface);
  EXPECT_EQ(iron.blockMaterial, BlockMaterial::Static);
  EXPECT_EQ(far.blockMaterial, BlockMaterial::Wood);
}

// --- explosions

struct ExplosionTest : AbilityTest {
  ExplosionTest() {
    blast.Damage.Radius = blast.Impulse.Radius = 3;
    blast.Impulse.Amount = 1;
  }
  void Explode(Vec2 place, const Ref<Body>& ignored = nullptr) {
    The<IExplosionExecutor>().Execute(blast, Vec3(place, 0), ignored);
  }
  ExplosionParameters blast;
};

TEST_F(ExplosionTest, ReachesEveryoneButItsCaster) {
  const Ref<Block> weak = &Put("cardboard-box", {-2, 8}), strong = &Put("stone-box", {2, 8}),
                   far = &Put("cardboard-box", {0, 12});
  blast.Damage.Damage = 5;
  Explode({0, 8}, &body);
  EXPECT_FALSE(weak);
  EXPECT_TRUE(strong && far);
  EXPECT_GT(strong->GetBody()->Velocity().x, 0);
  EXPECT_EQ(far->GetBody()->Velocity(), Vec2(0));
  EXPECT_EQ(body.Velocity(), Vec2(0));
  EXPECT_FALSE(FindAll<Fragment>().empty());

  blast.Impulse.Inverted = true;
  blast.Impulse.Amount = 5;
  Explode({0, 8}, &body);
  EXPECT_LT(strong->GetBody()->Velocity().x, 0);
  strong->TakeDamage(22 - 9.9f);
  EXPECT_FALSE(strong) << "two blasts have hurt it";
}

TEST_F(ExplosionTest, ReachesFartherWithABoost) {
  const Ref<Block> block = &Put("cardboard-box", {0, 12});
  blast.Damage.Damage = 5;
  const auto boost = std::make_shared<BoostAbilityRange>();
  boost->Value = 0.5f;
  The<ModifierCache>().AddModifier(boost);
  Explode({0, 8});
  EXPECT_FALSE(block);
}

TEST_F(ExplosionTest, ShowsDevelopersHowFarItReaches) {
  const auto isDrawnAt = [](Vec2 place) {
    return std::ranges::any_of(SeenByDevelopers(), [&](Vec2 corner) { return glm::distance(corner, place) < 0.1f; });
  };
  for (const bool on : {false, true}) {
    Graphics::ShowColliders(on);
    Explode({0, 50});
    Run(0.5f);
    EXPECT_EQ(isDrawnAt({3, 50}), on);
  }
  Run(0.6f);
  EXPECT_FALSE(isDrawnAt({3, 50}));
  Graphics::ShowColliders(false);
}

TEST_F(ExplosionTest, SetsOffWhatItMay) {
  for (const bool may : {false, true}) {
    const Ref<Block> tnt = &Put("explosive-box", {-2, 8}), iron = &Put("iron-box", {2, 8});
    blast.Impulse.SetsOffTnt = blast.Impulse.DestroysStatics = may;
    Explode({0, 8});
    EXPECT_EQ(tnt->IsDead(), may);
    EXPECT_EQ(!iron, may);
    Destroy(*tnt->object);
    if (iron) Destroy(*iron->object);
  }
}

TEST_F(ExplosionTest, CutsThingsLoose) {
  Block& hanging = Put("wood-box", {2, 8});
  const Ref<HingeJoint> chain = &hanging.object->Add<HingeJoint>();
  Explode({9, 8});
  EXPECT_TRUE(chain);
  Explode({0, 8});
  EXPECT_FALSE(chain);
}

TEST_F(ExplosionTest, APushAloneIsWeakerFartherAway) {
  const Body &near = *Put("wood-box", {1.2f, 20}).GetBody(), &far = *Put("wood-box", {-2.4f, 20}).GetBody();
  RadialPush wind;
  wind.Radius = 3;
  wind.Amount = 100;
  The<IRadialPushExecutor>().ExecuteAtPosition({0, 20}, wind, nullptr);
  Run(0);
  EXPECT_GT(near.Velocity().x, 0);
  EXPECT_NEAR(far.Velocity().x, -near.Velocity().x / 4, 1e-3f);
}

// --- the player's power

TEST(PowerScale, ComparesWithWhatTheWorldRecommends) {
  struct Stats : Service, IStatProvider {
    StatValue power = 30;
    const StatValue& Find(std::string_view, std::string_view, StatType) override { return power; }
    StatValue Calculate(std::string_view, StatType, const StatModifierList&, const StatModifierList&) override {
      return power;
    }
  };
  const auto configuration = std::make_shared<PowerScaleConfiguration>();
  const auto world = std::make_shared<WorldConfiguration>();
  const auto scale = [&] {
    return Make<PowerScaleProvider>(configuration, std::make_shared<Stats>(), world, std::make_shared<ActiveRun>())
        ->Get();
  };
  configuration->attackPowerToScaleCurve = Curve::Linear({0, 0}, {10, 5});
  world->recommendedAttackPowerCurve = Curve::Constant(10);
  EXPECT_FLOAT_EQ(scale(), 1.5f);
  world->recommendedAttackPowerCurve = Curve::Constant(0);
  EXPECT_EQ(scale(), 1) << "nothing to compare with";
  world->recommendedAttackPowerCurve = Curve::Constant(10);
  configuration->attackPowerToScaleCurve = Curve::Constant(0);
  EXPECT_EQ(scale(), 1) << "nothing may weigh nothing";
}

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
