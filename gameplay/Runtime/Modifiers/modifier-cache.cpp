#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

void ModifierCache::AddModifier(std::shared_ptr<const IModifier> modifier) {
  const auto found = std::ranges::find_if(modifiers, [&](const auto& held) { return held->IsEqual(*modifier); });
  if (found == modifiers.end()) return modifiers.push_back(std::move(modifier));
  const auto* stackable = dynamic_cast<const IStackableModifier*>(found->get());
  *found = stackable ? stackable->Stack(*modifier) : std::move(modifier);
}

ROOM_SERVICES(ModifierCache)

}  // namespace Talvero::Ottrel::Gameplay
