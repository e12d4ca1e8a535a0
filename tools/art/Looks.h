#pragma once
#include "engine/maths/Colour.h"

namespace Radez::QV::Tools {

using Engine::Colour;

// How a person looks, drawn from his numbers: the same on his portrait as when he walks.
struct Looks {
  enum class Hair { Short, Bob, Long, TwinTails, PonyTail, Spiky, Bun, Curls };
  enum class Fringe { Straight, Swept, Parted, Wild };
  enum class Ornament { None, Ribbon, Band, CatEars, Horns, Flower, Glasses, Circlet, Hat };

  Colour skin, hair, eyes, costume, trim;
  Hair hairStyle;
  Fringe fringe;
  Ornament ornament;
  bool isWoman;
};
Looks LooksOf(std::uint32_t person, bool isWoman, std::uint32_t skinCode);

}  // namespace Radez::QV::Tools
