#pragma once
// The timing of a battle's start, of its last blow and of the victory.
#include "engine/core/Asset.h"
#include "engine/maths/Curve.h"
#include "engine/tween/Tween.h"
#include "game/foundation/EngineNames.h"
#include "game/foundation/time/VirtualTimeScaleScheduler.h"

namespace Radez::QV::Battle {

// The sequences wait in the battle's time, which slow motion stretches. Their tweens run in real time.
inline Engine::Wait BattleWait(Seconds span) { return {span, &TimeManagements::VirtualTimeScaleSchedulers::Root()}; }

}  // namespace Radez::QV::Battle

namespace Radez::QV::Battle::Adjusters {

// When a change begins, how long it takes and how it goes.
struct Timing {
  FIELDS(Timing, (Seconds, Delay), (Seconds, Duration), (Engine::Ease, Ease, Engine::Ease::OutQuad))

  // Of a tween that was made with the duration.
  Engine::Tween Shape(const Engine::Tween& tween) const { return tween.Delay(Delay).Ease(Ease); }
};

class BattleStartEffectAdjuster : public Engine::Asset {
public:
  struct CharacterRegulation {
    FIELDS(CharacterRegulation, (Seconds, Delay))  // between the hero's call and his coming
  };
  struct WinConditionUIRegulation {
    FIELDS(WinConditionUIRegulation, (Timing, FadeIn), (Timing, FadeOut))
  };
  struct TextEffectRegulation {
    FIELDS(TextEffectRegulation, (Seconds, InDelay), (Seconds, OutDelay))
  };
  struct CameraRegulation {
    FIELDS(CameraRegulation, (float, MinDolly), (Seconds, Duration), (Engine::Curve, Ease))  // it backs away from that distance
  };
  FIELDS(BattleStartEffectAdjuster, (CharacterRegulation, Character), (WinConditionUIRegulation, WinConditionUI),
         (TextEffectRegulation, TextEffect), (Timing, PlayingUI), (CameraRegulation, Camera))
};

class BattleFinishPhaseAAdjuster : public Engine::Asset {
public:
  struct SlowRegulation {
    FIELDS(SlowRegulation, (float, TimeScale), (Timing, ToSlow), (Timing, ToDefault))
  };
  // The camera turns to the smashed enemy, goes that share of the way to his surface but no nearer than the limit, and comes back.
  struct CameraRegulation {
    FIELDS(CameraRegulation, (Timing, LookAt), (Timing, ToDolly), (float, ToDollyRate), (float, DollyLimit), (Timing, ToDefault))
  };
  FIELDS(BattleFinishPhaseAAdjuster, (Seconds, SmashCompleteDelay),  // after all that
         (Seconds, NotSmashCompletePhaseDelay),                      // after a win without a finishing smash
         (SlowRegulation, Slow), (Timing, PlayingUI), (Timing, FinishUI), (CameraRegulation, Camera))
};

class BattleFinishPhaseBAdjuster : public Engine::Asset {
public:
  struct FadeRegulation {
    FIELDS(FadeRegulation, (Colour, InitialColor), (float, ToAlpha), (Seconds, Duration), (Engine::Ease, Ease, Engine::Ease::Linear))
  };
  FIELDS(BattleFinishPhaseBAdjuster, (FadeRegulation, FadeIn), (Seconds, FadeOutDelay), (FadeRegulation, FadeOut),
         (Seconds, ToResultDelay))  // after the hero's pose
};

}  // namespace Radez::QV::Battle::Adjusters
