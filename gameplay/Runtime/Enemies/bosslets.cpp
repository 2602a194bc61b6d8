#include "gameplay/Runtime/Enemies/bosslets.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/data/describe.h"
#include "engine/random.h"
#include "engine/scene/scene-scope.h"
#include "engine/time.h"
#include "gameplay/Runtime/Camera/close-up.h"
#include "gameplay/Runtime/Daraz/aiming.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Plinko/boss-treasure.h"
#include "gameplay/Runtime/Plinko/plinko-slot.h"
#include "gameplay/Runtime/Rewards/room-rewards.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/announce.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Gameplay {

bool Bosslet::IsLost() const {
  constexpr float Longest = 15, LongestRest = 1;  // seconds
  return age > Longest || rest > LongestRest;
}

void Bosslet::Update() {
  constexpr float Slow = 0.3f;  // metres a second
  age += Time::Delta();
  rest = glm::length(object->Get<Body>()->Velocity()) < Slow ? rest + Time::Delta() : 0;
}

void Bosslet::OnContactBegin(const Contact& contact) { Ask<IFeedbackController>(*this)->PlayFeedback("peg_hit"); }

void BossletSpawnTrigger::SpawnBosslets(const Enemy& boss) const {
  MessageBus<BossletSpawnTriggerContext>::SendMessage({boss.GetCollider(), bossletTemplate, spawnSpeed});
}

class Bosslets final : public GameplaySystemBase {
 public:
  static constexpr int Count = 5;

  void Initialize() override {
    MessageBus<BossletSpawnTriggerContext>::RegisterListener(
        *this, [this](const BossletSpawnTriggerContext& boss) { Spawn(boss); });
    MessageBus<PlinkoSlotTriggerContext>::RegisterListener(*this,
                                                           [this](const PlinkoSlotTriggerContext& slot) { Pay(slot); });
  }

  void Update(float deltaTime) override {
    std::erase_if(room->ActiveBosslets, [&](const Ref<SceneObject>& one) {
      if (!one) return true;
      if (!one->Get<Bosslet>()->IsLost()) return false;
      Pop(*one);
      return true;
    });
  }

 private:
  // From now on the player only watches. The boss's tune ends with him: what follows is a feast.
  void Spawn(const BossletSpawnTriggerContext& boss) {
    const Vec3 place = boss.Collider->object->Position();
    input->PointerExit.Raise({});
    input->SetEnabled(false);
    room->HaveSpawnedBosslets = true;
    for (int i = 0; i < Count; ++i) {
      const Vec2 edge = Random::OnCircle() * boss.Collider->Radius();
      Bosslet& bosslet = Clone(*boss.Template, place + Vec3(edge, 0), 0);
      bosslet.object->Get<Body>()->SetVelocity(Rotated(Vec2(boss.SpawnSpeed, 0), Random::Range(45.0f, 135.0f)));
      room->ActiveBosslets.push_back(bosslet.object);
    }
    music->PlayMusic(MusicType::None);
    closeUp->Show(Flat(place), CloseUp::Boss);
    ui->CreateOverlay<BossTreasurePresenter>();
  }

  void Pay(const PlinkoSlotTriggerContext& slot) {
    const auto bosslet = std::ranges::find(room->ActiveBosslets, slot.Collider->object);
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
  Needs<UiFactory> ui;
  Needs<VfxPoolManager> vfxPools;
  Needs<CloseUp> closeUp;
  Needs<IMusicManager> music;
  NeedsRef<InputHandler> input;
};

REGISTER(Bosslet)
REGISTER(BossletSpawnTrigger)

ROOM_SYSTEMS(Bosslets)

}  // namespace Talvero::Ottrel::Gameplay
