#include "gameplay/Runtime/Blocks/room-blocks.h"

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class BlockTrackingSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<RoomBlockContext> room;
};

void BlockTrackingSystem::Update(float deltaTime) {
  constexpr float MovingSpeed = 2;
  std::erase_if(room->Blocks, [](const Ref<Block>& block) { return !block; });
  room->AnyMoves = std::ranges::any_of(room->Blocks, [](auto& block) {
    const Ref<Body> body = block->GetBody();
    return body && glm::length(body->Velocity()) > MovingSpeed;
  });
}

ROOM_SYSTEMS(BlockTrackingSystem)
ROOM_CONTEXTS(RoomBlockContext)

}  // namespace Talvero::Ottrel::Gameplay
