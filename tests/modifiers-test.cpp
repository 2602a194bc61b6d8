#include "game-commons/Runtime/Modifiers/modifiers.h"

#include <gmock/gmock.h>

#include "game-commons/Runtime/Enemies/enemy-damage.h"
#include "tests/make.h"

namespace Talvero::Ottrel::Commons {
namespace {

using testing::ElementsAre;

template <class T>
T Make(float value) {
  T modifier;
  modifier.Value = value;
  return modifier;
}

TEST(Modifiers, StackOntoTheOneThatIsHeld) {
  HealOnThrow held = Make<HealOnThrow>(0.25f), granted = Make<HealOnThrow>(0.25f);
  held.factor = 0.1f;
  granted.factor = 0.3f;
  const auto both = std::dynamic_pointer_cast<HealOnThrow>(held.Stack(granted));
  ASSERT_TRUE(both);
  EXPECT_EQ(both->Value, 0.5f);
  EXPECT_EQ(both->factor, 0.1f);
  EXPECT_EQ(held.Value, 0.25f);
  EXPECT_THROW(held.Stack(HealOnRoomStart()), std::invalid_argument);
}

TEST(Modifiers, StackWhileHalfOfThemFits) {
  EXPECT_TRUE(Make<BoostMass>(1).CanStack(0.5f, 1));
  EXPECT_FALSE(Make<BoostMass>(1.25f).CanStack(0.5f, 1));
}

TEST(Modifiers, AreEqualByKindAndHero) {
  HealOnCharacterThrow carrot, bamboo;
  carrot.Character = "carrot";
  bamboo.Character = "bamboo";
  EXPECT_FALSE(carrot.IsEqual(bamboo));
  bamboo.Character = "carrot";
  EXPECT_TRUE(carrot.IsEqual(bamboo));
  EXPECT_FALSE(carrot.IsEqual(ExplodeOnImpactCharacter()));
  EXPECT_TRUE(BoostWoodXpGain().IsEqual(BoostWoodXpGain()));
  EXPECT_FALSE(BoostWoodXpGain().IsEqual(BoostStoneXpGain()));
}

TEST(EnemyDamage, LastWorldHoldsForAllLaterOnes) {
  auto settings = std::make_shared<EnemyDamageSettings>();
  settings->damageCurves = {{EnemyType::Small, {5, 8, 12}}, {EnemyType::Large, {}}, {EnemyType::Boss, {20}}};
  const auto provider = Make<EnemyDamageProvider>(settings);
  const auto in = [&](int world) { return provider->GetEnemyDamage(world); };
  EXPECT_THAT(in(0), ElementsAre(EnemyDamage{EnemyType::Small, 5}, EnemyDamage{EnemyType::Boss, 20}));
  EXPECT_EQ(in(2)[0].Damage, 12);
  EXPECT_EQ(in(7)[0].Damage, 12);
  EXPECT_EQ(in(-3)[0].Damage, 5);
}

}  // namespace
}  // namespace Talvero::Ottrel::Commons
