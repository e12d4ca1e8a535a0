#pragma once
#include <deque>
#include <random>

#include "driver/Driver.h"
#include "driver/roaming/Bearings.h"
#include "driver/roaming/Logbook.h"

namespace Radez::QV::Roads {

// A player without a plan, on a bad line. He mostly goes for what he has seldom touched, and so gets deep into the game; he also taps
// blindly, waits for no screen to stand, and puts the phone away. The same seed gives the same journey.
class Roamer {
public:
  Roamer(Driver& driver, std::uint32_t seed, bool isDrawn) : driver(driver), isDrawn(isDrawn), dice(seed) {}

  // For so much of the game's time. Every few minutes, and at the end, he must find his home; a Mishap tells what he did last.
  void Roam(Seconds span);
  const Logbook& Journey() const { return logbook; }

private:
  struct Aim {
    vec2 Point;
    std::string Name;
  };

  void Wander(Seconds span);
  void FindHome();
  void MakeFor(const std::string& place, const std::string& icon);
  void StepTowards(const std::string& icon);
  void LookAround();
  void Note(const std::string& deed);

  // --- Whims ---
  void FollowWhim();
  void TapSomething();
  void TapBlindly();
  void TapTwice();
  void Hold();
  void Swipe();
  void Carry();
  void PressBack();
  void PressBackWhileHolding();
  void Type();
  void PutAway();
  void BreakRequests();
  void ChangeLine();
  void Linger();
  bool MeetOthers();  // when he is in a room
  bool Fight();       // when a battle runs

  // --- Chance ---
  Aim Choose();  // something that can be touched; any point when there is nothing
  vec2 AnyPoint();
  int Between(int least, int most);
  bool OneIn(int times) { return Between(1, times) == 1; }
  template <class List>
  const auto& OneOf(const List& list) {
    return list[Between(0, static_cast<int>(std::size(list)) - 1)];
  }

  Driver& driver;
  const bool isDrawn;
  std::mt19937 dice;
  Logbook logbook;
  Bearings bearings;
  std::deque<std::string> lastDeeds;
  Seconds start{0};
  std::vector<int> guests;  // the residents in his room
};

}  // namespace Radez::QV::Roads
