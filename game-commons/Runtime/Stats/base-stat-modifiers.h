// Where every stat starts: content/stats/base_stat_modifiers.
#pragma once

#include "game-commons/Runtime/Configs/versioned-config.h"
#include "game-commons/Runtime/Stats/stat-provider.h"

namespace Talvero::Ottrel::Commons::inline Stats {

// At most one modifier for each stat and owner: that of the first list that holds for this version of the game.
class VersionedBaseStatModifierProvider final : public virtual Service, public IStatModifierProvider {
 public:
  explicit VersionedBaseStatModifierProvider(std::shared_ptr<IVersionedConfigProvider<StatModifierList>> lists);
  StatModifierList Get() const override { return modifiers; }

 private:
  StatModifierList modifiers;
};

}  // namespace Talvero::Ottrel::Commons::inline Stats
