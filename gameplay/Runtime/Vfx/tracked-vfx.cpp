#include "gameplay/Runtime/Vfx/tracked-vfx.h"

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class TrackedVfxSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<TrackedVfxQueue> queue;
  Needs<VfxPoolManager> vfxPools;
};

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

ROOM_SYSTEMS(TrackedVfxSystem)
ROOM_QUEUE(TrackedVfxQueue, 5)

}  // namespace Talvero::Ottrel::Gameplay
