#include "engine/net/RoomWire.h"

#include <gtest/gtest.h>

#include "engine/data/Crypto.h"
#include "engine/net/RoomMoments.h"

namespace Engine {
namespace {

using Kind = RoomEvent::Kind;

TEST(RoomWireTest, EveryValueKeepsItsType) {
  const std::vector<CallValue> values{std::monostate(),
                                      std::uint8_t(1),
                                      true,
                                      std::int32_t(-1),
                                      std::int64_t(1),
                                      1.f,
                                      std::string("名"),
                                      Bytes(),
                                      Bytes(3),
                                      std::vector<std::int32_t>{1, -70'000},
                                      vec3(1, 2.5f, -3)};
  const PropertyTable table{{"a", std::uint8_t(1)}, {"b", std::numeric_limits<std::int64_t>::min()}, {"c", std::string()}, {"d", 1}};
  const Bytes whole = WriteRoomMessage(RoomEvent{.What = Kind::Call, .Properties = table, .Arguments = values, .Account = "1"});
  const auto read = std::get<RoomEvent>(ReadRoomMessage(whole));
  EXPECT_TRUE(read.Arguments == values);
  EXPECT_TRUE(read.Properties == table);
  EXPECT_EQ(read.Account, "");
  for (std::size_t size = 0; size < whole.size(); ++size) EXPECT_THROW(ReadRoomMessage(std::span(whole).first(size)), FormatError) << size;
}

TEST(RoomWireTest, WhatIsSaidInOneBreathIsShort) {
  RoomEvents said;
  for (int number = 5; number < 8; ++number)
    said.push_back({.What = Kind::Call, .Token = 77, .Number = number, .View = 100'001, .Method = "DamageRPC", .Arguments = {number}});
  said[1].What = Kind::MemberProperties;
  said[1].Properties = {{"a", true}};
  const Bytes written = WriteRoomMessage(said);
  EXPECT_LT(written.size(), 100u);
  const RoomEvents read = AdmitRoomEvents(written, "8");
  ASSERT_EQ(read.size(), 3u);
  for (std::size_t place = 0; place < 3; ++place) {
    EXPECT_EQ(read[place].What, said[place].What);
    EXPECT_EQ(read[place].Token, 77);
    EXPECT_EQ(read[place].Number, said[place].Number);
    EXPECT_TRUE(read[place].Arguments == said[place].Arguments);
    EXPECT_EQ(read[place].Account, "8");
  }
  EXPECT_EQ(read[1].Properties.size(), 1u);
  EXPECT_EQ(RoomMoments::NumberOf(read[0].Method), RoomMoments::NumberOf("DamageRPC")) << "also where nobody knows that name";

  const RoomSheaf sheaf{{"8", written}, {"9", {}}};
  EXPECT_EQ(AdmitRoomSheaf(WriteRoomSheaf(sheaf)), sheaf);
  EXPECT_TRUE(AdmitRoomSheaf(written).empty());
}

TEST(RoomWireTest, WhatIsNoMessageIsRefused) {
  const auto made = [](const char* name, std::vector<CallValue> place) {
    return WriteRoomMessage(RoomEvent{.What = Kind::Made, .Method = name, .Arguments = std::move(place)});
  };
  const auto streamed = [](CallValue value) { return WriteRoomMessage(RoomSnapshot{.Views = {{1, {std::move(value)}}}}); };
  ASSERT_NO_THROW(ReadRoomMessage(made("battle/Actor", {vec3(0), 1.f, vec3(0)})));
  ASSERT_NO_THROW(ReadRoomMessage(FromHex("950101008090")));
  const std::pair<const char*, Bytes> cases[] = {
      {"more behind it", FromHex("95010100809000")},
      {"a list of four thousand million", FromHex("ddffffffff")},
      {"lists without end", Bytes(20'000, std::byte{0x91})},
      {"a number too wide", FromHex("9501cf0000010000000000008090")},
      {"a text for a number", FromHex("95a13101008090")},
      {"an unknown type", FromHex("95010100810191920900"
                                  "90")},
      {"too long", streamed(Bytes(LongestRoomMessage))},
      {"no number", streamed(vec3(0, NAN, 0))},
      {"an unknown event", WriteRoomMessage(RoomEvent{.What = Kind{200}})},
      {"an unknown target", WriteRoomMessage(RoomEvent{.What = Kind::Call, .Target = 9})},
      {"a room for nobody", WriteRoomMessage(RoomEvent{.What = Kind::Created, .Options = {.MaxMembers = 0}})},
      {"an overfull card", WriteRoomMessage(RoomCard{.MemberCount = 5, .MaxMembers = 4})},
      {"an object without a place", made("Actor", {vec3(0), 1, vec3(0)})},
      {"a template outside the content", made("../../Actor", {vec3(0), 1.f, vec3(0)})},
  };
  for (const auto& [what, bytes] : cases) EXPECT_THROW(ReadRoomMessage(bytes), FormatError) << what;
}

}  // namespace
}  // namespace Engine
