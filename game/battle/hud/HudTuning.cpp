/*
 * Registers the HUD's settings and holds the few methods that apply them: the gauge's count, the
 * looks of damage numbers and the text for a hero's name and level. They only read their own
 * fields, and leave it to the caller to supply the label, setter or names. For a damage number,
 * GetWordRegulation picks the looks, and Apply puts such a Message on the label.
 */
#include "game/battle/hud/HudTuning.h"

#include "engine/data/Localization.h"
#include "engine/ui/Label.h"

namespace Radez::QV {
REGISTER(FeverEffectUIAdjuster)
}

namespace Radez::QV::Battle::Adjusters {

REGISTER(BattleUIShakeAdjuster)
REGISTER(ContinueAdjuster)
REGISTER(DamageUIAdjuster)
REGISTER(DangerUIAdjuster)
REGISTER(EnemyStatusUIAdjuster)
REGISTER(MinimapAdjuster)
REGISTER(PlayerStatusUIAdjuster)
REGISTER(PlayerUIAdjuster)
REGISTER(TimerUIAdjuster)

Engine::Tween ContinueAdjuster::HitPointGaugeRegulation::Tween(std::function<void(float)> setter) const {
  return Engine::Animate([] { return 0.0f; }, std::move(setter), 1, Duration).Ease(Ease);
}

void DamageUIAdjuster::Message::Apply(Engine::Label& text) const {
  text.SetCorners({Colors.TopLeft, Colors.TopRight, Colors.BottomLeft, Colors.BottomRight});
  // Set even when it is 1, so a reused label does not keep the size of its last number.
  text.Transform()->SetLocalScale(vec3(Scale));
}

const DamageUIAdjuster::WordRegulation& DamageUIAdjuster::Regulation::GetWordRegulation(ElementMatrix::AffinityType elementAffinity,
                                                                                        bool isCritical) const {
  // Critical or not is settled first, then the element: a critical hit with the advantage takes
  // Critical.Advantage, and an affinity without a case takes that set's Normal.
  const AffinityRegulation& looks = isCritical ? Critical : Normal;
  switch (elementAffinity) {
    case ElementMatrix::AffinityType::Advantage: return looks.Advantage;
    case ElementMatrix::AffinityType::Disadvantage: return looks.Disadvantage;
    case ElementMatrix::AffinityType::Opposition: return looks.Opposition;
    default: return looks.Normal;
  }
}

std::string PlayerStatusUIAdjuster::StatusTextRegulation::FormatedText(std::int32_t level, const std::string& userName,
                                                                       const std::string& characterName) const {
  // Without a name only the level can remain, and with neither the text is empty.
  if (Name == NameType::None) return VisibleLevel ? Engine::Localize("Words/Level_Short", level) : "";
  const std::string& name = Name == NameType::User ? userName : characterName;
  return VisibleLevel ? Engine::Localize("Words/Level_Name", level, name) : name;
}

}  // namespace Radez::QV::Battle::Adjusters
