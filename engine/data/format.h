// Texts with places for values, as authored files hold them: "Level {0}", "{1:0.00}M", "{0:HH:mm}".
//
// Numbers are written the English way in every country. They round half away from zero, by the digits a reader would
// see: 2.675 as "0.00" gives 2.68.
#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>

#include "engine/time.h"

namespace Engine {

// One value for a place in a format. It lives only as long as the call.
struct FormatValue {
  std::variant<int64_t, double, std::string_view, DateTime, TimeSpan> value;

  FormatValue(std::integral auto number) : value(static_cast<int64_t>(number)) {}
  FormatValue(bool yes) : value(yes ? "True" : "False") {}
  FormatValue(double number) : value(number) {}
  FormatValue(float number);  // as the short decimal number it prints as
  FormatValue(const std::string& text) : value(std::string_view(text)) {}
  FormatValue(std::string_view text) : value(text) {}
  FormatValue(const char* text) : value(std::string_view(text)) {}
  FormatValue(DateTime time) : value(time) {}
  FormatValue(TimeSpan span) : value(span) {}
};

// Puts the values into "{0}", "{1}" and so on. After a colon a place may tell how:
//
//   whole numbers and reals   0 and # are digits, 0 always shown: "00", "0.00", "0.##M"; grouped: "#,##0", "# ##0"
//                             "n2" grouped with two decimals, "X8" eight hexadecimal digits, "d3" three digits
//   dates                     "yyyy-MM-dd HH:mm:ss", also yy M d H h m s; hh counts to 12; f are parts of a second
//   lengths of time           "d", "hh:mm:ss", "m:ss"
//
// "{{" is a brace. A place without a value, or a brace that opens none, stays as it is written.
std::string FormatText(std::string_view format, std::initializer_list<FormatValue> values);

}  // namespace Engine
