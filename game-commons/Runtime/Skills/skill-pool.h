// Which skills a player may draw, and how rare they are.
#pragma once

#include <boost/describe/enum.hpp>
#include <vector>

#include "commons/talvero.h"
#include "engine/data/types.h"

namespace Talvero::Ottrel::Commons::inline Skills {

BOOST_DEFINE_ENUM_CLASS(SkillPool, Xp, Specials, Heals, Starter, Ftue, VadedeSpecials, FtueHeals, MarketingPool,
                        NoAimXp, NoAimSpecials, DeathAlleySpecials, DailyChallengeXP, DailyChallengeSpecials)

BOOST_DEFINE_ENUM_CLASS(Rarity, Common, Rare, Epic, Legendary, Mythical)

struct SkillRarityWeight {
  // The type is qualified because the member has the same name and would otherwise hide the enum
  // within the struct.
  Commons::Rarity Rarity = Commons::Rarity::Common;
  // Nothing here makes the weights add up to 1 or 100, so whoever draws must go by their total.
  float Weight = 0;
  DESCRIBE(SkillRarityWeight, (), Rarity, Weight)
};
struct SkillPoolRarityWeights {
  SkillPool Pool = SkillPool::Xp;
  int DrawCount = 3;  // cards in one offer
  std::vector<SkillRarityWeight> RarityWeights;
  DESCRIBE(SkillPoolRarityWeights, (), Pool, DrawCount, RarityWeights)
};
// A plain list, so it doesn't keep a pool from being entered twice; a reader has to settle which
// entry counts.
struct WorldPoolWeights {
  std::vector<SkillPoolRarityWeights> PoolWeights;
  DESCRIBE(WorldPoolWeights, (), PoolWeights)
};

}  // namespace Talvero::Ottrel::Commons::inline Skills
