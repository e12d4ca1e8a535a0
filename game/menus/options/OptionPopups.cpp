/*
 * Fills the option popups and carries the player's choices into UserOptionParameter. The top page
 * opens the others by name and passes its own open type on to them. Sound and notification
 * settings are written as soon as a control changes, while the graphic quality is held back until
 * the popup is left. Close buttons take the same path as the back button, so work done on leaving
 * belongs in OnClickedBackButton.
 */
#include "game/menus/options/OptionPopups.h"

#include "engine/data/Localization.h"
#include "engine/device/App.h"
#include "game/app/links/NotificationManager.h"
#include "game/app/links/ShareSNS.h"
#include "game/net/Hosts.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "game/ui/popup/OpenPopup.h"
#include "game/ui/toast/Toaster.h"

namespace Radez::QV::UI {

REGISTER(OptionTopPopup)
REGISTER(SoundOptionPopup)
REGISTER(GraphicOptionPopup)
REGISTER(NotificationOptionPopup)
REGISTER(SnsOptionPopup)

using Engine::Localize;
using Notification::NotificationManager;
using Popup::CommonPopupButtonPosition;
using Data = OptionPopupInitializeData;

// --- The top page ---

void OptionTopPopup::Initialize(const Data& data) {
  struct Entry {
    Ref<Engine::Button> Button;
    std::string_view Label;
    bool IsShown;
  };
  // Header shows all entries, SNS only if the host has posts. Ingame leaves just sound and
  // graphics; any other type adds the batch download to those two.
  const bool isInGame = data.Type == Data::OpenType::Header, isOutsideBattle = data.Type != Data::OpenType::Ingame;
  const Entry entries[] = {
      {soundButton, Data::SoundPopupName, true},
      {graphicButton, Data::GraphicPopupName, true},
      {notificationButton, Data::NotificationPopupName, isInGame},
      {snsButton, Data::SnsPopupName, isInGame && Networking::Hosts::Get().HasPosts},
      {backupButton, Data::BackupPopupName, isInGame},
  };
  for (const Entry& entry : entries) {
    entry.Button->Host()->SetActive(entry.IsShown);
    // The page data is built now and held by the handler, because the entries array is gone when
    // Initialize returns.
    WhenClicked(entry.Button, [page = Data(entry.Label, data.Type)] { Popup::Open(page); });
  }
  batchDownloadButton->Host()->SetActive(isOutsideBattle);
  // Each click asks for confirmation first. Only the right button goes on to the download page;
  // another answer ends there, and the next click asks anew.
  batchDownloadButton->OnClick()
      .SelectMany([](Unit) { return OpenConfirmBatchDownloadPopup(); })
      .Where([](CommonPopupButtonPosition pressed) { return pressed == CommonPopupButtonPosition::Right; })
      .Subscribe([type = data.Type] { Popup::Open(Data::BatchDownloadOptionPopup(type)); })
      .AddTo(Disposables());
  WhenClicked(closeButton, [this] { OnClickedBackButton(); });
}

// Shared with the batch download link, which also takes the right button as consent; the order of
// No and Yes must therefore stay in step with both callers.
Observable<CommonPopupButtonPosition> OptionTopPopup::OpenConfirmBatchDownloadPopup() {
  return Popup::CommonPopupUtility::OpenDoubleButtonPopup(Localize("Words/BatchDownload"), Localize("Messages/ConfirmBatchDownload"),
                                                          Localize("Words/No"), Localize("Words/Yes"));
}

// --- Sound ---

void SoundOptionPopup::Initialize(const Data& /*data*/) {
  const UserOptionParameter& options = UserOptionParameter::Instance();
  const auto bind = [this](const Ref<Engine::Slider>& slider, const ReactiveProperty<float>& volume) {
    // The stored volume is put on the slider before anything listens, so opening the page neither
    // writes the option nor plays the test sound.
    slider->SetValue(volume.Value());
    slider->OnValueChanged().Subscribe([volume](float value) { volume.Set(value); }).AddTo(Disposables());
  };
  bind(bgmSlider, options.BgmVolume);
  bind(seSlider, options.SeVolume);
  bind(cvSlider, options.CvVolume);
  // Lets the player hear how loud it is now.
  Engine::Merge(bgmSlider->OnValueChanged(), seSlider->OnValueChanged(), cvSlider->OnValueChanged())
      .ThrottleFirst(50ms)
      .Subscribe([] { Media::PlayBuiltin("SE_0013"); })
      .AddTo(Disposables());
  WhenClicked(closeButton, [this] { OnClickedBackButton(); });
}

// --- Graphics ---

void GraphicOptionPopup::Initialize(const Data& /*data*/) {
  temporaryQualityType = UserOptionParameter::Instance().GraphicQualityType.Value();
  // The tabs must stand in the order of the GraphicQuality values, as the value itself is the tab
  // index.
  graphicQualityTabGroup->ChangeTab(static_cast<int>(temporaryQualityType));
  // A touch only changes the temporary choice. Low and then High leaves High, and the option
  // itself is written once, on leaving.
  for (const auto& [button, quality] :
       {std::pair(lowQuality, GraphicQuality::Low), {middleQuality, GraphicQuality::Middle}, {highQuality, GraphicQuality::High}})
    WhenClicked(button, [this, quality] { temporaryQualityType = quality; });
  WhenClicked(closeButton, [this] { OnClickedBackButton(); });
}

void GraphicOptionPopup::OnClickedBackButton() {
  // Written before the base class handles the button. The close button comes through here too, so
  // both ways out keep the choice.
  UserOptionParameter::Instance().GraphicQualityType.Set(temporaryQualityType);
  PopupBase::OnClickedBackButton();
}

// --- Notifications ---

void NotificationOptionPopup::Initialize(const Data& /*data*/) {
  goToSettingButton->OnClick()
      .Subscribe([] {
        NotificationManager::OpenSettings();
        Toast::Toaster::RegisterSystemToastMessage(Localize("Messages/NoDeviceSettings"));
      })
      .AddTo(Disposables());
  // The cover is set from the permission as it stands right after this request, and again whenever
  // the app resumes.
  NotificationManager::RequestNotificationPermission();
  RefreshCover();
  // The player may have been to the phone's settings.
  Engine::App::Paused().Where([](bool isPaused) { return !isPaused; }).Subscribe([this] { RefreshCover(); }).AddTo(Disposables());

  const UserOptionParameter& options = UserOptionParameter::Instance();
  const auto bind = [this](OptionSwitch& view, const ReactiveProperty<bool>& option) {
    // The switch takes the stored value before the subscription is made. From then on a touch sets
    // the switch's own property, and the subscription passes it on to the option.
    view.Initialize(option.Value());
    view.IsOn().Subscribe([option](bool isOn) { option.Set(isOn); }).AddTo(Disposables());
  };
  bind(staminaSwitch, options.StaminaRecoveryPush);
  bind(zadezedeSwitch, options.ZadezedeSpawnedPush);
  bind(townPlacementCompleteSwitch, options.TownPlacementCompletePush);
  WhenClicked(closeButton, [this] { OnClickedBackButton(); });
}

// Covers the switches while the device does not permit notifications; the stored options stay as
// they are.
void NotificationOptionPopup::RefreshCover() const { disableCover->SetActive(!NotificationManager::IsPermitted()); }

void NotificationOptionPopup::OptionSwitch::Initialize(bool isOn) {
  this->isOn.Set(isOn);
  // Tab 0 is on and tab 1 is off.
  tabGroup->ChangeTab(isOn ? 0 : 1);
  // The handlers hold a copy of the property instead of this, and rely on copies sharing one
  // value. Their subscriptions end with the tab group.
  onButton->OnClick().Subscribe([value = this->isOn] { value.Set(true); }).AddTo(tabGroup);
  offButton->OnClick().Subscribe([value = this->isOn] { value.Set(false); }).AddTo(tabGroup);
}

// --- Accounts elsewhere ---

void SnsOptionPopup::Initialize(const Data& /*data*/) {
  Refresh();
  WhenClicked(twitterGroup.Button, [this] { SwitchLogin(); });
  WhenClicked(closeButton, [this] { OnClickedBackButton(); });
}

// Reads the state from the connector each time instead of keeping it, so it can be called after
// any change.
void SnsOptionPopup::Refresh() const {
  const bool isLogin = Social::ShareSNS::TwitterConnector::IsLogin();
  twitterGroup.ButtonText->SetText(Localize(isLogin ? "Words/Logout" : "Words/Login"));
  twitterGroup.Status->SetText(Localize(isLogin ? "Words/SNS_Linking" : "Words/SNS_Unlinked"));
}

Routine SnsOptionPopup::SwitchLogin() {
  using Connector = Social::ShareSNS::TwitterConnector;
  if (Connector::IsLogin()) {
    Connector::Logout();
  } else if ((co_await Engine::Outcome(Connector::Login())).Error) {
    Toast::Toaster::RegisterSystemToastMessage(Localize("Messages/SNS_LoginFailed"), Toast::MessageType::Warning);
  }
  // Runs after a logout, a login and a failed login alike; after a failure the texts show whatever
  // state the connector reports.
  Refresh();
}

}  // namespace Radez::QV::UI
