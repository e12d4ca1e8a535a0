#pragma once
#include "driver/Driver.h"
#include "driver/Errands.h"
#include "engine/ui/Fwd.h"
#include "game/battle/actors/Fwd.h"

namespace Radez::QV::Roads {

// The automatic player: walks to the next enemy, chest, switch or goal, and plays by touches alone. He is the player whom the battles are
// tuned for: he taps, uses his skills and changes heroes, and never steps aside.
class Fighter {
public:
  enum class Outcome { Open, Won, Lost };

  explicit Fighter(Driver& driver) : driver(driver) {}

  // From the battle's start, for which it waits, until its end or for that long, or until he has what was wanted. Whoever falls off the map
  // is a Mishap.
  Outcome Play(Seconds longest, const std::function<bool()>& isEnough = {});
  std::string Report() const;  // how it stands, and what he is at

private:
  static Ref<Actor> Hero();
  static vec3 Position();
  static Outcome Standing();

  void Act();
  void Reconsider();
  void Approach();
  void Strike();
  bool IsInReach() const;
  void CheckNobodyFell() const;

  // --- The finger ---
  static vec2 RestingPoint();
  void Push(vec3 direction);
  void LetGo();
  void Tap(vec2 point);
  bool TapButton(const Engine::Button& button);  // unless it is off
  bool UseButtons();

  Driver& driver;
  Errands errands;
  std::optional<Errand> errand;
  bool isPushing = false;
  float startHeight = 0;
  vec3 lastPlace{};  // where he stood when he last got on
  // When something last happened, in real seconds.
  double chosenAt = 0, gotOnAt = 0, calmAt = 0, busyAt = 0, triedButtonsAt = 0;
  std::optional<double> strikingSince;
};

}  // namespace Radez::QV::Roads
