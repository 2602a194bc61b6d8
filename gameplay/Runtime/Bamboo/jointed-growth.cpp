#include "gameplay/Runtime/Bamboo/jointed-growth.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Feedback/feedback.h"
#include "commons/names.h"
#include "engine/random.h"
#include "engine/scene/scene-scope.h"
#include "game-commons/Runtime/Effects/room-effects.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "game-commons/Runtime/Pools/deck-templates.h"
#include "game-commons/layer-constants.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Mechanics/joints.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/Physics/captors.h"
#include "gameplay/Runtime/Physics/physics-material-pool.h"
#include "gameplay/Runtime/Power/power.h"
#include "gameplay/Runtime/Rooms/room-random.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class JointedSegmentsPool final : public PoolableTemplatePool<JointedSegment> {};

class GrowJointedSystem final : public GameplaySystemBase {
 public:
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  void Build(GrowJointedContext& chain);
  void Join(JointedSegment& above, JointedSegment& below, const GrowJointed& effect);
  void Grow(GrowJointedContext& chain, float seconds);
  void Release(const GrowJointedContext& chain);

  Needs<GrowJointedCasters> growing;
  Needs<ActiveJointedSegments> grown;
  Needs<JointedSegmentsPool> pool;
  Needs<IPhysicsMaterialPool> materials;
  Needs<IFeedbackController> feedback;
};

class ActiveSegmentsSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<ActiveJointedSegments> grown;
  Needs<JointedSegmentsPool> pool;
  Needs<IPhysicsMaterialPool> materials;
  NeedsAll<IRigidbodyCaptor> captors;
};

class DeckJointedSegmentTemplateProvider final : public DeckPoolableTemplateProvider<JointedSegment> {
 protected:
  std::vector<JointedSegment*> TemplatesIn(const EffectConfigurationBase& effect) const override;
};

// Tells where a joint of its object broke.
class JointBreakTracker : public Component {
 public:
  EffectName breakVfxKey;
  void OnJointBreak(Joint& joint) override;
  DESCRIBE(JointBreakTracker, (Component), breakVfxKey)
};

