// The pockets at the foot of a board. Each tells what has fallen into it; others pay what is written there.
#pragma once

#include "commons/Runtime/Resources/resources.h"
#include "engine/physics/physics.h"
#include "engine/scene/animation.h"

namespace Talvero::Ottrel::Gameplay {

struct PlinkoSlotTriggerContext {
  Ref<Engine::Collider> Collider;
  int SlotIndex = 0;
};

class PlinkoSlot : public Component {
 public:
  int SlotNumber = 0;  // from the left, the first one is 0
  Ref<BoxCollider> trigger;
  Ref<Text> text;
  Ref<SpriteRenderer> spriteRenderer;  // what there is to win
  Ref<SpriteRenderer> back;            // as wide as the slot
  Ref<Animator> animator;              // "Triggered"

  void SetWidth(float width);
  void ShowReward(const std::shared_ptr<Sprite>& icon, int amount);
  void OnTriggerEnter(Collider& other) override;
  DESCRIBE(PlinkoSlot, (Component), trigger, text, spriteRenderer, back, animator)
};

// How a row of them looks.
struct PlinkoSlotLooks {
  Ref<PlinkoSlot> slotTemplate;
  Ref<SceneObject> pegTemplate;  // stands between two slots, and at both ends
  std::vector<Color> colors;     // of the slots, from the middle to both sides
  DESCRIBE(PlinkoSlotLooks, (), slotTemplate, pegTemplate, colors)
};

// From the left end on, side by side.
std::vector<Ref<PlinkoSlot>> PlaceSlots(const PlinkoSlotLooks& looks, SceneObject& board, Vec3 leftEnd,
                                        std::span<const float> widths);

}  // namespace Talvero::Ottrel::Gameplay
