#pragma once
// An account goes to another device with its number and a code: one popup shows them, the other asks for them.
#include "engine/ui/Label.h"
#include "engine/ui/controls/TextField.h"
#include "game/menus/options/OptionPopups.h"

namespace Radez::QV::UI {

class BackupOptionPopup : public Popup::PopupOf<OptionPopupInitializeData> {
  FIELDS(BackupOptionPopup, (Ref<Engine::Button>, passwordButton), (Ref<Engine::Button>, emailButton), (Ref<Engine::Label>, userId),
         (Ref<Engine::Label>, password))

protected:
  void Initialize(const OptionPopupInitializeData& data) override;

private:
  void ShowCode() const;
  Routine IssueCode();
  void MailCode() const;
};

class TakeoverPopup : public Popup::PopupOf<Popup::PopupInitializeBaseData> {
  FIELDS(TakeoverPopup, (Ref<Engine::Button>, takeoverButton), (Ref<Engine::TextField>, id), (Ref<Engine::TextField>, password))

protected:
  void Initialize(const Popup::PopupInitializeBaseData& data) override;

private:
  void SetUp(const Ref<Engine::TextField>& input, int limit, bool (*isKept)(char));
  void OnValueChanged() const;
  Routine OnClickedTakeOver();
};

}  // namespace Radez::QV::UI
