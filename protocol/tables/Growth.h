#pragma once
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

// A stage of a hero or a piece of equipment: what both grow by.
struct GrowthStage {
  FIELDS(GrowthStage, (std::string, Name), (std::uint8_t, EvolutionLevel), (std::uint32_t, MinHp), (std::uint32_t, MaxHp),
         (std::uint32_t, MinAttack), (std::uint32_t, MaxAttack), (std::uint32_t, MinDefense), (std::uint32_t, MaxDefense),
         (std::uint32_t, MinBlast), (std::uint32_t, MaxBlast), (std::uint32_t, MinSmash), (std::uint32_t, MaxSmash),
         (float, MinCriticalRate), (float, MaxCriticalRate), (float, MinCriticalDamage), (float, MaxCriticalDamage),
         (std::uint32_t, GoldCost), (std::uint16_t, MaxAwakeningLevel), (std::uint32_t, AwakeHp), (std::uint32_t, AwakeAttack),
         (std::uint32_t, AwakeDefense), (std::uint32_t, AwakeBlast), (std::uint32_t, AwakeSmash), (std::uint8_t, EnhanceType),
         (std::uint8_t, AwakeningType), (float, EnhanceCurveCoefficient), (float, AwakeningCalcParameterC), (float, AwakeCriticalRate),
         (float, AwakeCriticalDamage), (float, AwakeCooltimeReduction), (float, MaxBlastDurability), (float, MinBlastDurability),
         (float, AwakeBlastDurability), (float, MaxBlastResist), (float, MinBlastResist), (float, AwakeBlastResist),
         (float, MaxSmashResist), (float, MinSmashResist), (float, AwakeSmashResist), (float, RotateSpeed), (float, AttackSpeed),
         (float, DamageFactor), (float, BlastFactor), (float, SmashFactor), (float, MaxCooltimeOnAttack), (float, MinCooltimeOnAttack),
         (float, AwakeCooltimeOnAttack), (std::uint16_t, AwakeningCalcParameterN))
};

}  // namespace Radez::QV::Protocol
