#include "game-commons/Runtime/Stats/stat-calculation.h"

#include <functional>

namespace Talvero::Ottrel::Commons::inline Stats {

// What the modifiers add up to. Whole numbers are added in 64 bits, so that a sum that is too large shows.
template <class Number>
struct Sums {
  Number added = 0;
  float percents = 100;
  float Factor() const { return percents / 100; }
};

// The part is the value itself or one end of a range.
template <class Number, class T, class Part>
static Sums<Number> Sum(const StatModifierList& modifiers, Part part) {
  Sums<Number> sums;
  for (const auto& modifier : modifiers) {
    const auto value = std::invoke(part, std::get<T>(modifier->GetValue()));
    if (modifier->Operation == StatModifierOperation::Additive)
      sums.added += value;
    else
      sums.percents += float(value);
  }
  return sums;
}

static int Fitting(int64_t value) {
  if (std::in_range<int>(value)) return int(value);
  throw std::overflow_error(fmt::format("A stat can't be {}", value));
}

static int WholeStat(const StatModifierList& modifiers) {
  const auto sums = Sum<int64_t, int>(modifiers, std::identity());
  return Fitting(RoundToInt64(float(Fitting(sums.added)) * sums.Factor()));
}

static float FloatStat(const StatModifierList& modifiers) {
  const auto sums = Sum<double, float>(modifiers, std::identity());
  return float(sums.added) * sums.Factor();
}

// The factor is rounded first: a range of whole numbers only grows to twice, three times and so on.
static int EndOfWholeRange(const StatModifierList& modifiers, int IntRange::*end) {
  const auto sums = Sum<int64_t, IntRange>(modifiers, end);
  return Fitting(Fitting(sums.added) * RoundToInt64(sums.Factor()));
}

static float EndOfRange(const StatModifierList& modifiers, float FloatRange::*end) {
  const auto sums = Sum<float, FloatRange>(modifiers, end);
  return sums.added * sums.Factor();
}

StatValue CalculateStat(StatType type, const StatModifierList& modifiers) {
  for (auto modifier = modifiers.rbegin(); modifier != modifiers.rend(); ++modifier)
    if ((*modifier)->Operation == StatModifierOperation::Set) return (*modifier)->GetValue();
  switch (type) {
    case StatType::Int:
      return WholeStat(modifiers);
    case StatType::Float:
      return FloatStat(modifiers);
    case StatType::IntRange:
      return IntRange{EndOfWholeRange(modifiers, &IntRange::Min), EndOfWholeRange(modifiers, &IntRange::Max)};
    case StatType::FloatRange:
      return FloatRange{EndOfRange(modifiers, &FloatRange::Min), EndOfRange(modifiers, &FloatRange::Max)};
  }
  throw std::invalid_argument(fmt::format("Unknown StatType: {}", int(type)));
}

}  // namespace Talvero::Ottrel::Commons::inline Stats
