#pragma once
#include "game/battle/hits/Fwd.h"
#include "protocol/tables/Kinds.h"

namespace Radez::QV::Battle {

// Red beats green, green beats blue, blue beats red; yellow and purple hurt each other. The factors are tuned.
struct ElementMatrix {
  enum class AffinityType : std::int32_t { Normal, Advantage, Disadvantage, Opposition };
  static constexpr float DefaultAffinity = 1;

  static float GetElementDamage(const Adjusters::ElementAffinity& factors, bool isAllyAttack, Protocol::ElementType from,
                                Protocol::ElementType to);
  static float GetElementBlast(const Adjusters::ElementAffinity& factors, Protocol::ElementType from, Protocol::ElementType to);
  static float GetElementSmash(const Adjusters::ElementAffinity& factors, Protocol::ElementType from, Protocol::ElementType to);
  // As the damage tells it: a factor that is tuned to 1 reads as normal.
  static AffinityType GetElementAffinity(const Adjusters::ElementAffinity& factors, bool isPlayerAttack, Protocol::ElementType from,
                                         Protocol::ElementType to);
};

}  // namespace Radez::QV::Battle
