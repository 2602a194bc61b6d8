// What abilities bring into the room, and what they do to those around their hero.
#include "engine/drawing/particles.h"
#include "game-commons/Runtime/Effects/body-effects.h"
#include "game-commons/Runtime/Effects/room-effects.h"
#include "game-commons/Runtime/Effects/spawning-effects.h"
#include "game-commons/Runtime/Effects/target-effects.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "game-commons/layer-constants.h"
#include "gameplay/Runtime/Bamboo/jointed-growth.h"
#include "gameplay/Runtime/Blocks/room-blocks.h"
#include "gameplay/Runtime/Characters/caster-collisions.h"
#include "gameplay/Runtime/Characters/caster-discards.h"
#include "gameplay/Runtime/Characters/character-properties.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Effects/impact-appliers.h"
#include "gameplay/Runtime/Effects/target-appliers.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Gadgets/gadgets.h"
#include "gameplay/Runtime/Inflation/inflation.h"
#include "gameplay/Runtime/Mechanics/balloons.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/Modifiers/modifier-consumer.h"
#include "gameplay/Runtime/Physics/physics-material-pool.h"
#include "gameplay/Runtime/Projectiles/guided-projectiles.h"
#include "gameplay/Runtime/Projectiles/projectiles.h"
#include "gameplay/Runtime/Skills/skill-flights.h"
#include "gameplay/Runtime/Vfx/radial-vfx.h"
#include "tests/cast.h"
#include "tests/make.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

using enum AbilityLifecycle;
using testing::ElementsAre;
using testing::FloatNear;

template <class TModifier>
static void Grant(const std::function<void(TModifier&)>& fill = nullptr) {
  const auto modifier = std::make_shared<TModifier>();
  if (fill) fill(*modifier);
  The<IModifierConsumer>().ConsumeModifier(modifier);
}

struct EffectsTest : AbilityTest {
  static Enemy& PutEnemy(Vec2 place) {
    Enemy& enemy = Clone(Assets::Component<Enemy>("hills-medium-enemy"), Vec3(place, 0), 0);
    enemy.GetBody()->SetGravityScale(0);
    The<RoomEnemyContext>().Add(enemy);
    return enemy;
  }
  static AbilityEffect MarkAll(float radius) {
    return Effect<MarkTargetsInRange>(Activation, [=](auto& effect) {
      effect.Radius = radius;
      effect.affectedLayers = AllLayers;
      effect.sizeCutoff = 2;
    });
  }
};

TEST_F(EffectsTest, EveryKindIsCarriedOut) {
  const std::set<std::string> others{
      "ActivationOnImpact",
      "ActivationOnSpawn",
      "DeactivateOnImpact",  // tell when an ability begins and ends
      "GiveDamageTakenMultiplier",
      "PickupHeal",  // nothing acts on them
      "Heal",
      "Shield",
      "Revive",
      "IntimidateEnemies",  // the launcher and the enemies' turn
  };
  for (const Type* type : AllTypes()) {
    if (type->IsAbstract() || !type->asObject || others.contains(type->name)) continue;
    const auto* effect = dynamic_cast<EffectConfigurationBase*>(type->asObject(const_cast<void*>(type->Fresh())));
    if (effect && type->name != "EffectConfigurationBase" && type->name != "ImpactEffectBase")
      EXPECT_TRUE(The<IEffectApplierProvider>().TryGetEffectApplier(*effect)) << type->name;
  }
}

// --- waves

struct WaveTest : EffectsTest {
  static AbilityEffect Seeds(int count, const std::function<void(SpawnProjectiles&)>& fill = nullptr) {
    return Effect<SpawnProjectiles>(Activation, [&](auto& effect) {
      effect.SpawnCount = count;
      effect.GravityScale = 0;
      effect.templateAddress = AssetReference<SceneObject>{"pomegranate-seed"};
      if (fill) fill(effect);
    });
  }
  static std::vector<float> Angles() {  // in which they fly
    std::vector<float> angles;
    for (const ActiveProjectileContext& seed : The<ActiveProjectilesQueue>().Values()) {
      const Vec2 way = seed.Projectile->rigidbody2d->Velocity();
      angles.push_back(AngleOf(way));
    }
    return angles;
  }
};

