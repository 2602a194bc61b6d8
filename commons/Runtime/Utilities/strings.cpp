#include "commons/Runtime/Utilities/strings.h"

#include <boost/algorithm/string/case_conv.hpp>
#include <boost/regex.hpp>

namespace Talvero::Commons::inline Utilities {

using boost::regex;
using boost::regex_replace;

static std::string Capitalized(std::string word) {
  static const regex start("^[a-z]"), capitalsAtTheEnd("(?<=[A-Z])[A-Z0-9]+$"), afterDigit("(?<=[0-9])[a-z]"),
      acronym("(?<=[A-Z])[A-Z]+?(?=[A-Z][a-z]|[0-9])");
  word = regex_replace(word, start, "\\U$&");
  word = regex_replace(word, capitalsAtTheEnd, "\\L$&");
  word = regex_replace(word, afterDigit, "\\U$&");
  return regex_replace(word, acronym, "\\L$&");
}

std::string StringUtility::ToPascalCase(const std::string& original) {
  static const regex dropped("[^\\s_a-zA-Z0-9]"), word("[^\\s_]+");
  return regex_replace(
      regex_replace(original, dropped, ""), word, [](const boost::smatch& match) { return Capitalized(match.str()); },
      boost::format_no_copy);
}

std::string StringUtility::ToCamelCase(const std::string& original) {
  std::string name = ToPascalCase(original);
  if (!name.empty()) name[0] = boost::to_lower_copy(name.substr(0, 1))[0];
  return name;
}

std::string StringUtility::ToSnakeCase(const std::string& original) {
  static const regex word("[A-Z][a-z]+|[A-Z]+(?=[A-Z][a-z]|$)|[a-z]+|[0-9]+");
  std::string name;
  for (boost::sregex_iterator match(original.begin(), original.end(), word), end; match != end; ++match) {
    if (!name.empty()) name += '_';
    name += boost::to_lower_copy(match->str());
  }
  return name;
}

std::string StringUtility::ConvertPascalCaseToSpaces(const std::string& input) {
  static const regex innerCapital("(?<=.)[A-Z]");
  return regex_replace(input, innerCapital, " $&");
}

}  // namespace Talvero::Commons::inline Utilities
