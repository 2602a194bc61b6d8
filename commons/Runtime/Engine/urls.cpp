#include "commons/Runtime/Engine/urls.h"

#include <fmt/format.h>

namespace Talvero::Commons::Engine {

static bool StaysAsItIs(char letter) {
  return ('a' <= letter && letter <= 'z') || ('A' <= letter && letter <= 'Z') || ('0' <= letter && letter <= '9') ||
         std::string_view("-_.~").find(letter) != std::string_view::npos;
}

std::string EscapeString(std::string_view text) {
  std::string escaped;
  for (const char letter : text)
    if (StaysAsItIs(letter))
      escaped += letter;
    else
      escaped += fmt::format("%{:02X}", static_cast<unsigned char>(letter));
  return escaped;
}

}  // namespace Talvero::Commons::Engine
