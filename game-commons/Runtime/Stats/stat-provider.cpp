/*
 * Works out stats on demand and keeps the results by stat and owner. Find serves plain requests
 * from that store and fills it on a miss; Calculate answers what-if questions and leaves the store
 * alone. A modifier sent on the bus removes the stored value for its stat and owner.
 */
#include "game-commons/Runtime/Stats/stat-provider.h"

#include "engine/lists.h"
#include "game-commons/Runtime/Stats/stat-calculation.h"

namespace Talvero::Ottrel::Commons::inline Stats {

// The type must match because CalculateStat reads values with std::get, which throws on a modifier
// of another type.
static void AddThoseOf(std::string_view statId, StatType type, const StatModifierList& from, StatModifierList& to) {
  std::copy_if(from.begin(), from.end(), std::back_inserter(to),
               [&](auto& modifier) { return modifier->StatId == statId && modifier->Type() == type; });
}

StatProvider::StatProvider(std::shared_ptr<IStatDefinitionProvider> definitions,
                           std::vector<std::shared_ptr<IStatModifierProvider>> sources,
                           std::shared_ptr<StatModifierMessageBus> bus)
    : sources(std::move(sources)) {
  // Gives each defined stat an empty entry. None is added later, so a missing entry means that the
  // stat isn't defined.
  for (const StatDefinition& definition : definitions->Get()) known[definition.Id];
  bus->OnModified().Add(*this, [this](const StatModifier& modifier) {
    const auto values = known.find(modifier.StatId);
    if (values != known.end()) values->second.erase(modifier.OwnerId);
  });
}

// Values are stored without regard to type, so a stat must be asked for in one type throughout;
// std::get in the caller throws on another.
const StatValue& StatProvider::Find(std::string_view statId, std::string_view ownerId, StatType type) {
  Values& values = Known(statId);
  if (const auto value = values.find(ownerId); value != values.end()) return value->second;
  StatModifierList modifiers = ModifiersOf(statId, type);
  if (!ownerId.empty()) std::erase_if(modifiers, [&](auto& modifier) { return modifier->OwnerId != ownerId; });
  // The reference holds until the value is erased; a rehash of the map doesn't move it.
  return values.emplace(ownerId, CalculateStat(type, modifiers)).first->second;
}

StatValue StatProvider::Calculate(std::string_view statId, StatType type, const StatModifierList& added,
                                  const StatModifierList& excluded) {
  // Called just for its check, so that an unknown stat fails here as it does in Find.
  Known(statId);
  StatModifierList modifiers = ModifiersOf(statId, type);
  // Goes by the identity of the objects: an equal copy in excluded removes nothing.
  std::erase_if(modifiers, [&](auto& modifier) { return IsIn(modifier, excluded); });
  // These come last, so a Set among them beats one from the sources. With 10 from the sources, an
  // added AddPercent of 50 gives 15.
  AddThoseOf(statId, type, added, modifiers);
  return CalculateStat(type, modifiers);
}

StatProvider::Values& StatProvider::Known(std::string_view statId) {
  const auto values = known.find(statId);
  if (values == known.end()) throw std::out_of_range(fmt::format("Stat with ID '{}' is not defined.", statId));
  return values->second;
}

// Keeps the order of the sources, which matters when two of them set the same stat: the later one
// wins.
StatModifierList StatProvider::ModifiersOf(std::string_view statId, StatType type) const {
  StatModifierList modifiers;
  for (const auto& source : sources) AddThoseOf(statId, type, source->Get(), modifiers);
  return modifiers;
}

}  // namespace Talvero::Ottrel::Commons::inline Stats
