/*
 * Downloads the notices, narrows them to the wanted categories and hands them to the function held
 * by Popup(), or asks after a failure whether to try again.
 */
#include "game/menus/AnnounceList.h"

#include "engine/data/Localization.h"
#include "game/net/AnnounceAsset.h"
#include "game/ui/menu/Rooms.h"
#include "game/ui/popup/ApiPopupUtility.h"

namespace Radez::QV::UI {
namespace {

constexpr std::uint8_t information = 4, warning = 5;  // categories

AnnounceList::Notices Choose(AnnounceList::Notices notices, AnnounceList::Which which) {
  if (which == AnnounceList::Which::InformationAndWarning)
    std::erase_if(notices, [](const Protocol::Announce& notice) { return notice.Category != information && notice.Category != warning; });
  return notices;
}

}  // namespace

// The static is made at the first call, so it exists whenever another file sets it, even during
// start-up.
std::function<void(AnnounceList::Notices)>& AnnounceList::Popup() {
  static std::function<void(Notices)> popup;
  return popup;
}

Routine AnnounceList::Open(Which which) {
  // Calling an empty std::function would throw, so this is checked before anything is downloaded.
  if (!Rooms::HasPopup("Menu", "Announce") || !Popup()) co_return;
  for (;;) {
    const auto notices = co_await Engine::Outcome(Networking::AnnounceAsset::GetList());
    if (notices.Value) {
      Popup()(Choose(*notices.Value, which));
      co_return;
    }
    // A question that ends without an answer counts as a no.
    const std::optional<bool> again = co_await ApiPopupUtility::OpenRetryPopup("", Engine::Localize("Messages/NetworkError_Message"));
    if (!again.value_or(false)) co_return;
  }
}

}  // namespace Radez::QV::UI
