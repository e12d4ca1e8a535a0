/*
 * Couples a page of the options with the data it is opened with. A static maker on
 * OptionPopupInitializeData picks the label and carries the OpenType along, and the page receives
 * both in its Initialize. The page classes share this one data type, so a caller opens each of
 * them in the same way, whether from the header, the title or within the game. The widgets named
 * in FIELDS are references to objects of the scene, while the few plain fields hold what a page
 * must remember while it is open.
 */
#pragma once
// The pages of the options. They lie over the top page, which leads to them, and change UserOptionParameter; it keeps what they set.
#include "engine/ui/Label.h"
#include "engine/ui/controls/Slider.h"
#include "game/data/account/UserOptionParameter.h"
#include "game/ui/TabGroup.h"
#include "game/ui/popup/CommonPopupInitializeData.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI {

struct OptionPopupInitializeData : Popup::PopupInitializeBaseData {
  // From where the options were opened: that decides what they offer.
  enum class OpenType : std::int32_t { Header, Title, Ingame };

  // The makers below share the category, so the label alone tells one page from another.
  static constexpr std::string_view PopupCategoryName = "Option";
  static constexpr std::string_view TopPopupName = "Top";
  static constexpr std::string_view SoundPopupName = "Sound";
  static constexpr std::string_view GraphicPopupName = "Graphic";
  static constexpr std::string_view NotificationPopupName = "Notification";
  static constexpr std::string_view SnsPopupName = "Sns";
  static constexpr std::string_view BackupPopupName = "Backup";
  static constexpr std::string_view BatchDownloadPopupName = "BatchDownload";

  // Both names are copied into strings for the base, so the text behind the label need not outlive
  // the call.
  OptionPopupInitializeData(std::string_view label, OpenType type)
      : PopupInitializeBaseData(std::string(PopupCategoryName), std::string(label)), Type(type) {}

  // The makers return through braces, which works only while the constructor above is not
  // explicit. SoundOptionPopup(OpenType::Title), for example, gives category "Option", label
  // "Sound" and Type Title.
  static OptionPopupInitializeData OptionTopPopup(OpenType type) { return {TopPopupName, type}; }
  static OptionPopupInitializeData SoundOptionPopup(OpenType type) { return {SoundPopupName, type}; }
  static OptionPopupInitializeData GraphicOptionPopup(OpenType type) { return {GraphicPopupName, type}; }
  static OptionPopupInitializeData NotificationOptionPopup(OpenType type) { return {NotificationPopupName, type}; }
  static OptionPopupInitializeData SnsOptionPopup(OpenType type) { return {SnsPopupName, type}; }
  static OptionPopupInitializeData BackupOptionPopup(OpenType type) { return {BackupPopupName, type}; }
  static OptionPopupInitializeData BatchDownloadOptionPopup(OpenType type) { return {BatchDownloadPopupName, type}; }

  // There is no default: whoever opens a page has to say from where.
  OpenType Type;
};

class OptionTopPopup : public Popup::PopupOf<OptionPopupInitializeData> {
  FIELDS(OptionTopPopup, (Ref<Engine::Button>, soundButton), (Ref<Engine::Button>, graphicButton),
         (Ref<Engine::Button>, notificationButton), (Ref<Engine::Button>, snsButton), (Ref<Engine::Button>, backupButton),
         (Ref<Engine::Button>, batchDownloadButton), (Ref<Engine::Button>, closeButton))

public:
  // Downloading everything takes a while, and much of the device's storage.
  [[nodiscard]] static Observable<Popup::CommonPopupButtonPosition> OpenConfirmBatchDownloadPopup();

protected:
  void Initialize(const OptionPopupInitializeData& data) override;
};

class SoundOptionPopup : public Popup::PopupOf<OptionPopupInitializeData> {
  // UserOptionParameter stores a volume as soon as it changes, so there is no button to save or to
  // cancel, only one to close.
  FIELDS(SoundOptionPopup, (Ref<Engine::Button>, closeButton), (Ref<Engine::Slider>, bgmSlider), (Ref<Engine::Slider>, seSlider),
         (Ref<Engine::Slider>, cvSlider))

protected:
  void Initialize(const OptionPopupInitializeData& data) override;
};

// The picture changes when the page is left, not while the player still looks at the choices.
class GraphicOptionPopup : public Popup::PopupOf<OptionPopupInitializeData> {
  FIELDS(GraphicOptionPopup, (Ref<Engine::Button>, closeButton), (Ref<TabGroup>, graphicQualityTabGroup), (Ref<Engine::Button>, lowQuality),
         (Ref<Engine::Button>, middleQuality), (Ref<Engine::Button>, highQuality))

protected:
  void Initialize(const OptionPopupInitializeData& data) override;
  // Overridden because leaving the page is the moment at which temporaryQualityType has to be
  // handed on; a way out that skipped this would lose the choice.
  void OnClickedBackButton() override;

private:
  // The choice made so far. It is held apart from UserOptionParameter, since a change of
  // GraphicQualityType there resizes the picture at once. The braces make it the enumerator of
  // value 0 until something sets it.
  GraphicQuality temporaryQualityType{};
};

class NotificationOptionPopup : public Popup::PopupOf<OptionPopupInitializeData> {
public:
  // Two tabs, on and off.
  class OptionSwitch {
    FIELDS(OptionSwitch, (Ref<QV::UI::TabGroup>, tabGroup), (Ref<Engine::Button>, onButton), (Ref<Engine::Button>, offButton))

  public:
    // The parameter hides the field of the same name, so the body reaches the field only through
    // this->isOn.
    void Initialize(bool isOn);
    // Hands out a view for reading: the popup can follow the switch, but only the switch itself
    // can turn it.
    ReadOnlyProperty<bool> IsOn() const { return isOn; }

  private:
    // Off until Initialize brings the real value, so Initialize has to come before anybody relies
    // on IsOn.
    ReactiveProperty<bool> isOn{false};
  };

private:
  // The cover lies over the switches while the phone shows none of the game's notifications anyway.
  FIELDS(NotificationOptionPopup, (Ref<Engine::Button>, closeButton), (Ref<Engine::Button>, goToSettingButton),
         (Ref<SceneObject>, disableCover), (OptionSwitch, staminaSwitch), (OptionSwitch, zadezedeSwitch),
         (OptionSwitch, townPlacementCompleteSwitch))

protected:
  void Initialize(const OptionPopupInitializeData& data) override;

private:
  // Can be const because it changes the object that disableCover refers to, not a field of the
  // popup. The phone's own setting may change while this page is open, so the cover needs to be
  // worked out more than once.
  void RefreshCover() const;
};

class SnsOptionPopup : public Popup::PopupOf<OptionPopupInitializeData> {
public:
  // The widgets that belong to one network, kept together so that they are wired and refreshed as
  // one.
  struct SnsGroup {
    FIELDS(SnsGroup, (Ref<Engine::Button>, Button), (Ref<Engine::Label>, ButtonText), (Ref<Engine::Label>, Status))
  };

private:
  FIELDS(SnsOptionPopup, (SnsGroup, twitterGroup), (Ref<Engine::Button>, closeButton))

protected:
  void Initialize(const OptionPopupInitializeData& data) override;

private:
  void Refresh() const;
  Routine SwitchLogin();
};

}  // namespace Radez::QV::UI
