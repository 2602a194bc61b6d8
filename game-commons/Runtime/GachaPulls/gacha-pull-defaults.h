// What packs give, by rarity: the documents HeroPullDefaults and TalentCardDefaults.
#pragma once

#include <map>

#include "commons/Runtime/Engine/ranges.h"
#include "game-commons/Runtime/Skills/skill-pool.h"

namespace Talvero::Ottrel::Commons::inline GachaPulls {

struct PityCounter {
  Commons::Rarity Rarity{};
  float Increment = 0;  // what each pull without it adds; it must come when that makes 1
  DESCRIBE(PityCounter, (), Rarity, Increment)
};

class GachaPullDefaults : public Object {
 public:
  std::map<Rarity, float> drawWeight;               // how often it comes
  std::map<Rarity, IntRange> drawCounts;            // how many of a thing one pull gives; the upper end isn't drawn
  std::map<Rarity, std::vector<int>> upgradeCosts;  // how many of it the player must have got for each step up
  std::vector<PityCounter> pityCounters;            // of several that are due the first one comes first
  DESCRIBE(GachaPullDefaults, (), drawWeight, drawCounts, upgradeCosts, pityCounters)
};

// Some things can only be drawn after so many pulls.
struct GachaPullBias {
  int pulls = 0;
  DESCRIBE(GachaPullBias, (), pulls)
};

}  // namespace Talvero::Ottrel::Commons::inline GachaPulls