TEST_F(WaveTest, SpreadsAndFlies) {
  Grant<BoostProjectileCount>([](auto& boost) { boost.Value = 1.5f; });
  const auto spread = Effect<SpawnInRadius>(Activation, [](auto& effect) {
    effect.spread = 80;
    effect.angleFromForward = 10;
    effect.radius = 2;
  });
  const auto degrees = [](float angle) { return FloatNear(angle, 0.1f); };
  Cast(hero, 0, {Seeds(2), spread, Effect<SpawnSpeed>(Activation, [](auto& effect) { effect.speed = 7; })});
  Run(0);
  EXPECT_THAT(Angles(), ElementsAre(degrees(10), degrees(30), degrees(50), degrees(70))) << "two, and 1.5 rounds to 2";
  const Body& first = *The<ActiveProjectilesQueue>().First()->Projectile->rigidbody2d;
  EXPECT_NEAR(glm::length(first.Velocity()), 7, 1e-3f);
  EXPECT_GT(glm::distance(first.Position(), body.Position()), 1.9f);
  EXPECT_EQ(body.Velocity(), Vec2(0)) << "nobody pushed the hero";
}

TEST_F(WaveTest, KeepsTheWayOfItsHero) {
  body.SetVelocity({0, 6});
  Cast(hero, 0, {Seeds(1), Effect<SpawnRetainCasterVelocity>(Activation, [](auto& effect) { effect.multiplier = 2; })});
  Run(0);
  EXPECT_NEAR(The<ActiveProjectilesQueue>().First()->Projectile->rigidbody2d->Velocity().y, 12, 1e-3f);
}

TEST_F(WaveTest, EachBodyBouncesInItsOwnWay) {
  auto& materials = The<IPhysicsMaterialPool>();
  Body& box = *Put("wood-box", {0, 20}).GetBody();
  const auto wood = box.Material(), own = materials.Get(wood);
  EXPECT_EQ(own->friction, wood->friction);
  own->bounciness = 1;
  EXPECT_NE(wood->bounciness, 1);
  box.SetMaterial(own);
  materials.TakeFrom(box);
  EXPECT_FALSE(box.Material());
  EXPECT_EQ(materials.Get(nullptr), own);
  EXPECT_EQ(own->bounciness, 0) << "the next one begins anew";
}

TEST_F(WaveTest, ExplodesOnceAndGoesBackToItsPool) {
  Put("iron-box", {6, 8});
  const Ref<Block> near = &Put("cardboard-box", {6, 10});
  Cast(hero, 0,
       {Seeds(1,
              [](auto& seeds) {
                seeds.ExplodeOnCollision = true;
                seeds.CollisionExplosion.Damage.Radius = 2;
                seeds.CollisionExplosion.Damage.Damage = 50;
              }),
        Effect<SpawnInRadius>(Activation), Effect<SpawnSpeed>(Activation, [](auto& effect) { effect.speed = 15; })});
  Run(0.1f);
  const Ref<Projectile> seed = The<ActiveProjectilesQueue>().First()->Projectile;
  EXPECT_TRUE(near);
  Run(0.6f);
  EXPECT_FALSE(near);
  EXPECT_FALSE(The<ActiveProjectilesQueue>().Any());
  EXPECT_FALSE(seed->object->ActiveSelf());
  Cast(hero, 0, {Seeds(1)});
  Run(0);
  const Projectile& again = *The<ActiveProjectilesQueue>().First()->Projectile;
  EXPECT_TRUE(again.rigidbody2d->Simulated() && again.object->IsActive());
}

TEST_F(WaveTest, LeavesWhenItHasRested) {
  Cast(hero, 0, {Seeds(1), Effect<SpawnInRadius>(Activation, [](auto& effect) { effect.radius = 3; })});
  const Ref<Block> near = &Put("cardboard-box", {3, 9});
  Grant<GainExplosiveProjectiles>([](auto& modifier) {
    modifier.ExplosionParameters.Damage.Radius = 2;
    modifier.ExplosionParameters.Damage.Damage = 50;
  });
  Run(0.2f);
  EXPECT_TRUE(near && The<ActiveProjectilesQueue>().Any());
  Run(2);
  EXPECT_FALSE(near || The<ActiveProjectilesQueue>().Any());
}

// --- rockets

struct RocketTest : EffectsTest {
  static void LetOff(int count) {
    for (int i = 0; i < count; ++i)
      The<GuidedProjectileSpawns>().Create({.ProjectileTemplate = &Assets::NeedTemplate("firework-rocket"),
                                            .Delay = 0.1f * static_cast<float>(i),
                                            .SpawnPosition = {0, 8, 0},
                                            .TravelSpeed = 10});
  }
};

TEST_F(RocketTest, EachFindsItsOwnTarget) {
  The<RoomEnemyContext>().Enemies.clear();
  const Ref<Enemy> near = &PutEnemy({4, 8}), far = &PutEnemy({-7, 8});
  const Ref<Block> block = &Put("stone-box", {4, 12});
  The<RoomBlockContext>().Blocks = {block};
  LetOff(3);
  Run(0.25f);
  std::vector<Ref<Damageable>> targets;
  for (const GuidedProjectileContext& rocket : The<GuidedProjectiles>().Values()) targets.push_back(rocket.Target);
  EXPECT_THAT(targets, ElementsAre(Ref<Damageable>(far), Ref<Damageable>(near), Ref<Damageable>(block)));
  near->GetBody()->SetPosition({4, 14});
  Run(2);
  EXPECT_FALSE(near || far || block) << "also one that moved away";
  EXPECT_FALSE(The<GuidedProjectiles>().Any());
}

