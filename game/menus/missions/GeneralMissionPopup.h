#pragma once
#include "game/menus/missions/GeneralMissionCell.h"
#include "game/ui/TabGroup.h"
#include "game/ui/icons/BadgeIcon.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI::Popup {

struct GeneralMissionPopupInitializeData : PopupInitializeBaseData {
  explicit GeneralMissionPopupInitializeData(const Protocol::MissionsListResponse::PayloadData& payload, bool isForEvents = false)
      : PopupInitializeBaseData("Mission", "GeneralMission"), Missions(payload.Missions), IsForEvents(isForEvents) {}
  std::vector<Protocol::MissionViewModelData> Missions;
  bool IsForEvents;  // it was opened for the first tab
};

// The player's missions: those of events in the first tab, all others in the second. It opens at the first, unless only the second has a
// reward to take and nobody asked for the events. MissionsButton asks the server for them and opens it.
class GeneralMissionPopup : public PopupOf<GeneralMissionPopupInitializeData> {
  FIELDS(GeneralMissionPopup, (Ref<TabGroup>, tabGroup), (Ref<Engine::Button>, eventButton), (Ref<Engine::Button>, mainButton),
         (Ref<Engine::Button>, allReceiveButton), (GeneralMissionScrollerController, scrollerController),
         (Icons::BadgeIcon, eventBadgeIcon), (Icons::BadgeIcon, mainBadgeIcon), (Ref<SceneObject>, emptyCaution))

protected:
  void Initialize(const GeneralMissionPopupInitializeData& data) override;
  // What is new to the player counts as seen from then on.
  void OnClickedBackButton() override;

private:
  using Missions = std::vector<GeneralMissionCellData>;
  void Show(const std::vector<Protocol::MissionViewModelData>& entries);
  void CreateCellData(const std::vector<Protocol::MissionViewModelData>& entries);
  void LoadRewardIcons();
  void RefreshBadges();
  void RefreshMissionList(const Missions& missions, bool isKeepPosition);
  void RefreshAllReceiveButton();
  const Missions& CurrentMissions() const { return tabGroup->CurrentTabIndex().Value() == 0 ? eventMissions : mainMissions; }

  void AllReceive();
  void Receive(const Protocol::MissionsAcceptRewardsRequest& request);
  void OnReceived(const std::vector<std::uint64_t>& userMissionIds);

  Missions eventMissions, mainMissions;
};

}  // namespace Radez::QV::UI::Popup
