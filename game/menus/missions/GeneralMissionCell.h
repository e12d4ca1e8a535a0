#pragma once
#include "engine/ui/controls/Button.h"
#include "game/data/account/Missions.h"
#include "game/ui/icons/Icon.h"
#include "game/ui/icons/PresentInfo.h"
#include "game/ui/lists/ScrollerControllerBase.h"
#include "protocol/api/Missions.h"

namespace Radez::QV::UI {

// A mission of the player's, and how far he is.
struct GeneralMissionCellData : Protocol::MissionViewModelData {
  GeneralMissionCellData(const Protocol::MissionViewModelData& entry, const Models::RowPtr<Models::Mission>& mission);

  Models::RowPtr<Models::Mission> Mission;
  Present::PresentInfo PresentInfo;

  bool HasTimeLimit() const { return ExpiredAt.Year() < 9999; }
  bool IsReceivable() const;  // and not too late
};

class GeneralMissionCellView : public ScrollerCellViewBase {
  FIELDS(GeneralMissionCellView, (Ref<Icons::IconView>, iconView), (Ref<SceneObject>, newIcon), (Ref<Engine::Label>, missionName),
         (Ref<Engine::Label>, rewardName), (Ref<Engine::Label>, progressCount), (Ref<Engine::Image>, progressGauge),
         (Ref<SceneObject>, timeLimitRoot), (Ref<Engine::Label>, timeLimitTimer), (Ref<SceneObject>, missionLabelRoot),
         (Ref<Engine::Image>, missionLabelFrame), (Ref<Engine::Label>, missionLabel), (Ref<Engine::Button>, receiveButton),
         (Ref<SceneObject>, receiveButtonTimeLimitRoot), (Ref<Engine::Label>, receiveButtonTimeLimitTimer),
         (Ref<Engine::Button>, goToButton), (Ref<SceneObject>, goToButtonTimelimit), (Ref<Engine::Label>, goToTimeLimitTimer),
         (Colour, dailyLabelColor, Colour::White), (Colour, weeklyLabelColor, Colour::White), (Colour, monthlyLabelColor, Colour::White),
         (Colour, eventLabelColor, Colour::White))

public:
  void OnCreated() override;
  void OnAppPaused(bool isPaused) override;
  void SetData(const GeneralMissionCellData& data);

private:
  void RefreshContents();
  void RefreshLabel();
  void RefreshButtons();
  void RefreshRemainingTime();

  std::optional<GeneralMissionCellData> cellData;
};

class GeneralMissionScrollerController : public ScrollerControllerBase<GeneralMissionCellView, GeneralMissionCellData> {
public:
  void Register(std::vector<GeneralMissionCellData> missions) override;
  void KeepPositionReload() { Reload(true, lastScrollPosition); }  // where it was before the last Register

private:
  float lastScrollPosition = 0;
};

}  // namespace Radez::QV::UI
