// What a run breaks fills tiers, one after the other. Each full one brings a skill point.
#pragma once

#include "engine/data/assets.h"
#include "engine/task.h"
#include "game-commons/Runtime/Rooms/room-configuration.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"
#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/Runtime/Score/room-score.h"
#include "gameplay/Runtime/Skills/skill-points.h"

namespace Talvero::Ottrel::Gameplay {

class XpScoreSettings : public Settings {
 public:
  std::vector<int64_t> baseXpLevels;  // where each tier ends, in recommended attack powers; rising
  DESCRIBE(XpScoreSettings, (), baseXpLevels)
};

struct XpTier {
  int Index = -1;                    // from 0; -1: all are full
  int64_t Progress = 0, Target = 0;  // within this tier
  int64_t Missing() const { return Target - Progress; }
};

class XpTierEvaluator final : public virtual Service {
 public:
  XpTier GetTierInfo(int64_t collectedScore) const;

 private:
  Needs<RoomScoreContext> score;
  Needs<XpScoreSettings> settings;
};

class RoomBarPresenter;

// Adds the score of a room that was won to the run's tier, or to the way to its boss.
class RoomScoreCollector final : public virtual Service {
 public:
  bool EmptiesBar() const;  // the room's score is enough for the next skill, or the last that the boss needs
  void Settle();            // what of the score counts for the run; again when more has come
  std::vector<SkillPool> SkillsToCome() const;  // from the settled score, and from the room itself
  Task<> Collect();                             // done when the player has seen it, and spent what the score brought

 private:
  XpTier Tier() const { return tiers->GetTierInfo(run->XpScore); }
  float BossProgress() const;
  bool FillsTier() const;
  Task<> LevelUp(int tier);

  Needs<RoomScoreContext> score;
  Needs<RoomContext> room;
  Needs<IRoomConfiguration> configuration;
  Needs<ActiveRun> run;
  Needs<RoomStats> stats;
  Needs<WorldConfiguration> world;
  Needs<XpTierEvaluator> tiers;
  Needs<SkillPointConsumes> points;
  Lazy<RoomBarPresenter> bar;
};

}  // namespace Talvero::Ottrel::Gameplay
