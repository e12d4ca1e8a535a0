/*
 * Turns a hero's record into the names of the bundles his battle needs, and the bundles that
 * arrived back into engine objects. Of gathers the names, Descriptors turns them into load
 * requests, and once the bundles are there TakeFrom looks the same names up and fills the record's
 * references. A name without an arrived bundle leaves its reference unset, so users of a record
 * must expect empty ones. Find then picks the record of one hero of one player.
 */
#include "game/battle/setup/LoadedAssets.h"

#include "engine/ui/Texture.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/models/SerializableAnimatorOverrideController.h"
#include "game/battle/screens/VictoryPose.h"
#include "game/data/battle/BattleRecords.h"
#include "game/ui/media/CueSheetPackage.h"

namespace Radez::QV::Battle {

CharacterBundles CharacterBundles::Of(const Models::Battle::Hero& hero) {
  // The order of CueSheetPackages is character, weapon, active skills, voice; TakeFrom keeps that
  // order in the record's own list.
  CharacterBundles bundles{
      .Model = hero.ModelAssetBundleName(),
      .AnimatorController = hero.ActorAnimatorOverrideControllerAssetBundleName(),
      .RightWeapon = hero.Weapon.RightWeaponModelAssetBundleName(),
      .LeftWeapon = hero.Weapon.LeftWeaponModelAssetBundleName(),
      .FacialIcon = hero.IconAssetBundleName(),
      .FinishCamera = hero.BattleFinishPhaseBCameraAnimationAssetBundleName(),
      .FinishCharacter = hero.BattleFinishPhaseBCharacterAnimatorControllerAssetBundleName(),
      .FinishFacial = hero.BattleFinishPhaseBFacialPackageAssetBundleName(),
      .ActiveSkillAnimations = hero.ActiveSkillAnimationPackageNames(),
      .ButtonBackgrounds = hero.ActiveSkillButtonBackgroundNames(),
      .ButtonFrames = hero.ActiveSkillButtonFrameNames(),
      .ButtonIcons = hero.ActiveSkillButtonIconNames(),
      .CueSheetPackages = {hero.CharacterActionCueSheetAssetBundleName(), hero.Weapon.WeaponCueSheetAssetBundleName()}};
  std::ranges::copy(hero.ActiveSkillCueSheetPackageNames(), std::back_inserter(bundles.CueSheetPackages));
  bundles.CueSheetPackages.push_back(hero.VoiceCueSheetAssetBundleName());
  return bundles;
}

std::vector<AssetManagements::AssetBundleDescriptorPtr> CharacterBundles::Descriptors() const {
  std::vector<AssetManagements::AssetBundleDescriptorPtr> descriptors;
  // The single names are wrapped into one list so that they pass through the same loop as the
  // lists. Empty names, such as a free hand's, are skipped; duplicates are not, so a weapon model
  // named for both hands gives two descriptors.
  for (const Names& names :
       {Names{Model, AnimatorController, RightWeapon, LeftWeapon, FacialIcon, FinishCamera, FinishCharacter, FinishFacial},
        ActiveSkillAnimations, ButtonBackgrounds, ButtonFrames, ButtonIcons, CueSheetPackages})
    for (const std::string& name : names)
      if (!name.empty()) descriptors.push_back(std::make_shared<AssetManagements::AssetBundleDescriptor>(name));
  return descriptors;
}

void LoadedAssets::CharacterAssets::TakeFrom(const ArrivedBundles& arrived) {
  const auto take = [&arrived]<class T>(const std::string& name, Ref<T>& object) {
    // Looked up by the exact name. A miss returns early and leaves the object as it was.
    const auto found = arrived.find(name);
    if (found == arrived.end()) return;
    // Override controllers come through their serializable form, while the other types are asked
    // of the bundle directly.
    if constexpr (std::is_same_v<T, Engine::AnimatorOverrideController>)
      object = Animations::SerializableAnimatorOverrideController::Get(*found->second);
    else
      object = found->second->template GetObject<T>();
  };
  take(Bundles.Model, ModelTemplate);
  take(Bundles.AnimatorController, RuntimeAnimatorController);
  take(Bundles.RightWeapon, WeaponModel.Right);
  take(Bundles.LeftWeapon, WeaponModel.Left);
  take(Bundles.FacialIcon, FacialIcon);
  // The path is kept even if the icon's bundle did not arrive.
  FacialIconPath = Bundles.FacialIcon;
  take(Bundles.FinishCamera, BattleFinishPhaseBCameraAnimatorController);
  take(Bundles.FinishCharacter, BattleFinishPhaseBCharacterAnimatorController);
  take(Bundles.FinishFacial, BattleFinishPhaseBFacialPackage);
  // The slot is added before the lookup, so a missing package still holds its place and index 1
  // here stays index 1 in Bundles.ActiveSkillAnimations. As entries are appended, a second call on
  // the same record would add them again.
  for (const std::string& name : Bundles.ActiveSkillAnimations) take(name, ActiveSkillAnimationPackages.emplace_back());
  // Indexing creates the key even when the bundle is missing, so a found key may still hold an
  // empty texture.
  for (const std::string& name : Bundles.ButtonBackgrounds) take(name, ActiveSkillButtonBackgrounds[name]);
  for (const std::string& name : Bundles.ButtonFrames) take(name, ActiveSkillButtonFrames[name]);
  for (const std::string& name : Bundles.ButtonIcons) take(name, ActiveSkillButtonIcons[name]);
  for (const std::string& name : Bundles.CueSheetPackages) take(name, CueSheetPackages.emplace_back());
}

// Both ids are compared, since two players may bring the same hero. The first match wins. The
// pointer leads into CharacterAssetsList and is void once that vector grows or is replaced.
const LoadedAssets::CharacterAssets* LoadedAssets::Find(std::uint64_t accountId, std::uint32_t heroEvolutionId) const {
  for (const CharacterAssets& assets : CharacterAssetsList)
    if (assets.UserAccountId == accountId && assets.HeroEvolutionId == heroEvolutionId) return &assets;
  return nullptr;
}

}  // namespace Radez::QV::Battle
