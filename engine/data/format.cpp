#include "engine/data/format.h"

#include <charconv>
#include <cmath>

namespace Engine {
namespace {

// --- numbers

struct NumberForm {
  size_t leastWhole = 1, leastDecimals = 0, mostDecimals = 0;
  std::string separator = "";  // between groups of three digits
};

// A number by its digits, so that it rounds as a reader would do it.
class Decimal {
 public:
  explicit Decimal(int64_t number) : Decimal(std::to_string(number)) {}
  explicit Decimal(double number) {
    char digits[400];
    const auto end = std::to_chars(digits, std::end(digits), number, std::chars_format::fixed).ptr;
    *this = Decimal(std::string(digits, end));
  }

  std::string Written(const NumberForm& form) && {
    Round(form.mostDecimals);
    if (whole.find_first_not_of('0') == whole.npos && decimals.find_first_not_of('0') == decimals.npos) sign.clear();
    while (decimals.size() > form.leastDecimals && decimals.back() == '0') decimals.pop_back();
    decimals.resize(std::max(decimals.size(), form.leastDecimals), '0');
    if (whole == "0" && form.leastWhole == 0) whole.clear();
    if (whole.size() < form.leastWhole) whole.insert(0, form.leastWhole - whole.size(), '0');
    for (size_t at = whole.size(); at > 3;) whole.insert(at -= 3, form.separator);
    return sign + whole + (decimals.empty() ? "" : ".") + decimals;
  }

 private:
  explicit Decimal(std::string text) {
    if (text[0] == '-') sign = "-";
    const auto point = std::min(text.find('.'), text.size());
    whole = text.substr(sign.size(), point - sign.size());
    decimals = text.substr(std::min(point + 1, text.size()));
  }

  void Round(size_t places) {
    if (decimals.size() <= places) return;
    const bool up = decimals[places] >= '5';
    decimals.resize(places);
    if (!up) return;
    std::string digits = "0" + whole + decimals;
    size_t at = digits.size() - 1;
    for (; digits[at] == '9'; --at) digits[at] = '0';
    ++digits[at];
    whole = digits.substr(digits[0] == '0', digits.size() - places - (digits[0] == '0'));
    decimals = digits.substr(digits.size() - places);
  }

