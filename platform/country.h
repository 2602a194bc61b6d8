// Where the player lives, as his device tells it.
#pragma once

#include <cstdlib>
#include <string>
#include <string_view>

namespace Talvero::Platform {

// "DE" of "de_DE.UTF-8"; empty when the device doesn't tell.
inline std::string Country() {
  for (const char* name : {"LC_ALL", "LC_MONETARY", "LANG"}) {
    const char* value = std::getenv(name);
    const std::string locale = value ? value : "";
    if (const size_t end = locale.find('_'); end != std::string::npos) return locale.substr(end + 1, 2);
  }
  return "";
}

}  // namespace Talvero::Platform
