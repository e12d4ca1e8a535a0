#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/controls/Slider.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI::Popup {

struct AmountInitializeData : PopupInitializeBaseData {
  AmountInitializeData(std::string question, int most)
      : PopupInitializeBaseData("Gallery", "Amount"), Question(std::move(question)), Most(most) {}
  std::string Question;
  int Most;
};

// Asks how many, asks whether the player is sure, and thanks him: three popups over one another.
class AmountPopup : public PopupOf<AmountInitializeData, int> {
  FIELDS(AmountPopup, (Ref<Engine::Label>, title), (Ref<Engine::Label>, amount), (Ref<Engine::Slider>, slider),
         (Ref<Engine::Button>, okButton))

protected:
  void Initialize(const AmountInitializeData& data) override;

private:
  Routine Confirm(int count);
};

}  // namespace Radez::QV::UI::Popup
