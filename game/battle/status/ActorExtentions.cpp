/*
 * Answers questions about an actor from his layer, his current clip and his status. ModifiersOf is
 * the gate for all that needs a status: it gives null when any link is absent, and the questions
 * turn that into no or an empty text. Lists and single entries are told apart only by Runs, which
 * lets the same two helpers serve buffs, debuffs and ailments.
 */
#include "game/battle/status/ActorExtentions.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/animation/AnimationName.h"
#include "game/battle/status/ActorStatus.h"
#include "game/battle/status/ActorStatusModifier.h"
#include "game/foundation/objects/Layers.h"

namespace Radez::QV::Battle {
namespace {

// The order of the tests matters, as each is made only when the one before has succeeded. The
// pointer leads into the actor's status and is meant for use at once, not for keeping.
const StatusModifiers::ActorStatusModifier* ModifiersOf(const Ref<Actor>& actor) {
  return actor && actor->StatusController() && actor->Status() ? &actor->Status()->StatusModifier() : nullptr;
}

// An ailment's entry is the ailment; that of a buff is a list, which stays when it is empty.
bool Runs(const StatusModifiers::ActorStatusModifier::ModifierPtr&) { return true; }
bool Runs(const std::vector<StatusModifiers::ActorStatusModifier::ModifierPtr>& list) { return !list.empty(); }

// An entry that is there need not count. With an empty list under Attack and a filled one under
// MoveSpeed, Attack gives no, while MoveSpeed and None give yes.
bool HasRunning(const auto& modifiers, StatusModifierType wanted) {
  for (const auto& [type, entry] : modifiers)
    if ((wanted == StatusModifierType::None || type == wanted) && Runs(entry)) return true;
  return false;
}

// The comma depends on the text so far and not on the position, so a skipped entry leaves no stray
// one: an empty Attack before a running MoveSpeed gives "MoveSpeed".
std::string NamesOfRunning(const auto& modifiers) {
  std::string names;
  for (const auto& [type, entry] : modifiers) {
    if (!Runs(entry)) continue;
    if (!names.empty()) names += ',';
    names += NameOf(type);
  }
  return names;
}

}  // namespace

// The side is read from the layer of the actor's object, so a change of layer changes the answer
// here and in IsPlayerCharacter.
bool ActorExtentions::IsAlly(const Ref<Actor>& actor) { return actor && actor->Host()->Layer() == Layers::Ally; }
bool ActorExtentions::IsEnemy(const Ref<Actor>& actor) { return actor && actor->Host()->Layer() == Layers::Enemy; }
bool ActorExtentions::IsPlayerCharacter(const Ref<Actor>& actor) { return IsAlly(actor) && actor->IsMine(); }

// The modifiers serve here only as proof that a status exists. An actor without one counts as not
// alive.
bool ActorExtentions::IsAlive(const Ref<Actor>& actor) { return ModifiersOf(actor) && actor->Status()->IsAlive(); }
// Since IsAlive is also no for an actor without a status, such a one counts as knocked out while a
// smash clip plays.
bool ActorExtentions::IsSmashKnockout(const Ref<Actor>& actor) {
  return actor && ExtensionMethods::IsSmash(actor->CurrentAnimation()) && !IsAlive(actor);
}
// Clip and modifiers must both allow it. The modifiers are tested first, because a null there may
// mean that there is no actor to ask for a clip.
bool ActorExtentions::CanMove(const Ref<Actor>& actor) {
  const auto* modifiers = ModifiersOf(actor);
  return modifiers && ExtensionMethods::CanMove(actor->CurrentAnimation()) && modifiers->CanMove();
}
bool ActorExtentions::CanAttack(const Ref<Actor>& actor) {
  const auto* modifiers = ModifiersOf(actor);
  return modifiers && ExtensionMethods::CanAttack(actor->CurrentAnimation()) && modifiers->CanAttack();
}

bool ActorExtentions::HasBuff(const Ref<Actor>& actor, StatusModifierType type) {
  const auto* modifiers = ModifiersOf(actor);
  return modifiers && HasRunning(modifiers->Buffs(), type);
}
bool ActorExtentions::HasDebuff(const Ref<Actor>& actor, StatusModifierType type) {
  const auto* modifiers = ModifiersOf(actor);
  return modifiers && HasRunning(modifiers->Debuffs(), type);
}
bool ActorExtentions::HasAilment(const Ref<Actor>& actor, StatusModifierType type) {
  const auto* modifiers = ModifiersOf(actor);
  return modifiers && HasRunning(modifiers->Ailments(), type);
}

// Names types, not single buffs: an entry with three of one type appears once. The order is that
// of the container.
std::string ActorExtentions::GetBuffText(const Ref<Actor>& actor) {
  const auto* modifiers = ModifiersOf(actor);
  return modifiers ? NamesOfRunning(modifiers->Buffs()) : "";
}
std::string ActorExtentions::GetDebuffText(const Ref<Actor>& actor) {
  const auto* modifiers = ModifiersOf(actor);
  return modifiers ? NamesOfRunning(modifiers->Debuffs()) : "";
}
std::string ActorExtentions::GetAilmentText(const Ref<Actor>& actor) {
  const auto* modifiers = ModifiersOf(actor);
  return modifiers ? NamesOfRunning(modifiers->Ailments()) : "";
}

}  // namespace Radez::QV::Battle
