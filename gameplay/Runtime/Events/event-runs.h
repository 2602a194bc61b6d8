// Runs that belong to an event: their rooms, and the event's own data, which each of those rooms gets.
#pragma once

#include "game-commons/Runtime/Events/event-play.h"
#include "game-commons/Runtime/Events/gameplay-events.h"
#include "gameplay/Runtime/Mechanics/mechanic-configurations.h"

namespace Talvero::Ottrel::Gameplay {

// The rooms of an event's run and how strong they are.
class GameplayEventRunConfiguration : public Settings, public IGameplayEventRunConfiguration {
 public:
  std::vector<std::shared_ptr<IRoomConfiguration>> rooms;
  WorldPoolWeights poolWeights;
  std::vector<StatAdjustmentCurve> statAdjustmentCurves;
  SkillPool destructionSkillPool = SkillPool::Xp, starterSkillPool = SkillPool::Starter;
  int starterSkillPoints = 0;
  std::vector<AssetReference<SceneObject>> backgrounds;
  std::vector<std::shared_ptr<IMechanicConfigurationCollection>> mechanicCollections;
  std::vector<EnemyDamageCurve> enemyDamage;  // by world, or by stage
  Commons::ReviveConfiguration reviveConfiguration;

  std::vector<EnemyDamage> EnemyDamageAt(int index, float scale = 1) const;
  std::shared_ptr<WorldConfiguration> AsWorld(std::string displayName, int recommendedAttackPower) const;
  const std::vector<std::shared_ptr<IMechanicConfigurationCollection>>& MechanicCollections() const override {
    return mechanicCollections;
  }
  DESCRIBE(GameplayEventRunConfiguration, (), rooms, poolWeights, statAdjustmentCurves, destructionSkillPool,
           starterSkillPool, starterSkillPoints, backgrounds, mechanicCollections, enemyDamage, reviveConfiguration)
};

// The event that is played.
struct GameplayEventInjectedRunObject final : IInjectedRunObject {
  Events::ActiveEventContext EventContext;
  explicit GameplayEventInjectedRunObject(Events::ActiveEventContext event) : EventContext(std::move(event)) {}
};

// What was paid for it. It is given back when a room can't be loaded.
struct GameplayEventEntry final : IInjectedRunObject {
  std::shared_ptr<Events::UnplayedEntry> Paid;
  explicit GameplayEventEntry(std::shared_ptr<Events::UnplayedEntry> paid) : Paid(std::move(paid)) {}
};

// What the player gets for winning it.
struct GameplayEventRewards final : IInjectedRunObject {
  Events::EventRewards Rewards;
  explicit GameplayEventRewards(Events::EventRewards rewards) : Rewards(std::move(rewards)) {}
};

// Zovez Iduza goes from stage to stage, one for each run that is won.
struct DeathAlleyInjectedRunObject final : IInjectedRunObject {
  Events::ActiveEventContext DeathAlleyEventContext;
  explicit DeathAlleyInjectedRunObject(Events::ActiveEventContext event) : DeathAlleyEventContext(std::move(event)) {}
};

}  // namespace Talvero::Ottrel::Gameplay
