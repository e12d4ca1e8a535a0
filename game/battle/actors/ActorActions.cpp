/*
 * Turns a request to act into a message on the actor's own broker, which his state machine may
 * take up or refuse. Most requests pass one gate first, and what is held back there vanishes
 * without an answer. Idle and spring go out ungated.
 */
#include "game/battle/actors/ActorActions.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/runtime/BattleRecords.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/status/ActorStatus.h"
#include "game/battle/status/ActorStatusModifier.h"
#include "game/world/maps/MapStatus.h"

namespace Radez::QV::Battle {
namespace {

using Ailments = StatusModifiers::ActorStatusModifier;

// While the map pauses nobody does anything.
bool May(const Ref<Actor>& actor, bool (Ailments::*allow)() const) {
  // Each test guards the next: the actor before his status, the status before its modifier. An
  // actor without a status is refused.
  return !Maps::MapStatus::IsPaused() && actor && actor->Status() && (actor->Status()->StatusModifier().*allow)();
}

}  // namespace

// Goes out even while the map pauses. The actor must exist, since nothing here tests him.
void ActorActions::OnIdle(const Ref<Actor>& actor) { actor->Publish<Events::Battle::Idle>(); }

void ActorActions::OnMove(const Ref<Actor>& actor, vec3 forward, const Events::InputSystems::JoystickMove* joystickMove) {
  if (May(actor, &Ailments::CanMove)) actor->Publish<Events::Battle::Move>(forward, joystickMove);
}

void ActorActions::OnAttack(const Ref<Actor>& actor) {
  if (May(actor, &Ailments::CanAttack)) actor->Publish<Events::Battle::Attack>();
}

void ActorActions::OnDodge(const Ref<Actor>& actor, vec3 direction, vec2 directionOnScreen) {
  if (May(actor, &Ailments::CanDodge)) actor->Publish<Events::Battle::Dodge>(direction, directionOnScreen);
}

void ActorActions::OnActiveSkill(const Ref<Actor>& actor, std::int32_t skillId, std::int32_t index) {
  if (!May(actor, &Ailments::CanActiveSkill)) return;
  actor->Publish<Events::Battle::ActiveSkill>(skillId, index);
  // Reached only by casts that passed the gate. It logs the request, whether or not a change of
  // state follows.
  Environment::Instance().Records().LogActiveSkill(actor, skillId, index);
}

void ActorActions::OnActiveSkill(const Ref<Actor>& actor, std::int32_t index) {
  // Gated here as well, because the slot is looked up through the actor before the other overload
  // could test him.
  if (May(actor, &Ailments::CanActiveSkill)) OnActiveSkill(actor, actor->Skill()->GetSkillId(index), index);
}

void ActorActions::OnMemberChange(const Ref<Actor>& actor, const PartyMemberPtr& member) {
  if (May(actor, &Ailments::CanMemberChange)) actor->Publish<Events::Battle::MemberChange>(member);
}

void ActorActions::OnSpring(const Ref<Actor>& actor) { actor->Publish<Events::Battle::Spring>(); }

}  // namespace Radez::QV::Battle
