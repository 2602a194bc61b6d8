/*
 * Reads the stat definitions once, when the provider is constructed; a later change of the text
 * isn't noticed.
 */
#include "game-commons/Runtime/Stats/stat-definitions.h"

#include "commons/Runtime/Engine/config-documents.h"

namespace Talvero::Ottrel::Commons::inline Stats {

REGISTER(StatDefinition)

StatDefinitionProvider::StatDefinitionProvider()
    : definitions(ReadAuthored<std::vector<StatDefinition>>(ReadConfigText("StatDefinitions"))) {}

}  // namespace Talvero::Ottrel::Commons::inline Stats
