#include "engine/core/Single.h"

#include <mutex>
#include <vector>

namespace Engine {
namespace {

struct Kept {
  std::atomic<void*>* place;
  void (*destroy)(void*);
};
std::vector<Kept>& KeptSingles() {
  static auto* kept = new std::vector<Kept>();
  return *kept;
}

}  // namespace

void* Detail::MakeSingle(std::atomic<void*>& place, void* (*make)(), void (*destroy)(void*)) {
  static auto* making = new std::recursive_mutex();  // while one is made, it may use others
  const std::lock_guard lock(*making);
  if (!place) {
    place = make();
    KeptSingles().push_back({&place, destroy});
  }
  return place;
}

void ResetSingles() {
  // While one goes, it may use others; what is made anew meanwhile goes too.
  while (!KeptSingles().empty()) {
    const Kept last = KeptSingles().back();
    KeptSingles().pop_back();
    last.destroy(*last.place);
    *last.place = nullptr;
  }
}

}  // namespace Engine
