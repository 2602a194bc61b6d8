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
  Ref<PlinkoSlot> slotTemplate;
  float slotOffsetFromTop = 0.25f;  // how far above the middle a slot begins, as a part of the height
  Ref<SceneObject> pegTemplate;     // stands between two slots, and at both ends
  std::vector<Color> colors;        // of the slots, from the middle to both sides
  DESCRIBE(BossPlinkoSlotArea, (Component), trigger, slotTemplate, slotOffsetFromTop, pegTemplate, colors)
};

class BossPlinkoSlotInitializationSystem final : public GameplaySystemBase {
 public:
  void Initialize() override {
    if (room->Type != RoomType::BossRoom) return;
    const Ref<BossPlinkoSlotArea> area = Find<BossPlinkoSlotArea>();
    if (!area) throw std::runtime_error("No PlinkoSlotArea found in the scene for Boss Room");
    const auto& configuration = dynamic_cast<const BossRoomConfiguration&>(*this->configuration);
    const int count = configuration.numberOfPlinkoSlots;
    const Box row = area->trigger->Bounds();
    const float width = row.Size().x / static_cast<float>(count);
    const auto place = [&](float slots) {
      return Vec3(row.min.x + width * slots, row.Center().y, area->object->Position().z);
    };
    for (int i = 0; i <= count; ++i) Clone(*area->pegTemplate, place(static_cast<float>(i)), 0, area->object);
    for (int i = 0; i < count; ++i) {
      PlinkoSlot& slot = Clone(*area->slotTemplate, place(static_cast<float>(i) + 0.5f), 0, area->object);
      slot.SlotNumber = i;
      slot.SetWidth(width);
      const size_t fromMiddle = std::abs(2 * i - (count - 1)) / 2;
      if (fromMiddle < area->colors.size()) slot.back->color = area->colors[fromMiddle];
      const float height = slot.trigger->Size().y;
      slot.trigger->SetOffset({0, row.Size().y * area->slotOffsetFromTop - height / 2});
      const PlinkoReward& reward = boss->SlotRewards.emplace_back(configuration.RewardOf(i));
      slot.ShowReward(icons->LoadSprite(reward.reward.ResourceId), reward.reward.Amount);
    }
  }

 private:
  Needs<RoomContext> room;
  Needs<BossRoomContext> boss;
  Needs<IRoomConfiguration> configuration;
  Needs<IResourceIconLoader> icons;
};

REGISTER(BossPlinkoSlotArea)

ROOM_SYSTEMS(BossPlinkoSlotInitializationSystem)

}  // namespace Talvero::Ottrel::Gameplay
