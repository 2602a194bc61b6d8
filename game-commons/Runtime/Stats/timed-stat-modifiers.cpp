/*
 * Stores modifiers from claimed rewards with an expiry and offers those still running to
 * StatProvider. Claiming writes a record, then tells the scene; the provider reads the same
 * records.
 */
#include "game-commons/Runtime/Stats/timed-stat-modifiers.h"

namespace Talvero::Ottrel::Commons::inline Stats {

REGISTER(TimedStatModifier)
REGISTER(TimedStatModifierReward)

void TimedStatModifierProvider::Initialize() {
  // Ids are gathered first, so that nothing is deleted while the records are being walked through.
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

bool TimedStatRewardClaimer::CanClaim(const IReward& reward) const {
  return dynamic_cast<const TimedStatModifierReward*>(&reward);
}

Task<> TimedStatRewardClaimer::ClaimAsync(std::shared_ptr<IReward> reward) {
  // Throws bad_cast for another kind of reward, so CanClaim has to be asked first.
  const auto& claimed = dynamic_cast<const TimedStatModifierReward&>(*reward);
  const auto record = std::make_shared<TimedStatModifier>();
  record->Id = Guid::New();
  record->Modifier = claimed.statModifier;
  record->Expiry = clock->UtcNow() + claimed.span;
  // Must come before Send: a listener may ask for the stat at once, and Get finds the modifier
  // only in the records.
  records->Create(record);
  bus->Send(*record->Modifier);
  widgets->Refresh(record->Modifier->StatId);
  co_return;
}

}  // namespace Talvero::Ottrel::Commons::inline Stats
