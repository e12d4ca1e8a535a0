#pragma once
// What a buff, a debuff or an ailment is made of, and how an actor hears of it.
#include "game/battle/status/StatusModifierType.h"
#include "game/foundation/QVEvent.h"

namespace Radez::QV::Battle::StatusModifiers {

enum class StatusModifierTarget : std::int32_t { Leader, Auto, Limit, Buff, Debuff, Ailment };

struct StatusModifierBaseSpec {
  StatusModifierType Type = StatusModifierType::None;
  StatusModifierTarget Target = StatusModifierTarget::Leader;  // where it comes from
  float Duration = 0;                                          // seconds of its own clock
  bool IsMultiply = false;                                     // the value is a percentage
  float EffectValue1 = 0;                                      // the value
  float EffectValue2 = 0;
  float EffectValue3 = 0;  // of a special effect: against whom
  bool IsBuff = true;
};

struct StatusModifierSpec {
  StatusModifierBaseSpec BaseSpec;
  std::int32_t ReleaseRequires = 0;  // dodges that put out a blaze, hits that break a freeze
  float ReflectPerSeconds = 0;       // seconds between the ticks of poison and blaze
};

}  // namespace Radez::QV::Battle::StatusModifiers

namespace Radez::QV::Events::Battle {

// From one actor, by its broker. The status tells which member of the party is meant.
struct StartStatusModifier : QVEvent<StartStatusModifier, QV::Battle::StatusModifiers::StatusModifierSpec, const QV::Battle::ActorStatus*> {
  PARAMETERS(Spec, ActorStatus)
};
struct FinishStatusModifier
    : QVEvent<FinishStatusModifier, QV::Battle::StatusModifiers::StatusModifierSpec, const QV::Battle::ActorStatus*> {
  PARAMETERS(Spec, ActorStatus)
};

}  // namespace Radez::QV::Events::Battle
