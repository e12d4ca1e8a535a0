/*
 * Downloads the notices, drops the categories that were not asked for, and opens the popup on its
 * index page with the rest.
 */
#include "game/menus/notices/AnnounceList.h"

#include "game/menus/notices/AnnouncePopup.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

Routine AnnounceList::Open(Which which) {
  std::optional<std::vector<Protocol::Announce>> notices = co_await DownloadAnnounces();
  // No value means that the player declined to retry; then no popup opens. A list that is merely
  // empty still opens one, with the caution on its index page.
  if (!notices) co_return;
  if (which == Which::InformationAndWarning)
    std::erase_if(*notices, [](const Protocol::Announce& notice) {
      const auto category = static_cast<AnnounceCategory>(notice.Category);
      return category != AnnounceCategory::Information && category != AnnounceCategory::Warning;
    });
  using Data = Popup::AnnouncePopupInitializeData;
  Popup::PopupManager::Instance().OpenPopup<Popup::AnnouncePopup>(Data(Data::OpenType::Index, std::move(*notices))).Subscribe();
}

}  // namespace Radez::QV::UI
