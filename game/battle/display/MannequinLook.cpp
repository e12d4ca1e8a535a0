/*
 * Works out which bundles a figure or a weapon is made of, and waits for them. The Of overloads
 * read the names from a row into a look, where an empty name means that there is nothing for that
 * part. Bundles and BundlesOf flatten looks into lists through NamedBundles, and such a list goes
 * to the loader or to WhenInMemory.
 */
#include "game/battle/display/MannequinLook.h"

#include "engine/data/Log.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/heroes/UserParties.h"

namespace Radez::QV {

using Weapon::WeaponLook;

namespace {

// Keeps the order and any duplicates but drops empty names, which no bundle answers to: {"a", ""}
// with {"b"} gives {"a", "b"}.
std::vector<std::string> NamedBundles(std::vector<std::string> names, const std::vector<std::string>& more = {}) {
  names.insert(names.end(), more.begin(), more.end());
  std::erase(names, "");
  return names;
}

// Fits any row that has these four getters. The values fill the look by position, so they must
// keep the order of its fields.
template <class Hero>
Mannequin::MannequinLook HeroLook(const Hero& hero, WeaponLook weapons) {
  return {hero.ModelAssetBundleName(), hero.MannequinAnimatorOverrideControllerAssetBundleName(), hero.MannequinUniqueClipPackageName(),
          hero.VoiceCueSheetAssetBundleName(), std::move(weapons)};
}

}  // namespace

WeaponLook WeaponLook::Of(const Models::EquipSkin& skin) {
  return {skin.RightWeaponModelAssetBundleName(), skin.LeftWeaponModelAssetBundleName()};
}
WeaponLook WeaponLook::Of(const Models::Battle::Equip& weapon) {
  return {weapon.RightWeaponModelAssetBundleName(), weapon.LeftWeaponModelAssetBundleName()};
}
WeaponLook WeaponLook::DefaultOf(const Models::Hero& hero) {
  return {hero.DefaultRightWeaponModelAssetBundleName(), hero.DefaultLeftWeaponModelAssetBundleName()};
}
// Empty hands give an empty list, which WhenInMemory has to cope with.
std::vector<std::string> WeaponLook::Bundles() const { return NamedBundles({Right, Left}); }

namespace Mannequin {

NpcRegulations::Data NpcRegulations::GetNpcData(NPCType type) {
  // Indexed by the value of NPCType: Smith is 2 and gets person 11. A value outside the table
  // makes at() throw.
  constexpr std::array<std::uint32_t, 3> persons{2, 12, 11};
  return {.PersonalId = persons.at(static_cast<std::size_t>(type)), .BoneType = 12, .SkinCode = 99361101};
}

MannequinLook MannequinLook::Of(const Models::Hero& hero) { return HeroLook(hero, WeaponLook::DefaultOf(hero)); }
MannequinLook MannequinLook::Of(const Models::HeroEvolution& stage) { return HeroLook(stage, WeaponLook::DefaultOf(*stage.Hero())); }
MannequinLook MannequinLook::Of(const Models::UserHero& hero) { return Of(*hero.HeroEvolution()); }
// The body's names come from the member's own row, the weapons from the hero behind it. Equipment
// that the member carries is not looked at here; MannequinCharacter puts it in afterwards.
MannequinLook MannequinLook::Of(const Models::UserPartyHero& member) {
  return HeroLook(member, WeaponLook::DefaultOf(*member.UserHero()->Hero()));
}
MannequinLook MannequinLook::Of(const Models::Battle::Hero& hero) { return HeroLook(hero, WeaponLook::Of(hero.Weapon)); }
MannequinLook MannequinLook::Of(const NpcRegulations::Data& npc) {
  using Names = AssetManagements::AssetNamingConventions;
  // Voice and weapons are left empty, so at most three bundles are waited for.
  return {.CharacterModel = Names::CharacterModel(npc.PersonalId, npc.BoneType, npc.SkinCode),
          .Animator = Names::NPCAnimatorController(npc.BoneType),
          .UniqueClipPackage = Names::UniqueAnimation(npc.PersonalId, npc.BoneType, npc.SkinCode)};
}

std::vector<std::string> MannequinLook::Bundles() const {
  return NamedBundles({CharacterModel, Animator, UniqueClipPackage, VoiceCueSheetPackage}, Weapons.Bundles());
}

std::vector<std::string> BundlesOf(const Models::UserHero& hero) {
  return NamedBundles({hero.IconAssetBundleName()}, MannequinLook::Of(hero).Bundles());
}

std::vector<std::string> BundlesOf(const Models::UserEquip& equip) {
  const auto stage = equip.EquipEvolution();
  return NamedBundles({stage->IconAssetBundleName()}, WeaponLook::Of(*stage->EquipSkin()).Bundles());
}

std::vector<std::string> BundlesOf(const Models::UserParty& party) {
  std::vector<std::string> names;
  for (const auto& member : party.UserPartyHeroes()) {
    names.push_back(member->IconAssetBundleName());
    // Runs after the icon is added, so an empty icon name is dropped as well.
    names = NamedBundles(std::move(names), MannequinLook::Of(*member).Bundles());
    for (const auto& carried : member->UserPartyHeroEquips()) {
      names.push_back(carried->UserEquip()->EquipEvolution()->IconAssetBundleName());
      // Comes on top of the weapon of the job, which the member's look has already listed.
      names = NamedBundles(std::move(names), WeaponLook::Of(*carried->EquipSkin()).Bundles());
    }
  }
  return names;
}

Observable<Unit> WhenInMemory(const std::vector<std::string>& bundles) {
  // A first arrival that is there from the start, so that an empty list still gives its value.
  std::vector<Observable<Unit>> arrivals{Engine::ReturnUnit()};
  for (const std::string& name : bundles)
    arrivals.push_back(AssetManagements::AssetBundleManager::Instance().ReserveAssetBundle(name).First().AsUnit());
  // A bundle that cannot be loaded ends the stream without a value, so the subscriber's action
  // does not run; other exceptions pass through. The list is captured by copy because callers hand
  // in temporaries and the error may come later. There is a front() to name, as only a listed
  // bundle can fail.
  return Engine::WhenAll(arrivals).AsUnit().Catch<AssetManagements::AssetBundleLoadException>([bundles](const std::exception& error) {
    Engine::Log::Warn("{} cannot be shown: {}", bundles.front(), error.what());
    return Engine::Empty<Unit>();
  });
}

}  // namespace Mannequin
}  // namespace Radez::QV
