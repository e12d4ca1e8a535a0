#include "game/menus/missions/GeneralMissionPopup.h"

#include "engine/data/Localization.h"
#include "engine/data/Log.h"
#include "game/foundation/events/Inbox.h"
#include "game/foundation/time/NewDay.h"
#include "game/foundation/time/TimeCounter.h"
#include "game/menus/inbox/PresentBoxPopup.h"
#include "game/net/ApiRequest.h"
#include "game/ui/icons/Pictures.h"

namespace Radez::QV::UI::Popup {

REGISTER(GeneralMissionPopup)

using Engine::Localize;
using Protocol::MissionCategory;

void GeneralMissionPopup::Initialize(const GeneralMissionPopupInitializeData& data) {
  tabGroup->ChangeTab(0);
  scrollerController.Initialize();
  Show(data.Missions);
  const auto hasReward = [](const Missions& missions) { return std::ranges::any_of(missions, &GeneralMissionCellData::IsReceivable); };
  if (!data.IsForEvents && !hasReward(eventMissions) && hasReward(mainMissions)) {
    tabGroup->ChangeTab(1);
    RefreshMissionList(mainMissions, false);
  }

  WhenClicked(eventButton, [this] { RefreshMissionList(eventMissions, false); });
  WhenClicked(mainButton, [this] { RefreshMissionList(mainMissions, false); });
  WhenClicked(allReceiveButton, [this] { AllReceive(); });
  TimeManagements::TimeCounter::Instance().TimeCountAsObservable().Subscribe([this] { RefreshAllReceiveButton(); }).AddTo(Disposables());
  TimeManagements::NewDay()
      .SelectMany([](Unit) { return Networking::Ask(Protocol::MissionsListRequest{}); })
      .Subscribe([this](const Protocol::MissionsListResponse& response) { Show(response.Payload.Missions); })
      .AddTo(Disposables());
  auto& broker = Postman::GlobalBroker();
  broker.Receive<Events::Mission::MissionRewardReceiveEvent>()
      .Subscribe([this](const auto& order) { Receive(order.Parameter()); })
      .AddTo(Disposables());
  broker.Receive<Events::Mission::CloseGeneralMissionPopup>().Subscribe([this](const auto&) { CloseWhenOpened(); }).AddTo(Disposables());
}

void GeneralMissionPopup::Show(const std::vector<Protocol::MissionViewModelData>& entries) {
  CreateCellData(entries);
  LoadRewardIcons();
  RefreshBadges();
  RefreshMissionList(CurrentMissions(), false);
}

void GeneralMissionPopup::CreateCellData(const std::vector<Protocol::MissionViewModelData>& entries) {
  eventMissions.clear();
  mainMissions.clear();
  for (const Protocol::MissionViewModelData& entry : entries) {
    const auto mission = Models::Missions::First<&Models::Mission::Id>(entry.MissionId);
    if (!mission) {
      Engine::Log::Warn("The server named mission {}, which no table has", entry.MissionId);
      continue;
    }
    const auto category = static_cast<MissionCategory>(mission->MissionCategory);
    if (category >= MissionCategory::CategoryEvent && category <= MissionCategory::CategoryEventMonthly)
      eventMissions.emplace_back(entry, mission);
    else if (category >= MissionCategory::CategoryNormal && category <= MissionCategory::CategoryMonthly)
      mainMissions.emplace_back(entry, mission);
  }
  for (Missions* missions : {&eventMissions, &mainMissions})
    std::ranges::stable_sort(*missions, std::greater(), [](const GeneralMissionCellData& each) { return each.Mission->DisplayPriority; });
}

void GeneralMissionPopup::LoadRewardIcons() {
  std::vector<Icons::IconInfo> icons;
  for (const Missions* missions : {&eventMissions, &mainMissions})
    for (const GeneralMissionCellData& each : *missions) icons.push_back(each.PresentInfo.IconInfo);
  LoadPictures(icons).Subscribe().AddTo(Disposables());
}

void GeneralMissionPopup::RefreshBadges() {
  const auto achieved = [](const Missions& missions) {
    return static_cast<int>(std::ranges::count(missions, true, &GeneralMissionCellData::Acceptable));
  };
  eventBadgeIcon.ChangeValue(achieved(eventMissions));
  mainBadgeIcon.ChangeValue(achieved(mainMissions));
}

// What can be received comes first.
void GeneralMissionPopup::RefreshMissionList(const Missions& missions, bool isKeepPosition) {
  Missions ordered = missions;
  std::ranges::stable_partition(ordered, &GeneralMissionCellData::Acceptable);
  emptyCaution->SetActive(ordered.empty());
  scrollerController.Register(std::move(ordered));
  if (isKeepPosition) scrollerController.KeepPositionReload();
  allReceiveButton->SetInteractable(std::ranges::any_of(missions, &GeneralMissionCellData::IsReceivable));
}

void GeneralMissionPopup::RefreshAllReceiveButton() {
  allReceiveButton->SetInteractable(std::ranges::any_of(CurrentMissions(), &GeneralMissionCellData::IsReceivable));
}

void GeneralMissionPopup::AllReceive() {
  Protocol::MissionsAcceptRewardsRequest request;
  for (const GeneralMissionCellData& each : CurrentMissions())
    if (each.IsReceivable()) request.UserMissionIds.push_back(each.UserMissionId);
  Events::Mission::MissionRewardReceiveEvent::Get(request).PublishGlobal();
}

void GeneralMissionPopup::Receive(const Protocol::MissionsAcceptRewardsRequest& request) {
  Networking::Ask(request)
      .Subscribe([this, ids = request.UserMissionIds](const Protocol::ResponseBase&) { OnReceived(ids); })
      .AddTo(Disposables());
}

// The player may look at the other tab by now.
void GeneralMissionPopup::OnReceived(const std::vector<std::uint64_t>& userMissionIds) {
  for (Missions* missions : {&eventMissions, &mainMissions})
    std::erase_if(*missions,
                  [&](const GeneralMissionCellData& each) { return std::ranges::count(userMissionIds, each.UserMissionId) > 0; });
  RefreshMissionList(CurrentMissions(), true);
  RefreshBadges();
  TellSentToPresentBox().AddTo(this);
}

void GeneralMissionPopup::OnClickedBackButton() {
  Networking::Ask(Protocol::MissionsConfirmRequest{})
      .Subscribe([this](const Protocol::ResponseBase&) { PopupBase::OnClickedBackButton(); })
      .AddTo(Disposables());
}

}  // namespace Radez::QV::UI::Popup
