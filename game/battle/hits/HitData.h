#pragma once
// What one strike does. Made once from a row; any number of hits share it.
#include "engine/maths/Vectors.h"
#include "game/battle/hits/Fwd.h"
#include "game/battle/status/StatusModifierType.h"
#include "game/data/Fwd.h"
#include "protocol/tables/Kinds.h"

namespace Radez::QV::Battle {

using Protocol::HitTarget;
using Protocol::HitType;
using Protocol::KnockbackType;

// How hard a hit moves whom it hits. The third smash always knocks out.
enum class SmashScale : std::uint8_t { None, Knockback, Smash1, Smash2, Smash3 };
ENUM_NAMES(SmashScale, None, Knockback, Smash1, Smash2, Smash3)
constexpr bool IsSmash(SmashScale scale) { return scale >= SmashScale::Smash1 && scale <= SmashScale::Smash3; }

// The size of a hit's sparks and sound.
enum class HitEffectType : std::uint8_t { HitSS, HitS, HitM, HitL, SmashS, SmashM, SmashL };
ENUM_NAMES(HitEffectType, HitSS, HitS, HitM, HitL, SmashS, SmashM, SmashL)

// What a hit leaves behind; `Type` is None for most. `Probability` (percent) and `Stack` are an ailment's, the rest a buff's or debuff's.
struct StatusModifier {
  FIELDS(StatusModifier, (StatusModifierType, Type), (float, Probability), (float, Stack), (float, Duration), (bool, IsMultiply),
         (float, EffectValue1), (float, EffectValue2), (float, EffectValue3))

  bool IsBuff() const { return EffectValue1 > 0; }
};

struct HitData {
  enum class AttackType : std::int32_t { None, Combination, AttackMove, FlickAttack, ActiveSkill };

  // The three powers are factors on the attacker's stats, shared among the strikes of a multi-hit. The pull's offset is sideways and
  // forward from the attacker.
  FIELDS(HitData, (std::string, Name), (Battle::HitType, HitType), (Battle::HitTarget, HitTarget), (float, Power), (float, Blast),
         (float, Smash), (std::uint8_t, MultiHitNum), (float, MultiHitInterval), (bool, HasIgnoreSmash),
         (Battle::KnockbackType, KnockbackType), (bool, HasPull), (Engine::vec2, PullOffsetOnPlane, 0, 0), (float, KnockbackDistance),
         (Battle::StatusModifier, StatusModifier), (std::int32_t, ActiveSkillId), (AttackType, HitAttackType))

  // From a row of any of the eight tables of hits.
  template <class Row>
  static HitData Of(const Row& row);
  template <class Row>
  static std::vector<HitData> AllOf(const Models::RowList<Row>& rows) {
    std::vector<HitData> hits;
    for (const auto row : rows) hits.push_back(Of(*row));
    return hits;
  }

  bool IsSmashAttack() const { return Smash > 0; }
  bool IsMultiHit() const { return MultiHitNum > 1; }
};

// What a hero does in place of a tap's attack when the target is within `Range`, or beyond it.
struct AttackMove {
  FIELDS(AttackMove, (float, Range), (bool, IsInnerRange), (std::vector<Battle::HitData>, HitData),
         (std::vector<Battle::HitData>, FeverHitData))

  AttackMove() = default;
  explicit AttackMove(const Models::AttackMove& row);
};

}  // namespace Radez::QV::Battle
