/*
 * Checks how identifiers and free text are turned into Pascal, camel and snake case and into
 * spaced words, with tables of inputs and exact results.
 */
#include "commons/Runtime/Utilities/strings.h"

#include <gtest/gtest.h>

namespace Talvero::Commons::inline Utilities::StringUtility {
namespace {

using Case = std::pair<const char*, const char*>;

TEST(Strings, InPascalAndCamelCase) {
  // In a run of capitals the last one starts the next word if a small letter follows, as in
  // XMLParser. A letter after a digit is capitalised. An apostrophe vanishes without starting a
  // word.
  for (auto [text, pascal] : {Case{"hello world_2d", "HelloWorld2D"},
                              {"XMLParser", "XmlParser"},
                              {"ABC", "Abc"},
                              {"AB12", "Ab12"},
                              {"ABC1d", "Abc1D"},
                              {"it's  a\ttrap!", "ItsATrap"},
                              {"_x__y_", "XY"},
                              {"VadedeSpecials", "VadedeSpecials"},
                              {"čaj", "Aj"},
                              {"", ""}})
    EXPECT_EQ(ToPascalCase(text), pascal) << text;
  EXPECT_EQ(ToCamelCase("VadedeSpecials"), "vadedeSpecials");
  // There is no first letter to make small here.
  EXPECT_EQ(ToCamelCase(""), "");
}

TEST(Strings, InSnakeCase) {
  // A number is a word of its own, as in level_2_boss.
  for (auto [text, snake] : {Case{"RoomStarted", "room_started"},
                             {"XPBar", "xp_bar"},
                             {"Level2Boss", "level_2_boss"},
                             {"boss_sub_room", "boss_sub_room"},
                             {"PlayerXP", "player_xp"},
                             {"ABC1", "1"},
                             {"", ""}})
    EXPECT_EQ(ToSnakeCase(text), snake) << text;
}

TEST(Strings, AsWords) {
  // Unlike in snake case, a run of capitals is split: XP becomes two words.
  for (auto [text, words] : {Case{"RoomWinPopup", "Room Win Popup"}, {"aB", "a B"}, {"XP", "X P"}, {"", ""}})
    EXPECT_EQ(ConvertPascalCaseToSpaces(text), words) << text;
}

}  // namespace
}  // namespace Talvero::Commons::inline Utilities::StringUtility
