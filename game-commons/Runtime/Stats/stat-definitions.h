// Which stats there are: content/stats/StatDefinitions.json.
#pragma once

#include "engine/container.h"
#include "game-commons/Runtime/Stats/stat-modifier.h"

namespace Talvero::Ottrel::Commons::inline Stats {

// StatProvider knows a stat by its Id alone, so two definitions with one Id share an entry there.
struct StatDefinition {
  std::string Id, Name;
  // Decides which class of modifier CreateModifier makes, and so the form in which Value is read
  // from JSON.
  StatType Type = StatType::Int;
  std::string Description;
  DESCRIBE(StatDefinition, (), Id, Name, Type, Description)
};

struct IStatDefinitionProvider {
  virtual const std::vector<StatDefinition>& Get() const = 0;
};

class StatDefinitionProvider final : public virtual Service, public IStatDefinitionProvider {
 public:
  StatDefinitionProvider();
  const std::vector<StatDefinition>& Get() const override { return definitions; }

 private:
  // Never changes after construction, so the reference from Get holds as long as the provider
  // lives.
  const std::vector<StatDefinition> definitions;
};

}  // namespace Talvero::Ottrel::Commons::inline Stats
