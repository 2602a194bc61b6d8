#include "game-commons/Runtime/Progress/game-progress.h"
#include "main-menu/Runtime/Events/event-bindings.h"
#include "main-menu/Runtime/Events/gameplay-event-starter.h"

namespace Talvero::Ottrel::MainMenu {

using Events::ActiveEventContext;
using Events::DailyGameplayEventConfiguration;

// Everybody's rooms and heroes of the date, with enemies as strong as the player's own world.
class DailyGameplayEventStarter final : public GameplayEventStarter<DailyGameplayEventConfiguration> {
  GameplayEventRunPlan Plan(const ActiveEventContext& event,
                            const DailyGameplayEventConfiguration& configuration) override {
    const int worldIndex = progress->GetCurrentWorldIndex();
    ReportAs(fmt::format("DailyGameplayEventConfiguration_{}", worldIndex));
    const DateTime now = device->UtcNow();
    const std::string& id = event.Event->Id;
    return {
        .name = event.Event->Metadata.Name,
        .levelIndex = worldIndex,
        .damageScale = configuration.Scaling.DamageScale,
        .recommendedAttackPower = AttackPower(configuration, worldIndex),
        .worldSeed = Events::DailySeeds::OfWorld(id, now),
        .deckSeed = Events::DailySeeds::OfDeck(id, now),
        .health = Health(configuration.StatModifiers),
        .runObjects = {std::make_shared<Gameplay::GameplayEventInjectedRunObject>(event),
                       std::make_shared<Gameplay::GameplayEventRewards>(rewards->GetRewards(event, configuration))}};
  }

  int AttackPower(const DailyGameplayEventConfiguration& configuration, int worldIndex) const {
    if (configuration.Scaling.UsePlayerAttackPower)
      return stats->Get<int>(StatIds::ATTACK_POWER, configuration.StatModifiers);
    const auto world = worlds->GetWorld(worldIndex).Get();
    const float atItsEnd = world->recommendedAttackPowerCurve.keys.back().value;
    return int(std::nearbyint(atItsEnd * configuration.Scaling.RecommendedAttackPowerScale));
  }

  HealthContext Health(const StatModifierList& modifiers) const {
    const int least = stats->Get<int>(StatIds::START_HEALTH_OVERRIDE, modifiers);
    HealthContext health;
    health.MaxHealth = stats->Get<int>(StatIds::MAX_HEALTH, modifiers);
    health.CurrentHealth = least > 0 ? least : health.MaxHealth;
    health.Shield = stats->Get<int>(StatIds::STARTING_SHIELD, modifiers);
    return health;
  }

  Needs<SystemDateTimeProvider> device;  // everybody's date, also where a clock was ahead once
  Needs<IGameProgressController> progress;
  Needs<WorldProvider> worlds;
  Needs<Events::DailyGameplayEventRewardProvider> rewards;
};

void DailyEventBindings::Configure(Builder& builder) { builder.Register<DailyGameplayEventStarter>(); }

}  // namespace Talvero::Ottrel::MainMenu
