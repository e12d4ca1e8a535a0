/*
 * Fills a message box from its data and turns a press into the popup's answer. Initialize sets the
 * texts, the picture and the buttons; clicks and the back button all end in Press. There the work
 * given as OnClicked, if any, must give a value before the box answers.
 */
#include "game/ui/popup/CommonPopup.h"

namespace Radez::QV::UI::Popup {

REGISTER(CommonPopup)

void CommonPopup::Initialize(const CommonPopupInitializeData& data) {
  title->SetText(data.Title);
  title->Host()->SetActive(!data.Title.empty());
  ShowMessage(data.Message);
  valueView->Host()->SetActive(data.ValueViewData.has_value());
  if (data.ValueViewData) valueView->Refresh(*data.ValueViewData);
  ShowPicture(data.Texture);
  onClicked = data.OnClicked;
  SetUp(button1, data.Button1, CommonPopupButtonPosition::Left);
  SetUp(button2, data.Button2, CommonPopupButtonPosition::Right);
  isUnasked = data.IsUnasked;
  SetButtonsInteractable(!isUnasked);
}

void CommonPopup::SetButtonsInteractable(bool isInteractable) const {
  for (const Ref<Engine::Button>& button : {button1, button2})
    if (button) button->SetInteractable(isInteractable);
}

void CommonPopup::OnOpened() {
  constexpr Seconds untilSeen{1};
  // The second runs from here and not from Initialize, which has already switched the buttons off.
  if (isUnasked) Engine::Timer(untilSeen).Subscribe([this] { SetButtonsInteractable(true); }).AddTo(Disposables());
}

// The buttons stay on the screen, however much a server has to say.
void CommonPopup::ShowMessage(const std::string& text) {
  constexpr float most = 640;
  message->SetText(text);
  messageArea->Host()->SetActive(!text.empty());
  const float height = message->PreferredSize(messageArea->Rectangle()->Size().x).y;
  // A text 300 high gets an area of 300, one of 900 gets 640.
  messageArea->SetPreferredSize(vec2(-1, std::min(height, most)));
}

void CommonPopup::ShowPicture(const Ref<Engine::Texture>& texture) {
  pictureRow->SetActive(static_cast<bool>(texture));
  if (!texture) return;
  picture->SetTexture(texture);
  picture->SetNativeSize();
  picture->GetComponent<Engine::LayoutElement>()->SetPreferredSize(vec2(texture->Width(), texture->Height()));
}

void CommonPopup::SetUp(const Ref<Engine::Button>& button, const std::string& caption, CommonPopupButtonPosition position) {
  if (!button) return;
  button->Host()->SetActive(!caption.empty());
  if (const auto label = button->GetComponentInChildren<Engine::Label>(Engine::IncludeInactive)) label->SetText(caption);
  WhenClicked(button, [this, position] { Press(position); });
}

void CommonPopup::OnClickedBackButton() {
  // An unasked box ignores the back button for good, even after its buttons have come on, since
  // isUnasked is not reset.
  if (button1 && !isUnasked) Press(CommonPopupButtonPosition::Left);
}

Routine CommonPopup::Press(CommonPopupButtonPosition position) {
  if (!Interactable()) co_return;  // one press counts
  SetInteractable(false);
  if (onClicked) {
    // Defer turns an exception thrown by onClicked itself into a failed stream, so the box becomes
    // usable again before the error is passed on. Take(1) ends the wait at the first value, even
    // if the stream would go on.
    const auto done = co_await Engine::Outcome(Engine::Defer([this, position] { return onClicked(position).Take(1); }));
    if (!done.Value) {
      SetInteractable(true);
      if (done.Error) std::rethrow_exception(done.Error);
      co_return;
    }
  }
  AnswerWith(position);
}

}  // namespace Radez::QV::UI::Popup
