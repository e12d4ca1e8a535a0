#include "game/app/Neighbours.h"

#include "engine/core/Single.h"

namespace Radez::QV {
namespace {

// Made by static objects, and kept when tests forget everything else.
std::vector<void (*)(Neighbours&)>& Owners() {
  static auto* owners = new std::vector<void (*)(Neighbours&)>();
  return *owners;
}

struct Introduced {
  Introduced() {
    for (const auto introduce : Owners()) introduce(all);
  }
  Neighbours all;
};

}  // namespace

Neighbours& Neighbours::Get() { return Engine::Single<Introduced>().all; }

Neighbours::Owner::Owner(void (*introduce)(Neighbours&)) { Owners().push_back(introduce); }

}  // namespace Radez::QV
