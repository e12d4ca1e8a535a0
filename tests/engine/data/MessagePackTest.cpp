/*
 * Checks the engine's MessagePack against bytes from the msgpack library and bytes written by
 * hand, so that writer and reader cannot share a mistake unnoticed. Records declared with FIELDS
 * travel as maps, whose keys WireName forms from the member names. Flat tables hold the same kind
 * of records as one list: the number of columns, their names, then the cells row by row. Written,
 * Pair and Table build input, also wrong input, and ErrorOf turns a refusal into text that can be
 * compared.
 */
#include "engine/data/MessagePack.h"

#include <gmock/gmock.h>

#define MSGPACK_NO_BOOST
#include <msgpack.hpp>

#include "engine/core/Single.h"
#include "engine/data/Text.h"
#include "engine/data/WallClock.h"
#include "engine/maths/Vectors.h"

namespace Engine {
namespace {

using testing::ElementsAre;

struct Period {
  FIELDS(Period, (DateTime, Start), (DateTime, End))
};
enum class Element : std::uint8_t { None, Fire };

struct Skill {
  FIELDS(Skill, (std::uint8_t, Skill1Id), (float, Rate, 1.5f))
  bool operator==(const Skill&) const = default;
};
struct Hero {
  // Level and Name have defaults other than zero and empty, so that a default that was kept can be
  // told from a value that was read.
  FIELDS(Hero, (std::uint16_t, Level, 7), (std::int32_t, MaxHP), (std::string, Name, "none"), (bool, IsNew), (Element, Element),
         (std::vector<Skill>, Skills), (std::optional<std::string>, Comment), (std::optional<Skill>, Leader), (Bytes, Notice),
         (std::vector<std::uint16_t>, Slots), (double, Luck), (glm::vec3, Place))
  bool operator==(const Hero&) const = default;
};

// What the library itself writes.
using Packer = msgpack::packer<msgpack::sbuffer>;
Bytes Written(const std::function<void(Packer&)>& write) {
  msgpack::sbuffer buffer;
  Packer packer(buffer);
  write(packer);
  const auto bytes = AsBytes({buffer.data(), buffer.size()});
  // Copies the bytes, since the buffer ends with this function.
  return {bytes.begin(), bytes.end()};
}
// A record with one member.
template <class... Values>
Bytes Pair(const char* key, const Values&... values) {
  // One value makes a whole record. With none, the map ends after its key and the caller appends
  // the bytes of the value, however broken.
  return Written([&](Packer& packer) {
    packer.pack_map(1).pack(key);
    (packer.pack(values), ...);
  });
}
Bytes BytesOf(std::initializer_list<int> numbers) {
  Bytes bytes;
  // The cast keeps the low eight bits, so numbers and letters can stand side by side in a list.
  for (const int number : numbers) bytes.push_back(static_cast<std::byte>(number));
  return bytes;
}

template <class T>
std::string ErrorOf(const Bytes& bytes) {
  // Success gives "none", so an error that fails to come shows up as a difference in the text.
  try {
    Unpack<T>(bytes);
    return "none";
  } catch (const FormatError& error) { return error.what(); }
}

Hero SomeHero() {
  Hero hero;
  // The values need longer forms than the shortest: 300 does not fit a byte, -70000 not 16 bits,
  // and 40 letters exceed the 31 of a short text.
  hero.Level = 300;
  hero.MaxHP = -70000;
  hero.Name = std::string(40, 'n');
  // No enumerator has this value; it must survive all the same.
  hero.Element = static_cast<Element>(200);
  hero.Skills = {{1, 2.0f}, {255, -0.25f}};
  // Set but empty, which has to stay different from absent. Leader is left unset for the other
  // case.
  hero.Comment = "";
  hero.Notice = BytesOf({0, 255});
  hero.Slots = {0, 128, 65535};
  hero.Luck = 0.1;
  hero.Place = {1, 2, 3};
  return hero;
}

TEST(MessagePack, FormsKeysFromMembers) {
  // These cases fit one rule: a capital gets an underscore if a small letter came anywhere before
  // it and no underscore stands right in front. So UserID splits into user_i_d, while HTTPStatus
  // has no small letter before its S and stays in one piece.
  const std::pair<const char*, const char*> cases[] = {
      {"NewAssetBundleKey", "new_asset_bundle_key"},
      {"UserID", "user_i_d"},
      {"Skill1Id", "skill1_id"},
      {"MaxHP", "max_h_p"},
      {"HTTPStatus", "httpstatus"},
      {"Foo_Bar", "foo_bar"},
      {"HP", "hp"},
      {"C0", "c0"},
      {"viewType", "view_type"},
      {"", ""},
  };
  for (const auto& [member, key] : cases) EXPECT_EQ(WireName(member), key);
}

TEST(MessagePack, RecordsComeBackAsTheyWere) {
  EXPECT_EQ(Unpack<Hero>(Pack(SomeHero())), SomeHero());
  EXPECT_EQ(Unpack<std::vector<Hero>>(Pack(std::vector<Hero>{{}, SomeHero()})), (std::vector<Hero>{{}, SomeHero()}));
}

// In the first bytes 0x82 opens a map of two, 0xA9 and 0xA4 are texts of nine and four letters,
// and 0xCA is a 32-bit float: 2.0f is 40 00 00 00.
TEST(MessagePack, WritesTodaysShortestForms) {
  // Whole floats stay floats, zeros and empty texts are written, what is absent is not.
  EXPECT_EQ(Pack(Skill{0, 2.0f}),
            BytesOf({0x82, 0xA9, 's', 'k', 'i', 'l', 'l', '1', '_', 'i', 'd', 0, 0xA4, 'r', 'a', 't', 'e', 0xCA, 0x40, 0, 0, 0}));
  msgpack::object_handle handle;
  const Bytes bytes = Pack(Hero());
  // The library reads and prints the bytes, so this check does not depend on the engine's own
  // reader. The two unset optionals, comment and leader, do not appear.
  msgpack::unpack(handle, reinterpret_cast<const char*>(bytes.data()), bytes.size());
  std::ostringstream text;
  text << handle.get();
  EXPECT_EQ(
      text.str(),
      R"text({"level":7,"max_h_p":0,"name":"none","is_new":false,"element":0,"skills":[],"notice":"BIN(size:0)","slots":[],"luck":0,"place":[0,0,0]})text");

  // 0x96 is a list of six. 127 and -32 are the last numbers that fit into their own first byte;
  // -33 needs D0 DF and 128 needs CC 80. 65535 takes two bytes after CD, and 65536 takes four
  // after CE.
  EXPECT_EQ(Pack(std::vector<std::int64_t>{127, -32, -33, 128, 65535, 65536}),
            BytesOf({0x96, 0x7F, 0xE0, 0xD0, 0xDF, 0xCC, 0x80, 0xCD, 0xFF, 0xFF, 0xCE, 0, 1, 0, 0}));
  EXPECT_EQ(Pack(BytesOf({1, 2})), BytesOf({0xC4, 2, 1, 2}));
  // Short texts end at 31 letters, so 32 need a separate length byte after 0xD9.
  EXPECT_EQ(Pack(std::string(32, 'x'))[0], std::byte{0xD9});
}

TEST(MessagePack, TakesEveryFormOfANumberThatFits) {
  const Bytes forms = Written([](Packer& packer) {
    // The pack_fix calls write the width in their name even where one byte would do. The reader
    // has to judge by the value, not by its form: a 64-bit 4 fits a uint8_t. Nil reads as 0.
    packer.pack_array(10).pack_fix_uint8(1).pack_fix_uint16(2).pack_fix_uint32(3).pack_fix_uint64(4).pack_fix_int8(5).pack_fix_int16(6);
    packer.pack_fix_int32(7).pack_fix_int64(8).pack(9).pack_nil();
  });
  EXPECT_THAT(Unpack<std::vector<std::uint8_t>>(forms), ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 0));
  EXPECT_EQ(Pack(std::vector<std::uint8_t>{1, 2}), BytesOf({0x92, 1, 2})) << "numbers, not a block";
  EXPECT_THAT(Unpack<std::vector<std::uint8_t>>(Pack(BytesOf({1, 2}))), ElementsAre(1, 2)) << "which they once were";
  EXPECT_THAT(Unpack<std::vector<std::int16_t>>(forms), ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 0));
  EXPECT_THAT(Unpack<std::vector<float>>(forms), ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 0));

  // Most of these stand at or just past the end of a form: -129 leaves 8 bits, -32769 leaves 16,
  // and 65536 needs 32.
  const std::vector<std::int64_t> edges{INT64_MIN, INT32_MIN, -32769, -129, -1, 0, 255, 65536, INT64_MAX};
  EXPECT_EQ(Unpack<std::vector<std::int64_t>>(Written([&](Packer& packer) { packer.pack(edges); })), edges);
  EXPECT_EQ(Unpack<float>(Written([](Packer& packer) { packer.pack(-1.5); })), -1.5f);
}

