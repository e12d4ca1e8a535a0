/*
 * Declares the display types without their definitions, so that headers can name them, or point to
 * them, without including more.
 */
#pragma once
#include <memory>

namespace Radez::QV {
class ModelViewController;
}

namespace Radez::QV::Mannequin {
class Mannequin;
class MannequinCharacter;
struct MannequinLook;
using MannequinCharacterPtr = std::shared_ptr<MannequinCharacter>;
}  // namespace Radez::QV::Mannequin

namespace Radez::QV::Weapon {
class ShowcaseWeapon;
class ShowcaseWeaponLoader;
class ShowcaseWeaponPackage;
}  // namespace Radez::QV::Weapon