// --- bamboo

TEST_F(EffectsTest, BambooGrowsAndFallsApart) {
  const Ref<Enemy> enemy = &PutEnemy({6, 8}), boss = &PutEnemy({9, 8});
  boss->type = EnemyType::Boss;
  The<RoomEnemyContext>().Enemies = {boss, enemy};
  const auto bamboo = Effect<GrowJointed>(Activation, [](auto& effect) {
    effect.Range = 5;
    effect.SegmentDistance = 1;
    effect.TimePerSegment = 0.1f;
    effect.JointBreakForce = 1e6f;
    effect.Mass = 1;
    effect.Lifetime = 1;
    effect.ConvertEnemies = 2;
    effect.EnemyRange = 2;
    effect.EnemyLifetime = 1;
    effect.BaseSegmentAddress = AssetReference<SceneObject>{"bamboo-root"};
    effect.SegmentVariant1Address = AssetReference<SceneObject>{"bamboo-segment"};
    effect.SegmentVariant2Address = AssetReference<SceneObject>{"bamboo-leafy-segment"};
  });
  Grant<BoostAbilityRange>([](auto& boost) { boost.Value = 0.2f; });
  Cast(hero, 0, {bamboo});
  hero.object->SetActive(false);
  Run(0.1f);
  EXPECT_EQ(FindAll<JointedSegment>().size(), 6u + 2u);
  EXPECT_TRUE(!enemy || enemy->IsDead());
  EXPECT_FALSE(boss->IsDead()) << "he is worth a fight";
  Destroy(*boss->object);
  Run(0.4f);
  const std::vector<Ref<JointedSegment>> segments = The<GrowJointedCasters>().First()->Segments;
  EXPECT_NEAR(glm::distance(segments[0]->rigidbody2d->Position(), segments[1]->rigidbody2d->Position()), 1, 0.1f);
  Run(0.4f);
  EXPECT_FALSE(The<GrowJointedCasters>().Any());
  EXPECT_EQ(segments[0]->rigidbody2d->GravityScale(), 1);
  Run(1);
  EXPECT_TRUE(FindAll<JointedSegment>().empty());
}

// --- targets

TEST_F(EffectsTest, PullsWhoeverIsMarked) {
  Block &near = Put("stone-box", {2, 8}), &far = Put("stone-box", {-8, 8});
  Damageable& large = PutEnemy({0, 11});
  large.object->Get<TargetSize>()->size = 3;
  const auto pull = Effect<PullTargets>(Activation, [](auto& effect) {
    effect.amount = 10;
    effect.forceMode = ForceMode::Impulse;
    effect.referenceDistance = 4;
    effect.inverseScale = false;
  });
  Cast(hero, 0, {MarkAll(9), pull});
  Run(0);
  const auto impulse = [](const Damageable& target) {
    return target.GetBody()->Velocity().x * target.GetBody()->Mass();
  };
  EXPECT_NEAR(impulse(near), -2.5f, 0.05f);
  EXPECT_NEAR(impulse(far), 10, 0.2f) << "that is the most";
  EXPECT_EQ(large.GetBody()->Velocity(), Vec2(0)) << "too large to be marked";
}

TEST_F(EffectsTest, HoldsTargetsUntilItsEnd) {
  Block& block = Put("wood-box", {2, 8});
  block.GetBody()->SetGravityScale(1);
  Cast(hero, 0.2f,
       {MarkAll(3), Effect<MakeTargetsKinematic>(Activation), Effect<SetTargetsGravityScale>(Activation),
        Effect<AttachSpringToTargets>(Activation, [](auto& effect) { effect.springBreakForce = 1e6f; })});
  Run(0.1f);
  EXPECT_EQ(block.GetBody()->Type(), BodyType::Kinematic);
  EXPECT_EQ(block.GetBody()->GravityScale(), 0);
  EXPECT_EQ(hero.object->GetAll<Joint>().size(), 1u);
  Run(0.2f);
  EXPECT_EQ(block.GetBody()->Type(), BodyType::Dynamic);
  EXPECT_EQ(block.GetBody()->GravityScale(), 1);
  EXPECT_TRUE(hero.object->GetAll<Joint>().empty());
}

