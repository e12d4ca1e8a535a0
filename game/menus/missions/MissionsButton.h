#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/controls/Button.h"
#include "game/ui/icons/BadgeIcon.h"

namespace Radez::QV::UI {

// The way to the missions, with the number of rewards that wait there. Beside it stands what to do next, and leads to where that is done. A
// plain member of the screens that show it.
class MissionsButton {
  FIELDS(MissionsButton, (Ref<Engine::Button>, missionButton), (Icons::BadgeIcon, missionBadgeIcon), (Ref<SceneObject>, newMission),
         (Ref<Engine::RawImage>, pickupMission), (Ref<Engine::Button>, pickupButton), (Ref<Engine::Label>, pickupName))

public:
  void Initialize();        // when the screen starts, any number of times
  void RefreshMissionUI();  // when the player's parameters have changed
  void ChangePickupVisible(bool isVisible) const { pickupButton->Host()->SetActive(isVisible); }
  static void OpenGeneralMissionPopup();

private:
  Routine GoToPickup() const;
  void ApplyTexture(const Ref<Engine::Texture>& texture) const;

  std::uint32_t pickupId = 0;
  SubscriptionSlot pickupLoad;
  Subscriptions disposable;
};

}  // namespace Radez::QV::UI
