// Names in other spellings, as analytics, stored keys and labels want them. Letters are those from A to Z.
#pragma once

#include <string>

namespace Talvero::Commons::inline Utilities::StringUtility {

std::string ToPascalCase(const std::string& original);            // "hello world_2d" gives "HelloWorld2D"
std::string ToCamelCase(const std::string& original);             // "helloWorld2D"
std::string ToSnakeCase(const std::string& original);             // "XPBar2" gives "xp_bar_2"
std::string ConvertPascalCaseToSpaces(const std::string& input);  // "RoomWinPopup" gives "Room Win Popup"

}  // namespace Talvero::Commons::inline Utilities::StringUtility
