// Which skills the player may choose from.
#pragma once

#include "game-commons/Runtime/Skills/skill.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"
#include "gameplay/Runtime/Ftue/forced-characters.h"
#include "gameplay/Runtime/Rooms/room-random.h"
#include "gameplay/Runtime/Skills/skill-selection.h"

namespace Talvero::Ottrel::Gameplay {

struct OfferedSkill {
  const Commons::Skill* Skill = nullptr;
  bool IsRecommended = false;
};

// What lies on the table for one skill point. The world may have planned the first offers of a pool; after that, chance
// gives each card a rarity, and a skill of it that isn't on the table yet.
class SkillSelectionProvider final : public virtual Service {
 public:
  // `drawCount`: offers before this one. Refused skills come again only when nothing else is left.
  std::vector<OfferedSkill> GetNextSkillSelection(SkillPool pool, int drawCount,
                                                  const std::vector<OfferedSkill>& refused = {}) const;
  bool IsForHeroesAtHand(const Skill& skill) const;

 private:
  std::vector<OfferedSkill> Resolve(const CuratedSkillDraw& draw) const;
  Rarity DrawRarity(const SkillPoolRarityWeights& weights) const;
  const Skill* DrawSkill(SkillPool pool, Rarity wanted, const std::vector<OfferedSkill>& onTable) const;
  const Skill* DrawSkillOf(Rarity rarity, SkillPool pool, const std::vector<OfferedSkill>& onTable) const;
  bool MayBePicked(const Skill& skill) const;

  Needs<ActiveRun> run;
  Needs<WorldConfiguration> world;
  Needs<IFtueForcedCharacterProvider> forcedCharacters;
  Needs<RoomRngContext> random;
  Needs<SkillCollectionProvider> collection;
  Needs<SkillTracker> tracker;
};

}  // namespace Talvero::Ottrel::Gameplay
