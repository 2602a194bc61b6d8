// What analytics are told of a player's heroes, in the scene that he is in.
#pragma once

#include "commons/Runtime/Analytics/cloud-events.h"
#include "game-commons/Runtime/Characters/character-stats.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Stats/stat-provider.h"

namespace Talvero::Ottrel::Commons::inline Analytics {

// A room tells what the player brought along, without the run's skills.
struct IPlayerStatsAnalyticsProvider {
  virtual int GetStat(StatIds::Id stat) const = 0;
};
class PlayerStatsAnalyticsProvider final : public virtual Service, public IPlayerStatsAnalyticsProvider {
 public:
  int GetStat(StatIds::Id stat) const override { return stats->Get<int>(stat); }

 private:
  Needs<IStatProvider> stats;
};

class PlayerStateAnalyticsProvider final : public virtual Service {
 public:
  void FillPlayerState(EventParameters& list) const;  // balances, heroes and stats
  void FillPlayerStats(EventParameters& list) const;
  void FillCharacterStats(const ActiveRun& run, EventParameters& list) const;  // of its deck
  void FillCharacterStatsShortened(EventParameters& list) const;               // of all heroes

 private:
  Needs<IPlayerStatsAnalyticsProvider> stats;
  Needs<IAnalyticsStandardParameterProducer> standard;
  Needs<CharacterCollection> catalogue;
  Needs<PlayerCharacterRepository> characters;
};

}  // namespace Talvero::Ottrel::Commons::inline Analytics
