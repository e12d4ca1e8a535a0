#pragma once
// The settings of the HUD's parts, as the battle's adjusters hold them.
#include "engine/core/Asset.h"

namespace Radez::QV {
class FeverEffectUIAdjuster : public Engine::Asset {};
}  // namespace Radez::QV

namespace Radez::QV::Battle::Adjusters {
class BattleUIShakeAdjuster : public Engine::Asset {};
class ContinueAdjuster : public Engine::Asset {};
class DamageUIAdjuster : public Engine::Asset {};
class DangerUIAdjuster : public Engine::Asset {};
class EnemyStatusUIAdjuster : public Engine::Asset {};
class MinimapAdjuster : public Engine::Asset {};
class PlayerStatusUIAdjuster : public Engine::Asset {};
class PlayerUIAdjuster : public Engine::Asset {};
class TimerUIAdjuster : public Engine::Asset {};
}  // namespace Radez::QV::Battle::Adjusters