TEST(MessagePack, DatesTravelAsSecondsAndArriveInLocalTime) {
  WallClock::SetForTests(DateTime::UnixEpoch, "Asia/Tokyo");
  // 86400 seconds are one day after the epoch, midnight in universal time and nine in the morning
  // in Tokyo.
  const DateTime date = Unpack<DateTime>(Pack(std::uint32_t{86400}));
  EXPECT_EQ(FormatDate("yyyy-MM-dd HH:mm", date), "1970-01-02 09:00");
  EXPECT_EQ(Pack(date), Pack(std::uint32_t{86400}));
  EXPECT_EQ(Pack(date + 500ms), Written([](Packer& packer) { packer.pack(86400.5); })) << "nothing is cut off";
  EXPECT_EQ(Pack(DateTime()), Written([](Packer& packer) { packer.pack_nil(); })) << "not set";
  // This many seconds before the epoch is the first day of the year 1, zero ticks. It counts as
  // not set and is not moved by the zone.
  EXPECT_EQ(Unpack<DateTime>(Pack(-62135596800.0)).Ticks, 0) << "the same in older files";

  const std::vector<Period> periods{{date + 500ms, {}}};
  const Bytes table = PackRows(periods);
  // Five entries: the column count 2, two names, and the two cells of the single row. The end that
  // is not set becomes nil, and its cell stays, since cells are found by their position.
  EXPECT_EQ(table, Written([](Packer& packer) { packer.pack_array(5).pack(2).pack("start").pack("end").pack(86400.5).pack_nil(); }));
  EXPECT_EQ(UnpackRows<Period>(table)[0].Start, date + 500ms);
  EXPECT_EQ(UnpackRows<Period>(table)[0].End.Ticks, 0);
  // There is no fixture here to give the device's clock and zone back to later tests.
  ResetSingles();
}

