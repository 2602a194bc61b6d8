#include "engine/data/format.h"

#include <gtest/gtest.h>

#include <limits>

namespace Engine {

TEST(Format, WritesValuesAsTheirPlacesTell) {
  const auto date = MakeDate(2024, 3, 5, ParseTimeSpan("14:07:09.25"));
  const auto span = ParseTimeSpan("1.02:03:04");
  struct Case {
    const char* format;
    FormatValue value;
    const char* text;
  };
  const Case cases[] = {
      {"Level {0}!", 7, "Level 7!"},
      {"{0}", -0.5, "-0.5"},
      {"{0}", 0.1f, "0.1"},
      {"{0}", true, "True"},
      {"{0:00}", 5, "05"},
      {"{0:00}", 123, "123"},
      {"{0:0.00}M", 1.234567, "1.23M"},
      {"{0:0.00M}", 25.0, "25.00M"},
      {"{0:0.00}", 2.675, "2.68"},
      {"{0:0.00}", 0.285f, "0.29"},
      {"{0:0.00}", 0.0049, "0.00"},
      {"{0:0.00}", -0.0049, "0.00"},
      {"{0:0.00}", 999.995, "1000.00"},
      {"{0:0.0}", 12.34, "12.3"},
      {"{0:0}", 0.5, "1"},
      {"{0:0.##}", 3.0, "3"},
      {"{0:0.##}", 3.456, "3.46"},
      {"{0:0.0000}", 1e-7, "0.0000"},
      {"{0:#.##}", 0.5, ".5"},
      {"{0:n0}", 1234567, "1,234,567"},
      {"{0:N0}", -1234, "-1,234"},
      {"{0:n0}", 999, "999"},
      {"{0:n2}", 12.5, "12.50"},
      {"{0:n2}", 1234.5, "1,234.50"},
      {"{0:# ##0}", 12500, "12 500"},
      {"{0:#,##0.0}", 1234567.89, "1,234,567.9"},
      {"{0:X8}", 0xBEEFu, "0000BEEF"},
      {"{0:d3}", 7, "007"},
      {"{0:n0}", std::numeric_limits<int64_t>::min(), "-9,223,372,036,854,775,808"},
      {"{0:yyyy-MM-dd HH:mm:ssZ}", date, "2024-03-05 14:07:09Z"},
      {"{0:yyMMddHHmmss}", date, "240305140709"},
      {"{0:MMddhhMMss}", date, "0305020309"},
      {"{0:fff}", date, "250"},
      {"{0:h:mm}", MakeDate(2024, 1, 1), "12:00"},
      {"{0:hh\\:mm\\:ss}", span, "02:03:04"},
      {"{0:d}d {0:h}h", span, "1d 2h"},
      {"{0}", span, "1.02:03:04"},
  };
  for (auto& [format, value, text] : cases) EXPECT_EQ(FormatText(format, {value}), text) << format;
}

TEST(Format, PutsSeveralValuesWhereTheyBelong) {
  EXPECT_EQ(FormatText("<color=#{2}>{1}</color>/{0}", {20, "a", std::string("FFCC00")}), "<color=#FFCC00>a</color>/20");
}

// Designers' slips must be seen, not end the game.
TEST(Format, LeavesWhatItCannotFill) {
  const std::pair<const char*, const char*> cases[] = {
      {"{1} {0}", "{1} 5"}, {"{", "{"},       {"}", "}"},
      {"{0", "{0"},         {"{}", "{}"},     {"{x}", "{x}"},
      {"{{0}}", "{0}"},     {"{0:", "{0:"},   {"{-1}", "{-1}"},
      {"{0,5}", "{0,5}"},   {"{0:zz}", "zz"}, {"{0:x}", "5"},
      {"{ {0}", "{ 5"},     {"{0:q7}", "5"},  {"{99999999999999999999}", "{99999999999999999999}"},
  };
  for (auto& [format, text] : cases) EXPECT_EQ(FormatText(format, {5}), text);
}

}  // namespace Engine
