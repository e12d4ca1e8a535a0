#pragma once
#include <string>

#include "engine/core/Object.h"

namespace Radez::QV::UI::Popup {

class PopupBase;

// What a popup is opened with. Each popup has a data class of its own, derived from this one, that knows its category and label; those two
// lead to the popup's template, templates/ui/popups/<category>/<label>.yaml.
struct PopupInitializeBaseData {
  PopupInitializeBaseData(std::string category, std::string label) : Category(std::move(category)), Label(std::move(label)) {}
  // A popup that stands in the scene already is lent to the popup layer while it is open.
  explicit PopupInitializeBaseData(Engine::Ref<PopupBase> placementScenePopup) : PlacementScenePopup(std::move(placementScenePopup)) {}
  virtual ~PopupInitializeBaseData() = default;

  void ForceHideFilterImage() { IsForceHideFilterImage = true; }
  void IgnoreOpenSE() { IsIgnoreOpenSE = true; }

  std::string Category, Label;
  Engine::Ref<PopupBase> PlacementScenePopup;
  bool IsForceHideFilterImage = false;  // while it is in front, the game behind it stays bright
  bool IsIgnoreOpenSE = false;          // it opens without a sound
};

}  // namespace Radez::QV::UI::Popup
