// The launcher's health, what changes it, and what the player sees of that.
#include "commons/Runtime/Utilities/Numerics/random.h"
#include "game-commons/Runtime/Effects/body-effects.h"
#include "game-commons/Runtime/Effects/room-effects.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "game-commons/Runtime/Stats/stat-modifier-bus.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Daraz/slow-motion.h"
#include "gameplay/Runtime/Decks/UI/deck-presenter.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Health/daraz-damage.h"
#include "gameplay/Runtime/Health/daraz-healing.h"
#include "gameplay/Runtime/Health/daraz-status.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/Pickups/room-pickups.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/Runtime/Rooms/slots.h"
#include "gameplay/Runtime/Skills/skill-selection.h"
#include "gameplay/Runtime/Turns/gameplay-events.h"
#include "gameplay/Runtime/UI/floating-texts.h"
#include "tests/room.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct HealthTest : RoomTest {
  HealthContext& health = The<ActiveRun>().HealthContext;
  const DarazStatusView& view = *The<DarazContext>().Daraz->status;

  void Have(int current, int most, int shield = 0) {
    health = {.CurrentHealth = current, .MaxHealth = most, .Shield = shield};
    Run(0);
  }
  static void Hit(const std::vector<float>& damages) {
    for (const float damage : damages) The<DarazDamageQueue>().Create({.Damage = damage});
    Run(0);
  }
  static std::vector<std::string> Texts() {  // that float in the room
    Run(0);
    std::vector<std::string> texts;
    for (const Ref<FloatingText>& text : FindAll<FloatingText>()) texts.push_back(text->text->text);
    return texts;
  }
};

TEST_F(HealthTest, EachPointOfShieldTakesAWholeHit) {
  struct Case {
    std::vector<float> hits;
    int shield, healthLeft, shieldLeft;
  };
  for (const Case& one : {Case{{5, 7, 9}, 1, 84, 0}, {{5, 7}, 5, 100, 3}, {{7.9f}, 0, 93, 0}, {{60, 60}, 0, 0, 0}}) {
    Have(100, 100, one.shield);
    Hit(one.hits);
    EXPECT_EQ(health.CurrentHealth, one.healthLeft);
    EXPECT_EQ(health.Shield, one.shieldLeft);
  }
}

TEST_F(HealthTest, ASkillTakesTheFirstHitOfTheRoom) {
  The<ModifierCache>().AddModifier(std::make_shared<RoomIgnoresFirstAttack>());
  Have(100, 100, 1);
  const SceneObject& umbrella = *view.oneTimeShieldObjects.at(0);
  EXPECT_TRUE(umbrella.IsActive());
  EXPECT_EQ(view.shieldText->text, "1");
  Hit({5});
  EXPECT_FALSE(umbrella.IsActive());
  EXPECT_EQ(health.Shield, 1);
  Hit({5, 5});
  EXPECT_EQ(health.CurrentHealth, 95);
}

TEST_F(HealthTest, ASecondWindLeavesALittle) {
  The<SecondWindContext>() = {.IsActive = true, .SecondWindHp = 4};
  Have(10, 100);
  Hit({30});
  EXPECT_EQ(health.CurrentHealth, 4);
  Have(2, 100);
  Hit({30});
  EXPECT_EQ(health.CurrentHealth, 2) << "a hit has healed";
}

TEST_F(HealthTest, HealingEndsAtTheMost) {
  Have(20, 50);
  The<IDarazHealing>().HealRelative(0.25f);
  EXPECT_EQ(health.CurrentHealth, 32);
  The<ModifierCache>().AddModifier([] {
    const auto boost = std::make_shared<BoostHealingFactor>();
    boost->Value = 0.5f;
    return boost;
  }());
  The<IDarazHealing>().HealRelative(0.2f);
  EXPECT_EQ(health.CurrentHealth, 47);
  The<IDarazHealing>().HealRelative(1);
  EXPECT_EQ(health.CurrentHealth, 50);
  EXPECT_THAT(Texts(), ElementsAre("+30"));
}

TEST_F(HealthTest, OnlyAnotherLifeHelpsWhoHasNoneLeft) {
  Have(0, 50);
  The<IDarazHealing>().HealRelative(1);
  EXPECT_EQ(health.CurrentHealth, 0);
}

