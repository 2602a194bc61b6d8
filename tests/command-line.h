// What the programs that play the game by themselves are told when they start.
#pragma once

#include <fmt/core.h>

#include <regex>
#include <string>
#include <vector>

namespace Talvero {

// The arguments, when they have the right form together ("300 2"). All others, and --help, are answered with the usage.
inline std::vector<std::string> ReadArguments(int count, char** arguments, const char* form, const char* usage) {
  std::string all;
  for (int i = 1; i < count; ++i) all += (i > 1 ? " " : "") + std::string(arguments[i]);
  if (std::regex_match(all, std::regex(form))) return {arguments + 1, arguments + count};
  const bool isAsked = all == "--help";
  fmt::print(isAsked ? stdout : stderr, "{}", usage);
  std::exit(isAsked ? 0 : 2);
}

}  // namespace Talvero
