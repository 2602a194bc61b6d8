// Lists of rewards, of which one is drawn by its weight. The same seed draws the same rewards in the same order.
#pragma once

#include "commons/Runtime/RemoteConfigs/remote-config.h"
#include "commons/Runtime/Rewards/rewards.h"
#include "commons/Runtime/Utilities/Numerics/random.h"

namespace Talvero::Commons::inline LootTables {

struct LootTableRewardEntry {
  std::vector<ResourceReward> resourceRewards;
  std::vector<TimedReward> timedRewards;
  float weight = 0;
  DESCRIBE(LootTableRewardEntry, (), resourceRewards, timedRewards, weight)
};
struct LootTableConfig {
  std::string id;
  std::vector<LootTableRewardEntry> entries;
  DESCRIBE(LootTableConfig, (), id, entries)
};
class LootTableConfigCollection : public RemoteConfigs::RemoteConfigBase {
 public:
  std::vector<LootTableConfig> lootTables;
  DESCRIBE(LootTableConfigCollection, (RemoteConfigs::RemoteConfigBase), lootTables)
};

class LootTableConfigProvider final : public RemoteConfigs::CachedRemoteConfigProvider<LootTableConfigCollection> {
 public:
  using CachedRemoteConfigProvider::CachedRemoteConfigProvider;
};

// How often to draw from which table.
struct LootTableLookup {
  std::string lootTableId;
  int count = 0;
  DESCRIBE(LootTableLookup, (), lootTableId, count)
};

class LootTable {
 public:
  struct Draw {
    LootTableRewardEntry entry;
    std::string identifier;  // the table's id and where the entry stood: "chest_2"
  };

  LootTable(const LootTableConfig& config, std::shared_ptr<Utilities::IRandom> random)
      : id(config.id), entries(config.entries), random(std::move(random)) {}
  Draw GetReward();             // fails when the table is empty
  Draw GetRewardDestructive();  // the same, and this table won't draw it again

 private:
  size_t Choose();

  const std::string id;
  std::vector<LootTableRewardEntry> entries;
  const std::shared_ptr<Utilities::IRandom> random;
};

class LootTableProvider final : public virtual Service {
 public:
  LootTable GetLootTable(std::string_view lootTableId, std::string_view seed = "") const;

 private:
  Needs<LootTableConfigProvider> settings;
  Needs<Utilities::RandomFactory> randomFactory;
};

struct LootTableBindings {
  static void Configure(Builder& builder) {
    builder.Register<LootTableConfigProvider>();
    builder.Register<LootTableProvider>();
  }
};

}  // namespace Talvero::Commons::inline LootTables
