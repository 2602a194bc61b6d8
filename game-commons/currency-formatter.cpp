#include "game-commons/currency-formatter.h"

#include <fmt/core.h>

namespace Talvero::Ottrel::Commons {

// Its first three characters, without a decimal point or zero at the end.
static std::string ThreeDigits(float value) {
  std::string text = fmt::format("{:.2f}", value).substr(0, 3);
  if (text.ends_with(".0")) text.erase(text.size() - 2);
  if (text.ends_with('.')) text.pop_back();
  return text;
}

std::string FormatShortAmount(int value) {
  if (value < 1000) return fmt::format("{}", value);
  if (value == 1000) return "1,000";
  if (value < 999'995) return ThreeDigits(value / 1000.0f) + "K";  // from there on it would round to 1000K
  if (value < 100'000'000) return ThreeDigits(value / 1'000'000.0f) + "M";
  return fmt::format("{}M", value / 1'000'000);
}

}  // namespace Talvero::Ottrel::Commons
