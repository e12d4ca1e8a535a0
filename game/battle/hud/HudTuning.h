#pragma once
// The settings of the HUD's parts, as the battle's adjusters hold them. Rates run from 0 to 1, distances are those of the world.
#include "engine/core/Asset.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Fwd.h"
#include "game/battle/hits/ElementMatrix.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV {

class FeverEffectUIAdjuster : public Engine::Asset {
public:
  FIELDS(FeverEffectUIAdjuster, (Seconds, CreateLoopEffectDelay), (Seconds, FadeOutDuration), (Engine::Ease, FadeOutEase))
};

}  // namespace Radez::QV

namespace Radez::QV::Battle::Adjusters {

// How the HUD shakes when the player's hero is hit.
class BattleUIShakeAdjuster : public Engine::Asset {
public:
  FIELDS(BattleUIShakeAdjuster, (Seconds, Duration), (float, Strength), (std::int32_t, Vibrato), (float, Randomness), (bool, Snapping))
};

class ContinueAdjuster : public Engine::Asset {
public:
  struct HitPointGaugeRegulation {
    FIELDS(HitPointGaugeRegulation, (Seconds, Duration), (Engine::Ease, Ease))
    // From 0 to 1, whatever the gauge showed before.
    Engine::Tween Tween(std::function<void(float)> setter) const;
  };
  FIELDS(ContinueAdjuster, (HitPointGaugeRegulation, HitPointGauge))
};

// The looks of a damage number: by who was hit, whether critically, and how the two elements stand to each other.
class DamageUIAdjuster : public Engine::Asset {
public:
  struct Colors {
    FIELDS(Colors, (Colour, TopLeft, Colour::White), (Colour, TopRight, Colour::White), (Colour, BottomLeft, Colour::White),
           (Colour, BottomRight, Colour::White))
  };
  struct Message {
    FIELDS(Message, (DamageUIAdjuster::Colors, Colors), (float, Scale, 1))
    void Apply(Engine::Label& text) const;
  };
  struct WordRegulation {
    FIELDS(WordRegulation, (Message, Number))
  };
  struct AffinityRegulation {
    FIELDS(AffinityRegulation, (WordRegulation, Normal), (WordRegulation, Advantage), (WordRegulation, Disadvantage),
           (WordRegulation, Opposition))
  };
  struct Regulation {
    FIELDS(Regulation, (AffinityRegulation, Normal), (AffinityRegulation, Critical))
    const WordRegulation& GetWordRegulation(ElementMatrix::AffinityType elementAffinity, bool isCritical) const;
  };
  FIELDS(DamageUIAdjuster, (Regulation, PlayerToEnemy), (Regulation, EnemyToPlayer))
};

class DangerUIAdjuster : public Engine::Asset {
public:
  FIELDS(DangerUIAdjuster, (float, HPRate))  // the warning shows at or below it
};

class EnemyStatusUIAdjuster : public Engine::Asset {
public:
  FIELDS(EnemyStatusUIAdjuster, (float, VisibleDistance), (float, VisibleOnDamageDuration), (float, VisibleOnRemainHP),
         (Seconds, TargetedStatusTextVisibleDelay),     // a new target's name stands so long,
         (Seconds, TargetedStatusTextVisibleDuration),  // and fades so long
         (Engine::Ease, TargetedStatusTextFadeOutEase), (std::int32_t, VisibleLimit))
};

class MinimapAdjuster : public Engine::Asset {
public:
  FIELDS(MinimapAdjuster, (float, Scale, 1))
};

class PlayerStatusUIAdjuster : public Engine::Asset {
public:
  enum class NameType : std::int32_t { None, User, Character };
  struct StatusTextRegulation {
    FIELDS(StatusTextRegulation, (bool, VisibleLevel), (NameType, Name))
    std::string FormatedText(std::int32_t level, const std::string& userName, const std::string& characterName) const;
  };
  FIELDS(PlayerStatusUIAdjuster, (float, VisibleDistance), (float, VisibleOnDamageDuration), (float, VisibleOnMemberChangedDuration),
         (float, VisibleOnRemainHP), (float, VisibleOnContinuedDuration), (StatusTextRegulation, MySelfStatusTextRegulation),
         (StatusTextRegulation, HelperStatusTextRegulation), (StatusTextRegulation, MultiPlayeStatusTextRegulation))
};
ENUM_NAMES(PlayerStatusUIAdjuster::NameType, None, User, Character)

class PlayerUIAdjuster : public Engine::Asset {
public:
  FIELDS(PlayerUIAdjuster, (float, ElementMatchEffectScale, 1))
};

class TimerUIAdjuster : public Engine::Asset {
public:
  FIELDS(TimerUIAdjuster, (Seconds, FadeOutDelay), (Seconds, FadeOutDuration), (Engine::Ease, FadeOutEase))
};

}  // namespace Radez::QV::Battle::Adjusters
