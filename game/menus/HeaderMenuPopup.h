/*
 * A popup with a button for each place it leads to, and with counters that its source file keeps
 * in step with the account.
 */
#pragma once
#include "engine/ui/Label.h"
#include "game/ui/icons/BadgeIcon.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI {

// What the button in the header opens: all that belongs to no screen.
class HeaderMenuPopup : public Popup::PopupOf<Popup::PopupInitializeBaseData> {
  // The code reads communityButton, friendPointText and friendBadge without asking whether they
  // are set, so the template has to name them.
  FIELDS(HeaderMenuPopup, (Ref<Engine::Button>, noticeButton), (Ref<Engine::Button>, presentButton), (Ref<Engine::Button>, helpButton),
         (Ref<Engine::Button>, friendButton), (Ref<Engine::Button>, tradeShopListButton), (Ref<Engine::Button>, statusButton),
         (Ref<Engine::Button>, itemButton), (Ref<Engine::Button>, settingButton), (Ref<Engine::Button>, titleButton),
         (Ref<Engine::Button>, communityButton), (Ref<Engine::Button>, closeButton), (Ref<Engine::Label>, friendPointText),
         (Ref<SceneObject>, friendBadge), (Icons::BadgeIcon, announceBadge), (Icons::BadgeIcon, presentBoxBadge))

protected:
  void Initialize(const Popup::PopupInitializeBaseData& data) override;

private:
  void FollowCounters();
  // Static, like the next one: both wait for an answer and need nothing of the popup meanwhile, so
  // neither may start using members without being tied to its life.
  static Routine OpenFriends();
  static Routine ReturnToTitle();
};

}  // namespace Radez::QV::UI
