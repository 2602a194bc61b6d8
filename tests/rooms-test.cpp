// What a room is made of: ground that is cut, blocks that break, and what hurts and removes them.
#include "commons/Runtime/Engine/message-bus.h"
#include "engine/geometry.h"
#include "game-commons/Runtime/Effects/body-effects.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "game-commons/layer-constants.h"
#include "gameplay/Runtime/Blocks/fragments.h"
#include "gameplay/Runtime/Physics/captors.h"
#include "gameplay/Runtime/Physics/damage.h"
#include "gameplay/Runtime/Physics/kill-zones.h"
#include "gameplay/Runtime/Terrain/terrain-destruction.h"
#include "tests/make.h"
#include "tests/room.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

using testing::ElementsAre;

// --- ground

struct GroundTest : RoomTest {
  GroundTest() {
    for (const Ref<GameplayTerrainView>& hill : FindAll<GameplayTerrainView>()) Destroy(*hill->object);
    ground = &Clone(Assets::Component<GameplayTerrainView>("ground-piece"), Vec3(0, 8, 0), 0);
    ground->SetPaths({{{-4, 4}, {4, 4}, {4, 12}, {-4, 12}}});
  }

  void Cut(const PrimitiveClipColliderDescription& clip) {
    auto reached = The<IDestructionClipHitDetector>().EstablishHits(clip);
    The<ClipDestructionQueue>().Create({.Clip = clip, .TerrainsClipped = std::move(reached)});
  }

  static float Area() {
    float area = 0;
    for (const Ref<GameplayTerrainView>& piece : FindAll<GameplayTerrainView>())
      for (const Path& path : piece->GetPaths()) area += SignedArea(path);
    return area;
  }

  static PrimitiveClipColliderDescription Circle(Vec2 center, float radius) {
    return {.Position = center, .Primitive = ClipColliderPrimitive::Circle, .Size = Vec2(radius)};
  }
  static PrimitiveClipColliderDescription Upright(Vec2 center, Vec2 size) {
    return {.Position = center, .Primitive = ClipColliderPrimitive::HorizontalCapsule, .Size = size, .Angle = 90};
  }

  Ref<GameplayTerrainView> ground;
};

TEST_F(GroundTest, IsCut) {
  const struct {
    std::string_view name;
    std::vector<PrimitiveClipColliderDescription> cuts;
    std::vector<size_t> outlines;  // of each piece
    float area;
  } cases[] = {
      {"a hole inside", {Circle({0, 8}, 1)}, {2}, 64 - 3.06f},
      {"two holes in one step", {Circle({-2, 8}, 1), Circle({2, 8}, 1)}, {3}, 64 - 6.12f},
      {"twice the same hole", {Circle({0, 8}, 1), Circle({0, 8}, 1)}, {2}, 64 - 3.06f},
      {"at the edge", {Circle({0, 12}, 1)}, {1}, 64 - 1.53f},
      {"in two", {Upright({0, 8}, {12, 1})}, {1, 1}, 64 - 8},
      {"in three", {Upright({-2, 8}, {12, 1}), Upright({2, 8}, {12, 1})}, {1, 1, 1}, 64 - 16},
      {"in two, one with a hole", {Upright({0, 8}, {12, 1}), Circle({2, 8}, 1)}, {1, 2}, 64 - 8 - 3.06f},
      {"a splinter is left and vanishes", {Upright({3.48f, 8}, {12, 1})}, {1}, 64 - 8.16f},
      {"nothing is left", {Circle({0, 8}, 7)}, {0}, 0},
      {"beside it", {Circle({9, 8}, 1)}, {1}, 64},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.name);
    ground->SetPaths({{{-4, 4}, {4, 4}, {4, 12}, {-4, 12}}});
    for (const auto& cut : one.cuts) Cut(cut);
    Run(0);
    std::vector<size_t> outlines;
    for (const Ref<GameplayTerrainView>& piece : FindAll<GameplayTerrainView>())
      outlines.push_back(piece->GetPaths().size());
    EXPECT_THAT(outlines, testing::UnorderedElementsAreArray(one.outlines));
    EXPECT_NEAR(Area(), one.area, 0.05f);
    for (const Ref<GameplayTerrainView>& piece : FindAll<GameplayTerrainView>())
      if (piece != ground) Destroy(*piece->object);
    Run(0);
  }
}

