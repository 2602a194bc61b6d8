#include "engine/data/assets.h"
#include "engine/random.h"
#include "game-commons/Runtime/Characters/character-stats.h"
#include "game-commons/Runtime/Power/power-scale-configuration.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"
#include "gameplay/Runtime/Characters/character-properties.h"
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

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
