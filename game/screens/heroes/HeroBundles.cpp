/*
 * Collects the names of the asset bundles behind the player's heroes and equipment, and passes
 * them to the bundle manager to be downloaded or loaded. The names go through a set first, so a
 * bundle that several rows share is asked for once. Downloading covers icons, looks and skill
 * thumbnails over all the evolutions listed for the player, while loading takes only the icon that
 * belongs to each owned row.
 */
#include "game/screens/heroes/HeroBundles.h"

#include <set>

#include "game/battle/display/MannequinLook.h"
#include "game/data/battle/Skills.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/UserHeroes.h"

namespace Radez::QV::UI {
namespace {

// Stages share their looks, and the player may own many pieces of a kind.
class BundleNames {
public:
  void Add(std::string name) { names.insert(std::move(name)); }
  void Add(const std::vector<std::string>& more) { names.insert(more.begin(), more.end()); }
  AssetManagements::AssetBundleList List() const { return std::vector<std::string>(names.begin(), names.end()); }

private:
  std::set<std::string> names;
};

}  // namespace

Observable<Unit> HeroBundles::DownloadOwned() {
  BundleNames names;
  for (const auto stage : Models::UserHeroes::AllEvolutions()) {
    names.Add(stage->IconAssetBundleName());
    names.Add(Mannequin::MannequinLook::Of(*stage).Bundles());
    for (const auto skill : stage->GetActiveSkills())
      for (const auto preview : skill->PreviewActiveSkills()) names.Add(preview->ActiveSkillThumbnailPath());
  }
  for (const auto stage : Models::UserEquips::AllEvolutions()) {
    names.Add(stage->IconAssetBundleName());
    names.Add(Weapon::WeaponLook::Of(*stage->EquipSkin()).Bundles());
  }
  // The filter drops every value of the download itself, so the only one that comes out is the
  // Unit that Then adds. A caller can wait for that single value and need not tell progress from
  // the end.
  return AssetManagements::AssetBundleManager::Instance()
      .DownloadAssetBundles(names.List(), {})
      .Where([] { return false; })
      .AsUnit()
      .Then(Engine::ReturnUnit());
}

Observable<Unit> HeroBundles::LoadHeroIcons() {
  BundleNames names;
  for (const auto hero : Models::UserHeroes::All()) names.Add(hero->IconAssetBundleName());
  return AssetManagements::AssetBundleManager::Instance().LoadAll(names.List());
}

Observable<Unit> HeroBundles::LoadEquipIcons() {
  BundleNames names;
  for (const auto equip : Models::UserEquips::All()) names.Add(equip->EquipEvolution()->IconAssetBundleName());
  return AssetManagements::AssetBundleManager::Instance().LoadAll(names.List());
}

}  // namespace Radez::QV::UI