TEST_F(GroundTest, ThingsFallIntoHoles) {
  Block& ball = Put("stone-ball", {0, 13});
  ball.GetBody()->SetGravityScale(1);
  ball.GetBody()->SetFixedRotation(true);
  Run(1.5f);
  EXPECT_GT(ball.object->Position().y, 12);
  Cut(Circle({0, 10.5f}, 1.9f));
  Run(1.5f);
  EXPECT_NEAR(ball.object->Position().y, 10.5f - 1.9f + 0.5f, 0.15f);
}

// As authors draw them, which way round doesn't matter.
TEST_F(GroundTest, KeepsItsAuthoredHoles) {
  SceneObject& plan = CreateTemplate("plan");
  plan.SetLayer(Layers::Find("Terrain"));
  plan.Add<PolygonCollider>().SetPaths(
      {{{-4, -4}, {4, -4}, {4, 4}, {-4, 4}}, {{-3, -3}, {-2, -3}, {-2, -2}, {-3, -2}}});
  plan.Add<GameplayTerrainView>();
  Destroy(*ground->object);
  Clone(plan, Vec3(0, 8, 0), 0);
  Cut(Circle({2, 8}, 1));
  Run(0);
  EXPECT_NEAR(Area(), 64 - 1 - 3.06f, 0.05f);
}

// --- what hurts

struct Grip : Service, IRigidbodyCaptor {
  Ref<Body> held;
  bool IsRigidbodyCaptured(const Ref<Body>& body) const override { return held && body == held; }
};
struct Strength : Service, IPowerScaleProvider {
  float Get() const override { return 2; }
};

// Without a room: only bodies, and who deals their damage.
struct DamageTest : testing::Test {
  DamageTest() {
    Application::Close();
    applier = Make<DamageApplier>(grip, std::make_shared<Strength>());
    outOfBounds = Make<OutOfBoundsReceiver>(grip);
    applier->Initialize();
    outOfBounds->Initialize();
    MessageBus<ObjectDestroyedContext>::RegisterListener(
        *grip, [this](const ObjectDestroyedContext& destruction) { deaths.push_back(destruction.OutOfBounds); });
  }
  ~DamageTest() override { Application::Close(); }

  static Block& Put(std::string_view block, Vec2 place) {
    Block& put = RoomTest::Put(block, place);
    put.damageGracePeriod = 0;
    return put;
  }
  static void Run(float seconds) { RoomTest::Run(seconds); }

  const std::shared_ptr<Grip> grip = std::make_shared<Grip>();
  std::shared_ptr<DamageApplier> applier;
  std::shared_ptr<OutOfBoundsReceiver> outOfBounds;
  std::vector<bool> deaths;  // whether it left the play area
};

// A block is hit at 3 metres a second by something of 2 kilograms: that is 6, and twice as much by the player's power.
TEST_F(DamageTest, ComesFromSpeedAndMass) {
  struct Hit {
    std::string_view name;
    float hp;
    bool kills;
    std::function<void(Block& target, Body& hitter)> change = [](Block&, Body&) {};
    std::string_view hitter = "wood-box";
  } const cases[] = {
      {"strong enough", 11.9f, true},
      {"too weak", 12.1f, false},
      {"a hero", 5.9f, true, [](Block&, Body&) {}, "coconut-body"},
      {"a hero brings its own strength", 6.1f, false, [](Block&, Body&) {}, "coconut-body"},
      {"too soft to count", 1, false, [](Block& target, Body&) { target.minDamageThreshold = 6.1f; }},
      {"invulnerable", 1, false, [](Block& target, Body&) { target.invulnerable = true; }},
      {"hit by something soft", 1, false, [](Block&, Body& hitter) { hitter.object->Add<DamageAbsorber>(); }},
      {"hit by something that is held", 1, false, [this](Block&, Body& hitter) { grip->held = &hitter; }},
      {"in its time of grace", 1, false, [](Block& target, Body&) { target.damageGracePeriod = 5; }},
  };
  for (const Hit& hit : cases) {
    SCOPED_TRACE(hit.name);
    deaths.clear();
    Block& target = Put("wood-box", {0, 0});
    target.SetHp(hit.hp);
    Body& hitter = Clone(Assets::Component<Body>(hit.hitter), Vec3(-1.2f, 0, 0), 0);
    hitter.SetSimulated(true);
    hitter.SetGravityScale(0);
    hitter.SetMass(2);
    hitter.SetVelocity({3, 0});
    hit.change(target, hitter);
    Run(0.3f);
    EXPECT_GT(target.GetBody()->Velocity().x, 0.1f) << "it wasn't hit";
    EXPECT_EQ(!deaths.empty(), hit.kills);
    Destroy(*target.object);
    Destroy(*hitter.object);
    Run(0);
  }
}

