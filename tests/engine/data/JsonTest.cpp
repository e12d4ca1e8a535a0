/*
 * Checks that records declared with FIELDS go to JSON and back under their member names, and that
 * text which does not fit is refused with its place.
 */
#include "engine/data/Json.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

struct Setting {
  FIELDS(Setting, (std::vector<std::int32_t>, Values))
};
struct Parcel {
  // The third entry is the default, which a member keeps when the text has no value for it.
  FIELDS(Parcel, (std::uint64_t, Big), (std::int8_t, Small, -1), (float, Rate, 0.5f), (bool, IsOn), (std::string, Name, "x"),
         (std::optional<int>, Maybe), (std::vector<Setting>, Inner))
};

TEST(Json, RecordsKeepTheirMemberNames) {
  EXPECT_EQ(ToJson(Setting{{62, 126, 248, 0, 6, 1}}), R"({"Values":[62,126,248,0,6,1]})");
  const std::string text =
      R"({"Big":18446744073709551615,"Small":-128,"Rate":0.25,"IsOn":true,"Name":"é\"\n","Maybe":null,"Inner":[{"Values":[-1]}]})";
  // The text must come back letter for letter. Big is the largest 64-bit number, which a detour
  // through double would round, and the empty optional is written as null.
  EXPECT_EQ(ToJson(FromJson<Parcel>(text)), text);
}

TEST(Json, WhatIsUnknownOrMissingDoesNotHurt) {
  const auto read = FromJson<Parcel>(R"( {"Other": [{}], "Small": null, "Rate": 2, "IsOn": true} )");
  // Null leaves the default -1 in place, just as a missing member would.
  EXPECT_EQ(read.Small, -1);
  EXPECT_EQ(read.Rate, 2);
  EXPECT_TRUE(read.IsOn);
}

TEST(Json, WhatDoesNotFitIsAnErrorThatNamesThePlace) {
  // 128 and -129 lie one beyond either end of int8. Numbers are not taken for booleans, nor
  // fractions for integers.
  for (const char* text : {"", "{", R"({"Small":1,})", R"({"Small":128})", R"({"Small":-129})", R"({"Big":-1})", R"({"Small":1.5})", "[]",
                           R"({"IsOn":1})", R"({"Name":[]})", R"({"Inner":{}})"})
    EXPECT_THROW(FromJson<Parcel>(text), FormatError) << text;
  try {
    FromJson<Parcel>(R"({"Inner":[{},{"Values":["x"]}]})");
    // Places count from 0: the first Inner is empty and valid, so the fault is in the second.
    FAIL() << "A text was taken for a number.";
  } catch (const FormatError& error) { EXPECT_EQ(error.Where(), "Inner[1].Values[0]"); }
}

}  // namespace
}  // namespace Engine
