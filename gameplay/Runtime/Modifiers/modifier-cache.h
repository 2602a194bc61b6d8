// The modifiers that hold in the room being played.
#pragma once

#include <memory>
#include <vector>

#include "engine/container.h"
#include "game-commons/Runtime/Modifiers/modifier.h"

namespace Talvero::Ottrel::Gameplay {

using ModifierList = std::vector<std::shared_ptr<const IModifier>>;

class ModifierCache final : public virtual Service {
 public:
  void AddModifier(std::shared_ptr<const IModifier> modifier);  // stacks onto an equal one, or takes its place
  const ModifierList& Active() const { return modifiers; }      // in the order in which they came, one of each kind

  template <class TModifier>  // of this kind or one derived from it; nullptr: none
  const TModifier* TryGetModifier() const {
    for (const auto& modifier : Active())
      if (const auto* wanted = dynamic_cast<const TModifier*>(modifier.get())) return wanted;
    return nullptr;
  }

  float GetCurrentModifierValue(const std::type_info& type) const;  // of exactly this kind; 0: none

  template <class TStackable>
  float GetFloatValue() const {
    const TStackable* modifier = TryGetModifier<TStackable>();
    return modifier ? modifier->Value : 0;
  }
  template <class TStackable>
  float GetFloatMultiplierValue() const {  // 0.25 makes it a quarter more
    return 1 + GetFloatValue<TStackable>();
  }
  template <class TStackable>
  int GetIntValue() const {
    return RoundToInt(GetFloatValue<TStackable>());
  }

 private:
  ModifierList modifiers;
};

}  // namespace Talvero::Ottrel::Gameplay
