#pragma once
// A map is made for a camera that looks along z and down: its mesh lacks the faces that such a camera never meets, and its halos and
// lanterns are flat. So no map may send the camera elsewhere.
#include "tools/art/maps/Island.h"

namespace Radez::QV::Tools::MapKit {

struct BattleView {
  static constexpr float LowestPitch = 27, HighestPitch = 33, WidestTurn = 20;  // degrees
  static constexpr float Nearest = 6.5f;                                        // metres, as when a battle begins

  // Whether a face at that place is ever seen from its front, on any phone from 16 by 9, the widest that the window shows, to 21 by 9.
  static bool Meets(vec3 place, vec3 facing);

  // They refuse what leaves these bounds: the fields of a task SetCameraman, and those of the start's GimmickBehaviorPlayer.
  static void CheckTask(const ContentNode& fields);
  static void CheckStart(const ContentNode& fields);
};

}  // namespace Radez::QV::Tools::MapKit
