/*
 * Shows the waiting notices one by one, then goes on to the screen named in the argument.
 * StartShow first lets BeginDay reset the shared state when a new day has begun, and downloads the
 * list only if the queue has not been filled since. The queue outlives this screen, so a later
 * visit continues where an earlier one stopped.
 */
#include "game/menus/notices/ForceShowAnnounceScreenPresenter.h"

#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/PrefsKeys.h"
#include "game/foundation/events/Inbox.h"
#include "game/foundation/time/Times.h"
#include "game/menus/notices/AnnouncePopup.h"
#include "game/menus/notices/Announces.h"
#include "game/net/AnnounceAsset.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "game/ui/popup/ApiPopupUtility.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

REGISTER(ForceShowAnnounceScreenPresenter)

using Serialization::PlayerPrefsSerializer;

void ForceShowAnnounceScreenPresenter::SetupScreen(bool /*isBack*/, const ScreenArgument& argument) {
  // The argument must be a ForceShowAnnounceScreenArgument; the cast to a reference throws
  // std::bad_cast for another type.
  const auto& next = dynamic_cast<const ForceShowAnnounceScreenArgument&>(*argument);
  nextScreenName = next.NextScreenName;
  nextScreenArgument = next.NextScreenArgument;
}

Routine ForceShowAnnounceScreenPresenter::OnStartMoveIn(bool /*isBack*/) {
  co_await GlobalMenuUI::Instance()->CloseAll(GlobalMenuUIFadeType::Tween);
}

// Who follows a link out of a notice finds the others waiting when he comes home again.
Routine ForceShowAnnounceScreenPresenter::StartShow() {
  // Must come before the test of IsRegistered, because a new day sets that back to false and so
  // causes a new download.
  const bool isNewDay = BeginDay();
  if (!AnnounceViewStatus::IsRegistered().Value()) {
    const auto announces = co_await DownloadAnnounces();
    if (!announces) co_return;
    CheckNewAnnounceCount(*announces);
    CheckForceShowAnnounces(*announces, !isNewDay);
  }
  for (auto& waiting = AnnounceViewStatus::ForceShowAnnounces(); !waiting.empty();) {
    const std::uint32_t id = waiting.front().AnnounceId;
    // Taken out before it is shown, so that a notice whose link leads away is not shown again on
    // return. The id is copied first, as pop_front destroys the element.
    waiting.pop_front();
    const auto detail = co_await Engine::Outcome(Networking::AnnounceAsset::GetDetail(id));
    using Data = Popup::AnnouncePopupInitializeData;
    if (!detail)
      co_await ApiPopupUtility::OpenRetryPopup("", Engine::Localize("Messages/NetworkError_Message"));
    else if (!co_await Popup::Show<Popup::AnnouncePopup>(Data(Data::OpenType::Direct, {*detail.Value})))
      co_return;
  }
  // Reached once the queue is empty, so also at once when nothing was waiting.
  ChangeScreen(nextScreenName, false, nextScreenArgument);
}

bool ForceShowAnnounceScreenPresenter::BeginDay() {
  using TimeManagements::Times;
  constexpr std::string_view key = Serialization::PrefsKeys::NextShowAnnounceTime;
  const auto nextDay = Engine::Parse<std::int64_t>(PlayerPrefsSerializer::GetString(key));
  // With a stored 1000, a time of 1000 still belongs to the old day and 1001 begins a new one. A
  // text that does not parse as a number begins one too.
  if (nextDay && Times::Now().Ticks <= *nextDay) return false;
  AnnounceViewStatus::IsRegistered().Set(false);
  // What is left from the day before is dropped; the new download fills the queue again.
  AnnounceViewStatus::ForceShowAnnounces().clear();
  PlayerPrefsSerializer::SetString(key, std::to_string(Times::BeginningOfNextDay().Ticks));
  return true;
}

void ForceShowAnnounceScreenPresenter::CheckNewAnnounceCount(const std::vector<Protocol::Announce>& announces) {
  const auto stored = PlayerPrefsSerializer::GetStringOrDefault(Serialization::PrefsKeys::LastPageAccessTime, std::nullopt);
  const auto lastLook = stored ? Engine::Parse<std::int64_t>(*stored) : std::nullopt;
  // Without a stored time every notice is new. With a stored 100, one published at 100 is not
  // counted and one at 101 is. A stored text that does not parse counts none.
  const auto isNew = [&](const Protocol::Announce& announce) { return !stored || (lastLook && announce.PublishedAt.Ticks > *lastLook); };
  AnnounceViewStatus::NewBadgeCount().Set(static_cast<int>(std::ranges::count_if(announces, isNew)));
}

// ShowInHome is needed in either case. On a day's first visit that is enough; when the day had
// already begun, as after a restart, the notice must be Important as well.
void ForceShowAnnounceScreenPresenter::CheckForceShowAnnounces(const std::vector<Protocol::Announce>& announces, bool isAlreadyShowed) {
  for (const Protocol::Announce& announce : announces)
    if (announce.ShowInHome && (announce.Important || !isAlreadyShowed)) AnnounceViewStatus::ForceShowAnnounces().push_back(announce);
  // Set even when nothing was queued, so that IsFinished can become true and the next visit needs
  // no download.
  AnnounceViewStatus::IsRegistered().Set(true);
}

}  // namespace Radez::QV::UI
