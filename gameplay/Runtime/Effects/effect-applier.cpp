#include "gameplay/Runtime/Effects/effect-applier.h"

#include <typeindex>
#include <unordered_map>

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class EffectApplierProvider final : public virtual Service, public IEffectApplierProvider {
 public:
  explicit EffectApplierProvider(std::vector<std::shared_ptr<IEffectApplier>> appliers);  // fails for two of a kind
  IEffectApplier* TryGetEffectApplier(const EffectConfigurationBase& effect) const override;

 private:
  std::unordered_map<std::type_index, std::shared_ptr<IEffectApplier>> appliers;
};

void IEffectApplierProvider::Apply(AbilityExecutionContext& ability, AbilityLifecycle phase) const {
  const AbilityEffectList effects = ability.Effects;  // an effect may end the ability
  for (const AbilityEffect& entry : *effects) {
    const bool spans = phase != AbilityLifecycle::Update && dynamic_cast<const ISpanningEffect*>(entry.effect.get());
    if (!spans && entry.when != phase) continue;
    if (IEffectApplier* applier = TryGetEffectApplier(*entry.effect))
      Log::Guarded("an effect", [&] { applier->TryApply(*entry.effect, ability, phase); });
  }
}

EffectApplierProvider::EffectApplierProvider(std::vector<std::shared_ptr<IEffectApplier>> all) {
  for (auto& applier : all)
    if (!appliers.try_emplace(applier->EffectType(), applier).second)
      throw std::logic_error("Two appliers for one kind of effect");
}

IEffectApplier* EffectApplierProvider::TryGetEffectApplier(const EffectConfigurationBase& effect) const {
  const auto found = appliers.find(typeid(effect));
  return found == appliers.end() ? nullptr : found->second.get();
}

ROOM_SERVICES(EffectApplierProvider)

}  // namespace Talvero::Ottrel::Gameplay
