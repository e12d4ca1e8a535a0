/*
 * Declares a message box whose buttons stand for a left or a right answer. Initialize fills it and
 * keeps the handler for presses. OnOpened later frees the buttons of a box that came unasked.
 */
#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "game/ui/popup/CommonPopupInitializeData.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI::Popup {

// The game's message box, with up to two buttons. The back button presses the first one.
class CommonPopup : public PopupOf<CommonPopupInitializeData, CommonPopupButtonPosition> {
  FIELDS(CommonPopup, (Ref<Engine::Label>, title), (Ref<Engine::Label>, message), (Ref<Engine::LayoutElement>, messageArea),
         (Ref<ValueView>, valueView), (Ref<SceneObject>, pictureRow), (Ref<Engine::RawImage>, picture), (Ref<Engine::Button>, button1),
         (Ref<Engine::Button>, button2))

public:
  // Either button may be none, so callers test it before use.
  const Ref<Engine::Button>& Button1() const { return button1; }
  const Ref<Engine::Button>& Button2() const { return button2; }

protected:
  void Initialize(const CommonPopupInitializeData& data) override;
  void OnOpened() override;
  void OnClickedBackButton() override;

private:
  void ShowMessage(const std::string& text);
  void ShowPicture(const Ref<Engine::Texture>& texture);
  void SetUp(const Ref<Engine::Button>& button, const std::string& caption, CommonPopupButtonPosition position);
  // Takes no further press while one is being handled; a handler that gives no value makes the box
  // usable again.
  Routine Press(CommonPopupButtonPosition position);
  void SetButtonsInteractable(bool isInteractable) const;

  // May be empty, and then a press answers at once.
  std::function<Observable<Unit>(CommonPopupButtonPosition)> onClicked;
  bool isUnasked = false;
};

}  // namespace Radez::QV::UI::Popup
