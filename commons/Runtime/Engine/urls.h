#pragma once

#include <string>
#include <string_view>

namespace Talvero::Commons {

// A text as a part of a page's address or of a letter's ("mailto:"): "50% off" gives "50%25%20off".
std::string EscapeString(std::string_view text);
std::string EscapePath(std::string_view path);  // the same, but for its slashes

}  // namespace Talvero::Commons