TEST_F(HealthTest, WithAnotherMostItStaysAsHealthyInParts) {
  Have(15, 50);
  The<StatModifierMessageBus>().Send(IntStatModifier(StatIds::MAX_HEALTH, 50));
  EXPECT_EQ(health.MaxHealth, The<IStatProvider>().Get<int>(StatIds::MAX_HEALTH));
  EXPECT_EQ(health.CurrentHealth, health.MaxHealth * 3 / 10);
  EXPECT_THAT(Texts(), IsEmpty());
}

TEST_F(HealthTest, AnEventsHealthOnlyGrowsAsTheStatDoes) {
  The<ActiveRun>().RunType = RunType::GameplayEvent;
  Have(150, 300);
  The<StatModifierMessageBus>().Send(IntStatModifier(StatIds::MAX_HEALTH, 50));
  EXPECT_EQ(health.MaxHealth, 300) << "the stat is what it was";
  const int before = The<IStatProvider>().Get<int>(StatIds::MAX_HEALTH);
  The<SkillStatModifierProvider>().AddModifiers({std::make_shared<IntStatModifier>(StatIds::MAX_HEALTH, before)});
  EXPECT_EQ(health.MaxHealth, 600);
  EXPECT_EQ(health.CurrentHealth, 300);
}

TEST_F(HealthTest, TheViewCountsToWhatIsTrue) {
  Have(100, 100, 3);
  EXPECT_TRUE(view.shieldContainer->IsActive());
  EXPECT_FALSE(view.reviveContainer->IsActive());
  Hit({1, 1, 1, 75});
  EXPECT_THAT(Texts(), ElementsAre("-75"));
  EXPECT_FALSE(view.shieldContainer->IsActive());
  EXPECT_GT(std::stoi(view.hpText->text), 80);
  Run(3);
  EXPECT_EQ(view.hpText->text, "25");
  EXPECT_EQ(view.animator->State(), "LowHP");
  EXPECT_THAT(Texts(), IsEmpty());
  The<IDarazHealing>().HealRelative(0.5f);
  Run(3);
  EXPECT_EQ(view.hpText->text, "75");
  EXPECT_EQ(view.animator->State(), "Idle");
}

TEST_F(HealthTest, SkillsHealWhenAHeroIsThrown) {
  const auto carrots = std::make_shared<HealOnCharacterThrow>();
  carrots->Character = "carrot";
  carrots->Factor = 0.1f;
  const auto always = std::make_shared<HealOnThrow>();
  always->Value = 1;
  always->factor = 0.2f;
  Have(10, 100);
  The<ModifierCache>().AddModifier(carrots);
  const auto tell = [](GameplayEvent event, const std::string& hero) {
    for (const auto& listener : Find<GameplayLifetimeScope>()->GetScope()->GetAll<IGameplayEventListener>())
      listener->OnGameplayEvent(event, hero);
  };
  tell(GameplayEvent::Throw, "coconut");
  EXPECT_EQ(health.CurrentHealth, 10);
  tell(GameplayEvent::Throw, "carrot");
  EXPECT_EQ(health.CurrentHealth, 20);
  The<ModifierCache>().AddModifier(always);
  tell(GameplayEvent::RoomStart, "");
  EXPECT_EQ(health.CurrentHealth, 20);
  tell(GameplayEvent::Throw, "coconut");
  EXPECT_EQ(health.CurrentHealth, 40);
}

TEST_F(HealthTest, SkillsHealWhenAHeroReturnsToTheHand) {
  const auto always = std::make_shared<HealOnCardDraw>();
  always->Value = 1;
  always->factor = 0.2f;
  The<ModifierCache>().AddModifier(always);
  Have(10, 100);
  Run(2);
  EXPECT_EQ(health.CurrentHealth, 10) << "the first hand";

  The<RoomStats>().ShotsFired = 1;
  for (const int cooldown : {1, 0}) {
    The<ActiveRun>().Deck.Cards[1].RemainingCooldown = cooldown;
    The<DeckPresenter>().SelectNextAvailableCard();
    Run(2);
  }
  EXPECT_EQ(health.CurrentHealth, 30);
}

