/*
 * Holds the names of the calls that are of the moment and the one rule for pacing views, in an
 * object made on first use, so that static initialisers may register in any order.
 */
#include "engine/net/RoomMoments.h"

namespace Engine {
namespace {

// Filled before `main`, and never emptied.
struct Known {
  std::set<std::string_view> Momentary;
  RoomMoments::Pace Pace = nullptr;
};
Known& Names() {
  static auto* known = new Known();
  return *known;
}

}  // namespace

bool RoomMoments::Add(std::initializer_list<std::string_view> calls) {
  // Only views are kept: the names must live as long as the program, as literals do.
  Names().Momentary.insert(calls.begin(), calls.end());
  return true;
}
bool RoomMoments::Has(std::string_view call) { return Names().Momentary.contains(call); }

bool RoomMoments::SetPace(Pace pace) {
  Names().Pace = pace;
  return true;
}
double RoomMoments::PaceOf(const NetworkView& view) { return Names().Pace ? Names().Pace(view) : 0; }

}  // namespace Engine
