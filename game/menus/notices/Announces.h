#pragma once
// Notices: news of events, campaigns and updates, as pages of texts, pictures and links. Some are shown when the player comes home.
#include <deque>

#include "engine/reactive/Property.h"
#include "game/foundation/EngineNames.h"
#include "protocol/api/Announces.h"

namespace Radez::QV::UI {

enum class AnnounceCategory : std::uint8_t { Event = 1, Campaign, Update, Information, Warning };
enum class AnnounceView : std::uint8_t { Normal = 1, Banner };
enum class AnnounceElementType : std::uint8_t { Image = 1, String, Button, Space };

// The texts of a notice's head by their place: the title, and for a banner what it says below that, and its picture. Empty when missing.
enum class AnnounceTitle : std::uint8_t { Title, Description, Banner };
std::string TitleOf(const Protocol::Announce& announce, AnnounceTitle part = AnnounceTitle::Title);

// Downloads from the content server. After a failure the player is asked, and then it is tried again.
Observable<std::vector<Protocol::Announce>> DownloadAnnounces();
Observable<Protocol::Announce> DownloadAnnounce(std::uint32_t announceId);

// What lasts for the whole run of the app.
struct AnnounceViewStatus {
  static std::deque<Protocol::Announce>& ForceShowAnnounces();  // still to be shown when the player comes home
  static ReactiveProperty<bool>& IsRegistered();                // it is known which ones these are
  static ReactiveProperty<int>& NewBadgeCount();                // published since the player last looked
  static bool IsFinished() { return IsRegistered().Value() && ForceShowAnnounces().empty(); }
};

}  // namespace Radez::QV::UI
