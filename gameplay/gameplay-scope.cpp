#include "gameplay/gameplay-scope.h"

#include "engine/describe.h"
#include "game-commons/Runtime/Parameters/parameter-controller.h"
#include "game-commons/Runtime/Stats/stat-bindings.h"
#include "gameplay/Runtime/Bamboo/jointed-growth.h"
#include "gameplay/Runtime/Blocks/block-destruction.h"
#include "gameplay/Runtime/Camera/camera.h"
#include "gameplay/Runtime/Daraz/firing.h"
#include "gameplay/Runtime/Daraz/trajectory-preview.h"
#include "gameplay/Runtime/Effects/body-appliers.h"
#include "gameplay/Runtime/Effects/launcher-appliers.h"
#include "gameplay/Runtime/Effects/room-appliers.h"
#include "gameplay/Runtime/Effects/spawning-appliers.h"
#include "gameplay/Runtime/Effects/target-appliers.h"
#include "gameplay/Runtime/Explosions/explosion-appliers.h"
#include "gameplay/Runtime/Gadgets/gadgets.h"
#include "gameplay/Runtime/Health/daraz-damage.h"
#include "gameplay/Runtime/Health/slow-motion.h"
#include "gameplay/Runtime/Impacts/impact-appliers.h"
#include "gameplay/Runtime/Inflation/inflation.h"
#include "gameplay/Runtime/Mechanics/block-replacement.h"
#include "gameplay/Runtime/Mechanics/launcher.h"
#include "gameplay/Runtime/Mechanics/mechanic-configurations.h"
#include "gameplay/Runtime/Mechanics/mechanic-vfx.h"
#include "gameplay/Runtime/Mechanics/moving-platforms.h"
#include "gameplay/Runtime/Mechanics/pneumatic-tubes.h"
#include "gameplay/Runtime/Mechanics/portals.h"
#include "gameplay/Runtime/Mechanics/props.h"
#include "gameplay/Runtime/Mechanics/room-wind.h"
#include "gameplay/Runtime/Messages/message-queue.h"
#include "gameplay/Runtime/Modifiers/explosive-modifiers.h"
#include "gameplay/Runtime/Modifiers/modifier-consumer.h"
#include "gameplay/Runtime/Physics/kill-zones.h"
#include "gameplay/Runtime/Pickups/room-pickups.h"
#include "gameplay/Runtime/Propulsion/propulsion.h"
#include "gameplay/Runtime/Turns/turn-evaluator.h"
#include "gameplay/Runtime/Vfx/heavy-hits.h"