TEST(MessagePack, WhatIsMissingUnknownOrNilKeepsTheDefault) {
  const Bytes bytes = Written([](Packer& packer) {
    packer.pack_map(6);
    packer.pack("name").pack_nil();
    // An unknown value is skipped whole. The "level" inside it must not be taken for the hero's.
    packer.pack("unknown").pack(std::map<std::string, std::vector<int>>{{"level", {1, 2}}});
    // A key need not be a text; such a pair is skipped as well.
    packer.pack(5).pack(6);
    packer.pack("level").pack(1);
    packer.pack("notice").pack(std::vector<int>{1, 255});
    // Of two values for the same key the later one wins, so Level ends as 2.
    packer.pack("level").pack(2);
  });
  Bytes padded = bytes;
  // Sixteen zero bytes after the value do not disturb the reading.
  padded.resize(bytes.size() + 16);
  const Hero hero = Unpack<Hero>(padded);
  EXPECT_EQ(hero.Name, "none");
  EXPECT_EQ(hero.Level, 2);
  EXPECT_EQ(hero.Notice, BytesOf({1, 255}));
  EXPECT_EQ(hero.Comment, std::nullopt);
}

TEST(MessagePack, WhatDoesNotFitIsAnErrorThatNamesThePlace) {
  // The place uses the member's name, not its key. Byte 12 is the position after the number: 1
  // byte for the map, 6 for the key and 5 for 65536.
  EXPECT_EQ(ErrorOf<Hero>(Pair("level", 65536)), "Level: is a number beyond the range of its field (byte 12)");
  EXPECT_THAT(ErrorOf<std::vector<Hero>>(Written([](Packer& packer) {
                packer.pack_array(2).pack_map(0).pack_map(1).pack("skills").pack_array(1).pack_map(1).pack("rate").pack("x");
              })),
              testing::StartsWith("[1].Skills[0].Rate: is no number"));
  // A value must be of its field's kind and range: 2147483648 is one too many for int32, 1 is no
  // boolean, and an enumerator's name is no number. The library writes a vector of char as a
  // binary block, which is no text. The last entry is empty input.
  const Bytes wrong[] = {Pair("level", -1),
                         Pair("level", 1.5f),
                         Pair("level", true),
                         Pair("max_h_p", INT64_C(2147483648)),
                         Pair("is_new", 1),
                         Pair("name", 5),
                         Pair("name", std::vector<char>{'x'}),
                         Pair("skills", 1),
                         Pair("element", 256),
                         Pair("element", "Fire"),
                         Pair("notice", "text"),
                         Pair("notice", std::vector<int>{256}),
                         Pair("leader", std::vector<int>{1}),
                         Pair("place", std::vector<float>{1, 2}),
                         Pack(5),
                         {}};
  for (const Bytes& bytes : wrong) EXPECT_THROW(Unpack<Hero>(bytes), FormatError) << testing::PrintToString(bytes);
}

