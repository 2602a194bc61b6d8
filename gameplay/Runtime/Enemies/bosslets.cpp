#include "gameplay/Runtime/Enemies/bosslets.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/describe.h"
#include "engine/random.h"
#include "engine/time.h"
#include "gameplay/Runtime/Daraz/aiming.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Rewards/run-rewards.h"
#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/Runtime/UI/hud.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class Bosslets final : public virtual Service, public IBossletSpawner, public IInitializable, public ITickable {
 public:
  static constexpr int Count = 5;

  void Initialize() override {
    MessageBus<PlinkoSlotTriggerContext>::RegisterListener(*this,
                                                           [this](const PlinkoSlotTriggerContext& slot) { Pay(slot); });
  }

  // From now on the player only watches.
  void SpawnBosslets(const Enemy& boss) override {
    input->SetEnabled(false);
    hud->RequestedVisibility = false;
    room->HaveSpawnedBosslets = true;
    const Ref<BossletSpawnTrigger> trigger = Find<BossletSpawnTrigger>();
    for (int i = 0; trigger && i < Count; ++i) {
      const Vec2 edge = Random::OnCircle() * boss.GetCollider()->Radius();
      Bosslet& bosslet = Clone(*trigger->bossletTemplate, boss.object->Position() + Vec3(edge, 0), 0);
      bosslet.object->Get<Body>()->SetVelocity(Rotated(Vec2(trigger->spawnSpeed, 0), Random::Range(45.0f, 135.0f)));
      room->ActiveBosslets.push_back(bosslet.object);
    }
  }

  // One that has left the room, or has been on its way for too long, will never reach a slot.
  void Tick() override {
    const float longest = room->SlotRewards.empty() ? 3 : 10;  // seconds; without a board there is nothing to reach
    std::erase_if(room->ActiveBosslets, [&](const Ref<SceneObject>& one) {
      if (!one) return true;
      const bool visible = playArea->levelVisibleBounds->Bounds().Contains(Flat(one->Position()));
      const float age = one->Get<Bosslet>()->age += Time::Delta();
      if (visible && age < longest) return false;
      Pop(*one);
      return true;
    });
  }

 private:
  void Pay(const PlinkoSlotTriggerContext& slot) {
    const auto bosslet = std::find(room->ActiveBosslets.begin(), room->ActiveBosslets.end(), slot.Collider->object);
    if (bosslet == room->ActiveBosslets.end()) return;
    if (slot.SlotIndex >= 0 && slot.SlotIndex < static_cast<int>(room->SlotRewards.size()))
      MessageBus<ResourceFoundContext>::SendMessage(
          {room->SlotRewards[slot.SlotIndex].reward, Flat((*bosslet)->Position())});
    else
      Log::Error("The board's slot {} has no reward", slot.SlotIndex);
    Pop(**bosslet);
    room->ActiveBosslets.erase(bosslet);
  }

  void Pop(SceneObject& bosslet) {
    vfxPools->Show("bosslet-pop", bosslet.Position());
    Destroy(bosslet);
  }

  Needs<BossRoomContext> room;
  Needs<HudVisibilityContext> hud;
  Needs<IVfxPoolManager> vfxPools;
  NeedsRef<InputHandler> input;
  NeedsRef<PlayArea> playArea;
};

REGISTER(Bosslet)
REGISTER(BossletSpawnTrigger)

ROOM_SERVICES(Bosslets)

}  // namespace Talvero::Ottrel::Gameplay
