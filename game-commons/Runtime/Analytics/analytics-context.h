// What analytics remember of the run that is being played, over all its rooms and over a restart of the game. It is
// stored when a run begins and when a room is won.
#pragma once

#include "commons/Runtime/News/news.h"
#include "commons/Runtime/Utilities/clocks.h"
#include "engine/data/json.h"
#include "game-commons/Runtime/Terrains/terrains.h"

namespace Talvero::Ottrel::Commons::inline Analytics {

using Counts = std::map<std::string, int, std::less<>>;
using Sums = std::map<std::string, int64_t, std::less<>>;

// Where it is played. Its members are named as in the events.
struct AnalyticsLevelInfo {
  int lvl = 0;              // from 1
  std::string theme, area;  // of the ground; "main", or an event's id
  std::string rt;           // the room's type
  int rn = -1, bn = -1;     // the room, and the part of a boss's one, from 1; -1: none
  Json ForEvents() const;   // all of it
  DESCRIBE(AnalyticsLevelInfo, (), lvl, theme, area, rt, rn, bn)
};

std::string NameOfTheme(const Flags<Theme>& theme);

struct AnalyticsShot {
  std::string Hero;
  bool FromLeft = false, FiredByTap = false;
  DESCRIBE(AnalyticsShot, (), Hero, FromLeft, FiredByTap)
};
struct AnalyticsShotInfo {
  std::vector<AnalyticsShot> shots;
  int at_shots = 0, hero_switches = 0;  // aims given up, and heroes the player chose himself
  DESCRIBE(AnalyticsShotInfo, (), shots, at_shots, hero_switches)
};

struct GameplayAnalyticsContext {
  int LevelIndex = 0;
  std::string LevelCollectionName;  // "Main", or how analytics know the event
  DateTime StartTime{}, RoomStartTime{};
  int Attempts = 0;                              // at this level
  float AccumulatedFps = 0, SnapShottedFps = 0;  // frames a second; nothing measures them yet
  std::string LoseType;                          // what the run was lost to; nothing tells it yet

  Counts PickupSpawns;  // over all runs

  // of the room
  std::map<std::string, std::string> TerrainInfo;
  Counts TowersInfo, BlocksInfo, EnemiesInfo, BlocksDestroyedInfo, DamageValuesInfo;
  Sums ScoreValuesInfo;
  AnalyticsShotInfo ShotInfo;

  // of the run
  Counts RoomInfo;
  AnalyticsLevelInfo LevelInfo;
  int HighestMaxHp = 0;
  float StartAttackPower = 0, EndAttackPower = 0;             // recommended in its first and last room
  float RunAccumulatedTime = 0, RunTotalAccumulatedTime = 0;  // seconds, without pauses and with them
  int64_t RunScore = 0, RunDamageTaken = 0;
  int LastWinds = 0, Revives = 0;
  Counts HpInfo, AttackInfo;

  void Reset();         // for a new run
  void ResetForRoom();  // for its next room
  DESCRIBE(GameplayAnalyticsContext, (), LevelIndex, LevelCollectionName, StartTime, RoomStartTime, Attempts,
           AccumulatedFps, SnapShottedFps, LoseType, PickupSpawns, TerrainInfo, TowersInfo, BlocksInfo, EnemiesInfo,
           BlocksDestroyedInfo, DamageValuesInfo, ScoreValuesInfo, ShotInfo, RoomInfo, LevelInfo, HighestMaxHp,
           StartAttackPower, EndAttackPower, RunAccumulatedTime, RunTotalAccumulatedTime, RunScore, RunDamageTaken,
           LastWinds, Revives, HpInfo, AttackInfo)
};

class GameplayAnalyticsContextProvider final : public virtual Service, public IInitializable {
 public:
  void Initialize() override;
  GameplayAnalyticsContext& GetCurrent() { return current; }

  // Goes on with what is stored of this level, if anything is. The catalogue is "Main", or an event's.
  GameplayAnalyticsContext& OnGameplayStarted(int levelIndex, const std::string& catalogName);
  GameplayAnalyticsContext& OnGameplayResumed(int levelIndex, const std::string& catalogName);
  void OnRoomStarted();
  void OnGameplayEnded() { Save(); }

 private:
  void Open(int levelIndex, const std::string& catalogName);
  void Save() const;

  Needs<News> news;
  Needs<IDateTimeProvider> clock;
  GameplayAnalyticsContext current;
};

}  // namespace Talvero::Ottrel::Commons::inline Analytics
