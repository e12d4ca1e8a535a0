#pragma once
// Small notices between the screens, popups and menus of the whole app.
#include "game/app/Fwd.h"
#include "game/foundation/QVEvent.h"

namespace Radez::QV::Events {

// --- Global: the player's records have changed, whoever shows them reads them again ---
struct UsersReloaded : QVEvent<UsersReloaded> {};
struct UserParamsReloaded : QVEvent<UserParamsReloaded> {};
struct UserProfilesReloaded : QVEvent<UserProfilesReloaded> {};
struct UserWalletsReloaded : QVEvent<UserWalletsReloaded> {};
struct UserJewelsReloaded : QVEvent<UserJewelsReloaded> {};

// --- Global ---
struct OnSoldEquips : QVEvent<OnSoldEquips> {};
struct OnExchangedEquips : QVEvent<OnExchangedEquips> {};
struct PartyNameEditedEvent : QVEvent<PartyNameEditedEvent> {};
struct LevelUpEvent : QVEvent<LevelUpEvent, std::string> {  // an experience bar has passed a level
  PARAMETERS(Key)
};
// The cells of that name play their appearing.
struct ScrollerElementsTweenPlay : QVEvent<ScrollerElementsTweenPlay, std::string> {
  PARAMETERS(CellIdentifier)
};
struct RefreshHomeFooterBadgeEvent : QVEvent<RefreshHomeFooterBadgeEvent> {};
struct CompletedTutorialEvent : QVEvent<CompletedTutorialEvent> {};
struct RegisteredUserNameEvent : QVEvent<RegisteredUserNameEvent> {};
// The tutorial points at something on a screen, and lets only that be touched.
struct EnableGuideSymbolEvent : QVEvent<EnableGuideSymbolEvent, Ref<SceneManagements::ScreenPresenterBase>, Ref<Engine::Transform>> {
  PARAMETERS(Screen, GuideTarget)
};
struct DisableGuideSymbolEvent : QVEvent<DisableGuideSymbolEvent, Ref<SceneManagements::ScreenPresenterBase>> {
  PARAMETERS(Screen)
};

// --- Of the scene ---
struct FinishedTradeEvent : QVEvent<FinishedTradeEvent> {};
struct CloseHeroDitailEvents : QVEvent<CloseHeroDitailEvents> {};
struct ClosedLoginBonusPopup : QVEvent<ClosedLoginBonusPopup> {};
struct FinishedResultViewEvent : QVEvent<FinishedResultViewEvent> {};

namespace GlobalMenu {
struct RefreshFooterArenaIconEvent : QVEvent<RefreshFooterArenaIconEvent> {};
}  // namespace GlobalMenu

}  // namespace Radez::QV::Events
