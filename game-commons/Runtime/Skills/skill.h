// Every skill that a run can offer: content/skills. What a skill does is all in its record; nothing here acts on a run.
#pragma once

#include "engine/drawing/render.h"
#include "game-commons/Runtime/Abilities/ability.h"
#include "game-commons/Runtime/Configs/versioned-config.h"
#include "game-commons/Runtime/Modifiers/modifier.h"
#include "game-commons/Runtime/Parameters/operations.h"
#include "game-commons/Runtime/Skills/skill-pool.h"
#include "game-commons/Runtime/Stats/stat-modifier.h"
#include "game-commons/names.h"

namespace Talvero::Ottrel::Commons::inline Skills {

struct SkillPoolWeight {
  SkillPool Pool = SkillPool::Xp;
  float Weight = 0;
  bool Guaranteed = false;  // comes before all that are left to chance
  DESCRIBE(SkillPoolWeight, (), Pool, Weight, Guaranteed)
};
struct SkillConstraints {
  std::vector<SkillName> RequiredSkills, BlockedBySkills;  // picked before, and not
  DESCRIBE(SkillConstraints, (), RequiredSkills, BlockedBySkills)
};
struct SkillMetadata {
  std::string Name, Description;
  Commons::Rarity Rarity = Commons::Rarity::Common;
  int DrawCount = -1;  // how often it may be picked in a run; -1: as often as it comes
  std::vector<SkillPoolWeight> PoolWeights;
  SkillConstraints Constraints;
  bool IgnoreInCollectedSkills = false;
  int GroupId = 0;  // the catalogue's own: no run asks for it
  DESCRIBE(SkillMetadata, (), Name, Description, Rarity, DrawCount, PoolWeights, Constraints, IgnoreInCollectedSkills,
           GroupId)
};

struct CharacterOperations {
  HeroName CharacterId;
  std::vector<std::shared_ptr<BaseParameterOperation>> Operations;
  DESCRIBE(CharacterOperations, (), CharacterId, Operations)
};

struct Skill {
  std::string Id;
  bool Enabled = false;
  SkillMetadata Metadata;
  Commons::StatModifiers StatModifiers;               // hold until the run ends, like
  Commons::CharacterOperations CharacterOperations;   // what it changes of one hero's ability, and
  std::vector<std::shared_ptr<IModifier>> Modifiers;  // what it changes of every room
  std::vector<AbilityEffects> Abilities;              // happen once, when it is picked
  std::vector<std::string> SpellIds;                  // the catalogue's own, like the group
  AssetReference<Sprite> IconAddress;

  std::string CharacterId() const;  // the hero it is for; empty: all of them
  DESCRIBE(Skill, (), Id, Enabled, Metadata, StatModifiers, CharacterOperations, Modifiers, Abilities, SpellIds,
           IconAddress)
};

struct SkillCollection {
  std::vector<Skill> Skills;
  const Skill* Find(std::string_view id) const;  // nullptr: none
  DESCRIBE(SkillCollection, (), Skills)
};

// Those for this version of the game. They stay where they are as long as the game runs.
class SkillCollectionProvider final : public virtual Service {
 public:
  explicit SkillCollectionProvider(std::shared_ptr<IVersionedConfigProvider<SkillCollection>> collections);
  const SkillCollection& Get() const { return skills; }

 private:
  SkillCollection skills;
};

// --- how pools show

BOOST_DEFINE_ENUM_CLASS(SkillPoolCategory, Experience, Specials, Heals)

struct SkillPoolCategorization {
  SkillPoolCategory category = SkillPoolCategory::Experience;
  std::vector<SkillPool> skillPools;
  DESCRIBE(SkillPoolCategorization, (), category, skillPools)
};
class SkillPoolCategorizations : public Settings {
 public:
  std::vector<SkillPoolCategorization> categorizations;
  SkillPoolCategory GetCategoryForPool(SkillPool pool) const;  // fails for one that isn't listed
  DESCRIBE(SkillPoolCategorizations, (), categorizations)
};

Color GetColor(Rarity rarity);  // of its light

struct RootSkillBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::Commons::inline Skills