TEST_F(EffectsTest, BlowsUpEnemiesFirst) {
  const Ref<Block> one = &Put("wood-box", {3, 8}), two = &Put("wood-box", {3, 6});
  for (const bool blocks : {false, true}) {
    const Ref<Enemy> enemy = &PutEnemy({-3, 8});
    Cast(hero, 0, {MarkAll(5), Effect<InflateTargetsWithProjectiles>(Activation, [&](auto& effect) {
                     effect.Amount = 2;
                     effect.Duration = 0.2f;
                     effect.Count = 2;
                     effect.ScaleCurve = Curve::Linear(0, 1);
                     effect.InflateBlocks = blocks;
                     effect.TargetGravityScale = -0.5f;
                     effect.ProjectileTemplate = &Assets::NeedTemplate("firework-rocket");
                   })});
    Run(0.6f);
    EXPECT_NEAR(enemy->object->LocalScale().x, 2, 0.1f);
    EXPECT_EQ(enemy->GetBody()->GravityScale(), -0.5f);
    const int inflated = (one->object->LocalScale().x > 1.5f) + (two->object->LocalScale().x > 1.5f);
    EXPECT_EQ(inflated, blocks ? 1 : 0);
    Destroy(*enemy->object);
  }
  EXPECT_FALSE(The<BasicProjectiles>().Any());
}

// --- gadgets

struct GadgetTest : EffectsTest {
  static Gadget& MakeTemplate(std::vector<AbilityEffect> effects, int charges) {
    SceneObject& object = CreateTemplate("gadget");
    auto& gadget = object.Add<Gadget>();
    gadget.id = "gadget";
    gadget.characterRigidbody = &object.Add<Body>();
    gadget.characterRigidbody->SetGravityScale(0);
    gadget.circleCollider = &object.Add<CircleCollider>();
    gadget.abilityEffects.effects = std::move(effects);
    gadget.abilityEffects.maxCharges = charges;
    gadget.cooldown = 0.5f;
    return gadget;
  }
};

// Each time it fires, it gets a metre a second faster.
TEST_F(GadgetTest, FiresWhenItIsHitAndHasRested) {
  Gadget& gadget =
      Clone(MakeTemplate({Effect<ActivationOnImpact>(End, [](auto& effect) { effect.relativeVelocityCutoff = 4; }),
                          Effect<SetScale>(Activation, [](auto& effect) { effect.Multiplier = 2; })},
                         2));
  The<ActiveGadgetsQueue>().Create({.Gadget = &gadget});
  const auto hit = [&](float speed) {
    gadget.RegisterCollision(*hero.object, {speed, 0}, {0, 0}, true);
    Run(0.1f);
    return gadget.object->LocalScale().x;
  };
  EXPECT_EQ(hit(1.9f), 1) << "too soft";
  EXPECT_EQ(hit(2.1f), 2);
  EXPECT_EQ(hit(9), 2) << "it rests";
  Run(0.5f);
  EXPECT_EQ(hit(9), 4);
  Run(0.6f);
  EXPECT_EQ(hit(9), 4) << "nothing is left in it";
  EXPECT_EQ(The<CasterCollisionQueue>().ActiveCount(), 0);
}

struct SlicesTest : GadgetTest {
  static AbilityEffect Slices(int count) {
    return Effect<SpawnGadgets>(Activation, [=](auto& effect) {
      effect.SpawnCount = count;
      effect.templateAddress = AssetReference<SceneObject>{"watermelon-slice"};
    });
  }
  static AbilityEffect At(float radius) {
    return Effect<SpawnInRadius>(Activation, [=](auto& effect) { effect.radius = radius; });
  }
};

TEST_F(SlicesTest, FireOnceTheyAreThere) {
  const Ref<Block> near = &Put("cardboard-box", {4, 8});
  Cast(hero, 0, {Slices(1), At(3)});
  Run(0);
  const Ref<Gadget> slice = Find<Gadget>();
  slice->characterRigidbody->SetGravityScale(0);
  Run(0.7f);
  EXPECT_TRUE(near);
  Run(0.5f);
  EXPECT_FALSE(near);
  EXPECT_FALSE(slice->object->ActiveSelf() || The<ActiveGadgetsQueue>().Any());
  Cast(hero, 0, {Slices(1)});
  Run(0);
  EXPECT_EQ(FindAll<Gadget>(Inactive::Include).size(), size_t(GadgetPool::Prewarm)) << "none was made anew";
}

TEST_F(SlicesTest, GoWithTheirHeroUntilTheEnd) {
  Cast(hero, 0.4f, {Slices(1), At(2), Effect<AttachSpawned>(Activation)});
  Run(0);
  const Ref<Gadget> slice = Find<Gadget>();
  slice->characterRigidbody->SetGravityScale(0);
  hero.characterRigidbody->SetVelocity({0, 5});
  Run(0.2f);
  EXPECT_NEAR(glm::distance(slice->characterRigidbody->Position(), body.Position()), 2, 0.1f);
  EXPECT_GT(body.Position().y, 8.3f);
  Run(0.3f);
  EXPECT_TRUE(hero.object->GetAll<Joint>().empty());
  slice->HasEnteredKillZone = true;
  Run(0.1f);
  EXPECT_FALSE(slice->object->ActiveSelf());
}