class GrowJointedApplier final : public EffectApplierBase<GrowJointed> {
 protected:
  void ApplyInternal(const GrowJointed& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  GrowJointedContext ChainOf(const GrowJointed& effect, const std::string& hero) const;
  void GrowFrom(const Caster& hero, const GrowJointed& effect);
  void ConvertEnemies(const std::string& hero, const GrowJointed& effect);

  Needs<ModifierCache> modifiers;
  Needs<GrowJointedCasters> growing;
  Needs<RoomEnemyContext> enemies;
  Needs<RoomRngContext> random;
  Needs<IPowerScaleProvider> powerScale;
};

std::vector<JointedSegment*> DeckJointedSegmentTemplateProvider::TemplatesIn(
    const EffectConfigurationBase& effect) const {
  const auto* growth = dynamic_cast<const GrowJointed*>(&effect);
  if (!growth) return {};
  const auto segment = [](const auto& named) { return &Assets::Component<JointedSegment>(named.baseValue.address); };
  return {segment(growth->BaseSegmentAddress), segment(growth->SegmentVariant1Address),
          segment(growth->SegmentVariant2Address)};
}

void JointedSegment::OnReset() {
  for (const Ref<Joint>& joint : object->GetAll<Joint>()) Destroy(*joint);
  rigidbody2d->SetMaterial(nullptr);
  rigidbody2d->SetVelocity(Vec2(0));
  rigidbody2d->SetAngularVelocity(0);
}

void JointBreakTracker::OnJointBreak(Joint& joint) {
  const Vec2 place = Flat(object->ToWorld(Vec3(joint.anchor, 0)));
  MessageBus<JointBreakContext>::SendMessage({Vec3(place, -2), breakVfxKey});
}

// --- growing

void GrowJointedSystem::FixedUpdate(float fixedDeltaTime) {
  for (GrowJointedContext& chain : growing->Values()) {
    if (chain.Segments.empty()) {
      Build(chain);
    } else if (chain.CurrentGrowthSegment < chain.Count - 1) {
      Grow(chain, fixedDeltaTime);
    } else {
      Release(chain);
      growing->SafeRemove(chain);
    }
  }
}

// All segments lie in one place at first, and don't push each other.
void GrowJointedSystem::Build(GrowJointedContext& chain) {
  for (int i = 0; i < chain.Count; ++i) {
    const bool isBase = i == chain.Count - 1;
    const std::string& address =
        isBase ? chain.BaseSegmentTemplate
               : chain.SegmentTemplates[Random::Range(0, static_cast<int>(chain.SegmentTemplates.size()))];
    JointedSegment& segment = *pool->GetByAddress(address);
    segment.sortingGroup->order = chain.Count - i + 3;
    segment.object->SetPosition(chain.SpawnPosition);
    segment.object->SetRotation(chain.SpawnRotation);
    segment.object->SetLayer(LayerConstants::JointedSegmentsLayer(), true);

    Body& body = *segment.rigidbody2d;
    body.SetMaterial(materials->Get(Assets::Component<JointedSegment>(address).rigidbody2d->Material()));
    body.Material()->bounciness = chain.Bounciness;
    body.SetMass(chain.SegmentMass);
    body.SetGravityScale(chain.Effect->IgnoreGravityWhileGrowing ? 0 : 1);
    body.SetVelocity(chain.Velocity);
    if (i > 0) Join(*chain.Segments.back(), segment, *chain.Effect);
    chain.Segments.push_back(&segment);
  }
  feedback->PlayFeedback(chain.Effect->SproutFeedback);
}

void GrowJointedSystem::Join(JointedSegment& above, JointedSegment& below, const GrowJointed& effect) {
  auto& joint = above.object->Add<HingeJoint>();
  joint.connected = below.rigidbody2d;
  joint.autoAnchor = false;
  joint.breakForce = effect.JointBreakForce;
  joint.limited = true;
  joint.minAngle = -effect.AngleLimit;
  joint.maxAngle = effect.AngleLimit;
  if (!above.object->Get<JointBreakTracker>()) above.object->Add<JointBreakTracker>();
  above.object->Get<JointBreakTracker>()->breakVfxKey = effect.BreakVfx;
}

// One joint after the other opens to its full length.
void GrowJointedSystem::Grow(GrowJointedContext& chain, float seconds) {
  chain.Accumulator += seconds;
  const float part = Clamp01(chain.Accumulator / chain.Effect->TimePerSegment);
  if (const Ref<HingeJoint> joint = chain.Segments[chain.CurrentGrowthSegment]->object->Get<HingeJoint>()) {
    joint->connectedAnchor = {0, std::lerp(joint->connectedAnchor.y, chain.Effect->SegmentDistance, part)};
    joint->Refresh();
  }
  if (part < 1) return;
  feedback->PlayFeedback(chain.Effect->SegmentGrowthFeedback);
  ++chain.CurrentGrowthSegment;
  chain.Accumulator = 0;
}

void GrowJointedSystem::Release(const GrowJointedContext& chain) {
  for (const Ref<JointedSegment>& segment : chain.Segments) {
    segment->object->SetLayer(LayerConstants::CharactersLayer(), true);
    segment->rigidbody2d->SetGravityScale(1);
    segment->rigidbody2d->Push(segment->object->Up() * chain.SpringForce, Force::Impulse);
    grown->Create({.Segment = segment, .Lifetime = chain.Lifetime});
  }
}

void ActiveSegmentsSystem::Update(float deltaTime) {
  for (ActiveJointedSegment& segment : grown->Values()) {
    segment.Lifetime -= deltaTime;
    if (segment.Lifetime > 0 || IsHeld(captors, segment.Segment->rigidbody2d)) continue;
    materials->TakeFrom(*segment.Segment->rigidbody2d);
    pool->Discard(segment.Segment);
    grown->SafeRemove(segment);
  }
}

// --- sprouting

GrowJointedContext GrowJointedApplier::ChainOf(const GrowJointed& effect, const std::string& hero) const {
  return {.Effect = &effect,
          .BaseSegmentTemplate = parameters->Get(hero, effect.BaseSegmentAddress).address,
          .SegmentTemplates = {parameters->Get(hero, effect.SegmentVariant1Address).address,
                               parameters->Get(hero, effect.SegmentVariant2Address).address},
          .Lifetime = parameters->Get(hero, effect.Lifetime),
          .SpringForce = parameters->Get(hero, effect.Spring),
          .Bounciness = parameters->Get(hero, effect.Bounciness),
          .SegmentMass = parameters->Get(hero, effect.Mass) * powerScale->Get()};
}

void GrowJointedApplier::ApplyInternal(const GrowJointed& effect, AbilityExecutionContext& ability,
                                       AbilityLifecycle phase) {
  const Ref<Caster>& caster = ability.AbilityCastingContext.Caster;
  if (phase != AbilityLifecycle::Activation || !caster) return;
  GrowFrom(*caster, effect);
  ConvertEnemies(caster->id, effect);
}

void GrowJointedApplier::GrowFrom(const Caster& hero, const GrowJointed& effect) {
  const float range = parameters->Get(hero.id, effect.Range) * modifiers->GetFloatMultiplierValue<BoostAbilityRange>();
  GrowJointedContext chain = ChainOf(effect, hero.id);
  chain.Count = static_cast<int>(range / effect.SegmentDistance);
  chain.SpawnPosition = hero.object->Position();
  chain.SpawnRotation = parameters->Get(hero.id, effect.GrowOriented) ? hero.object->Rotation() : 0;
  if (effect.InheritParentVelocity) chain.Velocity = hero.characterRigidbody->Velocity();
  if (chain.Count > 0) growing->Create(chain);
}

// Some enemies turn into bamboo as well. A boss is worth a fight.
void GrowJointedApplier::ConvertEnemies(const std::string& hero, const GrowJointed& effect) {
  std::vector<std::pair<int, Ref<Enemy>>> living;
  for (const Ref<Enemy>& enemy : enemies->Enemies)
    if (enemy && !enemy->IsDead() && enemy->type != EnemyType::Boss)
      living.emplace_back(random->UnseededRng->Next(0, 100), enemy);
  std::ranges::stable_sort(living, [](const auto& a, const auto& b) { return a.first < b.first; });
  living.resize(std::min(living.size(), static_cast<size_t>(parameters->Get(hero, effect.ConvertEnemies))));
  for (const auto& [lot, enemy] : living) {
    GrowJointedContext sprout = ChainOf(effect, hero);
    sprout.Count = static_cast<int>(static_cast<float>(effect.EnemyRange) / effect.SegmentDistance);
    sprout.SpawnPosition = enemy->object->Position();
    sprout.Lifetime = effect.EnemyLifetime;
    sprout.Bounciness = effect.EnemyBounciness;
    enemy->InstaKill();
    if (sprout.Count > 0) growing->Create(sprout);
  }
}

REGISTER(JointedSegment)
REGISTER(JointBreakTracker)

ROOM_SYSTEMS(GrowJointedSystem, ActiveSegmentsSystem)
ROOM_SERVICES(DeckJointedSegmentTemplateProvider, JointedSegmentsPool, GrowJointedApplier)
ROOM_QUEUE(ActiveJointedSegments, 15)
ROOM_QUEUE(GrowJointedCasters, 2)

}  // namespace Talvero::Ottrel::Gameplay
