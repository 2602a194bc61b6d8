// What abilities let the player see and hear.
#include "commons/Runtime/Feedback/feedback.h"
#include "engine/data/describe.h"
#include "engine/drawing/particles.h"
#include "game-commons/Runtime/Effects/room-effects.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Turns/delayed-execution.h"
#include "gameplay/Runtime/Vfx/radial-vfx.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// Ties a shown effect to the ability that asked for it. Serial and effect together make the key,
// since one ability may have several such effects.
struct EffectVfxContext {
  int ExecutionContext = 0;         // the ability's serial
  // Used only to compare addresses, so it has to be the very object from the ability's list and
  // not a copy.
  const PlayVfx* Effect = nullptr;  // that shows it
  Ref<PoolableVfx> Vfx;
};

using AbilityVfxQueue = ReferenceContextCollectionBase<EffectVfxContext>;

template <class TPlayVfx>
class SpawnVfxApplier : public EffectApplierBase<TPlayVfx> {
 protected:
  void ApplyInternal(const TPlayVfx& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;
  // Called once the vfx is placed and recorded, for subclasses to adjust it.
  virtual void OnVfxSpawned(const TPlayVfx& effect, PoolableVfx& vfx, const AbilityExecutionContext& ability) {}

 private:
  void Show(const TPlayVfx& effect, AbilityExecutionContext& ability);
  void Remove(int ability, const TPlayVfx& effect);

  Needs<VfxPoolManager> vfxPools;
  Needs<AbilityVfxQueue> shown;
  Needs<DelayedExecutionQueue> delayed;
};

class PlayVfxApplier final : public SpawnVfxApplier<PlayVfx> {};

// One as large as a radius.
class PlayRadialVfxApplier final : public SpawnVfxApplier<PlayRadialVfx> {
 protected:
  void OnVfxSpawned(const PlayRadialVfx& effect, PoolableVfx& vfx, const AbilityExecutionContext& ability) override;
};

// One whose particles are told some of their numbers, by the names of their fields.
class PlayScaleableVfxGraphApplier final : public EffectApplierBase<PlayVfxGraph> {
 protected:
  void ApplyInternal(const PlayVfxGraph& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  Needs<VfxPoolManager> vfxPools;
  Needs<DelayedExecutionQueue> delayed;
};

class PlayFeedbackApplier final : public EffectApplierBase<PlayFeedback> {
 protected:
  void ApplyInternal(const PlayFeedback& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override {
    // Plays on each call that the base class passes on, whatever the phase.
    feedback->PlayFeedback(effect.FeedbackKey);
  }

 private:
  Needs<IFeedbackController> feedback;
};

template <class TPlayVfx>
void SpawnVfxApplier<TPlayVfx>::ApplyInternal(const TPlayVfx& effect, AbilityExecutionContext& ability,
                                              AbilityLifecycle phase) {
  if (phase == AbilityLifecycle::Activation) Show(effect, ability);
  // Without removeOnDeactivate, the end of the ability leaves the vfx alone; Show may then have
  // set a delay for it.
  if (phase == AbilityLifecycle::End && effect.removeOnDeactivate) Remove(ability.Serial, effect);
}

template <class TPlayVfx>
void SpawnVfxApplier<TPlayVfx>::Show(const TPlayVfx& effect, AbilityExecutionContext& ability) {
  const Ref<PoolableVfx> vfx =
      vfxPools->Show(effect.vfxKey, Vec3(ability.ActivationPosition + effect.relativePosition, 0));
  if (!vfx) return;
  // Only a vfx that goes away with the ability follows the caster. One that may outlast it stays
  // in the world where it was shown.
  if (effect.removeOnDeactivate && !effect.spawnInWorldSpace && ability.AbilityCastingContext.Caster) {
    SceneObject& object = *vfx->object;
    object.SetParent(ability.AbilityCastingContext.Caster->object, Keep::Local);
    // Now counted from the caster, in place of the world position given to Show. The effect's
    // localScale, too, is applied only to a vfx attached like this.
    object.SetLocalPosition(Vec3(effect.relativePosition, 0));
    object.SetLocalEulerAngles(Vec3(0));
    object.SetLocalScale(Vec3(effect.localScale, 1));
  }
  shown->RemoveAll([](const EffectVfxContext& old) { return !old.Vfx; });  // over before their abilities
  shown->Create({.ExecutionContext = ability.Serial, .Effect = &effect, .Vfx = vfx});
  OnVfxSpawned(effect, *vfx, ability);
  // The action may run after the ability is over, so it takes the serial by value and holds on to
  // the effect list, which keeps the captured reference to the effect valid. With a delay of zero
  // or less, nothing is queued for removal here.
  if (!effect.removeOnDeactivate && effect.removeAfterDelay > 0)
    delayed->Create(
        {.Delay = effect.removeAfterDelay,
         .Action = [this, serial = ability.Serial, effects = ability.Effects, &effect] { Remove(serial, effect); }});
}

template <class TPlayVfx>
void SpawnVfxApplier<TPlayVfx>::Remove(int ability, const TPlayVfx& effect) {
  EffectVfxContext* context = shown->FirstOrDefault([&](const EffectVfxContext& candidate) {
    return candidate.ExecutionContext == ability && candidate.Effect == &effect;
  });
  // The record may have been cleared already, because its vfx was over by itself.
  if (!context) return;
  // Goes back to the pool before the record is removed, since the reference is read from that
  // record.
  vfxPools->Return(context->Vfx);
  shown->Remove(*context);
}

void PlayRadialVfxApplier::OnVfxSpawned(const PlayRadialVfx& effect, PoolableVfx& vfx,
                                        const AbilityExecutionContext& ability) {
  auto* radial = dynamic_cast<IRadialVfx*>(&vfx);
  // A vfx that can't take a radius is still shown, just in its own size.
  if (!radial) return;
  radial->SetRadius(parameters->Get(ability.AbilityCastingContext.Id(), effect.Radius));
  radial->SetIntensity(1);
}

// Finds the field by its name at run time. An unknown name, or a field that is neither float nor
// int, is passed over in silence; an int gets the rounded value, so 2.6 becomes 3.
static void SetNumber(ParticleSystem& particles, std::string_view name, float value) {
  const Field* field = TypeOf<ParticleSystem>().FindField(name);
  if (!field) return;
  void* const number = field->In(&particles);
  // The type has to match before the cast, because the field's address comes without one.
  if (field->type == &ValueType<float>()) *static_cast<float*>(number) = value;
  if (field->type == &ValueType<int>()) *static_cast<int*>(number) = RoundToInt(value);
}

void PlayScaleableVfxGraphApplier::ApplyInternal(const PlayVfxGraph& effect, AbilityExecutionContext& ability,
                                                 AbilityLifecycle phase) {
  if (phase != AbilityLifecycle::Activation) return;
  const Ref<PoolableVfx> vfx =
      vfxPools->Show(effect.VfxKey, Vec3(ability.ActivationPosition + effect.RelativePosition, 0));
  if (!vfx) return;
  const std::string id = ability.AbilityCastingContext.Id();
  const auto all = vfx->object->GetAllInChildren<ParticleSystem>();
  // Each particle system below the object is offered all three numbers, and those without a field
  // of that name ignore them.
  for (const Ref<ParticleSystem>& particles : all) {
    SetNumber(*particles, effect.Parameter1Key, parameters->Get(id, effect.Parameter1));
    SetNumber(*particles, effect.Parameter2Key, parameters->Get(id, effect.Parameter2));
    SetNumber(*particles, effect.Parameter3Key, parameters->Get(id, effect.Parameter3));
  }
  if (!all.empty()) {  // from its first particle on
    // The vfx was shown before its numbers were set, so it is started again; otherwise the first
    // particles could still have the old ones.
    all.front()->Stop(true);
    all.front()->Play();
  }
  // This vfx isn't recorded in AbilityVfxQueue, so the end of the ability doesn't remove it; here
  // only the delay does. The action holds the pools and the vfx themselves and needs neither the
  // applier nor the ability.
  if (effect.RemoveAfterDelay)
    delayed->Create({.Delay = effect.RemoveDelay, .Action = [pools = vfxPools, vfx] { pools->Return(vfx); }});
}

ROOM_SERVICES(PlayVfxApplier, PlayRadialVfxApplier, PlayFeedbackApplier, PlayScaleableVfxGraphApplier)
ROOM_QUEUE(AbilityVfxQueue, 12)

}  // namespace Talvero::Ottrel::Gameplay
