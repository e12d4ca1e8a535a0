#pragma once
#include "game/battle/hud/plates/CharacterPlate.h"
#include "game/ui/GaugeUI.h"

namespace Radez::QV::Battle::UI {

// The plate over a player's hero. It shows only when there is news: a hit, a change of heroes, a continue, few hit points, or another
// player who comes near.
class PlayerStatusUIController : public CharacterPlate {
  FIELDS(PlayerStatusUIController, (Ref<QV::UI::SliderToGaugeUI>, hitPoint), (Ref<Engine::Image>, element),
         (Ref<Engine::Label>, statusText), (Ref<Engine::CanvasGroup>, statusCanvasGroup), (Ref<SceneObject>, helperParent),
         (Ref<Engine::Label>, helperAvailableTime))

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

  Countdown afterMemberChange, afterContinue;
  Subscriptions modifiedStatusSubscription;  // to the hero who is out; ends with a wipe, so that the continue can fill the bar
};

}  // namespace Radez::QV::Battle::UI
