#pragma once
// Global. Popups go by the number that each gets when it is opened: all of them hear every order and follow their own.
#include "game/foundation/QVEvent.h"

namespace Radez::QV::Events {

struct PopupOpenOrderEvent : QVEvent<PopupOpenOrderEvent, std::uint32_t> {
  PARAMETERS(TargetPopupID)
};
// Another one covers it.
struct PopupHiddenOrderEvent : QVEvent<PopupHiddenOrderEvent, std::uint32_t> {
  PARAMETERS(TargetPopupID)
};
// The one above has gone.
struct PopupVisibleOrderEvent : QVEvent<PopupVisibleOrderEvent, std::uint32_t> {
  PARAMETERS(TargetPopupID)
};
struct PopupCloseOrderEvent : QVEvent<PopupCloseOrderEvent, std::uint32_t, bool> {
  PARAMETERS(TargetPopupID, IsIgnoreMovements)
};
struct PopupBackButtonOrderEvent : QVEvent<PopupBackButtonOrderEvent, std::uint32_t> {
  PARAMETERS(TargetPopupID)
};

struct PopupOpenedEvent : QVEvent<PopupOpenedEvent, std::uint32_t> {
  PARAMETERS(PopupID)
};
struct PopupClosedEvent : QVEvent<PopupClosedEvent, std::uint32_t> {
  PARAMETERS(PopupID)
};

}  // namespace Radez::QV::Events
