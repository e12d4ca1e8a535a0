/*
 * Downloads notices with a retry on request, and keeps the state that lasts between screens. Both
 * downloads go through WithRetry, so their callers see either a value or an end without one. The
 * queue of waiting notices and its flag live in one shared Status, while the badge count belongs
 * to AnnounceAsset.
 */
#include "game/menus/notices/Announces.h"

#include "engine/core/Single.h"
#include "engine/data/Localization.h"
#include "game/net/AnnounceAsset.h"
#include "game/ui/popup/ApiPopupUtility.h"

namespace Radez::QV::UI {
namespace {

struct Status {
  std::deque<Protocol::Announce> forceShowAnnounces;
  ReactiveProperty<bool> isRegistered{false};
};
Status& TheStatus() { return Engine::Single<Status>(); }

template <class T>
Observable<T> WithRetry(const std::function<Observable<T>()>& download) {
  // A yes in the popup calls WithRetry again, which starts a new download and can ask again after
  // another failure. A no ends the stream without a value or an error, so whoever awaits it must
  // test for an empty result.
  return Engine::Defer(download).Catch([download](const std::exception&) {
    return ApiPopupUtility::OpenRetryPopup("", Engine::Localize("Messages/NetworkError_Message")).SelectMany([download](bool isWanted) {
      return isWanted ? WithRetry<T>(download) : Engine::Empty<T>();
    });
  });
}

}  // namespace

std::string TitleOf(const Protocol::Announce& announce, AnnounceTitle part) {
  const auto place = static_cast<std::size_t>(part);
  // Banner is place 2, so a notice with only two title elements gives an empty text for it.
  return place < announce.TitleElements.size() ? announce.TitleElements[place].Body : "";
}

Observable<std::vector<Protocol::Announce>> DownloadAnnounces() {
  return WithRetry<std::vector<Protocol::Announce>>(&Networking::AnnounceAsset::GetList);
}
Observable<Protocol::Announce> DownloadAnnounce(std::uint32_t announceId) {
  return WithRetry<Protocol::Announce>([announceId] { return Networking::AnnounceAsset::GetDetail(announceId); });
}

std::deque<Protocol::Announce>& AnnounceViewStatus::ForceShowAnnounces() { return TheStatus().forceShowAnnounces; }
ReactiveProperty<bool>& AnnounceViewStatus::IsRegistered() { return TheStatus().isRegistered; }
ReactiveProperty<int>& AnnounceViewStatus::NewBadgeCount() { return Networking::AnnounceAsset::NewBadgeCount(); }

}  // namespace Radez::QV::UI
