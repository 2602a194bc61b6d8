// Below a boss lies a board: what breaks out of him falls through it into a row of slots.
#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "game-commons/Runtime/Rooms/room-configuration.h"
#include "gameplay/Runtime/Plinko/plinko-slot.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// Where the terrain of a boss has its slots. How many there are, and what they give, is the room's business.
class BossPlinkoSlotArea : public Component {
 public:
  Ref<BoxCollider> trigger;  // all of the row
  PlinkoSlotLooks slots;
  float slotOffsetFromTop = 0.25f;  // how far above the middle a slot begins, as a part of the height
  DESCRIBE(BossPlinkoSlotArea, (Component), trigger, slots, slotOffsetFromTop)
};

class BossPlinkoSlotInitializationSystem final : public GameplaySystemBase {
 public:
  void Initialize() override {
    if (room->Type != RoomType::BossRoom) return;
    const Ref<BossPlinkoSlotArea> area = Find<BossPlinkoSlotArea>();
    if (!area) throw std::runtime_error("No PlinkoSlotArea found in the scene for Boss Room");
    const auto& configuration = dynamic_cast<const BossRoomConfiguration&>(*this->configuration);
    const Box row = area->trigger->Bounds();
    const int count = configuration.numberOfPlinkoSlots;
    const std::vector<float> widths(count, row.Size().x / static_cast<float>(count));
    const Vec3 left(row.min.x, row.Center().y, area->object->Position().z);
    for (const Ref<PlinkoSlot>& slot : PlaceSlots(area->slots, *area->object, left, widths)) {
      const float height = slot->trigger->Size().y;
      slot->trigger->SetOffset({0, row.Size().y * area->slotOffsetFromTop - height / 2});
      const PlinkoReward& reward = boss->SlotRewards.emplace_back(configuration.RewardOf(slot->SlotNumber));
      slot->ShowReward(icons->LoadSprite(reward.reward.ResourceId), reward.reward.Amount);
    }
  }

 private:
  Needs<RoomContext> room;
  Needs<BossRoomContext> boss;
  Needs<IRoomConfiguration> configuration;
  Needs<ResourceIconLoader> icons;
};

REGISTER(BossPlinkoSlotArea)

ROOM_SYSTEMS(BossPlinkoSlotInitializationSystem)

}  // namespace Talvero::Ottrel::Gameplay
