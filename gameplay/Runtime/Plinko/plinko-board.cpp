#include "gameplay/Runtime/Plinko/plinko-board.h"

#include "commons/Runtime/Feedback/feedback.h"
#include "engine/data/describe.h"
#include "engine/random.h"
#include "engine/scene/scene-scope.h"
#include "gameplay/Runtime/Plinko/plinko-prizes.h"
#include "gameplay/announce.h"
#include "gameplay/rendering-stack.h"

namespace Talvero::Ottrel::Gameplay {

// Where a bumper stands.
class PlinkoBumperSlot : public Component {
 public:
  BumperSize bumperSize{};
  std::string bumperId;  // of a large one: its cracks and prizes are kept under it
  DESCRIBE(PlinkoBumperSlot, (Component), bumperSize, bumperId)
};

const PlinkoBumper& PlinkoGameplaySettings::GetTemplate(BumperSize size) const {
  for (const Ref<PlinkoBumper>& bumper : bumpers)
    if (bumper->bumperSize == size) return *bumper;
  throw std::invalid_argument("There is no bumper of the size " + std::string(NameOf(size)));
}

template <class T>
static const T& DrawFrom(const std::vector<T>& all) {
  return all.at(Random::Range(0, static_cast<int>(all.size())));
}

// --- what builds it, in this order

class PlinkoBackgroundInitializationSystem final : public GameplaySystemBase {
 public:
  void Initialize() override {
    Clone(DrawFrom(settings->backgrounds).Get());
    music->PlayMusic(MusicType::Game, settings->tune);
  }

 private:
  Needs<PlinkoGameplaySettings> settings;
  Needs<IMusicManager> music;
};

// Also keeps the camera on it: whole, or a little nearer to a ball that players should see.
class PlinkoShapeInitializationSystem final : public GameplaySystemBase {
 public:
  void Initialize() override {
    shape = board->Shape = Clone(DrawFrom(layout->ShapeIds).Get()).Get<PlinkoShape>();
    FitCamera();
  }
  void LateUpdate(float) override { FitCamera(); }

 private:
  // The row of slots always lies as far above the lower edge.
  void FitCamera() {
    Camera& camera = *rendering->GameCamera;
    const Box focus = (camera.Aspect() > 1.5f ? shape->focusArea : shape->focusAreaTablets)->Bounds();
    const float half = std::max(focus.Size().x / camera.Aspect(), focus.Size().y) / 2;
    const Vec2 middle(focus.Center().x, shape->slotAnchor->Position().y + half + settings->anchorYOffset);
    const float nearness = Approach();
    const Vec2 furthest = Zoom * half * Vec2(camera.Aspect(), 1);
    camera.halfHeight = half * (1 - Zoom * nearness);
    camera.object->SetPosition(middle + nearness * glm::clamp(watched - middle, -furthest, furthest));
  }

  // To what is watched, and slowly back: how near the camera is, 0..1.
  float Approach() {
    constexpr float SecondsThere = 0.25f, SecondsBack = 0.6f;
    if (board->Watched) watched = Flat(board->Watched->object->Position());
    way =
        MoveTowards(way, board->Watched ? 1 : 0, Time::UnscaledDelta() / (board->Watched ? SecondsThere : SecondsBack));
    return Eased(Ease::InOutQuad, way);
  }

  static constexpr float Zoom = 0.3f;  // by which the view gets smaller

  Needs<PlinkoLayoutConfiguration> layout;
  Needs<PlinkoGameplaySettings> settings;
  Needs<PlinkoShapeContext> board;
  NeedsRef<RenderingStack> rendering;
  Ref<PlinkoShape> shape;
  Vec2 watched{0};
  float way = 0;
};

// A large bumper that the player's progress doesn't know is left out.
class PlinkoBumperInitializationSystem final : public GameplaySystemBase {
 public:
  void Initialize() override {
    for (const Ref<PlinkoBumperSlot>& place : board->Shape->object->GetAllInChildren<PlinkoBumperSlot>()) {
      PlinkoBumper& bumper = Clone(settings->GetTemplate(place->bumperSize), place->object);
      bumper.Id = place->bumperId;
      if (bumpers->TrySetBumperHp(bumper))
        bumpers->ShowReward(bumper);
      else
        Destroy(*bumper.object);
    }
  }

 private:
  Needs<PlinkoShapeContext> board;
  Needs<PlinkoGameplaySettings> settings;
  Needs<PlinkoBumperController> bumpers;
};

class PlinkoSlotInitializationSystem final : public GameplaySystemBase {
 public:
  void Initialize() override {
    const PlinkoShape& shape = *board->Shape;
    if (!shape.slotAnchor) throw std::runtime_error("No anchor found in the scene for Plinko Slots");
    float all = 0;
    for (const auto& tube : layout->Tubes) all += tube.Weight;
    std::vector<float> widths;
    for (const auto& tube : layout->Tubes) widths.push_back(shape.slotWidth * tube.Weight / all);
    const Vec3 left = shape.slotAnchor->Position() - Vec3(shape.slotWidth / 2, 0, 0);
    board->Slots = PlaceSlots(settings->slots, *shape.object, left, widths);
    for (const Ref<PlinkoSlot>& slot : board->Slots) {
      const ResourceAmount reward = rewards->RewardOf(layout->Tubes[slot->SlotNumber]);
      slot->ShowReward(icons->LoadSprite(reward.ResourceId), reward.Amount);
    }
  }

 private:
  Needs<PlinkoLayoutConfiguration> layout;
  Needs<PlinkoGameplaySettings> settings;
  Needs<PlinkoShapeContext> board;
  Needs<PlinkoRewardConsumer> rewards;
  Needs<ResourceIconLoader> icons;
};

REGISTER(PlinkoBumperSlot)
REGISTER(PlinkoShape)
REGISTER(PlinkoGameplaySettings)

ROOM_SYSTEMS(PlinkoBackgroundInitializationSystem, PlinkoShapeInitializationSystem, PlinkoBumperInitializationSystem,
             PlinkoSlotInitializationSystem)

}  // namespace Talvero::Ottrel::Gameplay
