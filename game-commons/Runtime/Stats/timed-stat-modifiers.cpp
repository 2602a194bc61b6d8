#include "game-commons/Runtime/Stats/timed-stat-modifiers.h"

namespace Talvero::Ottrel::Commons::inline Stats {

REGISTER(TimedStatModifier)

void TimedStatModifierProvider::Initialize() {
  std::vector<Guid> over;
  for (const auto& record : records->GetAll())
    if (record->Expiry < clock->UtcNow()) over.push_back(record->Id);
  records->Delete(over);
}

StatModifierList TimedStatModifierProvider::Get() const {
  StatModifierList modifiers;
  for (const auto& record : records->GetAll())
    if (record->Modifier && record->Expiry >= clock->UtcNow()) modifiers.push_back(record->Modifier);
  return modifiers;
}

}  // namespace Talvero::Ottrel::Commons::inline Stats
