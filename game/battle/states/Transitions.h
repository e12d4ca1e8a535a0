#pragma once
// The twelve states of an actor by name, and what a change into one of them carries.
#include "game/battle/actors/Fwd.h"
#include "game/battle/hits/Fwd.h"
#include "game/battle/runtime/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::ActorControllers::State {

enum class TransitionEventType : std::int32_t {
  Move,
  Attack,
  Dodge,
  ActiveSkill,
  MemberChange,
  Smash,
  Damage,
  Down,
  Spring,
  Fall,
  Revive,
  BattleStartEffect,
};
ENUM_NAMES(TransitionEventType, Move, Attack, Dodge, ActiveSkill, MemberChange, Smash, Damage, Down, Spring, Fall, Revive,
           BattleStartEffect)
inline constexpr int TransitionEventTypeCount = static_cast<int>(TransitionEventType::BattleStartEffect) + 1;

struct AttackTransitionArgument {
  bool IsFlickAttack = false;
  vec3 Direction{0};  // of the flick, in the world
};

struct DodgeTransitionArgument {
  vec3 Direction{0};
};

struct ActiveSkillTransitionArgument {
  std::int32_t Index = 0;  // the slot, from 1
  std::int32_t SkillId = 0;
};

struct MemberChangeTransitionArgument {
  Battle::PartyMemberPtr LastMember, ChangeMember;  // who leaves, who comes in
};

struct SmashTransitionArgument {
  Battle::SmashScale SmashScale{};
};

// One of them, or `{}` for none.
using ITransitionArgument = std::variant<std::monostate, AttackTransitionArgument, DodgeTransitionArgument, ActiveSkillTransitionArgument,
                                         MemberChangeTransitionArgument, SmashTransitionArgument>;

}  // namespace Radez::QV::ActorControllers::State
