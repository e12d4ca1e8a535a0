/*
 * Shows a list of skills in a fixed row of slots, each slot being a SkillView that is refilled
 * whenever the list changes. The static Of methods turn an evolution stage of a hero or a piece of
 * equipment into initialize data, Open hands that to the popup manager, and Initialize either
 * shows the one list or lets the tabs choose between two. Since views are reused from tab to tab,
 * every SetData must also undo what the previous skill left behind.
 */
#include "game/screens/heroes/details/SkillDetailPopup.h"

#include "engine/data/Localization.h"
#include "game/battle/skills/PassiveSkill.h"
#include "game/data/battle/Skills.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/EquipGrowth.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/net/WebLinks.h"
#include "game/ui/icons/Pictures.h"
#include "game/ui/icons/SpritePackages.h"
#include "game/ui/popup/PopupManager.h"
#include "game/ui/popup/WebViewPopup.h"

namespace Radez::QV::UI::Popup {

REGISTER(SkillView)
REGISTER(SkillDetailPopup)

using Engine::Localize;

SkillDetailPopupInitializeData SkillDetailPopupInitializeData::Of(const Models::HeroEvolution& stage, int openIndex) {
  // The slot count is the maximum and the list holds only what this stage has, so 3 slots with 1
  // active skill show one skill and two locked places.
  return {openIndex, true, DisplaySkills{stage.MaxActiveSkillCount(), stage.GetActiveSkills(), Localize("Words/Active")},
          DisplaySkills{stage.MaxPassiveSkillCount(), stage.GetPassiveSkills(), Localize("Words/Passive")}};
}

SkillDetailPopupInitializeData SkillDetailPopupInitializeData::Of(const Models::EquipEvolution& stage) {
  // The count comes from the stage that MaxEquipEvolution gives, the skills from this one: with 2
  // skills there and 1 here, the second slot appears as locked.
  DisplaySkills skills{static_cast<int>(stage.MaxEquipEvolution()->EquipEvolutionSkills().size())};
  for (const auto row : stage.EquipEvolutionSkills()) skills.Skills.Add(row->Skill());
  return {0, false, std::move(skills)};
}

void SkillDetailPopupInitializeData::Open() const { PopupManager::Instance().OpenPopup<SkillDetailPopup>(*this).Subscribe(); }

// --- One skill ---

void SkillView::SetData(const Models::RowPtr<Models::Skill>& skill) {
  // False for an empty row too, which is what lets the lines below reach into the skill whenever
  // this is true.
  const bool isForParty = skill && skill->IsMatchSkillType(Protocol::SkillType::Party);
  titleFrame->SetEnabled(static_cast<bool>(skill));
  lockRoot->SetActive(!skill);
  partySkillIcon->SetActive(isForParty);
  SetParty(isForParty ? skill->PartySkills().First() : nullptr);
  ShowPreview(skill);
  skillName->SetText(skill ? skill->Name : Localize("Words/NotLearn"));
  // The title frame keeps its old sprite on this path, which does not show because it was disabled
  // above.
  if (!skill) return description->SetText(Localize("Messages/LearnAfterNextEvolve"));

  const auto text = skill->SkillText();
  description->SetText(text ? text->Description : "");
  // Party is tested before Passive, so a skill that matches both types gets the party frame.
  const FrameType frame = isForParty                                              ? FrameType::HeroPartySkill
                          : skill->IsMatchSkillType(Protocol::SkillType::Passive) ? FrameType::PassiveSkill
                                                                                  : FrameType::HeroActiveSkill;
  titleFrame->SetSprite(SpritePackageManager::Instance().FindSprite(SpritePackageHash::SkillDetailBackgrounds, static_cast<int>(frame)));
}

void SkillView::SetParty(const Models::RowPtr<Models::PartySkill>& partySkill) const {
  // Hidden first, so a view that last showed a party skill does not keep its targets when the new
  // skill has none.
  targetRoot->SetActive(false);
  if (!partySkill) return;
  targets.at(0).SetTarget(partySkill->EffectTarget1, partySkill->EffectTargetValue1);
  targets.at(1).SetTarget(partySkill->EffectTarget2, partySkill->EffectTargetValue2);
  targets.at(2).SetTarget(partySkill->EffectTarget3, partySkill->EffectTargetValue3);
  // Reads each target's own flag, which SetTarget has just set, because targetRoot itself is still
  // off at this point. One filled target out of three is enough to show the block.
  targetRoot->SetActive(std::ranges::any_of(targets, [](const Target& target) { return target.root->ActiveSelf(); }));
}

void SkillView::Target::SetTarget(std::uint8_t kind, std::uint8_t value) const {
  using Models::Heroes;
  std::string text;
  switch (static_cast<Battle::EffectTargetType>(kind)) {
    case Battle::EffectTargetType::Element: text = Heroes::ElementName(value) + Localize("Words/Element"); break;
    case Battle::EffectTargetType::Job: text = Heroes::JobName(value); break;
    case Battle::EffectTargetType::Sex: text = Localize("Words/HeroSex", Heroes::SexName(value)); break;
    case Battle::EffectTargetType::CharacterSize: text = Localize("Words/HeroSize", Heroes::CharacterSizeName(value)); break;
    // A kind that is not handled leaves the text empty, and that hides the target below.
    default: break;
  }
  root->SetActive(!text.empty());
  label->SetText(text);
}

void SkillView::ShowPreview(const Models::RowPtr<Models::Skill>& skill) {
  // Drops the picture load and the tap of the previous skill before anything else; otherwise a
  // late picture could land on this skill, or a tap could open the wrong movie.
  preview.Clear();
  thumbnail->SetTexture({});
  const auto filmed = skill ? skill->PreviewActiveSkills().First() : nullptr;
  thumbnailButton->Host()->SetActive(static_cast<bool>(filmed));
  if (!filmed) return;
  // A failed load is swallowed: the thumbnail stays blank, but the button still opens the movie.
  Pictures::Get()
      .Load(filmed->ActiveSkillThumbnailPath())
      .Subscribe([this](const Ref<Engine::Texture>& picture) { thumbnail->SetTexture(picture); }, Engine::IgnoreErrors)
      .AddTo(preview);
  thumbnailButton->OnClick()
      .Subscribe([filmed] { WebViewPopup::Open(Networking::WebLinks::GenerateYouTubeURL(*filmed->MovieCode)); })
      .AddTo(preview);
}

// --- The popup ---

void SkillDetailPopup::Initialize(const SkillDetailPopupInitializeData& data) {
  title->SetText(Localize(data.IsHeroSkill ? "Words/HeroSkill" : "Words/EquipSkill"));
  tabGroup->Host()->SetActive(data.RightTabSkills.has_value());
  // With a single list OpenIndex is not used, and the tab group stays hidden.
  if (!data.RightTabSkills) return ChengeTab(data.LeftTabSkills);

  leftTabName->SetText(data.LeftTabSkills.TabName);
  rightTabName->SetText(data.RightTabSkills->TabName);
  // The opening tab is set before the subscription, so the first list shown is the one asked for.
  // Nothing else fills the slots on this path: they depend on CurrentTabIndex giving its present
  // value on subscribing.
  tabGroup->InitializeTab(data.OpenIndex);
  // Captures a copy of the data, because tabs are changed long after the reference passed to
  // Initialize may have gone.
  tabGroup->CurrentTabIndex()
      .Subscribe([this, data](int tab) { ChengeTab(tab == 0 ? data.LeftTabSkills : *data.RightTabSkills); })
      .AddTo(Disposables());
}

void SkillDetailPopup::ChengeTab(const SkillDetailPopupInitializeData::DisplaySkills& list) const {
  for (std::size_t slot = 0; slot < skillViews.size(); ++slot) {
    // Slots past the maximum are hidden: with 4 views and a maximum of 2, slots 0 and 1 show.
    // cmp_less compares the unsigned slot with the signed count without converting either.
    skillViews[slot]->Host()->SetActive(std::cmp_less(slot, list.MaxSkillCount));
    // Hidden slots are set as well, which ends the preview subscriptions they still hold. The
    // index can run past the learned skills, and such a slot has to come back as an empty row to
    // be drawn as locked.
    skillViews[slot]->SetData(list.Skills[slot]);
  }
}

}  // namespace Radez::QV::UI::Popup
