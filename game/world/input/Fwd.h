/*
 * Names the input and camera types for headers that need no more than a reference or pointer.
 */
#pragma once

namespace Radez::QV {
class Actor;
}

namespace Radez::QV::InputSystems {
class Cameraman;
class InputSystem;
struct InputEventData;
struct InputSettings;
}  // namespace Radez::QV::InputSystems

namespace Radez::QV::Battle::Adjusters {
class CameramanAdjusters;
}
