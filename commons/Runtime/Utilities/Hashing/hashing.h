// Seeds made of texts and of other seeds.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <string_view>

namespace Talvero::Commons::inline Utilities {

namespace FNV1 {
uint32_t ComputeHash(std::initializer_list<uint32_t> seeds);
}

namespace HashingUtilities {
uint32_t Djb2(std::string_view text);
}

namespace StringUtility {
uint32_t AsUintSeed(std::string_view source);  // by MD5
}

}  // namespace Talvero::Commons::inline Utilities
