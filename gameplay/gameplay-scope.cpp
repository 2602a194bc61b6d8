#include "gameplay/gameplay-scope.h"

#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/Utilities/Fps/frame-rate.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/data/describe.h"
#include "game-commons/Runtime/Characters/character-portraits.h"
#include "game-commons/Runtime/Effects/body-effects.h"
#include "game-commons/Runtime/Parameters/parameter-controller.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "game-commons/Runtime/Stats/stat-bindings.h"
#include "gameplay/Runtime/Rewards/run-rewards.h"
#include "gameplay/announce.h"
#include "metagame/Runtime/Commons/UI/main-menu-info.h"
#include "metagame/Runtime/scene-bindings.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Gameplay {

// Systems in the order in which they act, each by its name.
static constexpr const char* systemsInOrder[] = {
    "MessageQueueConsumptionSystem",

    // the room is set up
    "RoomInitializationSystem",
    "BossPlinkoSlotInitializationSystem",
    "BossPlinkoBumperInitializationSystem",
    "DarazInitializationSystem",
    "DarazLoadingSystem",
    "RouletteRewardsSystem",
    "StoredSkillPointsSystem",
    "ExistingTowerInitializationSystem",
    "WeightedTowerReplacementSystem",
    "TowerInitializationSystem",
    "RoomStatsRecordingSystem",
    "RoomBlockReplacementSystem",
    "DynamicCameraSystem",
    "ScoreContextInitializationSystem",
    "CooldownInitializationSystem",
    "RunSkillsSystem",
    "RoomStartedNotificationSystem",
    "ModifierBlockingSystem",
    "ConsumeModifiersSystem",
    "TowerBubbleShieldInitializationSystem",

    // the player aims and throws
    "InputRouterSystem",
    "GuideLineSystem",
    "FtuePromptSystem",
    "DynamicAimLineSystem",
    "AimLineFeedbackSystem",
    "DarazFireSystem",
    "MultishotSystem",
    "DarazSlowMotionSystem",
    "DarazTransformUpdateSystem",

    // what catches things and lets them go elsewhere
    "CannonSystem",
    "PneumaticTubeSystem",
    "PortalSystem",

    // what flies, hits and lasts
    "InFlightCharacterTrackingSystem",
    "InFlightCharacterSystem",
    "ActiveGadgetSystem",
    "JetpackSystem",
    "IgnoreCasterCollisionsSystem",
    "ActiveProjectileSystem",
    "GuidedProjectilesSystem",
    "ShockwaveSystem",
    "CameraShakeSystem",
    "EarthquakeSystem",
    "ActivePushOnImpactSystem",
    "RoomWindSystem",
    "BasicProjectilesSystem",
    "InflateTargetsSystem",
    "CasterGrowthSystem",
    "GrowJointedSystem",
    "ActiveSegmentsSystem",
    "SceneObjectScalingSystem",
    "PropulsionSystem",
    "DelayedAbilityActivationSystem",

    // what leaves
    "CasterDiscardSystem",
    "CasterRemovalAnimationSystem",
    "InstaKillSystem",
    "EnemyDiscardSystem",
    "ProjectileDiscardSystem",

    // the enemies strike back
    "EnemyTurnDelaySystem",
    "EnemyTurnSystem",
    "EnemyProjectileSystem",
    "EnemyKamikazeSystem",

    // what was hurt and what broke
    "FloatingTextSystem",
    "DarazDamageSystem",
    "DarazStatusSystem",
    "BlockTrackingSystem",
    "FragmentBlockSystem",
    "RecycleFragmentsSystem",

    // the room is decided, and its end is shown
    "RoomLoseSystem",
    "RoomWinSystem",
    "HudVisibilitySystem",
    "LastThrowDrum",
    "RoomAnnouncementSystem",
    "SkillPointConsumptionSystem",
    "GameplayRewardSystem",
    "RoomWinSequenceExecutionSystem",
    "RoomResultSystem",

    // abilities, after everything that sets them off, and the ground that they cut
    "SpawnedGadgetsActivator",
    "AbilityActivationSystem",
    "AbilityDeactivationSystem",
    "AbilityExecutionSystem",
    "CharacterRangeDisplaySystem",
    "ProgressiveTerrainDestructionSystem",
    "GrowthTerrainDestructionSystem",
    "ClipDestructionSystem",

    // what goes on beside it all
    "RoomStartModifiersSystem",
    "PickupProcessingSystem",
    "PickupEmissionSystem",
    "LuckDisplaySystem",
    "TrackedVfxSystem",
    "MovingPlatformsSystem",
    "DelayedExecutionSystem",
    "GameplayAnalyticsSystem",

    // what only listens
    "CharacterCollisionMessageCollector",
    "DestructionDispatcher",
    "EnemyAbilityCaster",
    "InstaKillZoneReceiver",
    "Landings",
    "LifestealDispatcher",
    "OutOfBoundsReceiver",
    "TowerShieldEventConsumer",
    "EnemyAttention",
};

std::map<std::string, Announced::Bind>& Announced::Systems() {
  static std::map<std::string, Bind> systems;
  return systems;
}

std::map<std::string, Announced::Bind>& Announced::Services() {
  static std::map<std::string, Bind> services;
  return services;
}

std::map<std::string, Announced::Bind>& Announced::RunServices() {
  static std::map<std::string, Bind> services;
  return services;
}

std::map<std::string, Announced::BindQueue>& Announced::Queues() {
  static std::map<std::string, BindQueue> queues;
  return queues;
}

void GameplayBindings::Systems(Builder& builder, std::span<const char* const> inOrder) {
  const auto& systems = Announced::Systems();
  for (const char* name : inOrder) {
    const auto system = systems.find(name);
    if (system == systems.end()) throw std::logic_error(std::string("there is no system ") + name);
    system->second(builder);
  }
}

void GameplayBindings::Services(Builder& builder) {
  for (const auto& [name, bind] : Announced::Services()) bind(builder);
  builder.RegisterInstance(std::make_shared<RoomStats>());
  builder.Register<ParameterController>();
  RegisterJsonConfig<RewardConfigurations>(builder);
}

void ContextQueueBinder::Bind(Builder& builder, const Queues& before) {
  for (const auto& queue : before) queue->Clear();
  for (const auto& [name, bind] : Announced::Queues()) bind(builder, before);
}

void GameplayLifetimeScope::Configure(Builder& builder) {
  for (const auto& one : settings) builder.RegisterInstance(one);
  builder.RegisterInstance(playArea);
  builder.RegisterInstance(renderingStack);
  builder.RegisterInstance(inputHandler);
  builder.RegisterFactory([](Scope& scope) {
    const auto run = scope.Get<ActiveRun>();
    return std::shared_ptr<EarnedResources>(run, &run->AccumulatedRewards);
  });
  CommonGameplayBindings::Configure(builder);
  GameplayFpsBindings::Configure(builder);
  GameplayBindings::Systems(builder, systemsInOrder);
  GameplayBindings::Services(builder);
  for (const auto& [name, bind] : Announced::RunServices()) bind(builder);
  ScopedStatBindings::Configure(builder);
  VfxBindings::Configure(builder);
  UI::SceneUiBindings::Configure(builder);
  builder.Register<Metagame::Commons::GameplayMainMenuInfoProvider>();
  Metagame::SceneBindings::Configure(builder);
  builder.Register<CharacterRenderDataProvider>();
}

REGISTER(GameplayLifetimeScope)

}  // namespace Talvero::Ottrel::Gameplay
