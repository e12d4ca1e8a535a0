#include "game/menus/missions/MissionsButton.h"

#include "game/app/links/SchemaController.h"
#include "game/data/account/Missions.h"
#include "game/data/account/UserParams.h"
#include "game/menus/missions/GeneralMissionPopup.h"
#include "game/net/ApiRequest.h"
#include "game/town/zadezede/TownRequestZadezedeGather.h"
#include "game/ui/IndicatorUI.h"
#include "game/ui/icons/Pictures.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

namespace {

// Also the Zadezede count that he has only just struck.
Observable<Protocol::MissionsListResponse> AskForMissions() {
  IndicatorUI::Enable(IndicatorUI::UseType::Town, true);
  const auto town = Home::TownRequestZadezedeGather::Instance();
  return (town ? town->ReportAll() : Engine::ReturnUnit())
      .SelectMany([] { return Networking::Ask(Protocol::MissionsListRequest{}); })
      .Finally([] { IndicatorUI::Disable(IndicatorUI::UseType::Town); });
}

// Two lists would both ask for each reward.
bool IsOpened() { return Popup::PopupManager::Instance().IsOpened("Mission", "GeneralMission"); }

void Open(const Protocol::MissionsListResponse::PayloadData& missions, bool isForEvents = false) {
  if (IsOpened()) return;  // by a link that was followed meanwhile
  const Popup::GeneralMissionPopupInitializeData data(missions, isForEvents);
  Popup::PopupManager::Instance().OpenPopup<Popup::GeneralMissionPopup>(data).Subscribe();
}

void AskAndOpen(bool isForEvents) {
  if (IsOpened()) return;
  AskForMissions().Subscribe([isForEvents](const Protocol::MissionsListResponse& response) { Open(response.Payload, isForEvents); });
}

// "popup?category=Mission&label=GeneralMission", or "...&tab=Event".
const UriSchema::PopupLink link("Mission", "GeneralMission",
                                [](const UriSchema::UriSchema& link) { AskAndOpen(link.Has("tab") && link.Text("tab") == "Event"); });

}  // namespace

void MissionsButton::Initialize() {
  disposable.Clear();
  missionButton->OnClick().Subscribe(&OpenGeneralMissionPopup).AddTo(disposable);
  pickupButton->OnClick().Subscribe([this] { GoToPickup().AddTo(disposable); }).AddTo(disposable);
}

void MissionsButton::OpenGeneralMissionPopup() { AskAndOpen(false); }

// What the mission's own button does in the list.
Routine MissionsButton::GoToPickup() const {
  const auto mission = Models::Missions::First<&Models::Mission::PickupId>(pickupId);
  const auto answer = co_await AskForMissions();
  if (!answer) co_return;
  const auto& missions = answer->Payload.Missions;
  const auto found = std::ranges::find(missions, mission ? mission->Id : 0, &Protocol::MissionViewModelData::MissionId);
  if (found == missions.end() || found->Acceptable || found->Scheme.empty()) co_return Open(answer->Payload);
  co_await Engine::Until{[] { return !Networking::IsConnecting(); }};  // no link is followed before
  UriSchema::SchemaController::Instance().Execute(found->Scheme);
}

void MissionsButton::RefreshMissionUI() {
  const auto params = Models::UserParams::My();
  if (!params) return;
  missionBadgeIcon.ChangeValue(params->AchievedMissionsCount);
  newMission->SetActive(params->NewMission);
  if (std::exchange(pickupId, params->MissionPickupId) == params->MissionPickupId) return;
  pickupLoad.Clear();
  pickupMission->SetEnabled(false);
  pickupName->SetText("");
  const auto picture = params->PickupMissionTextureAssetBundleName();
  if (!picture) return;
  Pictures::Get()
      .Load(*picture)
      .Subscribe([this](const Ref<Engine::Texture>& texture) { ApplyTexture(texture); }, Engine::IgnoreErrors)
      .AddTo(pickupLoad);
}

void MissionsButton::ApplyTexture(const Ref<Engine::Texture>& texture) const {
  pickupMission->SetTexture(texture);
  pickupMission->SetEnabled(true);
  const auto mission = Models::Missions::First<&Models::Mission::PickupId>(pickupId);
  pickupName->SetText(mission ? mission->Name : "");
}

}  // namespace Radez::QV::UI
