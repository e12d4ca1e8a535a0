#pragma once
// What keeps a room cheap: most of what its members show each other is of one moment.
#include "engine/net/Rooms.h"

namespace Engine {

// A remote call that is only seen or heard for a moment is OF_THE_MOMENT("PlayRPC"): it travels with the streams. It arrives behind all
// that was said before it, but what follows may overtake it, and who is away never hears of it. Only calls to All and Others can be such.
struct RoomMoments {
  static bool Add(std::initializer_list<std::string_view> calls);
  static bool Has(std::string_view call);

  // How long the others may wait for the news of a view that moves, in seconds. Without such a rule they wait for none.
  using Pace = double (*)(const NetworkView&);
  static bool SetPace(Pace pace);
  static double PaceOf(const NetworkView& view);

  // By which a call travels. A program that does not know the name has a stand-in for it, and can pass it on.
  static std::int32_t NumberOf(std::string_view call);
  static std::string NameOf(std::int32_t number);
};

}  // namespace Engine

#define OF_THE_MOMENT(...) \
  [[maybe_unused]] static const bool HOUSE_JOIN(momentaryCalls, __COUNTER__) = ::Engine::RoomMoments::Add({__VA_ARGS__});
