#include "engine/data/assets.h"
#include "engine/random.h"
#include "game-commons/Runtime/Characters/character-stats.h"
#include "game-commons/Runtime/Power/power-scale-configuration.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"
#include "game-commons/layer-constants.h"
#include "gameplay/Runtime/Characters/character-properties.h"
#include "gameplay/Runtime/Skills/skill-selection.h"
#include "tests/room.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

struct HeroPowerTest : RoomTest {
  // Whether a box with so many hit points breaks when it is hit by a carrot.
  static bool Breaks(float hitPoints) {
    Random::Seed(1);  // each throw is as lucky as the others
    Block& box = Put("wood-box", {6, 30});
    const Ref<Block> standing = &box;
    box.hp = hitPoints;
    box.damageGracePeriod = 0;
    box.ResetDamage();
    Character& hero = PutHero("carrot", {3, 30});
    Launch(hero, The<ICharacterProperties>(), {3, 30}, {10, 0});
    Run(0.6f);
    const bool broken = !standing || standing->IsDead();
    if (standing) Destroy(*standing->object);
    The<ICharacterPool>().Discard(&hero);
    return broken;
  }
};

// Levels are felt in the next room.
TEST_F(HeroPowerTest, TwoLevelsMoreBreakWhatStoodBefore) {
  The<WorldConfiguration>().recommendedAttackPowerCurve = Curve{{{0, 10}}};
  The<PowerScaleConfiguration>().attackPowerToScaleCurve =
      Assets::Load<PowerScaleConfiguration>("power-scale")->attackPowerToScaleCurve;
  float breaks = 0.01f, holds = 1000;
  while (holds - breaks > 0.01f * breaks) {
    const float between = std::sqrt(breaks * holds);
    (Breaks(between) ? breaks : holds) = between;
  }
  ASSERT_GT(breaks, 0.01f);
  const auto carrot = The<PlayerCharacterRepository>().Get("carrot");
  carrot->Level += 2;
  The<StatModifierMessageBus>().Send(IntStatModifier(StatIds::ATTACK_POWER, 0));
  EXPECT_TRUE(Breaks(holds * 1.02f));
  carrot->Level -= 2;
}

// Also for who has picked all others before.
TEST(Power, EachSkillThatAddsAttackIsFelt) {
  const Curve& strength = Assets::Load<PowerScaleConfiguration>("power-scale")->attackPowerToScaleCurve;
  float attack = 1;
  for (const Skill& skill : The<SkillCollectionProvider>().Get().Skills)
    for (const auto& change : skill.StatModifiers.Modifiers) {
      if (change->StatId != StatIds::ATTACK_POWER) continue;
      ASSERT_GT(skill.Metadata.DrawCount, 0) << skill.Id << " can be picked without end";
      for (int pick = 0; pick < skill.Metadata.DrawCount; ++pick) {
        const float before = strength(attack);
        attack += static_cast<float>(std::get<int>(change->GetValue())) / 100;
        EXPECT_GT(strength(attack), before + 0.02f) << skill.Id;
      }
    }
}

TEST_F(HeroPowerTest, SkillsLetHeroesBounceLikeBalls) {
  SceneObject& floor = CreateObject("Floor");
  floor.SetLayer(LayerConstants::TerrainLayer());
  floor.SetPosition(Vec2(3, 29));
  floor.Add<BoxCollider>().SetSize({10, 1});
  for (const auto& [hero, skill] : {std::pair("coconut", "coconut_bouncy"), {"blowfish", "blowfish_bouncy"}}) {
    The<SkillSelector>().OnSkillSelected(*The<SkillCollectionProvider>().Get().Find(skill));
    Character& thrown = PutHero(hero, {3, 31});
    Launch(thrown, The<ICharacterProperties>(), {3, 31}, {0, -10});
    Run(0.3f);
    EXPECT_GT(thrown.characterRigidbody->Velocity().y, 5) << hero;
    The<ICharacterPool>().Discard(&thrown);
  }
}

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
