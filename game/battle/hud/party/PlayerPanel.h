#pragma once
// The corner of the HUD that tells of the hero who is out, and of what the party has picked up.
#include "game/battle/hud/HudParts.h"
#include "game/ui/GaugeUI.h"
#include "game/ui/SwingableNumberText.h"
#include "game/ui/icons/Icon.h"

namespace Radez::QV::Battle::UI {

// Two bars in one: the red one lags behind a loss, and so shows how much it was.
class PlayerHitPointUI : public Engine::Component {
  FIELDS(PlayerHitPointUI, (Ref<QV::UI::SliderToGaugeUI>, green), (Ref<QV::UI::SliderToGaugeUI>, red))

public:
  void Set(float value);
  void SetImmediate(float value);

private:
  float cachedValue = 0;
};

class PlayerUIController : public Engine::Component {
  FIELDS(PlayerUIController, (Ref<QV::UI::Icons::IconView>, icon), (Ref<PlayerHitPointUI>, hitPointUI), (Ref<Engine::Label>, hitPointText),
         (Ref<Engine::Image>, elementIcon), (Ref<Engine::Transform>, elementMatchEffectParent), (QV::UI::SwingableNumberText, coinNumber),
         (QV::UI::SwingableNumberText, treasureNumber))

public:
  void OnCreated() override;

private:
  void Setup(const Ref<Actor>& player);
  void ApplyActorStatus(const PartyMember& member);
  void ReceiveStatusModfiedEvent();
  void CreateElementMatchEffect();
  void OnContinued();
  void Acquire(std::int32_t gold, std::size_t treasures);

  ActorStatusPtr status;
  std::int64_t currentCoinAmount = 0, currentTreasureAmount = 0;
  double coinsCameAt = -10;
  ElementMatchEffect elementMatchEffect;
  Subscriptions statusModifiedStream;
};

}  // namespace Radez::QV::Battle::UI