TEST_F(SlicesTest, LeaveOnlyOnce) {
  Cast(hero, 0, {Slices(1)});
  Run(0);
  const Ref<Gadget> slice = Find<Gadget>();
  The<CasterDiscardQueue>().Create({.Caster = slice, .DiscardDelay = 0.3f});
  slice->HasEnteredKillZone = true;
  Run(0.2f);
  Cast(hero, 0, {Slices(1)});
  Run(0.3f);
  EXPECT_EQ(FindAll<Gadget>().size(), 1u) << "the next one stays when the first has left";
}

TEST_F(EffectsTest, AHeroWhoWaitsToLeaveIsRemovedAtOnce) {
  The<CasterDiscardQueue>().Create({.Caster = &hero, .DiscardDelay = 5});
  Cast(hero, 0, {Effect<RemoveCaster>(Activation)});
  Run(0.1f);
  EXPECT_FALSE(The<CasterDiscardQueue>().Any());
}

// --- on impact

struct ImpactTest : EffectsTest {
  static AbilityEffect Push(bool ignoreStatics) {
    return Effect<PushOnImpact>(Activation, [=](auto& effect) {
      effect.Area = Vec2(8, 2);
      effect.Impulse = Vec2(4, 2);
      effect.Delay = 0.1f;
      effect.IgnoreStatics = ignoreStatics;
    });
  }
  void Hit(SceneObject& other) { hero.RegisterCollision(other, {9, 0}, {0, 8}, true); }
};

TEST_F(ImpactTest, PushesAwayFromThere) {
  Block &left = Put("stone-box", {-2, 8}), &right = Put("stone-box", {3, 8}), &above = Put("stone-box", {0, 11});
  const auto impulse = [](const Block& block) { return block.GetBody()->Velocity() * block.GetBody()->Mass(); };
  Cast(hero, 0, {Push(false)});
  Run(0.2f);
  EXPECT_EQ(impulse(left), Vec2(0)) << "nothing was hit yet";
  Hit(*above.object);
  Hit(*above.object);
  Run(0.05f);
  EXPECT_EQ(impulse(left), Vec2(0)) << "it takes a moment";
  Run(0.1f);
  EXPECT_NEAR(impulse(left).x, -2, 0.1f);
  EXPECT_NEAR(impulse(right).x, 1, 0.1f);
  EXPECT_NEAR(impulse(right).y, 2, 0.1f);
  EXPECT_EQ(impulse(above), Vec2(0));
}

TEST_F(ImpactTest, WaitsForWhatCounts) {
  SceneObject& balloon = *Put("wood-box", {9, 12}).object;
  balloon.Get<Collider>()->SetTrigger(true);
  Block& hanging = Clone(*balloon.Get<Block>());
  ASSERT_TRUE(hanging.IsStatic());
  Cast(hero, 0,
       {Push(true), Effect<ScreenShakeOnImpact>(Activation, [](auto& effect) { effect.ScreenShake.Duration = 1; })});
  Run(0);
  Hit(*hanging.object);
  EXPECT_FALSE(The<ActivePushesOnImpact>().Any());
  EXPECT_EQ(The<ActiveScreenShakes>().Count(), 1);
  Hit(*hero.object);
  EXPECT_TRUE(The<ActivePushesOnImpact>().Any());

  Cast(hero, 0, {Push(true)});
  Run(0.2f);
  The<CasterDiscardQueue>().Create({.Caster = &hero, .Reason = CasterDiscardReason::Ability});
  Run(0);
  Hit(*hero.object);
  EXPECT_FALSE(The<ActivePushesOnImpact>().Any()) << "whoever comes back doesn't know of it";
}

// --- the hero itself

TEST_F(EffectsTest, DrivesWithAJet) {
  hero.object->SetLocalScale(2);
  Cast(hero, 0, {Effect<AddPropulsion>(Activation, [](auto& effect) {
         effect.Duration = 0.5f;
         effect.Force = 20;
         effect.MaxAngleDelta = 0;
         effect.ForceOverTime = Curve::Constant(1);
         effect.ScaleOverTime = Curve::Linear(1, 0);
         effect.VfxKey = "air-jet";
       })});
  Run(0.2f);
  EXPECT_GT(body.Velocity().x, 2);
  EXPECT_NE(hero.object->GetInChildren<PoolableVfx>(), nullptr);
  Run(0.5f);
  EXPECT_EQ(hero.object->GetInChildren<PoolableVfx>(), nullptr);
  EXPECT_NEAR(hero.object->LocalScale().x, The<ICharacterProperties>().GetScale(hero.id), 1e-3f);
  const float speed = body.Velocity().x;
  Run(0.1f);
  EXPECT_LE(body.Velocity().x, speed);
}

