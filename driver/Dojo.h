#pragma once
#include "driver/Driver.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/hits/HitData.h"

namespace Radez::QV::Roads {

// A real battle in which nobody fights back, for trying blows, reactions and ailments:
//
//   Dojo dojo(driver, {10, 20});          // the party, by its heroes' stages
//   const auto dummy = dojo.Dummy(1.5f);
//   dojo.Tap();
//   dojo.Await(dummy, Dojo::State::Damage);
class Dojo {
public:
  using State = Actor::TransitionEventType;
  enum class Build { Sturdy, AsInItsRow };

  // Starts the game if need be, and returns when the hero is free to act.
  Dojo(Driver& driver, const std::vector<std::uint32_t>& heroStages, const std::string& quest = "110110101");
  explicit Dojo(Driver& driver) : driver(driver) {}  // one that is open already

  static Ref<Actor> Hero();
  static State StateOf(const Ref<Actor>& actor);

  // The map's greatest enemy, so far before the hero. A sturdy one neither breaks nor falls.
  Ref<Actor> Dummy(float distance, Build build = Build::Sturdy);
  static Ref<Actor> LastDummy();
  static void Harden(const Ref<Actor>& actor);
  // The hero back at his start, and the dummy so far before him, once both stand.
  void LineUp(const Ref<Actor>& dummy, float distance);

  // --- The player ---
  void Tap();
  void Flick(vec2 way);        // up is away from the camera
  static void Cast(int slot);  // as its button does, ready or not

  // As if a collider of the attacker's had touched the victim.
  static void Deal(const Battle::HitData& blow, const Ref<Actor>& attacker, const Ref<Actor>& victim);
  static Battle::HitData Blow(float power);

  void Await(const Ref<Actor>& actor, State state, Seconds patience = Seconds(8));

private:
  Driver& driver;
};

}  // namespace Radez::QV::Roads