// Also those of skills, which have no hero.
TEST_F(HealthTest, AbilitiesHealShieldAndRevive) {
  Have(10, 100);
  AbilityExecutionContext ability{.AbilityCastingContext = {.OverrideId = "first-aid"}};
  const auto effects = std::make_shared<std::vector<AbilityEffect>>();
  for (const std::shared_ptr<EffectConfigurationBase>& effect :
       std::initializer_list<std::shared_ptr<EffectConfigurationBase>>{
           std::make_shared<Heal>(), std::make_shared<Shield>(), std::make_shared<Revive>(),
           std::make_shared<Revive>()})
    effects->push_back({.when = AbilityLifecycle::Activation, .effect = effect});
  ability.Effects = effects;
  The<IEffectApplierProvider>().Apply(ability, AbilityLifecycle::Activation);
  Run(0);
  EXPECT_EQ(health.CurrentHealth, 40);
  EXPECT_EQ(health.Shield, 10);
  EXPECT_EQ(view.reviveText->text, "2");
}

TEST_F(HealthTest, ANewLifeSaysWhatItBrings) {
  Have(0, 100);
  health.PendingRevives = {{.HealthRestoreFraction = 0.25f}};
  The<RoomCompletionContext>() = {.LossDelay = 0};  // which the range always puts off
  Run(0);
  EXPECT_EQ(health.CurrentHealth, 25);
  EXPECT_THAT(Texts(), ElementsAre("+25"));
}

TEST_F(HealthTest, TimeSlowsDownNearThings) {
  Character& hero = PutHero("carrot", {0, 50});
  The<InFlightCharacterQueue>().Create({.Character = &hero});
  hero.characterRigidbody->SetVelocity({1, 0});
  The<SlowMotionQueue>().Create({.Rate = 5, .TargetTimeScale = 0.5f, .MaxTime = 1});
  Run(0.2f);
  EXPECT_EQ(Time::Scale(), 1);
  Put("wood-box", {9, 50});
  Run(0.1f);
  EXPECT_EQ(Time::Scale(), 1) << "still too far away";
  Put("wood-box", {3, 50});
  Run(0.3f);
  EXPECT_EQ(Time::Scale(), 0.5f);
  Run(1);
  EXPECT_EQ(Time::Scale(), 1);
}

// --- pickups

struct FixedLot final : IRandom {
  explicit FixedLot(float lot) : lot(lot) {}
  uint32_t Seed() const override { return 0; }
  uint32_t State() const override { return 0; }
  int Next(int min, int max) override { return min; }
  float Next(float min, float max) override { return lot; }
  Vec3 Next(Vec3 min, Vec3 max) override { return min; }
  uint32_t NextUInt() override { return 0; }
  const float lot;
};

struct PickupTest : HealthTest, Owner {
  std::vector<std::string>& left = The<ActiveRun>().UnConsumedPickups;
  int told = 0;

  PickupTest() {
    CreateObject("Slot").Add<PickupSlot>().object->SetPosition(Vec2(0, 30));
    The<News>().On<PickupSpawned>().Add(*this, [this](const PickupSpawned&) { ++told; });
  }

  static std::string Spawn(float lot) {
    FixedLot random(lot);
    The<IPickupSpawner>().SpawnPickup(random);
    const Ref<Pickup> pickup = Find<Pickup>();
    return pickup ? pickup->PickupId : "";
  }
};

TEST_F(PickupTest, ChanceChoosesAndWhatWasLeftComesBack) {
  struct Case {
    float lot;
    std::vector<std::string> left;
    std::string expected;
  };
  for (const Case& one :
       {Case{0.05f, {}, "heart"}, {0.15f, {}, "shield"}, {0.5f, {}, ""}, {0.5f, {"shield"}, "shield"}}) {
    left = one.left;
    EXPECT_EQ(Spawn(one.lot), one.expected);
    EXPECT_EQ(left, one.expected.empty() ? std::vector<std::string>() : std::vector{one.expected});
    The<IPickupDisabler>().DisableAllPickups();
    EXPECT_FALSE(Find<Pickup>());
  }
  EXPECT_EQ(told, 2) << "one that comes back is no news";
}

