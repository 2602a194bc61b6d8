// Stats are the game's tunables: attack power, a hero's mass, luck. A stat stores no value of its own. It is whatever
// the modifiers make of it that worlds, rooms, heroes, talents and skills bring along.
#pragma once

#include <variant>

#include "commons/Runtime/Engine/ranges.h"
#include "engine/data/types.h"
#include "game-commons/names.h"

namespace Engine {
class Json;
}

namespace Talvero::Ottrel::Commons::inline Stats {

BOOST_DEFINE_ENUM_CLASS(StatType, Int, Float, IntRange, FloatRange)

using StatValue = std::variant<int, float, IntRange, FloatRange>;  // in the order of StatType
template <class T>
constexpr auto StatTypeOf = StatType(StatValue(T()).index());

// AddPercent 50 gives half as much again. Once one is set, nothing else counts, and the last one wins.
BOOST_DEFINE_ENUM_CLASS(StatModifierOperation, Additive, AddPercent, Set)

// One change of a stat. It is complete when it is handed out and isn't changed or copied from then on: to ask for a
// stat without some modifiers, one names these very objects.
class StatModifier : public Object {
 public:
  StatName StatId;
  HeroName OwnerId;  // the hero it is for; empty: the stat as such
  StatModifierOperation Operation = StatModifierOperation::Additive;

  virtual StatValue GetValue() const = 0;
  StatType Type() const { return StatType(GetValue().index()); }

  // Stored and authored in the same form: {"StatId": "luck", "OwnerId": null, "Operation": "Additive", "Type": "Float",
  // "Value": 1}
  Json ToJson() const;
  static std::shared_ptr<StatModifier> FromJson(const Json& json);

  DESCRIBE(StatModifier, (), StatId, OwnerId, Operation)
};

template <class T>
class TypedStatModifier final : public StatModifier {
 public:
  T Value{};

  TypedStatModifier() = default;
  TypedStatModifier(std::string_view statId, T value, StatModifierOperation operation = StatModifierOperation::Additive,
                    std::string_view ownerId = {})
      : Value(value) {
    StatId = statId;
    OwnerId = ownerId;
    Operation = operation;
  }

  StatValue GetValue() const override { return Value; }

  DESCRIBE(TypedStatModifier, (StatModifier), Value)
};
using IntStatModifier = TypedStatModifier<int>;
using FloatStatModifier = TypedStatModifier<float>;
using IntRangeStatModifier = TypedStatModifier<IntRange>;
using FloatRangeStatModifier = TypedStatModifier<FloatRange>;

struct StatDefinition;

namespace StatsUtility {
// What a modifier changes: "luck", or of one hero "character_size_carrot".
std::string GetKey(const StatModifier& modifier);

// A new one for this stat, without a value yet.
std::shared_ptr<StatModifier> CreateModifier(const StatDefinition& definition);
}  // namespace StatsUtility

using StatModifierList = std::vector<std::shared_ptr<StatModifier>>;

// What skills and rooms bring along.
struct StatModifiers {
  StatModifierList Modifiers;
  DESCRIBE(StatModifiers, (), Modifiers)
};

}  // namespace Talvero::Ottrel::Commons::inline Stats
