/*
 * Creates modifiers of the right class for a stat and turns them into JSON and back. Both
 * directions reach the value through the type description, so one pair of functions serves all
 * four value types. FromJson creates the object through CreateModifier before it fills in the
 * rest.
 */
#include "game-commons/Runtime/Stats/stat-modifier.h"

#include "engine/data/json.h"
#include "game-commons/Runtime/Stats/stat-definitions.h"

namespace Talvero::Ottrel::Commons::inline Stats {

REGISTER(StatModifier)
REGISTER(IntStatModifier)
REGISTER(FloatStatModifier)
REGISTER(IntRangeStatModifier)
REGISTER(FloatRangeStatModifier)
REGISTER(StatModifiers)

std::shared_ptr<StatModifier> StatsUtility::CreateModifier(const StatDefinition& definition) {
  // The type of the argument picks the class: 0 makes an IntStatModifier, 0.0f a
  // FloatStatModifier.
  const auto create = [&]<class T>(T value) -> std::shared_ptr<StatModifier> {
    return std::make_shared<TypedStatModifier<T>>(definition.Id, value);
  };
  switch (definition.Type) {
    case StatType::Int:
      return create(0);
    case StatType::Float:
      return create(0.0f);
    case StatType::IntRange:
      return create(IntRange());
    case StatType::FloatRange:
      return create(FloatRange());
  }
  // Reached only by a number that was cast to StatType without being one of its values.
  throw std::invalid_argument(fmt::format("Unknown StatType: {}", int(definition.Type)));
}

std::string StatsUtility::GetKey(const StatModifier& modifier) {
  return modifier.OwnerId.empty() ? std::string(modifier.StatId)
                                  : fmt::format("{}_{}", modifier.StatId, modifier.OwnerId);
}

// Value belongs to the derived classes, not to StatModifier, so it is looked up by name in the
// object's actual type. A new kind of modifier must describe a field called exactly that.
static const Field& ValueOf(const StatModifier& modifier) { return *TypeOf(modifier).FindField("Value"); }

// An empty text is stored as null, and FromJson turns null or a missing member back into an empty
// text, so an absent owner survives the round trip.
static Json TextOrNull(const std::string& text) { return text.empty() ? Json() : Json(text); }

Json StatModifier::ToJson() const {
  const Field& value = ValueOf(*this);
  // The value is written as text and parsed again to become a member of this object.
  return Json::Members{{"StatId", TextOrNull(StatId)},
                       {"OwnerId", TextOrNull(OwnerId)},
                       {"Operation", NameOf(Operation)},
                       {"Type", NameOf(Type())},
                       {"Value", Json::Parse(WriteJson(*value.type, value.In(this)))}};
}

std::shared_ptr<StatModifier> StatModifier::FromJson(const Json& json) {
  const auto text = [&](std::string_view name) {
    const Json* member = json.Find(name);
    return member && !member->IsNull() ? member->AsText() : std::string();
  };
  // Type has to be read before Value, since it decides which class is made and thus what Value is
  // read into.
  const auto modifier = StatsUtility::CreateModifier({.Id = text("StatId"), .Type = json["Type"].As<StatType>()});
  modifier->OwnerId = text("OwnerId");
  modifier->Operation = json["Operation"].As<StatModifierOperation>();
  const Field& value = ValueOf(*modifier);
  ReadJson(*value.type, value.In(modifier.get()), json["Value"]);
  return modifier;
}

}  // namespace Talvero::Ottrel::Commons::inline Stats
