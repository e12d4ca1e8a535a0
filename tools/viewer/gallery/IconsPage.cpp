/*
 * Shows one captioned icon for each entry of a fixed table of icon kinds. For each entry OnOpen
 * copies one of three sample views, chosen by frame type, puts it under the samples grid and sets
 * it up from the entry's IconInfo. The pictures for the whole set are requested once at the end.
 */
#include "tools/viewer/gallery/IconsPage.h"

#include "game/data/account/Items.h"
#include "game/data/battle/Enemies.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/ui/icons/Pictures.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::UI {

REGISTER(IconsPage)

namespace {

// That of the first row, as soon as the table is there.
template <class Table>
std::string PictureOf() {
  // An empty table gives an empty name, since rows[0] would then be out of range.
  const auto rows = Table::All();
  return rows.empty() ? "" : rows[0]->IconAssetBundleName();
}

}  // namespace

void IconsPage::OnOpen() {
  // The copies made below become children of this grid, so they mark the page as built. Opening it
  // again returns here instead of adding a second set, and the icons keep the picture names found
  // the first time.
  if (samples->Transform()->ChildCount() > 0) return;
  using Icons::IconInfo;
  using Value = Icons::Icon::ValueType;
  using Names = AssetManagements::AssetNamingConventions;
  const std::string hero = PictureOf<Models::HeroEvolutions>(), equip = PictureOf<Models::EquipEvolutions>(),
                    item = PictureOf<Models::Items>(), enemy = PictureOf<Models::Enemies>();
  // The first half of each pair is the caption, the second decides both the look and which sample
  // is copied. A further kind needs only another row here.
  const std::pair<const char*, IconInfo> kinds[] = {
      {"Hero", IconInfo::OutgameHeroIconInfo(hero, 1, 1, 4, 6)},
      {"Hero in battle", IconInfo::IngameHeroIconInfo(hero, 2, 4, 5)},
      {"Equipment", IconInfo::EquipIconInfo(equip, 3, 5, 5, Value::Level, "42")},
      {"Worn", IconInfo::EquipMiniIconInfo(equip, 3, 6)},
      {"Item", IconInfo::ItemIconInfo(item, Value::Amount, "12", 3)},
      {"Building", IconInfo::TownPlacementIconInfo("")},
      {"Jewels", IconInfo::JewelIconInfo(Names::JewelIconTexture(1), 250)},
      {"Experience", IconInfo::UserExpIconInfo(Names::UserExpIconTexture(1))},
      {"Purse", IconInfo::WalletIconInfo(Names::WalletIconTexture(1))},
      {"Enemy", IconInfo::EnemyIconInfo(enemy, 5, 4)},
      {"Skill", IconInfo::ActiveSkillActionIconInfo(4, 2, 1)},
      {"Second skill", IconInfo::ActiveSkillActionIconInfo(1, 6, 2)},
      {"Buff", IconInfo::ActiveSkillBuffIconInfo(3)},
      {"Simple", IconInfo::SimpleIconInfo(hero)},
  };
  std::vector<IconInfo> shown;
  for (const auto& [name, info] : kinds) {
    using Frame = Icons::Icon::FrameType;
    // The first test takes in ActiveSkillElement and every frame type with a higher value, so the
    // order of that enum matters: a type added after it gets the skill sample too.
    const auto& original = info.FrameType >= Frame::ActiveSkillElement ? skillSample
                           : info.FrameType == Frame::CircleElement    ? roundSample
                                                                       : sample;
    const Ref<Icons::IconView> view = Instantiate(original, Ref<Engine::Transform>(samples->Transform()));
    // Switched on explicitly, so that a copy shows even if its sample is kept inactive in the
    // scene.
    view->Host()->SetActive(true);
    view->Icon().SetupBasicParts(info);
    // All three samples need an object named "caption" with a Label below their host, because the
    // result is used at once.
    view->Host()->FindBelow("caption")->GetComponent<Engine::Label>()->SetText(name);
    shown.push_back(info);
  }
  LoadPictures(shown).Subscribe().AddTo(disposable);
}

}  // namespace Radez::QV::UI
