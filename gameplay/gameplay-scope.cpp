#include "gameplay/gameplay-scope.h"

#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/Utilities/Fps/frame-rate.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/data/describe.h"
#include "engine/lists.h"
#include "game-commons/Runtime/Characters/character-portraits.h"
#include "game-commons/Runtime/Effects/body-effects.h"
#include "game-commons/Runtime/Parameters/parameter-controller.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "game-commons/Runtime/Stats/stat-bindings.h"
#include "gameplay/Runtime/Analytics/room-events.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Pickups/room-pickups.h"
#include "gameplay/Runtime/Rewards/earned-resources.h"
#include "gameplay/Runtime/Rewards/room-rewards.h"
#include "gameplay/announce.h"
#include "metagame/Runtime/Commons/UI/main-menu-info.h"
#include "metagame/Runtime/scene-bindings.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Gameplay {

static const SystemList roomSystems{
    "MessageQueueConsumptionSystem",

    // the room is set up
    "RoomInitializationSystem",
    "BossPlinkoSlotInitializationSystem",
    "BossPlinkoBumperInitializationSystem",
    "DarazInitializationSystem",
    "DarazLoadingSystem",
    "RouletteRewardsSystem",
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
    "Bosslets",
    "DelayedExecutionSystem",
    "RoomDrawingSystem",

    // what only listens
    "AnchoredJointBreakListener",
    "CameraFocusSwitcher",
    "CharacterCollisionMessageCollector",
    "EnemyAbilityCaster",
    "InstaKillZoneReceiver",
    "Landings",
    "LifestealDispatcher",
    "OutOfBoundsReceiver",
    "TowerShieldEventConsumer",
    "EnemyAttention",
    "GameplayAnalyticsSystem",

    // what takes away the blocks that all others have heard of
    "DestructionDispatcher",
};

// When several services of a room hear of the same, these hear it in this order. Scenes without a run have none of
// them.
static constexpr const char* listenersInOrder[] = {
    // of a throw, a switch of heroes, a turn
    "ReportThrows",
    "HideHudOnThrow",
    "EnemyTurnEventListener",
    "DarazHealOnEventListener",
    "CooldownThrowEventListener",
    "StunEnemiesOnEventListener",
    "CharacterActivationEventListener",

    // of a hero's hits
    "ExplosionOnImpactExecutor",
    "HeavyHits",

    // of a won room
    "RoomFtueFlagsHandler",
    "RoomResultFtueEventsHandler",

    // of an enemy that charges
    "EnemyVelocityFireRequirement",
    "EnemyStunFireRequirement",

    // of an enemy that throws himself at the launcher
    "AttackLesson",
    "JetpackKamikazeListener",

    // of a run's rewards
    "MainRunTypeRewardHandler",
    "GameplayEventRunRewardHandler",
    "DeathAlleyRunRewardsListener",
    "QuestRunCompletionListener",

    // of a modifier that was picked
    "InstaKillEnemiesConsumer",
    "InstaKillBalloonsConsumer",

    // of a request for stat modifiers, which apply in this order
    "RoomStatProvider",
    "WorldStatModifierProvider",
    "SkillStatModifierProvider",

    // of a body that leaves: the first pool that knows it takes it back
    "GadgetPool",
    "CharacterPool",
    "ProjectilePool",
    "JointedSegmentsPool",
    "TerrainCutoutPool",
    "CharacterVisualsPool",
};

std::map<std::string, Announced::Bind>& Announced::Systems() {
  static std::map<std::string, Bind> systems;
  return systems;
}

std::map<std::string, Announced::Bind>& Announced::Services() {
  static std::map<std::string, Bind> services;
  return services;
}

std::map<std::string, Announced::BindQueue>& Announced::Queues() {
  static std::map<std::string, BindQueue> queues;
  return queues;
}

static std::vector<const SystemList*>& SystemLists() {
  static std::vector<const SystemList*> all;
  return all;
}

SystemList::SystemList(std::initializer_list<const char*> names) : names(names) { SystemLists().push_back(this); }

static void CheckThatAllAreListed() {
  for (const auto& [name, bind] : Announced::Systems())
    if (std::ranges::none_of(SystemLists(), [&](auto* list) { return list->Has(name); }))
      throw std::logic_error(name + " is announced, but would never act: no scene lists it");
}

static Registration& BindNamed(Builder& builder, const std::map<std::string, Announced::Bind>& all, const char* name) {
  const auto found = all.find(name);
  if (found == all.end()) throw std::logic_error(std::string("nothing is announced as ") + name);
  return found->second(builder);
}

void GameplayBindings::Systems(Builder& builder, const SystemList& inOrder) {
  CheckThatAllAreListed();
  CommonGameplayBindings::Configure(builder);
  for (const char* name : inOrder.names) BindNamed(builder, Announced::Systems(), name);
}

// Each kind of effect and of pickup has one service of its own, so their order doesn't matter.
static bool HasItsOwnKind(const Registration& service) {
  return std::ranges::any_of(
      service.foundBy, [](auto* type) { return *type == typeid(IEffectApplier) || *type == typeid(IPickupProcessor); });
}

void GameplayBindings::Listeners(Builder& builder) {
  for (const char* name : listenersInOrder) BindNamed(builder, Announced::Services(), name);
}

void GameplayBindings::Services(Builder& builder) {
  for (const auto& [name, bind] : Announced::Services()) {
    if (IsIn(name, listenersInOrder)) continue;
    Registration& service = bind(builder);
    if (!HasItsOwnKind(service)) service.InNoOrder();
  }
  builder.RegisterInstance(std::make_shared<RoomStats>());
  builder.Register<ParameterController>();
  RegisterJsonConfig<RewardConfigurations>(builder);
  ScopedStatBindings::Configure(builder);
  VfxBindings::Configure(builder);
  SceneUiBindings::Configure(builder);
  SceneBindings::Configure(builder);
  builder.Register<GameplayMainMenuInfoProvider>();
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
  GameplayFpsBindings::Configure(builder);
  GameplayBindings::Systems(builder, roomSystems);
  GameplayAnalyticsBindings::Configure(builder);
  GameplayBindings::Listeners(builder);
  GameplayBindings::Services(builder);
  builder.Register<CharacterRenderDataProvider>();
}

REGISTER(GameplayLifetimeScope)

}  // namespace Talvero::Ottrel::Gameplay
