#pragma once
#include "game/ui/AdditiveExp.h"
#include "game/ui/GaugeUI.h"
#include "game/ui/SwingableNumberText.h"
#include "game/ui/TabGroup.h"
#include "game/ui/icons/BadgeIcon.h"

namespace Radez::QV::UI {

// Numbers and bars: a hero goes from level 3 to 5, his power counts up, a bar follows a tap.
class GrowthPage : public TabView {
  FIELDS(GrowthPage, (AdditiveExp, exp), (Ref<Engine::Label>, level), (Ref<Engine::Label>, need), (SwingableNumberText, power),
         (Ref<ImageToGaugeUI>, life), (Icons::BadgeIcon, badgeIcon), (Ref<Engine::Button>, train), (Ref<Engine::Button>, hit))

public:
  void OnOpen() override;

private:
  void Train();
  void Hit();

  int wounds = 0;
};

}  // namespace Radez::QV::UI
