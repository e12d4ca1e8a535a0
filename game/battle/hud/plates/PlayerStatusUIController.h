#pragma once
#include "game/battle/hud/plates/CharacterPlate.h"
#include "game/ui/GaugeUI.h"

namespace Radez::QV::Battle::UI {

// The plate over a player's hero. It shows only when there is news: a hit, a change of heroes, a continue, few hit points, or another
// player who comes near. In a room a mark points at the player's own hero, and the plates of those who stand in a crowd pile up.
class PlayerStatusUIController : public CharacterPlate {
  FIELDS(PlayerStatusUIController, (Ref<QV::UI::SliderToGaugeUI>, hitPoint), (Ref<Engine::Image>, element),
         (Ref<Engine::Label>, statusText), (Ref<Engine::CanvasGroup>, statusCanvasGroup), (Ref<SceneObject>, helperParent),
         (Ref<Engine::Label>, helperAvailableTime), (Ref<SceneObject>, ownMark))

public:
  void Initialize(const Ref<Actor>& ally);
  void OnLateFrame() override;

protected:
  void OnDisableByObjectPool() override;

private:
  void ShowActiveMember();
  std::string StatusText() const;
  void ReceiveStatusUIEvent();
  void OnContinued();
  bool IsVisible(const Ref<Actor>& player) const;
  bool IsSeen() const { return !IsPooledInstance() && (ownMark->ActiveSelf() || statusCanvasGroup->Alpha() > 0); }
  void StandClear();

  Countdown afterMemberChange, afterContinue;
  float lift = 0;                            // above where the plate stands when its hero is alone
  Subscriptions modifiedStatusSubscription;  // to the hero who is out; ends with a wipe, so that the continue can fill the bar
};

}  // namespace Radez::QV::Battle::UI
