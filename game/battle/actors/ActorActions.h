#pragma once
#include "game/battle/actors/Fwd.h"
#include "game/battle/runtime/Fwd.h"
#include "game/foundation/events/InputSystems.h"

namespace Radez::QV::Battle {

// The one door by which a finger, a mind or a gimmick asks an actor to act. What his ailments forbid goes no further; whether he obeys the
// rest is up to the state that he is in.
struct ActorActions {
  static void OnIdle(const Ref<Actor>& actor);
  static void OnMove(const Ref<Actor>& actor, vec3 forward, const Events::InputSystems::JoystickMove* joystickMove = nullptr);
  static void OnAttack(const Ref<Actor>& actor);
  static void OnDodge(const Ref<Actor>& actor, vec3 direction, vec2 directionOnScreen);
  static void OnActiveSkill(const Ref<Actor>& actor, std::int32_t skillId, std::int32_t index);
  static void OnActiveSkill(const Ref<Actor>& actor, std::int32_t index);  // whatever the actor has in that slot, from 1
  static void OnMemberChange(const Ref<Actor>& actor, const PartyMemberPtr& member);
  static void OnSpring(const Ref<Actor>& actor);
};

}  // namespace Radez::QV::Battle
