#pragma once
#include "engine/core/ErrorHook.h"
#include "game/ui/popup/ApiPopupUtility.h"

namespace Radez::QV::Networking {

// How requests and downloads ask the player what to do about a failure: by the game's message boxes. A test may answer in his place.
struct ErrorPrompts {
  using Text = const std::string&;
  static ErrorPrompts& Get() { return Engine::Single<ErrorPrompts>(); }

  // Each gives one value when its box has gone: whether to try again.
  std::function<Observable<bool>(Text title, const Protocol::ErrorData& error)> OpenErrorPopup = &UI::ApiPopupUtility::OpenErrorPopup;
  std::function<Observable<bool>(Text title, Text message)> OpenRetryPopup = &UI::ApiPopupUtility::OpenRetryPopup;
  std::function<Observable<bool>(Text title, Text message)> OpenBackToTitlePopup = &UI::ApiPopupUtility::OpenBackToTitlePopup;
  std::function<void(Text message)> OpenForceUpdatePopup = &UI::ApiPopupUtility::OpenForceUpdatePopup;  // it never closes
};

// Both also for an error that others have wrapped.
bool IsDiskFull(const std::exception_ptr& error);
// What the player can do about an error for which the disk is to blame; nothing for any other.
std::optional<std::string> DiskTrouble(const std::exception_ptr& error);

}  // namespace Radez::QV::Networking
