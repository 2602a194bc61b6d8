// Which run is to be played now: the stored one, or a new one in the player's world.
#pragma once

#include "commons/Runtime/Utilities/Numerics/random.h"
#include "game-commons/Runtime/Progress/game-progress.h"
#include "game-commons/Runtime/Runs/run-news.h"
#include "game-commons/Runtime/Stats/stat-provider.h"

namespace Talvero::Ottrel::Commons::inline Runs {

struct RunAndWorld {
  std::shared_ptr<ActiveRun> run;
  std::shared_ptr<WorldConfiguration> world;
};

struct IActiveRunProvider {
  virtual Task<RunAndWorld> GetAsync() = 0;
};

class ActiveRunProvider final : public virtual Service, public IActiveRunProvider {
 public:
  Task<RunAndWorld> GetAsync() override;

 private:
  std::shared_ptr<ActiveRun> Resume() const;  // nullptr when there is none that this version can go on with
  std::shared_ptr<ActiveRun> Begin(int worldIndex, const WorldConfiguration& world) const;

  Needs<IActiveRunRepository> runs;
  Needs<IDateTimeProvider> clock;
  Needs<IDeckBuilder> deckBuilder;
  Needs<WorldProvider> worlds;
  Needs<IStatProvider> stats;
  Needs<IGameProgressController> progress;
  Needs<News> news;
};

// The generators of a run that can be played again.
RunSeedStates CreateSeeds(RandomFactory& randomFactory, uint32_t seed);

struct RootRunBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::Commons::inline Runs
