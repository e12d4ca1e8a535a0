/*
 * Declares the skill popup, the data it is opened with and the view for one slot. The data carries
 * one list or two, and the presence of the second decides whether there are tabs. The popup passes
 * the chosen list to its SkillViews slot by slot, so the number of views laid out limits how many
 * skills can be seen.
 */
#pragma once
#include "engine/ui/Label.h"
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "game/ui/TabGroup.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI::Popup {

struct SkillDetailPopupInitializeData : PopupInitializeBaseData {
  struct DisplaySkills {
    int MaxSkillCount = 0;  // those beyond the list are yet to be learned
    Models::RowList<Models::Skill> Skills;
    std::string TabName;
  };

  // Leaving out the right list makes a popup without tabs, as equipment does; OpenIndex matters
  // only when both are given.
  SkillDetailPopupInitializeData(int openIndex, bool isHeroSkill, DisplaySkills left, std::optional<DisplaySkills> right = {})
      : PopupInitializeBaseData("Skill", "SkillDetail"),
        OpenIndex(openIndex),
        IsHeroSkill(isHeroSkill),
        LeftTabSkills(std::move(left)),
        RightTabSkills(std::move(right)) {}
  static SkillDetailPopupInitializeData Of(const Models::HeroEvolution& stage, int openIndex = 0);  // 0: active, 1: passive
  static SkillDetailPopupInitializeData Of(const Models::EquipEvolution& stage);
  void Open() const;

  int OpenIndex;
  // Chooses the title only; whether there are tabs depends on RightTabSkills.
  bool IsHeroSkill;
  DisplaySkills LeftTabSkills;
  std::optional<DisplaySkills> RightTabSkills;  // without them there are no tabs
};

// One skill, or the place of one that is yet to be learned.
class SkillView : public Engine::Component {
public:
  // The values are used as sprite indices into SkillDetailBackgrounds, so reordering them or
  // inserting one changes which frame a skill gets.
  enum class FrameType : std::int32_t { HeroActiveSkill, HeroPartySkill, PassiveSkill };
  // Whom a skill for the party helps.
  struct Target {
    FIELDS(Target, (Ref<SceneObject>, root), (Ref<Engine::Label>, label))
    void SetTarget(std::uint8_t kind, std::uint8_t value) const;
  };

private:
  // The targets need at least three entries: SetParty reaches for 0, 1 and 2 with at(), which
  // throws when one is missing.
  FIELDS(SkillView, (Ref<Engine::Image>, titleFrame), (Ref<SceneObject>, partySkillIcon), (Ref<SceneObject>, targetRoot),
         (std::vector<Target>, targets), (Ref<Engine::RawImage>, thumbnail), (Ref<Engine::Button>, thumbnailButton),
         (Ref<Engine::Label>, skillName), (Ref<Engine::Label>, description), (Ref<SceneObject>, lockRoot))

public:
  void SetData(const Models::RowPtr<Models::Skill>& skill);

private:
  void SetParty(const Models::RowPtr<Models::PartySkill>& partySkill) const;
  void ShowPreview(const Models::RowPtr<Models::Skill>& skill);

  // Holds the thumbnail load and the tap of the skill now shown; ShowPreview clears it on each
  // change, so neither outlives its skill.
  Subscriptions preview;
};

class SkillDetailPopup : public PopupOf<SkillDetailPopupInitializeData> {
  FIELDS(SkillDetailPopup, (Ref<Engine::Label>, title), (Ref<TabGroup>, tabGroup), (Ref<Engine::Label>, leftTabName),
         (Ref<Engine::Label>, rightTabName), (std::vector<Ref<SkillView>>, skillViews))

protected:
  void Initialize(const SkillDetailPopupInitializeData& data) override;

private:
  void ChengeTab(const SkillDetailPopupInitializeData::DisplaySkills& list) const;
};

}  // namespace Radez::QV::UI::Popup
