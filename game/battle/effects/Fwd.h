/*
 * Declares names only; the enum's fixed underlying type allows its use by value.
 */
#pragma once
#include <cstdint>

namespace Radez::QV::Battle {

enum class EffectType : std::int32_t;
class BattleCameraEffects;
class EffectSpawner;
class FeverFootGaugeController;
class RendererFlashController;

namespace Adjusters {
struct FlashRegulation;
}

}  // namespace Radez::QV::Battle