// Those that no hero has yet.
TEST_F(EffectsTest, DoWhatTheyAreNamedFor) {
  const Ref<Block> box = &Put("wood-box", {3, 8});
  const Ref<Enemy> enemy = &PutEnemy({-4, 8});
  const auto faceUp = Effect<SetFacing>(Activation, [](auto& effect) {
    effect.Enabled = true;
    effect.Direction = Vec2(0, 1);
  });
  const auto push = Effect<ApplyForce>(Activation, [](auto& effect) {
    effect.Force = Vec2(4, 1);
    effect.ForceMode = ForceMode::Impulse;
    effect.WorldSpace = false;
  });
  const auto turn = Effect<AddTorque>(Activation, [](auto& effect) { effect.Value = -9; });
  const auto draw =
      Effect<SetTargetsSpeedCurve>(Activation, [](auto& effect) { effect.speedCurve = Curve::Constant(2); });
  const auto inflate = Effect<InflateTargets>(Activation, [](auto& effect) {
    effect.Amount = 2;
    effect.Duration = 0.1f;
    effect.ScaleCurve = Curve::Linear(0, 1);
  });
  const auto plant = Effect<SpawnObjectEffect>(Activation, [&](auto& effect) {
    effect.Template = &Assets::NeedTemplate("gold-balloon");
    effect.BasePosition = {1, 2, 0};
  });
  const auto seed = Effect<SpawnProjectiles>(Activation, [](auto& effect) {
    effect.SpawnCount = 1;
    effect.GravityScale = 0;
    effect.templateAddress = AssetReference<SceneObject>{"pomegranate-seed"};
  });
  const auto flick = Effect<SpawnImpulse>(Activation, [](auto& effect) {
    effect.impulse = 0.5f;
    effect.angle = 90;
  });
  const auto impulse = [](const Body& thrown) { return thrown.Velocity() * thrown.Mass(); };

  const struct {
    const char* what;
    std::vector<AbilityEffect> effects;
    std::function<Vec2()> result;
    Vec2 expected;
  } cases[] = {
      {"pushed to his own right and up, while he looks up", {faceUp, push}, [&] { return impulse(body); }, {-1, 4}},
      {"turned clockwise", {turn}, [&] { return Vec2(body.AngularVelocity() < 0, 0); }, {1, 0}},
      {"a box comes to him", {MarkAll(3.4f), draw}, [&] { return box->GetBody()->Velocity(); }, {-2, 0}},
      {"an enemy swells, the box doesn't",
       {MarkAll(6), inflate},
       [&] { return Vec2(enemy->object->LocalScale().x, box->object->LocalScale().x); },
       {2, 1}},
      {"a copy beside him", {plant}, [] { return Flat(Find<BalloonGold>()->object->Position()); }, {1, 10}},
      {"a seed is thrown up",
       {seed, flick},
       [&] { return impulse(*The<ActiveProjectilesQueue>().First()->Projectile->rigidbody2d); },
       {0, 0.5f}},
  };
  for (const auto& each : cases) {
    body.SetPosition({0, 8});
    body.SetVelocity({0, 0});
    Cast(hero, 0, each.effects);
    Run(0.12f);
    EXPECT_LT(glm::distance(each.result(), each.expected), 0.05f) << each.what;
  }
}

TEST_F(EffectsTest, FliesThroughObstacles) {
  Put("iron-box", {2, 8});
  body.SetVelocity({20, 0});
  Cast(hero, 0.2f,
       {Effect<BypassObstacles>(Activation, [](auto& effect) { effect.layers = LayerConstants::BlocksMask(); }),
        Effect<CheckOverlap>(Update, [](auto& effect) { effect.overlapLayers = LayerConstants::BlocksMask(); })});
  Run(0.1f);
  EXPECT_GE(The<CasterCollisionQueue>().ActiveCount(), 1) << "it counts as hit";
  Run(0.2f);
  EXPECT_GT(body.Position().x, 4);
  body.SetVelocity({-20, 0});
  Run(0.4f);
  EXPECT_GT(body.Position().x, 2) << "now it is in the way";
}

TEST_F(EffectsTest, FliesThroughObstaclesUntilTheLastAbilityEnds) {
  const auto bypass = [](LayerMask layers) {
    return Effect<BypassObstacles>(Activation, [layers](auto& effect) { effect.layers = layers; });
  };
  const LayerMask blocks = LayerConstants::BlocksMask(), all = AllLayers;
  Cast(hero, 0.2f, {bypass(blocks)});
  Cast(hero, 0.6f, {bypass(blocks)});
  Cast(hero, 0.1f, {bypass(all)});
  Run(0.06f);
  EXPECT_EQ(hero.circleCollider->Passes(), all);
  Run(0.3f);
  EXPECT_EQ(hero.circleCollider->Passes(), blocks);
  Run(0.4f);
  EXPECT_EQ(hero.circleCollider->Passes(), LayerMask());
}

