/*
 * Registers the stat services in two groups: definitions, base modifiers and timed records for the
 * application, and the bus, calculated values and reward claiming for a scene.
 */
#include "game-commons/Runtime/Stats/stat-bindings.h"

#include "commons/Runtime/Json/json-bindings.h"
#include "game-commons/Runtime/Stats/base-stat-modifiers.h"
#include "game-commons/Runtime/Stats/stat-widgets.h"
#include "game-commons/Runtime/Stats/timed-stat-modifiers.h"

namespace Talvero::Ottrel::Commons::inline Stats {

void RootStatBindings::Configure(Builder& builder) {
  builder.Register<StatDefinitionProvider>();
  builder.Register<AddressableVersionedConfigProvider<StatModifierList>>().With("base_stat_modifiers");
  builder.Register<VersionedBaseStatModifierProvider>();
  RegisterPrivateRepository<TimedStatModifiersRepository>(builder);
  builder.Register<TimedStatModifierProvider>();
}

// StatProvider and TimedStatRewardClaimer must get the same bus: the claimer sends on it, and the
// provider drops its stored value in answer.
void ScopedStatBindings::Configure(Builder& builder) {
  builder.Register<StatModifierMessageBus>();
  builder.Register<StatProvider>();
  builder.Register<StatWidgetHandler>();
  builder.Register<TimedStatRewardClaimer>();
}

}  // namespace Talvero::Ottrel::Commons::inline Stats
