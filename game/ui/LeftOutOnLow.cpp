/*
 * Switches its host object on or off as the graphics quality option changes, for as long as it is
 * subscribed.
 */
#include "game/ui/LeftOutOnLow.h"

#include "game/data/account/UserOptionParameter.h"

namespace Radez::QV::UI {

REGISTER(LeftOutOnLow)

void LeftOutOnLow::OnCreated() {
  UserOptionParameter::Instance()
      .GraphicQualityType.Subscribe([this](GraphicQuality quality) { Host()->SetActive(quality != GraphicQuality::Low); })
      .AddTo(this);
}

}  // namespace Radez::QV::UI
