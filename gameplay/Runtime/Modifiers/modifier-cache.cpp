#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

void ModifierCache::AddModifier(std::shared_ptr<const IModifier> modifier) {
  const auto found = std::ranges::find_if(modifiers, [&](const auto& held) { return held->IsEqual(*modifier); });
  if (found == modifiers.end()) return modifiers.push_back(std::move(modifier));
  const auto* stackable = dynamic_cast<const IStackableModifier*>(found->get());
  *found = stackable ? stackable->Stack(*modifier) : std::move(modifier);
}

float ModifierCache::GetCurrentModifierValue(const std::type_info& type) const {
  if (!DerivesFrom(type, typeid(IStackableModifier)))
    throw std::invalid_argument("Type " + SimpleNameOf(type) + " has to be a stackable modifier.");
  for (const auto& modifier : modifiers)
    if (const IModifier& held = *modifier; typeid(held) == type)
      return dynamic_cast<const IStackableModifier&>(held).Value;
  return 0;
}

ROOM_SERVICES(ModifierCache)

}  // namespace Talvero::Ottrel::Gameplay
