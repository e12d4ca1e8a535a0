#include "game/menus/missions/MissionsButton.h"

#include "game/app/links/SchemaController.h"
#include "game/data/account/Missions.h"
#include "game/data/account/UserParams.h"
#include "game/menus/missions/GeneralMissionPopup.h"
#include "game/net/ApiRequest.h"
#include "game/ui/icons/Pictures.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

namespace {
// Two lists would both ask for each reward.
const UriSchema::PopupLink link("Mission", "GeneralMission", [](const UriSchema::UriSchema&) {
  if (!Popup::PopupManager::Instance().IsOpened("Mission", "GeneralMission")) MissionsButton::OpenGeneralMissionPopup();
});
}  // namespace

void MissionsButton::Initialize() {
  disposable.Clear();
  missionButton->OnClick().Subscribe(&OpenGeneralMissionPopup).AddTo(disposable);
}

void MissionsButton::OpenGeneralMissionPopup() {
  using namespace Popup;
  Networking::Ask(Protocol::MissionsListRequest{})
      .SelectMany([](const Protocol::MissionsListResponse& response) {
        return PopupManager::Instance().OpenPopup<GeneralMissionPopup>(GeneralMissionPopupInitializeData(response.Payload));
      })
      .Subscribe();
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
