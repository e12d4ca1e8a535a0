#pragma once
#include "protocol/tables/Heroes.h"

namespace Radez::QV::Battle {

// Red beats green, green beats blue, blue beats red; yellow and purple hurt each other. The factors are those of the running battle.
struct ElementMatrix {
  enum class AffinityType : std::int32_t { Normal, Advantage, Disadvantage, Opposition };
  static constexpr float DefaultAffinity = 1;

  static float GetElementDamage(bool isAllyAttack, Protocol::ElementType from, Protocol::ElementType to);
  static float GetElementBlast(Protocol::ElementType from, Protocol::ElementType to);
  static float GetElementSmash(Protocol::ElementType from, Protocol::ElementType to);
  // As the damage tells it: a factor that is tuned to 1 reads as normal.
  static AffinityType GetElementAffinity(bool isPlayerAttack, Protocol::ElementType from, Protocol::ElementType to);
};

}  // namespace Radez::QV::Battle
