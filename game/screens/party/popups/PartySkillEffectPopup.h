#pragma once
// What the party's skills do for each of its heroes, a page for each:
//
//   Show<PartySkillEffectPopup>(PartySkillEffectInitializeData::Generate(heroes, tappedHero)).Subscribe().AddTo(this);
#include "engine/ui/Label.h"
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "game/ui/icons/Icon.h"
#include "game/ui/lists/PagedScrollerControllerBase.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI {
namespace Popup {

struct PartySkillEffectInitializeData : PopupInitializeBaseData {
  using Hero = Models::RowPtr<Models::UserHero>;

  struct PartyHeroEffect {
    struct Parameter {
      int Attack = 0, Defense = 0, Blast = 0, Smash = 0, Hp = 0;
      float Score = 0;  // a share of the gauge
    };

    Hero UserHero;
    std::vector<Parameter> PartySkillParameters;  // what each member gives him, in their order
    Parameter TotalPartySkillParameter;
    Parameter TotalHeroParameter;  // with his own
    float TotalParameterScore = 0;
  };

  // It opens at the selected hero, or at the first.
  PartySkillEffectInitializeData(const std::vector<Hero>& partyUserHeroes, Hero selectUserHero);
  static PartySkillEffectInitializeData Generate(const std::vector<Hero>& partyUserHeroes, Hero selectUserHero) {
    return {partyUserHeroes, std::move(selectUserHero)};
  }

  Hero SelectUserHero;
  std::vector<PartyHeroEffect> PartyHeroEffects;
};

}  // namespace Popup

using PartySkillEffectParameterCellData = Popup::PartySkillEffectInitializeData::PartyHeroEffect;

// The five stats in one line.
class PartySkillRow : public Engine::Component {
  using Text = Ref<Engine::Label>;
  FIELDS(PartySkillRow, (Text, attack), (Text, defense), (Text, blast), (Text, smash), (Text, hp))

public:
  void Show(const PartySkillEffectParameterCellData::Parameter* parameter, std::string_view format) const;  // none empties it
};

// One hero's page: a row for each member, and the totals below them.
class PartySkillEffectParameterCellView : public ScrollerCellViewBase {
  FIELDS(PartySkillEffectParameterCellView, (std::vector<Ref<PartySkillRow>>, parameterViews), (Ref<PartySkillRow>, totalHeroParameter),
         (Ref<PartySkillRow>, totalPlaySkillParameter))

public:
  void SetData(const PartySkillEffectParameterCellData& data);
};

class PartySkillEffectParameterScrollerController
    : public PagedScrollerControllerBase<PartySkillEffectParameterCellView, PartySkillEffectParameterCellData> {
public:
  void JumpTo(int page);
};

namespace Popup {

class PartySkillEffectPopup : public PopupOf<PartySkillEffectInitializeData> {
public:
  // The head of a member's row.
  struct HeroInfo {
    FIELDS(HeroInfo, (Ref<Engine::RawImage>, icon), (Ref<SceneObject>, focusArrow), (Ref<SceneObject>, groove), (Ref<Engine::Image>, gauge),
           (Ref<Engine::Label>, name))
  };

private:
  FIELDS(PartySkillEffectPopup, (PartySkillEffectParameterScrollerController, scrollerController),
         (Ref<Icons::IconView>, selectHeroIconView), (Ref<Engine::Label>, selectHeroName), (Ref<Engine::Button>, partySkillButton),
         (std::vector<HeroInfo>, heroInfos), (Ref<Engine::Image>, totalGauge))

protected:
  void Initialize(const PartySkillEffectInitializeData& data) override;

private:
  void InitializePartyHeroes();
  void Focus(int page);

  std::vector<PartySkillEffectInitializeData::PartyHeroEffect> effects;
  Models::RowPtr<Models::UserHero> selectedUserHero;
  Subscriptions gaugeRuns;
};

}  // namespace Popup
}  // namespace Radez::QV::UI
