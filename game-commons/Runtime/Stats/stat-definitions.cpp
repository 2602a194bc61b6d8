#include "game-commons/Runtime/Stats/stat-definitions.h"

#include "engine/assets.h"
#include "engine/json.h"

namespace Talvero::Ottrel::Commons::inline Stats {

REGISTER(StatDefinition)

StatDefinitionProvider::StatDefinitionProvider() {
  const auto text = Assets::Text("StatDefinitions");
  if (!text) throw std::runtime_error("Config with address StatDefinitions not found");
  definitions = ReadAuthored<std::vector<StatDefinition>>(Json::ParseAuthored(text->text, "StatDefinitions.json"));
}

}  // namespace Talvero::Ottrel::Commons::inline Stats
