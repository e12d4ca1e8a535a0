#pragma once
// The way into the broker over which the rooms of a shared server run.
#include "protocol/api/Endpoint.h"

namespace Radez::QV::Protocol {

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
  FIELDS(RoomsLoginRequest)
};

}  // namespace Radez::QV::Protocol
