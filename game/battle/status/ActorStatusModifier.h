#pragma once
#include <map>
#include <span>

#include "engine/core/OrderedMap.h"
#include "game/battle/hits/Fwd.h"
#include "game/battle/skills/Fwd.h"
#include "game/battle/status/ActorController.h"
#include "game/battle/status/StatusModifierType.h"

namespace Radez::QV::Battle::StatusModifiers {

struct LimitSkill;
class LimitSkillController;

// The buffs, debuffs and ailments that run on one member of a party, or on one enemy. On the bench their time stands still.
class ActorStatusModifier : public ActorController {
public:
  using ModifierPtr = std::shared_ptr<BaseStatusModifier>;
  using Running = Engine::OrderedMap<StatusModifierType, std::vector<ModifierPtr>>;  // a type stays when its last one has ended

  ActorStatusModifier(const Ref<QV::Actor>& actor, ActorStatus& status, std::span<const AilmentResist> ailmentResists);
  ~ActorStatusModifier();

  // --- What the character may do: paralysis and freeze forbid all of it ---
  bool CanAttack() const { return !IsStunned(); }
  bool CanActiveSkill() const { return !IsStunned(); }
  bool CanMove() const { return !IsStunned(); }
  bool CanDodge() const { return !IsStunned(); }
  bool CanMemberChange() const { return !IsStunned(); }

  // --- What runs, in the order of the starts ---
  const Running& Buffs() const { return buffs; }
  const Running& Debuffs() const { return debuffs; }
  const Engine::OrderedMap<StatusModifierType, ModifierPtr>& Ailments() const { return ailments; }

  // Asked once, by the client that judges the hit: it rolls, and wears an enemy's resistance down.
  bool CanTake(const StatusModifier& statusModifier);

  // --- On every client. A type that names nothing starts nothing ---
  void StartParameterModifier(StatusModifierType type, float effectValue1, float effectValue2, float effectValue3, bool isMultiply,
                              float duration);
  void StartStatusAilment(StatusModifierType ailmentType);
  void StopStatusAilment(StatusModifierType ailmentType);
  void StopAllStatusModifiers();

  // --- Skills that switch with the hit points ---
  void SetLimits(std::span<const LimitSkill> limitSkills);
  const std::vector<std::unique_ptr<LimitSkillController>>& Limits() const { return limits; }

private:
  friend class BaseStatusModifier;

  // An enemy shrugs an ailment off until enough has been heaped up, and needs more each time.
  struct AilmentStack {
    float stack, threshold, increases, max;
  };

  bool IsStunned() const;
  std::vector<ModifierPtr> All() const;
  void Remove(const BaseStatusModifier& modifier);

  ActorStatus& status;
  Running buffs, debuffs;
  Engine::OrderedMap<StatusModifierType, ModifierPtr> ailments;
  std::vector<std::unique_ptr<LimitSkillController>> limits;
  std::map<StatusModifierType, AilmentStack> ailmentStacks;
  Subscriptions subscriptions;
};

}  // namespace Radez::QV::Battle::StatusModifiers