  std::string sign, whole, decimals;
};

// "#,##0.0#" without anything around it.
NumberForm ReadNumberForm(std::string_view pattern) {
  NumberForm form{0};
  bool decimals = false;
  for (char c : pattern) {
    if (c == '.') {
      decimals = true;
    } else if (c != '0' && c != '#') {
      form.separator = c;
    } else if (decimals) {
      ++form.mostDecimals;
      if (c == '0') form.leastDecimals = form.mostDecimals;
    } else if (c == '0' || form.leastWhole > 0) {
      ++form.leastWhole;
    }
  }
  return form;
}

// "n2" and its like: a letter and perhaps a count.
std::string FormatByLetter(auto number, char letter, std::string_view count) {
  size_t digits = 0;
  const bool counted = std::from_chars(count.data(), count.data() + count.size(), digits).ec == std::errc();
  digits = std::min<size_t>(digits, 20);
  switch (letter | 0x20) {
    case 'n':
    case 'f':
      if (!counted) digits = 2;
      return Decimal(number).Written({1, digits, digits, letter == 'n' || letter == 'N' ? "," : ""});
    case 'd':
      return Decimal(number).Written({std::max<size_t>(digits, 1)});
    case 'x':
      if constexpr (std::is_same_v<decltype(number), int64_t>)
        return letter == 'x' ? fmt::format("{:0{}x}", static_cast<uint64_t>(number), digits)
                             : fmt::format("{:0{}X}", static_cast<uint64_t>(number), digits);
  }
  return fmt::to_string(number);
}

std::string Format(auto number, std::string_view pattern) {
  const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
  if (pattern.empty()) return fmt::to_string(number);
  if (std::isalpha(static_cast<unsigned char>(pattern[0])) && std::all_of(pattern.begin() + 1, pattern.end(), isDigit))
    return FormatByLetter(number, pattern[0], pattern.substr(1));
  const auto start = pattern.find_first_of("0#"), last = pattern.find_last_of("0#");
  if (start == pattern.npos) return std::string(pattern);
  return std::string(pattern.substr(0, start)) +
         Decimal(number).Written(ReadNumberForm(pattern.substr(start, last + 1 - start))) +
         std::string(pattern.substr(last + 1));
}

std::string Format(std::string_view text, std::string_view) { return std::string(text); }

// --- dates and lengths of time

// Writes each run of a letter as that part of a time, with at least as many digits as there are letters. `part` gives
// the number for a letter, or -1 when it means nothing.
std::string FormatParts(std::string_view pattern, auto part) {
  std::string text;
  while (!pattern.empty()) {
    const char letter = pattern[0];
    if (letter == '\\' && pattern.size() > 1) {  // what follows is no part
      text += pattern[1];
      pattern.remove_prefix(2);
      continue;
    }
    const size_t run = std::min(pattern.find_first_not_of(letter), pattern.size());
    const int64_t number = part(letter);
    if (number < 0)
      text += pattern.substr(0, run);
    else if (letter == 'f')  // the first digits of seven
      text += fmt::format("{:07}", number).substr(0, run);
    else
      text += fmt::format("{:0{}}", letter == 'y' && run == 2 ? number % 100 : number, run);
    pattern.remove_prefix(run);
  }
  return text;
}

int64_t PartOfDay(TimeSpan time, char letter) {
  const std::chrono::hh_mm_ss clock(time);
  switch (letter) {
    case 'H':
      return clock.hours().count() % 24;
    case 'm':
      return clock.minutes().count();
    case 's':
      return clock.seconds().count();
    case 'f':
      return clock.subseconds().count();
    default:
      return -1;
  }
}

std::string Format(DateTime time, std::string_view pattern) {
  if (pattern.empty()) return ToText(time);
  const auto day = CalendarDay(time);
  const auto clock = TimeOfDay(time);
  return FormatParts(pattern, [&](char letter) -> int64_t {
    switch (letter) {
      case 'y':
        return int(day.year());
      case 'M':
        return unsigned(day.month());
      case 'd':
        return unsigned(day.day());
      case 'h':
        return (PartOfDay(clock, 'H') + 11) % 12 + 1;
      default:
        return PartOfDay(clock, letter);
    }
  });
}

std::string Format(TimeSpan span, std::string_view pattern) {
  if (pattern.empty()) return ToText(span);
  const auto length = std::chrono::abs(span);
  return FormatParts(pattern, [&](char letter) {
    if (letter == 'd') return static_cast<int64_t>(length / std::chrono::days(1));
    return PartOfDay(length, letter == 'h' ? 'H' : letter);
  });
}

}  // namespace

FormatValue::FormatValue(float number) {
  char digits[32];
  const auto end = std::to_chars(digits, std::end(digits), number).ptr;
  std::from_chars(digits, end, value.emplace<double>());
}

std::string FormatText(std::string_view format, std::initializer_list<FormatValue> values) {
  std::string text;
  while (!format.empty()) {
    const auto brace = std::min(format.find_first_of("{}"), format.size());
    text += format.substr(0, brace);
    format.remove_prefix(brace);
    if (format.empty()) break;

    size_t index = 0;
    const auto close = std::min(format.find('}'), format.size());
    const auto [end, error] = std::from_chars(format.data() + 1, format.data() + close, index);
    const std::string_view rest(end, format.data() + close - end);  // ":0.00"
    if (format.size() > 1 && format[1] == format[0]) {              // "{{" or "}}"
      text += format[0];
      format.remove_prefix(2);
    } else if (format[0] == '{' && close < format.size() && error == std::errc() && index < values.size() &&
               (rest.empty() || rest[0] == ':')) {
      const auto pattern = rest.substr(rest.empty() ? 0 : 1);
      text += std::visit([&](auto value) { return Format(value, pattern); }, values.begin()[index].value);
      format.remove_prefix(close + 1);
    } else {
      text += format[0];
      format.remove_prefix(1);
    }
  }
  return text;
}

}  // namespace Engine
