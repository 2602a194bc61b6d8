#pragma once

#include <string>

namespace Talvero::Ottrel::Commons {

// Large amounts in three digits: "950", "1.5K", "12K", "2.5M".
std::string FormatShortAmount(int value);

}  // namespace Talvero::Ottrel::Commons
