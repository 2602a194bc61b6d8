// Talents: cards that make stats better. The more copies of one the player has, the higher its level.
#pragma once

#include "engine/drawing/render.h"
#include "game-commons/Runtime/GachaPulls/gacha-pull-defaults.h"
#include "game-commons/Runtime/Stats/stat-modifier.h"

namespace Talvero::Ottrel::Commons::inline Talents {

// What a card does to a stat at each level.
class TalentLevels : public Object {
 public:
  StatName StatId;
  HeroName OwnerId;
  StatModifierOperation Operation = StatModifierOperation::Additive;
  virtual std::shared_ptr<StatModifier> ToStatModifier(int level) const = 0;  // the last value stays
  DESCRIBE(TalentLevels, (), StatId, OwnerId, Operation)
};

template <class T>
class TypedTalentLevels : public TalentLevels {
 public:
  std::vector<T> LevelValues;  // from level 1
  std::shared_ptr<StatModifier> ToStatModifier(int level) const override {
    const size_t known = std::min<size_t>(level, LevelValues.size());
    return std::make_shared<TypedStatModifier<T>>(StatId, known ? LevelValues[known - 1] : T(), Operation, OwnerId);
  }
  DESCRIBE(TypedTalentLevels, (TalentLevels), LevelValues)
};
class IntTalentLevels final : public TypedTalentLevels<int> {
 public:
  DESCRIBE(IntTalentLevels, (TypedTalentLevels<int>))
};
class FloatTalentLevels final : public TypedTalentLevels<float> {
 public:
  DESCRIBE(FloatTalentLevels, (TypedTalentLevels<float>))
};

class TalentCardDefaults : public GachaPullDefaults {
 public:
  DESCRIBE(TalentCardDefaults, (GachaPullDefaults))
};

enum class GachaCardState { Hidden, Discovered, Unlocked, Max };

struct TalentCard {
  std::string Id;
  std::string DisplayName;  // {0} stands for the value
  std::shared_ptr<Commons::TalentLevels> TalentLevels;
  Commons::Rarity Rarity = Commons::Rarity::Common;
  std::vector<int> LevelCosts;  // copies in all for each level; none: those of its rarity
  AssetReference<Sprite> IconAddress;
  float DrawWeight = 1;
  IntRange DrawRange;  // copies in one pull; from 0: those of its rarity
  GachaPullBias PullBias;

  // Copies since the last level, and from there to the next. At the top both are the last way.
  struct Progress {
    int amount = 0, limit = 0;
  };

  std::string Description(int level) const;  // with the value of that level
  const std::vector<int>& Thresholds(const TalentCardDefaults& defaults) const;
  int GetLevel(int count, const TalentCardDefaults& defaults) const;
  int MaxLevel(const TalentCardDefaults& defaults) const { return GetLevel(Thresholds(defaults).back(), defaults); }
  GachaCardState GetState(int count, const TalentCardDefaults& defaults) const;
  Progress GetProgress(int count, const TalentCardDefaults& defaults) const;
  DESCRIBE(TalentCard, (), Id, DisplayName, TalentLevels, Rarity, LevelCosts, IconAddress, DrawWeight, DrawRange,
           PullBias)
};

class TalentCards : public Object {
 public:
  std::vector<TalentCard> configurations;
  const TalentCard* Get(std::string_view id) const;  // nullptr: none
  DESCRIBE(TalentCards, (), configurations)
};

}  // namespace Talvero::Ottrel::Commons::inline Talents
