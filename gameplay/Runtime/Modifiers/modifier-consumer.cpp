#include "gameplay/Runtime/Modifiers/modifier-consumer.h"

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class ModifierBlockingSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<ConsumeModifiers> pending;
  NeedsAll<IEmissionAttractorSelector> selectors;
};

void ModifierConsumer::ConsumeModifier(std::shared_ptr<const IModifier> modifier) {
  for (const auto& consumer : consumers)
    if (consumer->CanHandleModifier(*modifier)) {
      if (!consumer->ConsumesDestructively()) break;
      pending->Create({std::move(modifier), consumer});
      return;
    }
  cache->AddModifier(std::move(modifier));
}

void ModifierBlockingSystem::Update(float deltaTime) {
  for (const ConsumeModifierContext& context : pending->Values()) {
    const auto selector =
        std::ranges::find_if(selectors, [&](const auto& one) { return one->SelectsFor(*context.Modifier); });
    if (selector != selectors.end()) (*selector)->BlockRelevantSystem();
  }
}

void ConsumeModifiersSystem::Consume(bool ofPhysics) {
  for (ConsumeModifierContext& context : pending->Values()) {
    if (context.Consumer->AffectsPhysics() != ofPhysics) continue;
    context.Consumer->ConsumeModifier(*context.Modifier);
    pending->SafeRemove(context);
  }
}

ROOM_SYSTEMS(ModifierBlockingSystem, ConsumeModifiersSystem)
ROOM_SERVICES(ModifierConsumer)
ROOM_QUEUE(ConsumeModifiers, 3)

}  // namespace Talvero::Ottrel::Gameplay
