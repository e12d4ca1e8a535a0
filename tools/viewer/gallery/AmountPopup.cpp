/*
 * Lets the player choose an amount and answers with it once he has confirmed it. Initialize binds
 * the slider to the label and the button to Confirm, which opens the second popup; only the right
 * button, "Yes", leads to AnswerWith.
 */
#include "tools/viewer/gallery/AmountPopup.h"

#include "engine/data/Localization.h"
#include "game/ui/popup/CommonPopupUtility.h"

namespace Radez::QV::UI::Popup {

REGISTER(AmountPopup)

using Engine::Localize;

void AmountPopup::Initialize(const AmountInitializeData& data) {
  title->SetText(data.Question);
  slider->SetMax(static_cast<float>(data.Most));
  // StartWith fills the label before the slider is first moved.
  slider->OnValueChanged()
      .StartWith(slider->Value())
      .Subscribe([this](float value) { amount->SetText(std::to_string(std::lround(value))); })
      .AddTo(Disposables());
  WhenClicked(okButton, [this] { Confirm(static_cast<int>(slider->Value())); });
}

Routine AmountPopup::Confirm(int count) {
  // "No" finishes at once; otherwise the thanks open as a third popup.
  const auto thank = [](CommonPopupButtonPosition position) {
    if (position == CommonPopupButtonPosition::Left) return Engine::ReturnUnit();
    return CommonPopupUtility::OpenSingleButtonPopup("", Localize("Gallery/Thanks"), Localize("Words/OK"));
  };
  // Each costs 120, so 3 show 360; the cast widens the count before it is multiplied.
  const auto answer = co_await CommonPopupUtility::OpenDoubleButtonPopup(
      Localize("Gallery/Shop"), Localize("Gallery/Confirm", count), Localize("Words/No"), Localize("Words/Yes"),
      ValueView::ViewData(ValueView::ValueType::None, Localize("Gallery/Price"), static_cast<std::uint64_t>(count) * 120), true, thank);
  if (answer == CommonPopupButtonPosition::Right) AnswerWith(count);
}

}  // namespace Radez::QV::UI::Popup
