/*
 * Lays out one captioned sample for each kind of icon. A table pairs captions with what the
 * IconInfo factories return, and each entry becomes a copy of one of two templates, set up through
 * the same call as other icons.
 */
#include "game/ui/gallery/IconsPage.h"

namespace Radez::QV::UI {

REGISTER(IconsPage)

void IconsPage::OnOpen() {
  // The samples stay when the page closes, so opening it again must not add a second set.
  if (samples->Transform()->ChildCount() > 0) return;
  using Icons::IconInfo;
  using Value = Icons::Icon::ValueType;
  const std::pair<const char*, IconInfo> kinds[] = {
      {"Hero", IconInfo::OutgameHeroIconInfo("", 1, 1, 4, 6)},
      {"Hero in battle", IconInfo::IngameHeroIconInfo("", 2, 4, 5)},
      {"Equipment", IconInfo::EquipIconInfo("", 3, 5, 5, Value::Level, "42")},
      {"Worn", IconInfo::EquipMiniIconInfo("", 3, 6)},
      {"Item", IconInfo::ItemIconInfo("", Value::Amount, "12", 3)},
      {"Building", IconInfo::TownPlacementIconInfo("")},
      {"Jewels", IconInfo::JewelIconInfo("", 250)},
      {"Experience", IconInfo::UserExpIconInfo("")},
      {"Purse", IconInfo::WalletIconInfo("")},
      {"Enemy", IconInfo::EnemyIconInfo("", 5, 4)},
      {"Skill", IconInfo::ActiveSkillActionIconInfo(4, 2, 1)},
      {"Second skill", IconInfo::ActiveSkillActionIconInfo(1, 6, 2)},
      {"Buff", IconInfo::ActiveSkillBuffIconInfo(3)},
      {"Simple", IconInfo::SimpleIconInfo("")},
  };
  for (const auto& [name, info] : kinds) {
    // Relies on the skill frames standing last in the enumeration: the buff frame follows
    // ActiveSkillElement and is caught too.
    const bool isSkill = info.FrameType >= Icons::Icon::FrameType::ActiveSkillElement;
    const Ref<Icons::IconView> view = Instantiate(isSkill ? skillSample : sample, Ref<Engine::Transform>(samples->Transform()));
    view->Host()->SetActive(true);
    view->Icon().SetupBasicParts(info);
    view->Host()->FindBelow("caption")->GetComponent<Engine::Label>()->SetText(name);
  }
}

}  // namespace Radez::QV::UI
