#pragma once
#include "engine/ui/Label.h"
#include "game/battle/runtime/BattlePopups.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI::Popup {

// What a quest has paid, in short, and the way home.
class QuestResultPopup : public PopupOf<ResultPopupInitializeData> {
  FIELDS(QuestResultPopup, (Ref<Engine::Label>, pay), (Ref<Engine::Button>, okButton))

protected:
  void Initialize(const ResultPopupInitializeData& data) override;
  void OnClickedBackButton() override {}
};

}  // namespace Radez::QV::UI::Popup
