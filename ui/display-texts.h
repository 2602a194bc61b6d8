// Texts as players read them.
#pragma once

#include <cstdint>
#include <string>

namespace Talvero::UI {

std::string ToDisplayString(int64_t value);      // "1,234,567"
std::string WithoutRichText(std::string value);  // "<b>Big</b> box" gives "Big box"

}  // namespace Talvero::UI
