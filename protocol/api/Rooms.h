#pragma once
// The way into the broker over which the rooms of a shared server run.
#include "protocol/api/Endpoint.h"
#include "protocol/api/ShortText.h"

namespace Radez::QV::Protocol {

// What the server knows of the properties by which members and rooms describe themselves.
namespace RoomProperties {
inline constexpr const char* MemberName = "un";
inline constexpr const char* Disclosure = "C1";
inline constexpr std::uint8_t Private = 1;
}  // namespace RoomProperties

struct RoomsLogin {
  FIELDS(RoomsLogin, (std::string, Address), (std::string, Token), (std::uint32_t, Seconds))
};
struct RoomsLoginResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (Engine::Bytes, Login))
  };
  FIELDS(RoomsLoginResponse, (PayloadData, Payload))
  SEALED(Payload.Login, RoomsLogin)
};
struct RoomsLoginRequest {
  ENDPOINT(Get, "/rooms/login", Player, RoomsLoginResponse)
  // The way back into a room does not wait behind a request that is stuck. It changes no record, so its place in the order does not matter.
  static constexpr bool IsUrgent = true;
  FIELDS(RoomsLoginRequest, (ShortText<256>, Room))  // as it stands in the broker's subjects; empty for the lobby
};

}  // namespace Radez::QV::Protocol
