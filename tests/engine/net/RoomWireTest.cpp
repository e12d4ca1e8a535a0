#include "engine/net/RoomWire.h"

#include <gtest/gtest.h>

#include "engine/data/Crypto.h"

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

TEST(RoomWireTest, WhatIsNoMessageIsRefused) {
  const auto made = [](const char* name, std::vector<CallValue> place) {
    return WriteRoomMessage(RoomEvent{.What = Kind::Made, .Method = name, .Arguments = std::move(place)});
  };
  const auto streamed = [](CallValue value) { return WriteRoomMessage(RoomSnapshot{.Views = {{1, {std::move(value)}}}}); };
  ASSERT_NO_THROW(ReadRoomMessage(made("battle/Actor", {vec3(0), 1.f, vec3(0)})));
  ASSERT_NO_THROW(ReadRoomMessage(FromHex("93010180")));
  const std::pair<const char*, Bytes> cases[] = {
      {"more behind it", FromHex("9301018000")},
      {"a list of four thousand million", FromHex("ddffffffff")},
      {"lists without end", Bytes(20'000, std::byte{0x91})},
      {"a number too wide", FromHex("9301cf000001000000000080")},
      {"a text for a number", FromHex("93a1310180")},
      {"an unknown type", FromHex("930101810191920900")},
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
