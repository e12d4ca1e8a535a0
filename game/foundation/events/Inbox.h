#pragma once
// Presents, notices and missions. Global.
#include "game/foundation/QVEvent.h"
#include "protocol/api/Announces.h"
#include "protocol/api/Missions.h"
#include "protocol/api/Presents.h"

namespace Radez::QV::Events {

// Asks for presents; the box sends the request.
struct PresentReceiveEvent : QVEvent<PresentReceiveEvent, Protocol::PresentsAcceptRequest> {
  PARAMETERS(Parameter)
};
struct PresentReceivedEvent : QVEvent<PresentReceivedEvent> {};
struct RefreshArrowTargetPresentReceiveCellViewPositionEvent : QVEvent<RefreshArrowTargetPresentReceiveCellViewPositionEvent, vec3> {
  PARAMETERS(TargetPosition)
};

namespace Announce {
struct SelectedAnnounceEvent : QVEvent<SelectedAnnounceEvent, Protocol::Announce> {
  PARAMETERS(SelectedAnnounce)  // with its article
};
struct BackToAnnounceIndexPageEvent : QVEvent<BackToAnnounceIndexPageEvent> {};
struct JumpToAnnounceLinkOrderEvent : QVEvent<JumpToAnnounceLinkOrderEvent, std::string> {
  PARAMETERS(Link)
};
struct ClosedAnnouncePopupEvent : QVEvent<ClosedAnnouncePopupEvent> {};
struct RefreshNewAnnounceCountEvent : QVEvent<RefreshNewAnnounceCountEvent, std::int32_t> {
  PARAMETERS(NewCount)
};
}  // namespace Announce

namespace Mission {
// Asks for the rewards of missions; their popup sends the request.
struct MissionRewardReceiveEvent : QVEvent<MissionRewardReceiveEvent, Protocol::MissionsAcceptRewardsRequest> {
  PARAMETERS(Parameter)
};
struct CloseGeneralMissionPopup : QVEvent<CloseGeneralMissionPopup> {};
}  // namespace Mission

}  // namespace Radez::QV::Events
