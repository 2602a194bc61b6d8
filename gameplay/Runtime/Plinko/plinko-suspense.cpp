// How time passes on the board. The narrowest slots are the best, and the last ball, when it dances on the edge of one,
// holds everybody's attention: the camera comes nearer, time goes slowly and drums roll. It is only watched; where it
// falls is chance. The longer a wave lasts, the faster it goes, so that the last balls don't take long.
#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Feedback/feedback.h"
#include "gameplay/Runtime/Plinko/plinko-board.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class PlinkoSuspenseSystem final : public GameplaySystemBase {
 public:
  void Initialize() override {
    MessageBus<PlinkoSlotTriggerContext>::RegisterListener(*this, [this](const PlinkoSlotTriggerContext& fallen) {
      if (IsBest(fallen.SlotIndex) && fallen.Collider->object->GetInParents<PlinkoBall>()) Cheer();
    });
  }

  void Update(float deltaTime) override {
    waveTime = balls->Balls.empty() ? 0 : waveTime + deltaTime;
    const bool wasWatching = static_cast<bool>(board->Watched);
    board->Watched = FindDancer();
    speed.Set(board->Watched ? Slow : Hurry());
    if (board->Watched && !wasWatching) feedback->PlayFeedback("ball_dances");
  }

 private:
  static constexpr float Slow = 0.45f, Height = 2.6f, Side = 1.3f;  // metres around the edge of a slot

  float Hurry() const {
    constexpr float Patience = 10, Fastest = 2.5f;  // seconds, of which a usual wave needs less
    return std::clamp(1 + (waveTime - Patience) / 4, 1.0f, Fastest);
  }

  bool IsBest(int slot) const {
    const auto& tubes = layout->Tubes;
    return std::ranges::none_of(tubes, [&](auto& other) { return other.Weight < tubes[slot].Weight; });
  }

  bool IsOnTheEdge(Vec2 ball, const PlinkoSlot& slot) const {
    const Vec2 from = ball - Flat(slot.object->Position());
    const float edge = std::abs(std::abs(from.x) - slot.trigger->Size().x / 2);
    return from.y > 0 && from.y < Height && edge < Side;
  }

  // Only the last ball counts: as long as others bounce, the camera must show them, too.
  Ref<PlinkoBall> FindDancer() const {
    if (!queue->Balls.empty() || balls->Balls.size() != 1) return nullptr;
    const Ref<PlinkoBall>& ball = balls->Balls.front();
    for (const Ref<PlinkoSlot>& slot : board->Slots)
      if (IsBest(slot->SlotNumber) && IsOnTheEdge(Flat(ball->object->Position()), *slot)) return ball;
    return nullptr;
  }

  void Cheer() {
    board->Shape->bulbs->Play("Party");
    feedback->PlayFeedback("best_slot");
  }

  Needs<Events::PlinkoLayoutConfiguration> layout;
  Needs<PlinkoShapeContext> board;
  Needs<PlinkoBallLaunchQueue> queue;
  Needs<ActivePlinkoBalls> balls;
  Needs<IFeedbackController> feedback;
  float waveTime = 0;  // seconds since the first ball
  Time::Factor speed;
};

ROOM_SYSTEMS(PlinkoSuspenseSystem)

}  // namespace Talvero::Ottrel::Gameplay