TEST_F(PickupTest, OneThatOnlyLuckBroughtIsTold) {
  Spawn(The<IStatProvider>().Get<float>(StatIds::HEART_PICKUP_SPAWN_RATE));
  EXPECT_THAT(Texts(), IsEmpty());
  Run(0.2f);
  EXPECT_THAT(Texts(), ElementsAre("Lucky!"));
}

TEST_F(PickupTest, HealsWhenItHasFlownToTheLauncher) {
  Have(10, 100);
  Spawn(0.05f);
  PutHero("carrot", {0, 30});
  Run(0.2f);
  EXPECT_FALSE(Find<Pickup>());
  EXPECT_EQ(health.CurrentHealth, 10);
  EXPECT_THAT(left, ElementsAre("heart"));
  Run(0.7f);
  EXPECT_GE(health.CurrentHealth, 20);
  EXPECT_LE(health.CurrentHealth, 30);
  EXPECT_EQ(health.Shield, 0);
  EXPECT_THAT(left, IsEmpty());
}

TEST_F(PickupTest, AShieldHealsNothing) {
  Have(10, 100);
  Spawn(0.15f);
  PutHero("carrot", {0, 30});
  Run(0.9f);
  EXPECT_EQ(health.CurrentHealth, 10);
  EXPECT_EQ(health.Shield, The<IStatProvider>().Get<int>(StatIds::PICKUP_SHIELD_AMOUNT));
}

// --- widgets

TEST_F(HealthTest, FloatingTextsOfAKindJoin) {
  auto& requests = The<FloatingTextRequests>();
  requests.Create({.Template = "damage-text", .Value = -1'012, .Position = {0, 20}});
  requests.Create({.Template = "damage-text", .Value = -18, .Position = {0, 20}});
  requests.Create({.Template = "damage-text", .Value = -5, .Position = {9, 20}});
  requests.Create({.Template = "heal-text", .Value = 3, .Position = {0, 20}});
  EXPECT_THAT(Texts(), testing::UnorderedElementsAre("-1030", "-5", "+3"));
}

TEST_F(HealthTest, AFloatingTextMayHaveItsOwnColourAndGoAlong) {
  SceneObject& balloon = CreateObject("Balloon");
  const Color plum{0.5f, 0.1f, 0.4f};
  The<FloatingTextRequests>().Create({.Template = "lucky-text", .Color = plum, .ParentTransform = &balloon});
  Run(0.1f);
  const Ref<FloatingText> text = Find<FloatingText>();
  EXPECT_EQ(text->text->color.r, plum.r);
  const float before = text->object->Position().x;
  balloon.SetPosition(Vec2(5, 0));
  EXPECT_NEAR(text->object->Position().x, before + 5, 1e-4f);
  Run(2);
  The<FloatingTextRequests>().Create({.Template = "lucky-text", .ParentTransform = &balloon});
  Run(0.1f);
  Destroy(balloon);
  Run(0.1f);
  for (int i = 0; i < 10; ++i)
    The<FloatingTextRequests>().Create({.Template = "lucky-text", .Position = {0, 5.0f * i}});
  Run(0.1f);
  EXPECT_NE(text->text->color.r, plum.r) << "the next one is as usual";
}

TEST(Ramping, GetsThereInTimeAtAnyFrameRate) {
  Application::Close();
  Application::StartHeadless();
  for (const float frames : {30.0f, 60.0f}) {
    SceneObject& object = CreateObject("Number");
    RampingText& number = object.Add<RampingText>();
    number.text = &object.Add<Text>();
    Application::Frame(1 / frames);
    number.SetValue(1'000'000, false);
    for (int i = 0; i < RoundToInt(0.25f * frames); ++i) Application::Frame(1 / frames);
    EXPECT_GT(number.CurrentValue(), 0);
    EXPECT_LT(number.CurrentValue(), 1'000'000);
    for (int i = 0; i < RoundToInt(0.25f * frames); ++i) Application::Frame(1 / frames);
    EXPECT_EQ(number.text->text, "1,000,000");
    number.isGrouped = false;
    number.SetValue(1250, true);
    EXPECT_EQ(number.text->text, "1250");
  }
  Application::Close();
}

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
