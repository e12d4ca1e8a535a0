#pragma once
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV {

// Stands on the root of the HUD, for those who fade it or send something flying to it.
class BattlePlayingUIHolder : public Engine::Component {
  FIELDS(BattlePlayingUIHolder, (Ref<Engine::CanvasGroup>, playingCanvasGroup), (Ref<Engine::CanvasGroup>, finishCanvasGroup),
         (Ref<Engine::CanvasGroup>, smashCanvasGroup))

public:
  static Ref<BattlePlayingUIHolder> Instance();
  void OnCreated() override;

  const Ref<Engine::CanvasGroup>& PlayingCanvasGroup() const { return playingCanvasGroup; }  // from the start of play until the win
  const Ref<Engine::CanvasGroup>& FinishCanvasGroup() const { return finishCanvasGroup; }    // until the finishing smash
  const Ref<Engine::CanvasGroup>& SmashCanvasGroup() const { return smashCanvasGroup; }      // during that

  // Where pickups fly to.
  const Ref<Engine::RectTransform>& CoinIcon() const { return coinIcon; }
  const Ref<Engine::RectTransform>& TreasureIcon() const { return treasureIcon; }
  void SetCoinIcon(const Ref<Engine::RectTransform>& value) { coinIcon = value; }
  void SetTreasureIcon(const Ref<Engine::RectTransform>& value) { treasureIcon = value; }

private:
  Ref<Engine::RectTransform> coinIcon, treasureIcon;
};

}  // namespace Radez::QV
