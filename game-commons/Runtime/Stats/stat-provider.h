// The value of every stat, worked out from the modifiers that a scene's scope has.
//
//   int health = stats->Get<int>(StatIds::MAX_HEALTH);
//   float mass = stats->Get<float>(StatIds::CHARACTER_MASS, hero);
#pragma once

#include <unordered_map>

#include "game-commons/Runtime/Stats/stat-definitions.h"
#include "game-commons/Runtime/Stats/stat-ids.h"
#include "game-commons/Runtime/Stats/stat-modifier-bus.h"

namespace Talvero::Ottrel::Commons::inline Stats {

// Where modifiers come from. A provider whose modifiers change while a scene runs sends them on the scene's
// StatModifierBus.
struct IStatModifierProvider {
  virtual StatModifierList Get() const = 0;
};

// Stats are asked for in the type that their definition names.
struct IStatProvider {
  // With an owner only the modifiers for this owner count, without one all of the stat. Once known, it costs next to
  // nothing.
  template <class T>
  T Get(std::string_view statId, std::string_view ownerId = {}) {
    return std::get<T>(Find(statId, ownerId, StatTypeOf<T>));
  }

  // What it would be with more modifiers, or without some of them.
  template <class T>
  T Get(std::string_view statId, const StatModifierList& added) {
    return std::get<T>(Calculate(statId, StatTypeOf<T>, added, {}));
  }
  template <class T>
  T GetWithoutModifiers(std::string_view statId, const StatModifierList& excluded) {
    return std::get<T>(Calculate(statId, StatTypeOf<T>, {}, excluded));
  }

 protected:
  virtual const StatValue& Find(std::string_view statId, std::string_view ownerId, StatType type) = 0;
  virtual StatValue Calculate(std::string_view statId, StatType type, const StatModifierList& added,
                              const StatModifierList& excluded) = 0;
};

class StatProvider final : public virtual Service, public IStatProvider {
 public:
  StatProvider(std::shared_ptr<IStatDefinitionProvider> definitions,
               std::vector<std::shared_ptr<IStatModifierProvider>> sources,
               std::shared_ptr<StatModifierMessageBus> bus);

 private:
  struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
  };
  template <class T>
  using ById = std::unordered_map<std::string, T, Hash, std::equal_to<>>;
  using Values = ById<StatValue>;  // by owner; "": as such

  const StatValue& Find(std::string_view statId, std::string_view ownerId, StatType type) override;
  StatValue Calculate(std::string_view statId, StatType type, const StatModifierList& added,
                      const StatModifierList& excluded) override;
  Values& Known(std::string_view statId);  // fails for a stat that isn't defined
  StatModifierList ModifiersOf(std::string_view statId, StatType type) const;

  const std::vector<std::shared_ptr<IStatModifierProvider>> sources;
  ById<Values> known;
};

}  // namespace Talvero::Ottrel::Commons::inline Stats