TEST(MessagePack, NothingThatIsCutShortOrLiesAboutItsLengthPasses) {
  const Bytes good = Pack(SomeHero());
  // A break at any byte must be noticed, also one that falls between two members, because the map
  // has announced how many pairs follow.
  for (std::size_t size = 0; size < good.size(); ++size) EXPECT_THROW(Unpack<Hero>(std::span(good).first(size)), FormatError) << size;
  // These bytes open a binary block, an extension, a text, a list and a map, each with a 32-bit
  // length. The length says 4294967295 where two bytes follow, so it must be checked against the
  // rest of the input before anything is reserved.
  for (const int kind : {0xC6, 0xC9, 0xDB, 0xDD, 0xDF}) {
    const Bytes lie = BytesOf({kind, 0xFF, 0xFF, 0xFF, 0xFF, 1, 1});
    EXPECT_THROW(Unpack<std::vector<Hero>>(lie), FormatError) << kind;
    // Below an unknown key the value is only skipped, and skipping has to check lengths too.
    Bytes unknown = Pair("unknown");
    unknown.insert(unknown.end(), lie.begin(), lie.end());
    EXPECT_THROW(Unpack<Hero>(unknown), FormatError) << kind;
  }
  // 0xC1 is the one first byte that MessagePack leaves unused.
  EXPECT_THAT(ErrorOf<std::vector<int>>(BytesOf({0x91, 0xC1})), testing::HasSubstr("begins no value"));
  EXPECT_THAT(ErrorOf<std::vector<Hero>>(Written([&](Packer& packer) {
                // Here the length is true, but about one megabyte of empty maps would grow into a
                // million heroes, so the reader limits the memory as well.
                packer.pack_array(1'000'000);
                for (int count = 0; count < 1'000'000; ++count) packer.pack_map(0);
              })),
              testing::HasSubstr("memory"));

  Bytes deep = Pair("unknown");
  // The map and 63 lists of one make 64 levels, which still pass. The list inserted below, in
  // front of the final 0, is the 65th.
  deep.insert(deep.end(), 63, std::byte{0x91});
  deep.push_back(std::byte{0});
  EXPECT_NO_THROW(Unpack<Hero>(deep));
  deep.insert(deep.end() - 1, std::byte{0x91});
  EXPECT_THAT(ErrorOf<Hero>(deep), testing::HasSubstr("too deeply"));
}

struct Row {
  FIELDS(Row, (std::uint32_t, Id), (std::optional<std::string>, Name), (std::int32_t, Value, 4))
  bool operator==(const Row&) const = default;
};

// A table that holds these columns, and whatever the function adds.
Bytes Table(std::size_t cells, const std::vector<std::string>& columns, const std::function<void(Packer&)>& write) {
  return Written([&](Packer& packer) {
    // The list announces the count in cells, whatever the function really packs, so a test can
    // make a table that holds less than it says.
    packer.pack_array(static_cast<std::uint32_t>(1 + columns.size() + cells)).pack(columns.size());
    for (const std::string& column : columns) packer.pack(column);
    write(packer);
  });
}

TEST(FlatTables, ComeBackAsTheyWere) {
  // A value of 0 must be written, or it would come back as the default 4. The missing name becomes
  // a nil cell.
  const std::vector<Row> rows{{1, "one", -5}, {2, std::nullopt, 0}};
  EXPECT_EQ(PackRows(rows),
            Table(6, {"id", "name", "value"}, [](Packer& packer) { packer.pack(1).pack("one").pack(-5).pack(2).pack_nil().pack(0); }));
  EXPECT_EQ(UnpackRows<Row>(PackRows(rows)), rows);
  EXPECT_TRUE(UnpackRows<Row>(PackRows(std::vector<Row>())).empty());
}

