#pragma once
#include "engine/data/content/BuiltIn.h"
#include "engine/data/content/Content.h"
#include "game/ui/popup/PopupManager.h"
#include "tests/support/Stage.h"

namespace Radez::QV {

// A stage with the game's own content and its popup layer:
//
//   GameStage stage;
//   Popup::Show<CountPopup>({20}).Subscribe(...);
//   stage.Settle();
//   stage.Click("okButton");
class GameStage : public Engine::Stage {
public:
  GameStage() {
    const Engine::Path house(HOUSE_ROOT);
    Engine::Content::Open({house / "content", house / "build" / "content"});
    Add("ui/PopupLayer");
  }
  static Ref<SceneObject> Add(std::string_view name) { return Engine::Instantiate(Engine::BuiltIn::Load<SceneObject>(name)); }

  // Until popups and menus stand still.
  static void Settle() { Frames(20); }
  // The device's back button, for the popup in front.
  static void PressBack() {
    Events::PopupBackButtonOrderEvent::Get(UI::Popup::PopupManager::Instance().ForegroundPopupID()).PublishGlobal();
  }
};

}  // namespace Radez::QV
