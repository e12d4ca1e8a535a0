#pragma once
#include "engine/ui/Label.h"
#include "game/menus/inbox/RewardEffect.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI::Popup {

struct UserRankUpPopupInitializeData : PopupInitializeBaseData {
  UserRankUpPopupInitializeData(std::uint16_t beforeRank, std::uint16_t afterRank)
      : PopupInitializeBaseData("Reward", "UserRankUp"), BeforeRank(beforeRank), AfterRank(afterRank) {}
  std::uint16_t BeforeRank, AfterRank;
};

// Congratulates the player on a new rank. It has a sound of its own: open it with IgnoreOpenSE.
class UserRankUpPopup : public PopupOf<UserRankUpPopupInitializeData> {
  FIELDS(UserRankUpPopup, (Ref<Engine::Label>, rank), (Ref<Engine::Label>, description), (RewardEffect, rankUpEffect))

protected:
  void Initialize(const UserRankUpPopupInitializeData& data) override;
  void OnOpened() override;
};

}  // namespace Radez::QV::UI::Popup
