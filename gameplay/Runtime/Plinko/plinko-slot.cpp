/*
 * Builds the row of slots at the foot of the board and tells when something falls into one.
 * PlaceSlots clones slots and pegs from their templates and numbers the slots from the left; the
 * number goes out with each trigger message, and listeners use it to find the tube in the layout.
 */
#include "gameplay/Runtime/Plinko/plinko-slot.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "engine/data/describe.h"

namespace Talvero::Ottrel::Gameplay {

void PlinkoSlot::SetWidth(float width) {
  // The height stays as it is. PlinkoSuspenseSystem measures a slot's edges by this width.
  trigger->SetSize({width, trigger->Size().y});
  back->size.x = width;
}

void PlinkoSlot::ShowReward(const std::shared_ptr<Sprite>& icon, int amount) {
  spriteRenderer->sprite = icon;
  text->text = std::to_string(amount);
}

void PlinkoSlot::OnTriggerEnter(Collider& other) {
  animator->Play("Triggered");
  // It is sent for whatever enters; the listeners find out whether it is a ball.
  MessageBus<PlinkoSlotTriggerContext>::SendMessage({.Collider = &other, .SlotIndex = SlotNumber});
}

std::vector<Ref<PlinkoSlot>> PlaceSlots(const PlinkoSlotLooks& looks, SceneObject& board, Vec3 leftEnd,
                                        std::span<const float> widths) {
  std::vector<Ref<PlinkoSlot>> slots;
  const auto placeAt = [&](float x, const SceneObject& part) {
    return Vec3(x, leftEnd.y, leftEnd.z + part.LocalPosition().z);
  };
  const auto addPost = [&](float x) { Clone(*looks.pegTemplate, placeAt(x, *looks.pegTemplate), 0, &board); };
  const int count = static_cast<int>(widths.size());
  float left = leftEnd.x;
  addPost(left);
  for (int i = 0; i < count; ++i) {
    PlinkoSlot& slot =
        Clone(*looks.slotTemplate, placeAt(left + widths[i] / 2, *looks.slotTemplate->object), 0, &board);
    slot.object->name = "Plinko Slot " + std::to_string(i + 1);
    slot.SlotNumber = i;
    slot.SetWidth(widths[i]);
    // Counted in steps from the middle: five slots give 2, 1, 0, 1, 2, and four give 1, 0, 0, 1.
    // Slots beyond the list of colours keep the template's.
    const size_t fromMiddle = std::abs(2 * i - (count - 1)) / 2;
    if (fromMiddle < looks.colors.size()) slot.back->color = looks.colors[fromMiddle];
    slots.push_back(&slot);
    left += widths[i];
    addPost(left);
  }
  return slots;
}

REGISTER(PlinkoSlot)
REGISTER(PlinkoSlotLooks)

}  // namespace Talvero::Ottrel::Gameplay