TEST_F(DamageTest, AddsUpOrDoesnt) {
  for (const bool cumulative : {true, false}) {
    deaths.clear();
    Block& block = Put("wood-box", {0, 0});
    block.cumulativeDamage = cumulative;
    block.SetHp(10);
    block.TakeDamage(9.9f);
    block.TakeDamage(9.9f);
    EXPECT_EQ(deaths.size(), cumulative ? 1 : 0);
    block.TakeDamage(10);
    block.InstaKill();
    EXPECT_THAT(deaths, ElementsAre(false)) << "it dies once";
  }
}

struct PlayAreaTest : DamageTest {
  PlayAreaTest() {
    view.SetLayer(LayerConstants::LevelVisibleBoundsLayer());
    BoxCollider& area = view.Add<BoxCollider>();
    area.SetSize({10, 10});
    area.SetTrigger(true);
  }
  void Look(float x, float seconds) {
    view.SetPosition(Vec2(x, 0));
    Run(seconds);
  }
  SceneObject& view = CreateObject("view");
};

TEST_F(PlayAreaTest, WhatLeavesItForLongDies) {
  Block& block = Put("wood-box", {0, 0});
  Block& captured = Put("wood-box", {0, 2});
  grip->held = captured.GetBody();
  Look(0, 0.1f);
  Look(50, 1.8f);
  Look(0, 0.1f);
  Look(50, 1.8f);
  EXPECT_TRUE(deaths.empty()) << "it came back in time";
  Look(50, 0.3f);
  EXPECT_THAT(deaths, ElementsAre(true));
  EXPECT_FALSE(captured.IsDead());
  EXPECT_TRUE(block.Alive()) << "that is for the room to do";
}

TEST_F(PlayAreaTest, BalloonsBurstWhenTouchedButNotWhenSeen) {
  SceneObject& plan = CreateTemplate("balloon");
  plan.SetLayer(LayerConstants::BlocksLayer());
  plan.Add<Body>().SetGravityScale(0);
  plan.Add<CircleCollider>().SetTrigger(true);
  plan.Add<Block>().damageGracePeriod = 0;
  Clone(plan, Vec3(0), 0).Get<Block>()->Initialize();
  Look(0, 0.1f);
  Look(50, 0.1f);
  Look(0, 0.1f);
  EXPECT_TRUE(deaths.empty());
  Put("wood-box", {0.9f, 0});
  Run(0);
  EXPECT_THAT(deaths, ElementsAre(false));
}

// --- blocks

struct BlockTest : RoomTest {
  static std::vector<Ref<Fragment>> Pieces() { return FindAll<Fragment>(); }
};

