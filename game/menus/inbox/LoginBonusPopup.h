#pragma once
#include "engine/ui/Graphic.h"
#include "game/menus/inbox/RewardEffect.h"
#include "game/ui/icons/Icon.h"
#include "game/ui/icons/PresentInfo.h"
#include "game/ui/popup/PopupBase.h"
#include "protocol/api/Account.h"

namespace Radez::QV::UI::Popup {

// A sheet of the login bonus as the server sent it, with what each of its days gives.
struct LoginBonusPopupInitializeData : PopupInitializeBaseData {
  struct Stamp {
    Protocol::LoginBonusStampViewModelData ModelData;
    Present::PresentInfo PresentInfo;
  };
  explicit LoginBonusPopupInitializeData(const Protocol::LoginBonusSheetViewModelData& sheet);

  Protocol::LoginBonusSheetViewModelData Sheet;
  std::vector<Stamp> Stamps;
  std::string BannerPath;  // on the content server

  std::vector<Icons::IconInfo> Icons() const;  // of all its days
  const Stamp* Today() const;                  // null when the sheet has no such day
};

// A day of the sheet.
class LoginBonusStamp : public Engine::Component {
  FIELDS(LoginBonusStamp, (Ref<Engine::RawImage>, icon), (Ref<Engine::Label>, amount), (Ref<Engine::Label>, day),
         (Ref<Engine::CanvasGroup>, stampMark), (Ref<Engine::Image>, iconBackground), (Ref<Engine::Image>, dayFrame))

public:
  struct Look {
    bool IsLastDay = false;
    bool IsAcquired = false;
    bool IsPlayStamp = false;  // it is stamped before the player's eyes
  };
  void Refresh(const LoginBonusPopupInitializeData::Stamp& stamp, Look look);

private:
  void ShowIcon(const std::string& assetBundleName);
  void PlayStamp();
};

// Stamps today's day on the sheet and shows what it gives. The home screen opens one popup for each sheet: the next one when this one has
// told that it closed.
class LoginBonusPopup : public PopupOf<LoginBonusPopupInitializeData> {
  FIELDS(LoginBonusPopup, (Ref<Engine::RawImage>, banner), (Ref<SceneObject>, termHeaderRoot), (Ref<Engine::Label>, startedOn),
         (Ref<Engine::Label>, endedOn), (Ref<Icons::IconView>, getRewardIconView), (Ref<Engine::Label>, getRewardName),
         (Ref<Engine::Label>, getRewardAmount), (Ref<TweenGroup>, acquisitionTweenGroup), (std::vector<Ref<LoginBonusStamp>>, stamps),
         (RewardEffect, acquisitionEffect))

protected:
  void Initialize(const LoginBonusPopupInitializeData& data) override;
  void OnOpened() override;
  void OnClosed() override;
  void OnClickedBackButton() override;

private:
  void ShowBanner(const std::string& path);
  void ShowReward(const LoginBonusPopupInitializeData::Stamp* today);
  void ShowSheet(const LoginBonusPopupInitializeData& data);

  bool isFinishedTween = false;  // until then it cannot be closed
};

}  // namespace Radez::QV::UI::Popup