TEST(FlatTables, FindTheirColumnsByName) {
  // Nine cells in three columns make three rows. Nil in the second leaves the defaults, so Value
  // becomes 4; the unknown column is passed over whatever it holds, and Name has no column at all.
  const Bytes bytes = Table(9, {"value", "unknown", "id"}, [](Packer& packer) {
    packer.pack(10).pack(std::map<int, std::string>{{1, "x"}, {2, "y"}}).pack(1);
    packer.pack_nil().pack(5).pack_nil();
    packer.pack(30).pack("x").pack(3);
  });
  EXPECT_THAT(UnpackRows<Row>(bytes), ElementsAre(Row{1, std::nullopt, 10}, Row{0, std::nullopt, 4}, Row{3, std::nullopt, 30}));
}

TEST(FlatTables, LeaveOutALastRowThatIsNotComplete) {
  // Three cells in two columns make one row and a rest of one cell, which is dropped without an
  // error.
  EXPECT_THAT(UnpackRows<Row>(Table(3, {"id", "value"}, [](Packer& packer) { packer.pack(1).pack(2).pack(3); })),
              ElementsAre(Row{1, std::nullopt, 2}));
}

TEST(FlatTables, AreReadWholeOrNotAtAll) {
  const auto one = [](Packer& packer) { packer.pack(1); };
  // In order: no column count, no columns, fewer names than announced, a number as a name, a
  // negative count, no list, 256 columns, one cell where two are announced, and a count close to
  // the limit of 32 bits.
  const Bytes wrong[] = {
      Written([](Packer& packer) { packer.pack_array(0); }),
      Written([](Packer& packer) { packer.pack_array(1).pack(0); }),
      Written([](Packer& packer) { packer.pack_array(2).pack(2).pack("id"); }),
      Written([](Packer& packer) { packer.pack_array(3).pack(1).pack(5).pack(1); }),
      Written([](Packer& packer) { packer.pack_array(2).pack(-1).pack("id"); }),
      Written([](Packer& packer) { packer.pack(1); }),
      Table(1, std::vector<std::string>(256, "id"), one),
      Table(2, {"id"}, one),
      Table(0xFFFFFF00, {"id"}, one),
  };
  for (const Bytes& bytes : wrong) EXPECT_THROW(UnpackRows<Row>(bytes), FormatError) << testing::PrintToString(bytes);
  try {
    UnpackRows<Row>(Table(3, {"id"}, [](Packer& packer) { packer.pack(1).pack(2).pack("three"); }));
    // The first two rows were fine, but the exception leaves the caller with none of them.
    FAIL() << "A text was taken for a number.";
  } catch (const FormatError& error) { EXPECT_EQ(error.Where(), "[2].Id"); }
}

TEST(FlatTables, CanBeVisitedCellByCell) {
  struct Listing : CellVisitor {
    std::string text;
    // Comes before the cells. Four cells in two columns give a row count of 2.
    void OnColumns(std::span<const std::string_view> names, std::size_t rowCount) override {
      for (const std::string_view name : names) text.append(name) += ' ';
      text += std::to_string(rowCount);
    }
    // Only the column is passed, so a visitor knows a new row by the column going back to 0. A nil
    // cell matches no kind below and leaves nothing after its colon.
    void OnCell(std::size_t column, const PackedValue& cell) override {
      text += " " + std::to_string(column) + ":";
      if (cell.Kind == PackedKind::Text) text += AsText(cell.Content());
      if (cell.Kind == PackedKind::Integer) text += std::to_string(cell.Integer);
      // For a text Content() gives the letters, for a list bytes that Unpack reads as a list
      // again.
      if (cell.Kind == PackedKind::List) text += testing::PrintToString(Unpack<std::vector<int>>(cell.Content()));
    }
  } listing;
  ReadFlatArray(Table(4, {"a", "b"}, [](Packer& packer) { packer.pack("x").pack(5).pack_nil().pack(std::vector<int>{1, 300}); }), listing);
  EXPECT_EQ(listing.text, "a b 2 0:x 1:5 0: 1:{ 1, 300 }");
}

}  // namespace
}  // namespace Engine
