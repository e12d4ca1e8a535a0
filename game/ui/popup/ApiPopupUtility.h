#pragma once
#include "game/foundation/EngineNames.h"
#include "protocol/api/Endpoint.h"

namespace Radez::QV::UI {

// What the player sees when the server does not do what the game asked. Every box has one button and gives one value when it has gone:
// whether the same request is to be sent again.
struct ApiPopupUtility {
  using Text = const std::string&;

  static ReadOnlyProperty<int> OpenCount();
  // What runs then waits for the player, not he for it: the busy sign makes way, and the back key answers.
  static bool IsPlayerAsked() { return OpenCount().Value() > 0; }

  // As the server's answer wants it.
  static Observable<bool> OpenErrorPopup(Text title, const Protocol::ErrorData& error);

  static Observable<bool> OpenRetryPopup(Text title, Text message);
  static Observable<bool> OpenStopPopup(Text title, Text message);

  // They lead into a scene, or begin the present one anew.
  static Observable<bool> OpenBackToTitlePopup(Text title, Text message);
  static Observable<bool> OpenBackToHomePopup(Text title, Text message);
  static Observable<bool> OpenReloadQuestPopup(Text title, Text message);
  static Observable<bool> OpenReloadArenaPopup(Text title, Text message);
  static Observable<bool> OpenReloadHeroPopup(Text title, Text message);
  static Observable<bool> OpenReloadGachaPopup(Text title, Text message);
  static Observable<bool> OpenBackToScenePopup(Text title, Text message, Text buttonText, std::string_view targetSceneName);

  // Leads to the store. The stream never ends, since whoever asked the server cannot go on.
  static Observable<Unit> OpenForceUpdatePopup(Text message);
};

}  // namespace Radez::QV::UI
