#include "game/menus/missions/GeneralMissionCell.h"

#include "engine/data/Localization.h"
#include "game/app/links/SchemaController.h"
#include "game/foundation/events/Inbox.h"
#include "game/foundation/time/TimeCounter.h"
#include "game/foundation/time/Times.h"

namespace Radez::QV::UI {

REGISTER(GeneralMissionCellView)

using Engine::Localize;
using TimeManagements::TimeCounter;

GeneralMissionCellData::GeneralMissionCellData(const Protocol::MissionViewModelData& entry, const Models::RowPtr<Models::Mission>& mission)
    : Protocol::MissionViewModelData(entry),
      Mission(mission),
      PresentInfo(Present::PresentInfoGenerator::Generate(mission->PresentType, mission->PresentId, mission->Amount)
                      .value_or(Present::PresentInfo())) {}

bool GeneralMissionCellData::IsReceivable() const { return Acceptable && !TimeManagements::Times::IsPast(ExpiredAt); }

void GeneralMissionCellView::OnCreated() {
  ScrollerCellViewBase::OnCreated();
  TimeCounter::Instance().TimeCountAsObservable().Subscribe([this] { RefreshRemainingTime(); }).AddTo(this);
  receiveButton->OnClick()
      .Subscribe([this] {
        const Protocol::MissionsAcceptRewardsRequest request{.UserMissionIds = {cellData->UserMissionId}};
        Events::Mission::MissionRewardReceiveEvent::Get(request).PublishGlobal();
      })
      .AddTo(this);
  goToButton->OnClick().Subscribe([this] { UriSchema::SchemaController::Instance().Execute(cellData->Scheme); }).AddTo(this);
}

void GeneralMissionCellView::OnAppPaused(bool isPaused) {
  if (!isPaused) RefreshRemainingTime();
}

void GeneralMissionCellView::SetData(const GeneralMissionCellData& data) {
  cellData = data;
  RefreshContents();
  RefreshLabel();
  RefreshButtons();
  RefreshRemainingTime();
}

void GeneralMissionCellView::RefreshContents() {
  const std::uint32_t goal = cellData->Mission->GoalAmount;
  newIcon->SetActive(cellData->Newed);
  missionName->SetText(cellData->Mission->Name);
  iconView->Icon().SetupBasicParts(cellData->PresentInfo.IconInfo);
  rewardName->SetText(cellData->PresentInfo.Name);
  progressCount->SetText(Localize("Words/Fraction", cellData->Amount, goal));
  progressGauge->SetFillAmount(goal == 0 ? 0 : std::min(1.0f, static_cast<float>(cellData->Amount) / static_cast<float>(goal)));
}

void GeneralMissionCellView::RefreshLabel() {
  using enum Protocol::MissionCategory;
  const auto category = static_cast<Protocol::MissionCategory>(cellData->Mission->MissionCategory);
  missionLabelRoot->SetActive(category != CategoryNormal);
  missionLabel->SetText(cellData->Mission->CategoryName());
  missionLabelFrame->SetEnabled(!missionLabel->Text().empty());
  switch (category) {
    case CategoryDaily: return missionLabelFrame->SetColor(dailyLabelColor);
    case CategoryWeekly: return missionLabelFrame->SetColor(weeklyLabelColor);
    case CategoryMonthly: return missionLabelFrame->SetColor(monthlyLabelColor);
    case CategoryEvent: return missionLabelFrame->SetColor(eventLabelColor);
    default: return;
  }
}

// An achieved mission can be received, another one leads to where it is played, if there is such a place.
void GeneralMissionCellView::RefreshButtons() {
  const bool canReceive = cellData->Acceptable, canGo = !canReceive && !cellData->Scheme.empty(), hasEnd = cellData->HasTimeLimit();
  receiveButton->Host()->SetActive(canReceive);
  receiveButtonTimeLimitRoot->SetActive(canReceive && hasEnd);
  goToButton->Host()->SetActive(canGo);
  goToButtonTimelimit->SetActive(canGo && hasEnd);
  timeLimitRoot->SetActive(!canReceive && !canGo && hasEnd);
}

void GeneralMissionCellView::RefreshRemainingTime() {
  if (cellData) receiveButton->SetInteractable(cellData->IsReceivable());
  if (!cellData || !cellData->HasTimeLimit()) return;
  const std::string time = TimeCounter::Instance().GetTimeText(cellData->ExpiredAt, TimeCounter::TextType::Time);
  for (const auto& timer : {timeLimitTimer, goToTimeLimitTimer, receiveButtonTimeLimitTimer}) timer->SetText(time);
}

void GeneralMissionScrollerController::Register(std::vector<GeneralMissionCellData> missions) {
  lastScrollPosition = scroller->Position();
  ScrollerControllerBase::Register(std::move(missions));
}

}  // namespace Radez::QV::UI
