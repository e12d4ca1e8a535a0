#pragma once
#include <deque>

#include "driver/Driver.h"
#include "driver/roaming/Logbook.h"
#include "driver/roaming/Wayfinder.h"

namespace Radez::QV::Roads {

// A player without a plan, on a bad line. He mostly goes for what he has seldom touched, and so gets deep into the game; he also taps
// blindly, waits for no screen to stand, and puts the phone away. The same seed gives the same journey.
class Roamer {
public:
  struct Temper {
    bool IsDrawn = false;         // now and then
    bool IsSentBadLinks = false;  // many, and damaged ones among them
  };
  Roamer(Driver& driver, std::uint32_t seed, Temper temper) : driver(driver), temper(temper), dice(seed) {}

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
  void LookForLight();
  void Note(const std::string& deed);

  // --- Whims ---
  void FollowWhim();
  void TapSomething();
  void TapBlindly();
  void TapTwice();
  void Hold();
  void Swipe();
  void SwipeAndTap();
  void TurnWheel();
  void Carry();
  void PressBack();
  void PressBackWhileHolding();
  void Type();
  void PutAway();
  void BreakRequests();
  void ChangeLine();
  void Linger();
  void FollowLink();
  void GoOnOuting();
  bool TapWhenItComes(std::string_view name);
  bool Fight();  // when a battle runs

  // --- In a room ---
  bool MeetOthers();  // when he is in one
  void SetOutTogether();
  void Tell(const std::string& step);
  void TellGuest(int guest, std::string_view deed);

  // --- Chance ---
  Aim Choose();  // something that can be touched; any point when there is nothing
  vec2 AnyPoint();

  Driver& driver;
  const Temper temper;
  Dice dice;
  Logbook logbook;
  Wayfinder wayfinder;
  std::deque<std::string> lastDeeds;
  Seconds start{0};
  int darkLooks = 0;        // without a popup, one after the other
  std::vector<int> guests;  // the residents in his room
};

}  // namespace Radez::QV::Roads
