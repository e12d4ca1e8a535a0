#include "game/foundation/QVEvent.h"

namespace Radez::QV {
namespace {

struct SharedMessages {
  std::vector<QVEvent<>*> all;  // in order of their first use
};

}  // namespace

void QVEvent<>::AddIntance(QVEvent& message) { Engine::Single<SharedMessages>().all.push_back(&message); }

void QVEvent<>::CleanUpAll() {
  for (QVEvent* message : Engine::Single<SharedMessages>().all) message->CleanUp();
}

}  // namespace Radez::QV
