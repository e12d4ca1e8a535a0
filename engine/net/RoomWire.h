#pragma once
// The form in which the members of a room speak to each other: MessagePack lists, short because they fly ten times a second.
#include "engine/net/RoomLink.h"

namespace Engine {

using RoomMessage = std::variant<RoomEvent, RoomSnapshot, RoomCard, RoomEvents>;

inline constexpr std::size_t LongestRoomMessage = 32 << 10;

// What a link vouches for is not written.
Bytes WriteRoomMessage(const RoomMessage& message);
// All that other players send enters here. A wrong length, type or range is a FormatError, and so is a number that is none.
RoomMessage ReadRoomMessage(std::span<const std::byte> bytes);

// The same for a link, which goes on: what is no such message is logged and dropped. The sender's account is filled in.
template <class Message>
std::optional<Message> AdmitRoomMessage(std::span<const std::byte> bytes, const std::string& sender);
// Of a log: one event, or several.
RoomEvents AdmitRoomEvents(std::span<const std::byte> bytes, const std::string& sender);

// What several members have said at about the same time, by their accounts. Around each message there is more than in it, so a server that
// passes on what they say ties it together.
using RoomSheaf = std::vector<std::pair<std::string, Bytes>>;
Bytes WriteRoomSheaf(const RoomSheaf& sheaf);
RoomSheaf AdmitRoomSheaf(std::span<const std::byte> bytes);

}  // namespace Engine
