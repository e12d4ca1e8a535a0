#pragma once
#include "game/data/Fwd.h"
#include "game/ui/popup/PopupInitializeData.h"

namespace Radez::QV::UI::Popup {

// Opens the heroes' stories: the list of all heroes, or the episodes of one.
struct ScenarioPopupInitializeData : PopupInitializeBaseData {
  using HeroPtr = Models::RowPtr<Models::UserHero>;

  // With a hero, his episodes open on top of the list.
  static ScenarioPopupInitializeData ScenarioListPopup(HeroPtr userHero = {}) { return {"List", std::move(userHero)}; }
  static ScenarioPopupInitializeData ScenarioSelectPopup(HeroPtr userHero) { return {"Select", std::move(userHero)}; }

  HeroPtr UserHero;

private:
  ScenarioPopupInitializeData(std::string label, HeroPtr userHero)
      : PopupInitializeBaseData("Scenario", std::move(label)), UserHero(std::move(userHero)) {}
};

}  // namespace Radez::QV::UI::Popup
