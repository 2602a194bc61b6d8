#include "gameplay/Runtime/Vfx/radial-vfx.h"

#include "commons/Runtime/Feedback/feedback.h"
#include "commons/names.h"
#include "engine/data/describe.h"
#include "engine/scene/scene-scope.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class TrackedVfxSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<TrackedVfxQueue> queue;
  Needs<VfxPoolManager> vfxPools;
};

// One with a sound of its own.
class AudibleVfx : public PoolableVfx {
 public:
  FeedbackName feedbackKey;
  void Restart() override;
  DESCRIBE(AudibleVfx, (PoolableVfx), feedbackKey)
};

void PoolableRadialVfx::OnCreated() {
  PoolableVfx::OnCreated();
  initialScale = object->LocalScale();
}

void PoolableRadialVfx::SetRadius(float radius) {
  object->SetLocalScale(Vec3(initialScale.x * radius, initialScale.y * radius, initialScale.z));
}

void PoolableRadialVfx::SetIntensity(float intensity) {
  if (ring) ring->color.a = fade(intensity);
}

void ShockwaveVfx::OnCreated() {
  PoolableVfx::OnCreated();
  initialScale = object->LocalScale();
}

void ShockwaveVfx::SetIntensity(float intensity) {
  if (fxRenderer && fxRenderer->material)
    fxRenderer->OwnMaterial().SetFloat("_IntensityMultiplier", intensityCurve(intensity));
}

void AudibleVfx::Restart() {
  PoolableVfx::Restart();
  Ask<IFeedbackController>(*this)->PlayFeedback(feedbackKey);
}

void TrackedVfxSystem::Update(float deltaTime) {
  for (TrackedVfx& tracked : queue->Values()) {
    const Ref<PoolableVfx>& vfx = tracked.VfxInstance;
    if (tracked.Lifetime <= 0 || !tracked.TrackedObject || (tracked.Initialized && !vfx)) {
      vfxPools->Return(vfx);
      queue->SafeRemove(tracked);
      continue;
    }
    const Vec3 position = tracked.TrackedObject->Position();
    if (!std::exchange(tracked.Initialized, true)) tracked.VfxInstance = vfxPools->Show(tracked.VfxKey, position);
    tracked.Lifetime -= deltaTime;
    if (vfx) vfx->object->SetPosition(position);
  }
}

REGISTER(PoolableRadialVfx)
REGISTER(ShockwaveVfx)
REGISTER(AudibleVfx)
REGISTER(VfxSettings)

ROOM_SYSTEMS(TrackedVfxSystem)
ROOM_QUEUE(TrackedVfxQueue, 5)

}  // namespace Talvero::Ottrel::Gameplay
