#include "gameplay/Runtime/Plinko/plinko-slot.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "engine/data/describe.h"

namespace Talvero::Ottrel::Gameplay {

void PlinkoSlot::SetWidth(float width) {
  trigger->SetSize({width, trigger->Size().y});
  back->size.x = width;
}

void PlinkoSlot::ShowReward(const std::shared_ptr<Sprite>& icon, int amount) {
  spriteRenderer->sprite = icon;
  text->text = std::to_string(amount);
}

void PlinkoSlot::OnTriggerEnter(Collider& other) {
  animator->Trigger("Triggered");
  MessageBus<PlinkoSlotTriggerContext>::SendMessage({.Collider = &other, .SlotIndex = SlotNumber});
}

REGISTER(PlinkoSlot)

}  // namespace Talvero::Ottrel::Gameplay
