#pragma once
// The HUD lies over the battle from the loading on (templates/battle/Hud); its parts listen for their actors themselves.
//
//   plates/    what follows somebody about: bars over heads, the bosses' bars, damage numbers
//   party/     the player's heroes: the panel of the one who is out, his skills, and those who wait
//   guides/    where things are: the minimap, and arrows at the edge of the screen
//   widgets/   pause, timer, fever, danger and the lines that flash with a blow
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle::UI {
class ActiveSkillButtonController;
class MemberChangeButtonController;
class PauseButtonController;
}  // namespace Radez::QV::Battle::UI

namespace Radez::QV {

// Stands on the root of the HUD, for those who fade it, lock it or send something flying to it. It shakes when the player's hero is hit.
class BattlePlayingUIHolder : public Engine::Component {
  FIELDS(BattlePlayingUIHolder, (Ref<Engine::CanvasGroup>, playingCanvasGroup), (Ref<Engine::CanvasGroup>, finishCanvasGroup),
         (Ref<Engine::CanvasGroup>, smashCanvasGroup), (Ref<Engine::RectTransform>, onDamageShakeRoot),
         (Ref<Engine::RectTransform>, coinIcon), (Ref<Engine::RectTransform>, treasureIcon))

public:
  static Ref<BattlePlayingUIHolder> Instance();
  void OnCreated() override;

  const Ref<Engine::CanvasGroup>& PlayingCanvasGroup() const { return playingCanvasGroup; }  // from the start of play until the win
  const Ref<Engine::CanvasGroup>& FinishCanvasGroup() const { return finishCanvasGroup; }    // until the finishing smash
  const Ref<Engine::CanvasGroup>& SmashCanvasGroup() const { return smashCanvasGroup; }      // during that

  // Where pickups fly to.
  const Ref<Engine::RectTransform>& CoinIcon() const { return coinIcon; }
  const Ref<Engine::RectTransform>& TreasureIcon() const { return treasureIcon; }

  // --- The buttons, as they stand from left to right ---
  std::vector<Ref<Battle::UI::ActiveSkillButtonController>> ActiveSkillButtons() const;
  std::vector<Ref<Battle::UI::MemberChangeButtonController>> MemberChangeButtonControllers() const;
  Ref<Battle::UI::PauseButtonController> PauseButtonController() const;
  void SetInteractableAll(bool isInteractable) const;

private:
  void MakeShake();

  Engine::Tween shakeTweener;
};

}  // namespace Radez::QV
