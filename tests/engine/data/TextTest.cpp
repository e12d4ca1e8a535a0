/*
 * Checks the text helpers: filling placeholders, writing numbers by a pattern, strict parsing,
 * counting UTF-8 code points, and splitting and encoding addresses. The tests are tables of input
 * and expected output, and share no state. A common rule shows in them: bad input raises no error
 * but stays as it is, gives nothing, or turns into replacement characters.
 */
#include "engine/data/Text.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

TEST(Format, FillsPlaceholders) {
  const struct {
    // Holds the finished text, because the calls differ in the number and types of their
    // arguments. A width pads but never cuts (12345 with D3 stays whole), an 8-bit integer is
    // written as a number, and an empty optional as nothing. Inserted text is not searched again,
    // so an argument "{1}" survives. Placeholders that cannot be filled stay as they stand, and
    // doubled braces are no escape.
    std::string result;
    const char* expected;
  } cases[] = {
      {Format("{0:D4}/{1:D3}/{0}", 12, 12345), "0012/12345/12"},
      {Format("{0} {1} {2}", std::uint8_t{65}, true, std::int8_t{-3}), "65 True -3"},
      {Format("{0} {1} {2}", 1.1f, 2.0, 100000.0f), "1.1 2 100000"},
      {Format("{0} {1}", 1e20, 0.00001f), "100000000000000000000 0.00001"},
      {Format("{0:F1} {1:F1} {2:F1}", 1.25f, 9.96, -0.04), "1.3 10.0 0.0"},
      {Format("{0:00.00} {1:D3}", 9.5f, -7), "09.50 -007"},
      {Format("<{0}{1}{2}>", std::optional<int>(), std::nullopt, std::optional(7)), "<7>"},
      {Format("{0} says {1}", std::string("{1}"), "hi"), "{1} says hi"},
      {Format("{color}{0}{1}{", 5), "{color}5{1}{"},
      {Format("{{0}} {0 {} {0:D} {-1} {0,5} {0:D99999}", 5), "{5} {0 {} 5 {-1} {0,5} 5"},
  };
  for (const auto& [result, expected] : cases) EXPECT_EQ(result, expected);
}

TEST(Format, WritesNumbersByAPattern) {
  // Halves round away from zero by the decimal digits: 1.15 is stored as slightly less than 1.15
  // and still gives 1.2. A # leaves out a digit that is not needed, so zero becomes an empty text.
  // A pattern without digit places gives the plain number.
  const struct {
    const char* pattern;
    double number;
    const char* expected;
  } cases[] = {
      {"00.00", 9.5, "09.50"},
      {"00.00", 10, "10.00"},
      {"00.00", 99.995, "100.00"},
      {"0.0", 0.25, "0.3"},
      {"0.0", 1.15, "1.2"},
      {"#", 0, ""},
      {"#", 10.4, "10"},
      {"#.##", 0.5, ".5"},
      {"0.#", 3, "3"},
      {"0.0#", -12.345, "-12.35"},
      {"0.0 s left.", 7, "7.0 s left."},
      {"0.", 7, "7."},
      {"Words/Missing", 2.5, "2.5"},
      {"", 2.5, "2.5"},
  };
  for (const auto& [pattern, number, expected] : cases) EXPECT_EQ(FormatNumber(pattern, number), expected) << pattern << " " << number;
  // Stands outside the table because a double cannot hold all 20 digits.
  EXPECT_EQ(FormatNumber("0", std::numeric_limits<std::uint64_t>::max()), "18446744073709551615");
}

TEST(Parse, TakesTheWholeTextOrNothing) {
  EXPECT_EQ(Parse<int>("-0012"), -12);
  EXPECT_EQ(Parse<std::uint8_t>("255"), 255);
  EXPECT_EQ(Parse<float>("0.5"), 0.5f);
  EXPECT_EQ(ParseHex<std::uint32_t>("1a"), 26u);
  // 256 and -1 are well-formed but out of range for eight unsigned bits, and are refused rather
  // than wrapped.
  for (const char* bad : {"", " 1", "1 ", "1x", "256", "-1", "0x1"}) EXPECT_FALSE(Parse<std::uint8_t>(bad)) << bad;
  for (const char* bad : {"", "1,5", "nan", "inf", "1e999"}) EXPECT_FALSE(Parse<double>(bad)) << bad;
}

TEST(CodePoints, AreCountedInUtf8) {
  // The characters take 1, 2, 3 and 4 bytes: ten bytes, four code points.
  const std::string_view name = "aé勇🐉";
  EXPECT_EQ(CodePoints(name), U"aé勇🐉");
  EXPECT_EQ(CountCodePoints(name), 4u);
  EXPECT_EQ(FirstCodePoints(name, 3), "aé勇");
  EXPECT_EQ(FirstCodePoints(name, 9), name);
  EXPECT_EQ(FromCodePoints(U"aé勇🐉"), name);
  // Each byte that is not part of a valid sequence becomes its own U+FFFD, so a three-byte
  // character cut after two gives two of them.
  const struct {
    std::string_view text;
    std::u32string_view points;
  } broken[] = {
      {"a\xE5\x8B", U"a\uFFFD\uFFFD"},                    // cut short
      {"\x80z", U"\uFFFDz"},                              // begins in the middle
      {"\xC0\xAF", U"\uFFFD\uFFFD"},                      // "/" written too long
      {"\xED\xA0\x80", U"\uFFFD\uFFFD\uFFFD"},            // half of a pair
      {"\xF4\x90\x80\x80", U"\uFFFD\uFFFD\uFFFD\uFFFD"},  // beyond the last
  };
  for (const auto& [text, points] : broken) EXPECT_EQ(CodePoints(text), points);
}

TEST(Url, IsTakenApartAsItStands) {
  // The port and the fragment are dropped, case and escapes stay, and an empty path after a host
  // becomes "/". The scheme must come first: a "://" further back in a query does not count.
  const struct {
    const char* url;
    std::vector<std::string> parts;
  } cases[] = {
      {"net.radez.qv://scene?name=HomeScene&text=a%20b", {"net.radez.qv", "scene", "/", "name=HomeScene&text=a%20b"}},
      {"https://Example.com:8080/a/../b%2f/?q=1#end", {"https", "Example.com", "/a/../b%2f/", "q=1"}},
      {"qv://", {"qv", "", "/", ""}},
      {"mailto:a@example.com?subject=x", {"mailto", "", "a@example.com", "subject=x"}},
      {"scene?name=HomeScene", {}},
      {"popup?url=https://example.com/", {}},
      {"/a/b", {}},
      {"", {}},
  };
  for (const auto& [url, parts] : cases) {
    // Stays empty when ParseUrl refuses, which the table writes as {}.
    std::vector<std::string> found;
    if (const auto read = ParseUrl(url)) found = {read->Scheme, read->Host, read->Path, read->Query};
    EXPECT_EQ(found, parts) << url;
  }
  // Encodes byte by byte, so é becomes the two escapes %C3%A9.
  EXPECT_EQ(PercentEncode("a b&c=é/-._~+"), "a%20b%26c%3D%C3%A9%2F-._~%2B");
  EXPECT_EQ(PercentEncode(""), "");
}

}  // namespace
}  // namespace Engine