TEST_F(EffectsTest, SendsCopiesToBothSides) {
  Character& carrot = PutHero("carrot", {0, 12});
  carrot.characterRigidbody->SetVelocity({20, 0});
  Cast(carrot, 0, {Effect<DuplicateAbility>(Activation, [](auto& effect) {
         effect.Count = 3;
         effect.OffsetAngle = 15;
       })});
  Run(0);
  std::vector<float> angles;
  for (const Ref<Character>& one : FindAll<Character>())
    if (one->id == "carrot" && one != Ref(&carrot) && one->characterRigidbody->Simulated()) {
      const Vec2 way = one->characterRigidbody->Velocity();
      angles.push_back(AngleOf(way));
    }
  EXPECT_THAT(angles, testing::UnorderedElementsAre(FloatNear(15, 2), FloatNear(-15, 2), FloatNear(30, 2)));
  EXPECT_EQ(The<AbilityActivationQueue>().Count() + The<AbilityExecutionQueue>().Count(), 3);
}

// --- what is seen

TEST_F(EffectsTest, TellsParticlesTheirNumbers) {
  Cast(hero, 0, {Effect<PlayVfxGraph>(Activation, [](auto& effect) {
         effect.Enabled = true;
         effect.VfxKey = "air-jet";
         effect.Parameter1Key = "burst";
         effect.Parameter1 = 12.5f;
         effect.Parameter2Key = "drag";
         effect.Parameter2 = 1.5f;
         effect.Parameter3Key = "no such field";
         effect.Parameter4Key = "drag";
         effect.RemoveAfterDelay = true;
         effect.RemoveDelay = 0.3f;
       })});
  Run(0.1f);
  const Ref<ParticleSystem> air = Find<PoolableVfx>()->object->Get<ParticleSystem>();
  EXPECT_EQ(air->burst, 12);
  EXPECT_GE(air->Count(), 12);
  EXPECT_EQ(air->drag, 1.5f);
  Run(0.4f);
  EXPECT_EQ(Find<PoolableVfx>(), nullptr);
}

TEST_F(EffectsTest, ShockwavesGrowAndBendTheScreenLess) {
  SceneObject& object = CreateObject("wave");
  object.SetLocalScale({2, 2, 1});
  const auto shared = std::make_shared<Material>();
  SpriteRenderer& air = object.Add<SpriteRenderer>();
  air.material = shared;
  ShockwaveVfx& original = object.Add<ShockwaveVfx>();
  original.fxRenderer = &air;
  original.intensityCurve = Curve::Linear(1, 0);
  ShockwaveVfx& wave = Clone(original);
  wave.SetRadius(3);
  EXPECT_EQ(wave.object->LocalScale(), Vec3(6, 6, 3));
  wave.SetIntensity(1);
  EXPECT_EQ(wave.fxRenderer->material->GetFloat("_IntensityMultiplier"), 0);
  wave.SetIntensity(0);
  EXPECT_EQ(wave.fxRenderer->material->GetFloat("_IntensityMultiplier"), 1);
  EXPECT_EQ(shared->floats.size(), 0u) << "others with this material stay as they are";
}

// --- modifiers

TEST_F(EffectsTest, KillsAsManyEnemiesAsGranted) {
  The<RoomEnemyContext>().Enemies.clear();
  for (const float x : {-8, -4, 0, 4}) PutEnemy({x, 13});
  const auto living = [] {
    const auto& enemies = The<RoomEnemyContext>().Enemies;
    return std::ranges::count_if(enemies, [](const Ref<Enemy>& enemy) { return bool(enemy); });
  };
  Grant<InstaKillEnemies>([](auto& kill) {
    kill.Count = 3;
    kill.Delay = 0.3f;
  });
  Run(0.2f);
  EXPECT_EQ(living(), 4);
  Run(0.2f);
  EXPECT_EQ(living(), 1);
  EXPECT_FALSE(The<ModifierCache>().TryGetModifier<InstaKillEnemies>()) << "it doesn't last";
}

