#pragma once
#include "game/screens/heroes/details/DetailPages.h"
#include "game/screens/heroes/details/SpecViews.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::Mannequin {
class MannequinCharacter;
}

namespace Radez::QV::UI::Popup {

// Show<HeroDetailPopup>({BattleDetail{helper.LeaderHero(), helper.Name}})
struct HeroDetailPopupInitializeData : PopupInitializeBaseData {
  HeroDetailPopupInitializeData(UI::DetailModel model) : PopupInitializeBaseData("Detail", "Hero"), DetailModel(std::move(model)) {}

  UI::DetailModel DetailModel;
};

// A hero in person, above the pages about him: a helper, a friend's leader, or one of the player's own.
class HeroDetailPopup : public PopupOf<HeroDetailPopupInitializeData> {
  FIELDS(HeroDetailPopup, (Ref<Engine::RawImage>, heroModelView), (HeroDetailScrollerController, pages), (FavoriteButton, favoriteButton),
         (vec3, spawnRotation), (Ref<Engine::Button>, heroClickArea))

protected:
  void Initialize(const HeroDetailPopupInitializeData& data) override;
  void OnClosed() override;

private:
  void ShowModel() const;

  std::shared_ptr<Mannequin::MannequinCharacter> mannequinCharacter;
};

}  // namespace Radez::QV::UI::Popup
