#pragma once
#include "game/foundation/Exceptions.h"
#include "protocol/api/Endpoint.h"

namespace Radez::QV::Exceptions {

// A request that failed, in the words in which the player was told: the message is the title of the popup.
class QVResponseException : public QVException {
public:
  QVResponseException(const std::string& title, Protocol::ErrorData error) : QVException(title), Error(std::move(error)) {}
  Protocol::ErrorData Error;
  bool MayHaveArrived = true;  // false: the server has surely never heard of the request
};

}  // namespace Radez::QV::Exceptions