TEST_F(EffectsTest, BalloonsPopWhetherSomethingHangsOnThemOrNot) {
  const SceneObject& tower = Clone(Assets::NeedTemplate("balloon-swing"), Vec3(4, 20, 0), 0);
  const Ref<Block> beam = tower.Child("wood-beam")->Get<Block>();
  for (const Ref<Block>& block : tower.GetAllInChildren<Block>()) The<RoomBlockContext>().Blocks.push_back(block);
  Clone(Assets::NeedTemplate("gold-balloon"), Vec3(-4, 20, 0), 0);
  Run(0.5f);
  EXPECT_NEAR(beam->object->Position().y, 20.2f, 0.05f) << "it hangs";
  Grant<InstaKillBalloons>([](auto& needle) { needle.Delay = 0.3f; });
  Run(0.2f);
  EXPECT_TRUE(The<ActiveRun>().AccumulatedRewards.empty());
  Run(0.5f);
  EXPECT_EQ(The<ActiveRun>().AccumulatedRewards.size(), 1u);
  EXPECT_LT(beam->object->Position().y, 19);
}

struct Gust final : SpecializedModifierConsumer<RoomHasWind> {
  bool blowsOnce = true;
  int blown = 0;
  bool ConsumesDestructively() const override { return blowsOnce; }
  bool AffectsPhysics() const override { return true; }
  void Consume(const RoomHasWind& modifier) override { ++blown; }
};

TEST(ModifierConsumers, ActInTheirKindOfStepUnlessTheModifierLasts) {
  const auto gust = std::make_shared<Gust>();
  const auto pending = std::make_shared<ConsumeModifiers>();
  const auto cache = std::make_shared<ModifierCache>();
  const auto consumer = Make<ModifierConsumer>(cache, pending, gust);
  const auto system = Make<ConsumeModifiersSystem>(pending);
  consumer->ConsumeModifier(std::make_shared<RoomHasWind>());
  system->Update(0.1f);
  EXPECT_EQ(gust->blown, 0) << "it pushes bodies";
  system->FixedUpdate(0.1f);
  system->FixedUpdate(0.1f);
  EXPECT_EQ(gust->blown, 1);
  EXPECT_TRUE(cache->Active().empty());

  gust->blowsOnce = false;
  consumer->ConsumeModifier(std::make_shared<RoomHasWind>());
  EXPECT_FALSE(pending->Any());
  EXPECT_EQ(cache->Active().size(), 1u);
}

TEST(ModifierCaches, TellTheValueOfEachKind) {
  ModifierCache cache;
  EXPECT_EQ(cache.GetCurrentModifierValue(typeid(BoostAbilityRange)), 0);
  for (int i = 0; i < 2; ++i) {
    const auto boost = std::make_shared<BoostAbilityRange>();
    boost->Value = 0.25f;
    cache.AddModifier(boost);
  }
  EXPECT_EQ(cache.GetCurrentModifierValue(typeid(BoostAbilityRange)), 0.5f);
  EXPECT_THROW(cache.GetCurrentModifierValue(typeid(RoomHasWind)), std::invalid_argument);
}

TEST_F(EffectsTest, NobodyIsKilledWhileTheSkillStillFlies) {
  The<RoomEnemyContext>().Enemies.clear();
  const Ref<Enemy> enemy = &PutEnemy({4, 13});
  The<SkillFlights>().FlyAsync("surprise-party", Assets::Load<Sprite>("skill-surprise-party"), {});
  const auto kill = std::make_shared<InstaKillEnemies>();
  kill->Count = 1;
  kill->Delay = 0;
  The<ModifierConsumer>().ConsumeModifier(kill);
  Run(0.1f);
  EXPECT_TRUE(enemy && The<SkillFlights>().IsOnItsWay());
  Run(3);
  EXPECT_FALSE(enemy);
}

TEST_F(EffectsTest, SomeHeroesBlowUpWithARing) {
  const Ref<Block> near = &Put("cardboard-box", {0, 10}), outside = &Put("stone-box", {4, 8});
  Grant<ExplodeOnImpactCharacter>([](auto& modifier) {
    modifier.Character = "coconut";
    modifier.DamageRadius = modifier.ImpulseRadius = 2;
    modifier.DamageAmount = 50;
    modifier.ImpulseAmount = 1;
  });
  Grant<GainExplosionShockwave>([](auto& modifier) {
    modifier.Duration = 0.2f;
    modifier.ImpulseMultiplier = 2;
    modifier.BonusRadiusMultiplier = 3;
  });
  The<InFlightCharacterQueue>().Create({.Character = &hero});
  hero.RegisterCollision(*outside->object, {1, 0}, {0, 8}, true);
  hero.RegisterCollision(*outside->object, {1, 0}, {0, 8}, true);
  EXPECT_EQ(The<ActiveShockwaveQueue>().Count(), 1) << "once";
  EXPECT_FALSE(near || The<InFlightCharacterQueue>().Any());
  Run(0.6f);
  EXPECT_GT(outside->GetBody()->Velocity().x, 0);
  EXPECT_FALSE(hero.object->IsActive());
}

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