namespace Talvero::Ottrel::Gameplay {

// --- systems, in the order in which they act

void GameplayBindings::Systems(Builder& builder) {
  static constexpr void (*systems[])(Builder & builder) = {
      BindGameplaySystem<MessageQueueConsumptionSystem>,

      // the room is set up
      BindGameplaySystem<DarazInitializationSystem>,
      BindGameplaySystem<DarazLoadingSystem>,
      BindGameplaySystem<RoomBlockReplacementSystem>,
      BindGameplaySystem<DynamicCameraSystem>,
      BindGameplaySystem<CooldownInitializationSystem>,

      // the player aims and throws
      BindGameplaySystem<InputRoutingSystem>,
      BindGameplaySystem<DynamicAimLineSystem>,
      BindGameplaySystem<AimLineFeedbackSystem>,
      BindGameplaySystem<DarazFireSystem>,
      BindGameplaySystem<MultishotSystem>,
      BindGameplaySystem<DarazSlowMotionSystem>,
      BindGameplaySystem<DarazTransformUpdateSystem>,

      // what catches things and lets them go elsewhere
      BindGameplaySystem<LauncherSystem>,
      BindGameplaySystem<PneumaticTubeSystem>,
      BindGameplaySystem<PortalSystem>,

      // what flies, hits and lasts
      BindGameplaySystem<InFlightCharacterTrackingSystem>,
      BindGameplaySystem<InFlightCharacterSystem>,
      BindGameplaySystem<ActiveGadgetSystem>,
      BindGameplaySystem<IgnoreCasterCollisionsSystem>,
      BindGameplaySystem<ActiveProjectileSystem>,
      BindGameplaySystem<GuidedProjectilesSystem>,
      BindGameplaySystem<ShockwaveSystem>,
      BindGameplaySystem<CameraShakeSystem>,
      BindGameplaySystem<EarthquakeSystem>,
      BindGameplaySystem<ActivePushOnImpactSystem>,
      BindGameplaySystem<RoomWindSystem>,
      BindGameplaySystem<BasicProjectilesSystem>,
      BindGameplaySystem<InflateTargetsSystem>,
      BindGameplaySystem<CasterGrowthSystem>,
      BindGameplaySystem<GrowJointedSystem>,
      BindGameplaySystem<ActiveSegmentsSystem>,
      BindGameplaySystem<SceneObjectScalingSystem>,
      BindGameplaySystem<PropulsionSystem>,
      BindGameplaySystem<DelayedAbilityActivationSystem>,

      // what leaves
      BindGameplaySystem<CasterDiscardSystem>,
      BindGameplaySystem<CasterRemovalAnimationSystem>,
      BindGameplaySystem<InstaKillSystem>,
      BindGameplaySystem<ProjectileDiscardSystem>,
      BindGameplaySystem<FloatingTextSystem>,
      BindGameplaySystem<DarazDamageSystem>,
      BindGameplaySystem<DarazStatusSystem>,
      BindGameplaySystem<BlockTrackingSystem>,
      BindGameplaySystem<FragmentBlockSystem>,
      BindGameplaySystem<RecycleFragmentsSystem>,

      // abilities, after everything that sets them off, and the ground that they cut
      BindGameplaySystem<AbilityActivationSystem>,
      BindGameplaySystem<AbilityDeactivationSystem>,
      BindGameplaySystem<AbilityExecutionSystem>,
      BindGameplaySystem<CharacterRangeDisplaySystem>,
      BindGameplaySystem<ProgressiveTerrainDestructionSystem>,
      BindGameplaySystem<GrowthTerrainDestructionSystem>,
      BindGameplaySystem<ClipDestructionSystem>,

      BindGameplaySystem<PickupProcessingSystem>,
      BindGameplaySystem<LuckDisplaySystem>,
      BindGameplaySystem<TrackedVfxSystem>,
      BindGameplaySystem<MovingPlatformsSystem>,
      BindGameplaySystem<DelayedExecutionSystem>,
  };
  for (const auto bind : systems) bind(builder);
}

// --- queues, each with room for as many contexts as are likely at once

using Queues = ContextQueueBinder::Queues;

template <class TQueue, int size>
static void BindQueue(Builder& builder, const Queues& before) {
  for (const auto& queue : before)
    if (auto same = std::dynamic_pointer_cast<TQueue>(queue)) return void(builder.RegisterInstance(std::move(same)));
  builder.RegisterInstance(std::make_shared<TQueue>(size));
}

void ContextQueueBinder::Bind(Builder& builder, const Queues& before) {
  static constexpr void (*queues[])(Builder & builder, const Queues& before) = {
      BindQueue<DelayedExecutionQueue, 10>,
      BindQueue<AbilityVfxQueue, 12>,
      BindQueue<TrackedVfxQueue, 5>,
      BindQueue<FloatingTextRequests, 32>,
      BindQueue<MultishotQueue, 2>,
      BindQueue<DarazDamageQueue, 32>,
      BindQueue<DarazLoadingQueue, 2>,
      BindQueue<DarazShootQueue, 2>,
      BindQueue<ActiveProjectilesQueue, 16>,
      BindQueue<GuidedProjectiles, 10>,
      BindQueue<GuidedProjectileSpawns, 10>,
      BindQueue<ProjectileCollisionQueue, 32>,
      BindQueue<ProjectileDiscardQueue, 16>,
      BindQueue<PortalCaptures, 5>,
      BindQueue<PickupFlights, 4>,
      BindQueue<GravityScaleContexts, 5>,
      BindQueue<IgnoreCasterCollisions, 5>,
      BindQueue<IgnoreProjectileCollisions, 5>,
      BindQueue<PropulsionBodies, 4>,
      BindQueue<SlowMotionQueue, 2>,
      BindQueue<AbilityDeactivationQueue, 4>,
      BindQueue<AbilityExecutionQueue, 12>,
      BindQueue<ActiveEarthquakes, 2>,
      BindQueue<ActivePushesOnImpact, 2>,
      BindQueue<ActiveJointedSegments, 15>,
      BindQueue<ActiveLauncherQueue, 8>,
      BindQueue<ActiveScreenShakes, 2>,
      BindQueue<ActiveShockwaveQueue, 8>,
      BindQueue<BasicProjectiles, 15>,
      BindQueue<CasterScaling, 2>,
      BindQueue<InflatableTargets, 15>,
      BindQueue<InstaKillQueue, 5>,
      BindQueue<TemporaryJoints, 15>,
      BindQueue<SceneObjectScaling, 2>,
      BindQueue<GrowJointedCasters, 2>,
      BindQueue<PneumaticTubeQueue, 8>,
      BindQueue<LuckDisplayQueue, 4>,
      BindQueue<ActiveGadgetsQueue, 32>,
      BindQueue<EnemyTurnQueue, 4>,
      BindQueue<ClipDestructionQueue, 6>,
      BindQueue<GrowthClips, 4>,
      BindQueue<ProgressiveDestructionQueue, 4>,
      BindQueue<CasterCollisionQueue, 32>,
      BindQueue<CasterDiscardQueue, 6>,
      BindQueue<CasterRemovalAnimationQueue, 5>,
      BindQueue<DelayedAbilityTriggerQueue, 4>,
      BindQueue<DisplayedRangeIndicators, 2>,
      BindQueue<GrowingCasters, 6>,
      BindQueue<InFlightCharacterQueue, 4>,
      BindQueue<DeadFragments, 32>,
      BindQueue<AbilityActivationQueue, 12>,
      BindQueue<AbilitySpawns, 6>,
  };
  for (const auto& queue : before) queue->Clear();
  for (const auto bind : queues) bind(builder, before);
}

// --- services

template <class... TContext>
static void BindContexts(Builder& builder) {
  (builder.RegisterInstance(std::make_shared<TContext>()), ...);
}

template <class... TService>
static void Bind(Builder& builder) {
  (builder.Register<TService>(), ...);
}

void GameplayBindings::Services(Builder& builder) {
  // the room, as it stands
  BindContexts<DarazContext, ActiveAimContext, RoomContext, RoomStats, RoomEnemyContext, RoomBlockContext,
               GameplayTerrainContext, CameraShakeContext, HudVisibilityContext, SecondWindContext>(builder);
  // the launcher
  Bind<DarazHealing, DarazHealOnEventListener, SlowMotionThrowListener, DarazCharacterLoader, AimController, AimChecker,
       DarazShootController>(builder);
  // heroes
  Bind<CharacterPool, CharacterProperties, CharacterCollisionMessageCollector, CooldownThrowEventListener,
       CharacterActivationEventListener, TurnEvaluator, ParameterController>(builder);
  // what they bring into the room
  Bind<DeckProjectileTemplateProvider, ProjectilePool, DeckGadgetTemplateProvider, GadgetPool,
       DeckJointedSegmentTemplateProvider, JointedSegmentsPool>(builder);
  // blocks and ground
  Bind<FragmentPools, DestructionDispatcher, BlockMaterialSwapper, BlockExplosionExecutor, BlockFireworksExecutor,
       PolygonClipper, ClipDestructionHitDetector, DestructionController>(builder);
  // damage
  Bind<PowerScaleProvider, DamageApplier, OutOfBoundsReceiver, InstaKillZoneReceiver, LuckEvaluator,
       WorldStatModifierProvider, ModifierCache, ExplosionExecutor, AbilityTargets>(builder);
  Bind<ModifierConsumer, ExplosionShockwaveListener, ExplosionOnImpactExecutor>(builder);
  Bind<CameraFocusSwitcher, HeavyHits, NoGuideLine, NoForcedCharacters, SilentGameplayAnalytics>(builder);
  // what else stands in the room
  Bind<MechanicVfxListener, MechanicConfigurationProvider, FoundResources>(builder);
  // pickups, and what is told of luck and health
  Bind<PickupSpawner, FloatingTextPool>(builder);

  // what abilities can do
  Bind<EffectApplierProvider, PlayVfxApplier, PlayRadialVfxApplier, PlayFeedbackApplier, ExplosionEffectApplier,
       InstantClipDestructionApplier, ProgressiveDestructionApplier, RemoveCasterApplier, SetGravityMultiplierApplier,
       MultiplyScaleApplier, GrowApplier, GrowthClipApplier, CheckOverlapApplier, AddPropulsionApplier,
       SpawnProjectilesApplier, SpawnGadgetsApplier, AttachSpawnedApplier, SpawnObjectApplier, DuplicateAbilityApplier,
       GrowJointedApplier, MarkTargetsApplier, AttachSpringToTargetsApplier, InflateTargetsApplier,
       InflateTargetsWithProjectilesApplier>(builder);
  Bind<PlayVfxGraphApplier, EarthquakeEffectApplier, ScreenShakeOnActivateApplier, SwapBlockMaterialsApplier,
       EarthquakeOnImpactApplier, PushOnImpactApplier, ScreenShakeOnImpactApplier, VfxOnImpactApplier>(builder);
  Bind<CasterApplier<ApplyForce>, CasterApplier<AddTorque>, CasterApplier<SetSpeed>, CasterApplier<SetRelativeSpeed>,
       CasterApplier<SetVelocity>, CasterApplier<SetFacing>, CasterApplier<FreezeRotation>,
       CasterApplier<BecomeKinematic>, CasterApplier<BecomeStatic>, CasterApplier<BecomeTrigger>,
       CasterApplier<BypassObstacles>, CasterApplier<MultiplyMass>, CasterApplier<SetScale>,
       CasterApplier<ResetCharacterCollision>, CasterApplier<SetAnimatorPostActivation>, CasterApplier<DisableCaster>>(
      builder);
  Bind<WaveApplier<SpawnInRadius>, WaveApplier<SpawnImpulse>, WaveApplier<SpawnSpeed>,
       WaveApplier<SpawnRetainCasterVelocity>>(builder);
  Bind<LauncherApplier<Heal>, LauncherApplier<Shield>, LauncherApplier<Revive>>(builder);
  Bind<TargetApplier<PullTargets>, TargetApplier<MakeTargetsKinematic>, TargetApplier<SetTargetsGravityScale>,
       TargetApplier<SetTargetsSpeedCurve>>(builder);
}

// --- the scope

void GameplayLifetimeScope::Configure(Builder& builder) {
  Time::SetScale(1);
  for (const auto& one : settings) builder.RegisterInstance(one);
  builder.RegisterInstance(playArea);
  builder.RegisterInstance(renderingStack);
  builder.RegisterInstance(inputHandler);
  CommonGameplayBindings::Configure(builder);
  GameplayBindings::Systems(builder);
  GameplayBindings::Services(builder);
  ScopedStatBindings::Configure(builder);
  VfxBindings::Configure(builder);
}

void GameplayLifetimeScope::OnDestroyed() {
  SceneScope::OnDestroyed();
  Time::SetScale(1);
}

REGISTER(GameplayLifetimeScope)

}  // namespace Talvero::Ottrel::Gameplay
