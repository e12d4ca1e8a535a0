#include "engine/core/Single.h"

#include <vector>

namespace Engine {
namespace {

struct Kept {
  void* object;
  void (*destroy)(void*);
  void (*forget)();
};
std::vector<Kept>& KeptSingles() {
  static auto* kept = new std::vector<Kept>();
  return *kept;
}

}  // namespace

void Detail::KeepSingle(void* object, void (*destroy)(void*), void (*forget)()) { KeptSingles().push_back({object, destroy, forget}); }

void ResetSingles() {
  // While one goes, it may use others; what is made anew meanwhile goes too.
  while (!KeptSingles().empty()) {
    const Kept last = KeptSingles().back();
    KeptSingles().pop_back();
    last.destroy(last.object);
    last.forget();
  }
}

}  // namespace Engine