TEST_F(BlockTest, ShattersOnceIntoItsPieces) {
  const Ref<Block> block = &Put("wood-box", {2, 8});
  block->fragmentExplosiveForce = 0;
  block->GetBody()->SetVelocity({3, 1});
  block->TakeDamage(1000);
  block->InstaKill();
  block->OnOutOfBounds();
  EXPECT_FALSE(block);
  ASSERT_EQ(Pieces().size(), 4u);
  for (const Ref<Fragment>& piece : Pieces()) {
    EXPECT_EQ(Flat(piece->object->Position()), Vec2(2, 8));
    EXPECT_EQ(piece->GetBody()->Velocity(), Vec2(3, 1));
    EXPECT_EQ(piece->GetBody()->Material(), block->GetBody()->Material());
  }
  EXPECT_EQ(The<RoomStats>().BlocksDestroyed[BlockMaterial::Wood], 1);

  // They come back whole.
  const size_t all = FindAll<Fragment>(Inactive::Include).size();
  for (const Ref<Fragment>& piece : Pieces()) piece->InstaKill();
  Run(0);
  EXPECT_TRUE(Pieces().empty());
  Put("stone-box", {2, 8}).InstaKill();
  EXPECT_EQ(Pieces().size(), 4u);
  for (const Ref<Fragment>& piece : Pieces()) EXPECT_FALSE(piece->IsDead());
  EXPECT_EQ(FindAll<Fragment>(Inactive::Include).size(), all);
}

TEST_F(BlockTest, SomeLeaveNothing) {
  Put("iron-box", {0, 8}).InstaKill();
  Put("fireworks-box", {3, 8}).InstaKill();
  Put("wood-box", {6, 8}).OnOutOfBounds();
  EXPECT_TRUE(Pieces().empty());
  EXPECT_EQ(The<RoomStats>().BlocksDestroyed.size(), 3u);
}

TEST_F(BlockTest, ExplosiveOnesSetEachOtherOff) {
  const Ref<Block> first = &Put("explosive-box", {0, 8});
  const Ref<Block> second = &Put("explosive-box", {2, 8});
  const Ref<Block> wall = &Put("wood-box", {3.2f, 8});
  first->InstaKill();
  Run(0.3f);
  EXPECT_TRUE(first) << "its fuse burns";
  Run(0.3f);
  EXPECT_FALSE(first);
  EXPECT_TRUE(second && wall);
  Run(0.5f);
  EXPECT_FALSE(second || wall);
}

TEST_F(BlockTest, OnesThatAreTakenAwayDontBlowUp) {
  const Ref<Block> lit = &Put("explosive-box", {0, 8});
  const Ref<Block> wall = &Put("wood-box", {1.2f, 8});
  lit->InstaKill();
  Run(0.1f);
  Destroy(*lit->object);
  Run(1);
  EXPECT_TRUE(wall);
}

// --- places that remove things

TEST_F(BlockTest, AKillZoneTakesWhatItIsFor) {
  SceneObject& zone = CreateObject("zone");
  zone.SetPosition(Vec2(0, 8));
  zone.SetLayer(LayerConstants::MechanicsLayer());
  zone.Add<BoxCollider>().SetTrigger(true);
  zone.Add<KillZone>().layerMask = LayerConstants::BlocksMask();
  zone.Add<KillZoneCollider>().killZone = zone.Get<KillZone>();
  const Ref<Block> block = &Put("wood-box", {0, 8});
  Character& hero = PutHero("coconut", {0.5f, 8.5f});
  Run(0);
  EXPECT_FALSE(block);
  EXPECT_TRUE(Pieces().empty());
  EXPECT_TRUE(hero.Alive() && hero.HasEnteredKillZone);
}

TEST_F(BlockTest, AnInstaKillZoneKillsWhatTouchesIt) {
  SceneObject& zone = CreateObject("zone");
  zone.SetPosition(Vec2(0, 8));
  zone.SetLayer(LayerConstants::MechanicsLayer());
  zone.Add<BoxCollider>();
  InstaKillZone& lava = zone.Add<InstaKillZone>();
  const Ref<Block> block = &Put("wood-box", {0, 9.1f});
  block->GetBody()->SetGravityScale(1);
  Character& hero = PutHero("coconut", {-2, 8});
  const auto touch = [&] {
    hero.object->SetPosition(Vec2(-2, 8));
    hero.characterRigidbody->SetVelocity({8, 0});
    Run(0.3f);
  };
  touch();
  EXPECT_FALSE(block);
  EXPECT_FALSE(Pieces().empty());
  EXPECT_TRUE(hero.object->IsActive()) << "heroes may touch it";
  lava.killCharacters = true;
  touch();
  Run(1);
  EXPECT_FALSE(hero.object->IsActive());
}

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
