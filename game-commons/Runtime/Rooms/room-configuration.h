// One entry of a world's list of rooms: many alike, a boss, or a room that gives something.
#pragma once

#include "commons/Runtime/Engine/ranges.h"
#include "commons/Runtime/Rewards/rewards.h"
#include "engine/drawing/render.h"
#include "game-commons/Runtime/Ftue/ftue.h"
#include "game-commons/Runtime/Skills/skill-pool.h"
#include "game-commons/Runtime/Stats/stat-modifier.h"
#include "game-commons/Runtime/Terrains/terrains.h"
#include "game-commons/Runtime/Towers/towers.h"

namespace Talvero::Ottrel::Commons::inline Rooms {

// How much of what: drawn between both ends.
struct RoomBuildingConfiguration {
  IntRange EnemySpawnRange, ExtraTowerEnemySpawnRange, ExtraTowerSpawnRange, ExplosiveBlockRange, FireworkBlockRange;
  IntRange TowerDifficultyRange{1, 3}, TerrainDifficultyRange{1, 3};
  DESCRIBE(RoomBuildingConfiguration, (), EnemySpawnRange, ExtraTowerEnemySpawnRange, ExtraTowerSpawnRange,
           ExplosiveBlockRange, FireworkBlockRange, TowerDifficultyRange, TerrainDifficultyRange)
};

// Where a range is given, the room's score or the enemies' damage is drawn from it, and doesn't depend on what the
// player does.
struct RoomScoreConfiguration {
  bool ForceScore = false;
  IntRange Value;
  DESCRIBE(RoomScoreConfiguration, (), ForceScore, Value)
};
struct RoomDamageConfiguration {
  bool ForceDamage = false;
  IntRange Value;
  DESCRIBE(RoomDamageConfiguration, (), ForceDamage, Value)
};

class IRoomConfiguration : public Object {
 public:
  static constexpr bool MayBeMissing = true;  // an empty place among a world's rooms adds none
  RoomFtueConfiguration ftueConfiguration;

  virtual int RoomCount() const { return 1; }        // how many rooms of the world it stands for
  virtual int VisualRoomCount() const { return 1; }  // of those that the way through the world shows
  virtual const RoomBuildingConfiguration& BuildingConfiguration() const;
  virtual const Commons::StatModifiers& StatModifiers() const;
  virtual const RoomScoreConfiguration& ScoreConfiguration() const;
  virtual const RoomDamageConfiguration& DamageConfiguration() const;
  DESCRIBE(IRoomConfiguration, (), ftueConfiguration)
};

// A room in which the player fights.
class FightRoomConfiguration : public IRoomConfiguration {
 public:
  RoomBuildingConfiguration buildingConfiguration;
  Commons::StatModifiers statModifiers;
  RoomScoreConfiguration scoreConfiguration;
  RoomDamageConfiguration damageConfiguration;
  const RoomBuildingConfiguration& BuildingConfiguration() const override { return buildingConfiguration; }
  const Commons::StatModifiers& StatModifiers() const override { return statModifiers; }
  const RoomScoreConfiguration& ScoreConfiguration() const override { return scoreConfiguration; }
  const RoomDamageConfiguration& DamageConfiguration() const override { return damageConfiguration; }
  DESCRIBE(FightRoomConfiguration, (IRoomConfiguration), buildingConfiguration, statModifiers, scoreConfiguration,
           damageConfiguration)
};

class RoomRangeConfiguration : public FightRoomConfiguration {
 public:
  int numberOfRooms = 0;
  RoomTerrainReference terrain;  // none: one of the type
  Flags<TerrainType> terrainType;
  Flags<Theme> theme;  // none: the world's
  std::vector<AssetReference<SceneObject>> backgrounds;
  std::vector<SkillPool> skillPointAllocations;  // won with the room
  bool blockXpCollection = false;
  int RoomCount() const override { return numberOfRooms; }
  int VisualRoomCount() const override { return numberOfRooms; }
  DESCRIBE(RoomRangeConfiguration, (FightRoomConfiguration), numberOfRooms, terrain, terrainType, theme, backgrounds,
           skillPointAllocations, blockXpCollection)
};

struct PlinkoReward {
  int slot = 0;
  ResourceAmount reward;
  DESCRIBE(PlinkoReward, (), slot, reward)
};

// Played room after room until the score is reached; then comes the last one.
class BossRoomConfiguration : public FightRoomConfiguration {
 public:
  uint32_t seed = 0;
  RoomTerrainReference finalBossRoom;
  RoomTowerReference towerReference;
  Flags<TerrainType> subRoomTerrainType;
  int64_t requiredScore = 0;
  int numberOfPlinkoSlots = 3;
  std::vector<PlinkoReward> slotRewards;
  PlinkoReward defaultSlotReward;
  const PlinkoReward& RewardOf(int slot) const;
  DESCRIBE(BossRoomConfiguration, (FightRoomConfiguration), seed, finalBossRoom, towerReference, subRoomTerrainType,
           requiredScore, numberOfPlinkoSlots, slotRewards, defaultSlotReward)
};

class RewardRoomConfiguration : public IRoomConfiguration {
 public:
  Commons::SkillPool skillPool = Commons::SkillPool::Xp;
  RoomTerrainReference rewardRoom;
  int VisualRoomCount() const override { return 0; }
  DESCRIBE(RewardRoomConfiguration, (IRoomConfiguration), skillPool, rewardRoom)
};

class RoomVisualSettings : public Settings {
 public:
  AssetReference<SceneObject> DefaultBackground, HealBackground, SpecialBackground, BossBackground;
  DESCRIBE(RoomVisualSettings, (), DefaultBackground, HealBackground, SpecialBackground, BossBackground)
};

}  // namespace Talvero::Ottrel::Commons::inline Rooms
