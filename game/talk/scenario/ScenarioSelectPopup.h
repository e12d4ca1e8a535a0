#pragma once
#include "game/battle/display/Fwd.h"
#include "game/screens/heroes/details/SpecViews.h"
#include "game/talk/scenario/ScenarioPopupInitializeData.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI::Popup {

// One hero, and a button for each of his stories: to read it, or to say what opens it.
class ScenarioSelectPopup : public PopupOf<ScenarioPopupInitializeData> {
public:
  struct ScenarioTransitionButton {
    FIELDS(ScenarioTransitionButton, (int, Phase), (Ref<Engine::Button>, Button), (Ref<Engine::Label>, ButtonText),
           (Ref<SceneObject>, NewLabel))
  };

private:
  FIELDS(ScenarioSelectPopup, (Ref<Engine::RawImage>, heroModelView), (Ref<Engine::Label>, fullName), (HeroSpecView, specView),
         (Ref<Engine::Label>, flavorText), (Ref<Engine::Button>, heroClickArea), (std::vector<ScenarioTransitionButton>, transitionButtons))

public:
  // What the hero must reach first.
  static std::string CreateButtonText(const Models::HeroScenario& scenario);

protected:
  void Initialize(const ScenarioPopupInitializeData& data) override;
  void OnClosed() override;

private:
  using HeroPtr = Models::RowPtr<Models::UserHero>;

  void OfferScenarios(const HeroPtr& hero);
  static void Play(HeroPtr hero, Models::RowPtr<Models::UserHeroScenario> record);
  void ShowModel() const;

  Mannequin::MannequinCharacterPtr character;
};

}  // namespace Radez::QV::UI::Popup
