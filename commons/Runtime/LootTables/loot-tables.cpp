#include "commons/Runtime/LootTables/loot-tables.h"

#include <fmt/core.h>

#include "commons/Runtime/Utilities/Hashing/hashing.h"
#include "engine/log.h"

namespace Talvero::Commons::inline LootTables {

// On the border between two entries the earlier one wins.
size_t LootTable::Choose() {
  if (entries.empty()) throw std::logic_error("Nothing is left in the loot table " + id);
  float total = 0;
  for (const LootTableRewardEntry& entry : entries) total += entry.weight;
  const float drawn = random->Next(0.0f, total);
  float sum = 0;
  for (size_t i = 0; i < entries.size(); ++i) {
    sum += entries[i].weight;
    if (drawn <= sum) return i;
  }
  Log::Warning("Somehow got to the end of a loot table lookup");
  return random->Next(0, static_cast<int>(entries.size()));
}

LootTable::Draw LootTable::GetReward() {
  const size_t chosen = Choose();
  return {entries[chosen], fmt::format("{}_{}", id, chosen)};
}

LootTable::Draw LootTable::GetRewardDestructive() {
  const size_t chosen = Choose();
  Draw draw{std::move(entries[chosen]), fmt::format("{}_{}", id, chosen)};
  entries.erase(entries.begin() + chosen);
  return draw;
}

LootTable LootTableProvider::GetLootTable(std::string_view lootTableId, std::string_view seed) const {
  const auto tables = settings->Get();
  for (const LootTableConfig& config : tables->lootTables)
    if (config.id == lootTableId)
      return LootTable(config, seed.empty() ? randomFactory->Create()
                                            : randomFactory->Create(Utilities::StringUtility::AsUintSeed(seed)));
  throw std::out_of_range(fmt::format("There is no loot table {}", lootTableId));
}

REGISTER(LootTableRewardEntry)
REGISTER(LootTableConfig)
REGISTER(LootTableConfigCollection)
REGISTER(LootTableLookup)

}  // namespace Talvero::Commons::inline LootTables
