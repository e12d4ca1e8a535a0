#pragma once
#include <list>

#include "game/foundation/EngineNames.h"

namespace Radez::QV::Networking {

// A request's place in the queue.
class ApiTicket {
public:
  explicit ApiTicket(bool isBackground);
  ~ApiTicket() { Leave(); }
  ApiTicket(const ApiTicket&) = delete;
  ApiTicket& operator=(const ApiTicket&) = delete;

  Observable<Unit> Turn() const;  // one value, when all before it have left
  void Leave();

private:
  bool isBackground;
  Subject<Unit> turn;
};

}  // namespace Radez::QV::Networking
