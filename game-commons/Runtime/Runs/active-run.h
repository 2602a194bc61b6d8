// The run that is being played: everything about it, stored between rooms.
#pragma once

#include "commons/Runtime/Json/json-file-repository.h"
#include "commons/Runtime/Rewards/rewards.h"
#include "game-commons/Runtime/Decks/deck.h"
#include "game-commons/Runtime/Parameters/operations.h"
#include "game-commons/Runtime/Runs/picked-skills.h"
#include "game-commons/Runtime/Stats/stat-modifier.h"
#include "game-commons/Runtime/Versioning/version.h"

namespace Talvero::Ottrel::Commons::inline Runs {

BOOST_DEFINE_ENUM_CLASS(RunType, Test, Main, GameplayEvent)

struct PendingRevive {
  float HealthRestoreFraction = 0;
  int ShieldAmount = 0;
  DESCRIBE(PendingRevive, (), HealthRestoreFraction, ShieldAmount)
};
struct ReviveHistory {
  int PremiumRevivesUsed = 0, AdRevivesUsed = 0;
  int TotalRevivesUsed() const { return PremiumRevivesUsed + AdRevivesUsed; }
  DESCRIBE(ReviveHistory, (), PremiumRevivesUsed, AdRevivesUsed)
};
// The launcher's health.
struct HealthContext {
  int CurrentHealth = 0, MaxHealth = 0, Shield = 0;
  std::vector<PendingRevive> PendingRevives;  // granted, not yet used
  Commons::ReviveHistory ReviveHistory;
  DESCRIBE(HealthContext, (), CurrentHealth, MaxHealth, Shield, PendingRevives, ReviveHistory)
};

struct SkillPoint {
  SkillPool Pool = SkillPool::Xp;
  int Count = 0;
  DESCRIBE(SkillPoint, (), Pool, Count)
};

// Each has a random generator of its own, so that one choice doesn't change the others.
BOOST_DEFINE_ENUM_CLASS(SeedType, Terrain, Room, Pickup)
struct RunSeedState {
  SeedType Type = SeedType::Terrain;
  uint32_t State = 0;  // 0: none
  bool operator==(const RunSeedState&) const = default;
  DESCRIBE(RunSeedState, (), Type, State)
};
struct WorldSeed {  // what such a generator begins with
  SeedType Type = SeedType::Terrain;
  uint32_t Seed = 0;
  DESCRIBE(WorldSeed, (), Type, Seed)
};
struct RunSeedStates {
  std::vector<RunSeedState> States;
  DESCRIBE(RunSeedStates, (), States)
};

class ActiveRun : public GuidEntityBase {
 public:
  Commons::RunType RunType = Commons::RunType::Test;
  int WorldIndex = 0, CurrentRoomIndex = 0;  // from 0; a range of rooms counts each
  int RoomSubIndex = 0;                      // within a boss room
  float BossRoomProgress = 0;                // the part of its score that earlier rooms have won
  int TotalRoomCount = 0, VisualRoomCount = 0;
  Commons::HealthContext HealthContext;
  Commons::Deck Deck;
  DateTime StartTime{};
  std::optional<Version> GameVersion;
  std::vector<SkillPoint> SkillPoints;  // not spent yet
  int SkillRerolls = 0;
  StatModifierList ActiveModifiers;
  std::map<std::string, std::shared_ptr<OperationCollection>, std::less<>> ActiveOperations;  // by hero
  PickedSkills SelectedSkills;
  std::string LastLoadedTerrain;
  std::vector<std::string> UnConsumedPickups, PreviouslySpawnedTowers;
  std::vector<ResourceAmount> AccumulatedRewards;
  int64_t Score = 0, XpScore = 0;
  bool SecondWindUsed = false;
  RunSeedStates SeedStates;
  std::map<SkillPool, int> SkillDrawCounts;

  bool IsRecordable() const { return RunType == Commons::RunType::Main; }  // whether it is stored between rooms
  int GetSkillPoolDrawCount(SkillPool pool) const;
  void AddSkillPoolDraw(SkillPool pool) { ++SkillDrawCounts[pool]; }

  DESCRIBE(ActiveRun, (GuidEntityBase), RunType, WorldIndex, CurrentRoomIndex, RoomSubIndex, BossRoomProgress,
           TotalRoomCount, VisualRoomCount, HealthContext, Deck, StartTime, GameVersion, SkillPoints, SkillRerolls,
           ActiveModifiers, ActiveOperations, SelectedSkills, LastLoadedTerrain, UnConsumedPickups,
           PreviouslySpawnedTowers, AccumulatedRewards, Score, XpScore, SecondWindUsed, SeedStates, SkillDrawCounts)
};
using IActiveRunRepository = IUniqueRepository<Guid, ActiveRun>;
using ActiveRunRepository = UniqueJsonFileRepository<Guid, ActiveRun>;

}  // namespace Talvero::Ottrel::Commons::inline Runs
