/*
 * Describes what one hero needs for a battle, first as bundle names and then as the objects loaded
 * from them. CharacterBundles holds the names, ArrivedBundles maps names to loaded bundles, and a
 * CharacterAssets record joins names, objects and the pair of ids it is found by. Bundles must be
 * filled before TakeFrom, which reads the names from there.
 */
#pragma once
#include <map>

#include "engine/animation/AnimatorController.h"
#include "engine/ui/Fwd.h"
#include "game/battle/models/WeaponModels.h"

namespace Radez::QV::ActorControllers {
// Declarations are enough here, as the header only holds references to these types; the source
// that takes the objects out of the bundles includes the full ones.
class ActiveSkillAnimationPackage;
}
namespace Radez::QV::Models::Battle {
struct Hero;
}
namespace Radez::QV::Media {
class CueSheetPackage;
}

namespace Radez::QV::Battle {

class BattleFinishPhaseBFacialPackage;

// The bundles that one hero needs in a battle, by name. A free hand has none.
struct CharacterBundles {
  using Names = std::vector<std::string>;
  FIELDS(CharacterBundles, (std::string, Model), (std::string, AnimatorController), (std::string, RightWeapon), (std::string, LeftWeapon),
         (std::string, FacialIcon), (std::string, FinishCamera), (std::string, FinishCharacter), (std::string, FinishFacial),
         (Names, ActiveSkillAnimations), (Names, ButtonBackgrounds), (Names, ButtonFrames), (Names, ButtonIcons), (Names, CueSheetPackages))

  static CharacterBundles Of(const Models::Battle::Hero& hero);
  // One descriptor for each name that is not empty, in the order of the fields.
  std::vector<AssetManagements::AssetBundleDescriptorPtr> Descriptors() const;
};

using ArrivedBundles = std::map<std::string, AssetManagements::AssetBundleReferenceDataPtr, std::less<>>;

// What came of them.
struct CharacterObjects {
  using Textures = std::map<std::string, Ref<Engine::Texture>, std::less<>>;  // by bundle name

  Ref<SceneObject> ModelTemplate;
  WeaponModels WeaponModel;
  Ref<Engine::AnimatorOverrideController> RuntimeAnimatorController;  // this hero's own
  std::string FacialIconPath;
  Ref<Engine::Texture> FacialIcon;
  Ref<Engine::AnimatorOverrideController> BattleFinishPhaseBCameraAnimatorController, BattleFinishPhaseBCharacterAnimatorController;
  // The type is written with its namespace because the member of the same name would hide it.
  Ref<Battle::BattleFinishPhaseBFacialPackage> BattleFinishPhaseBFacialPackage;
  // Runs parallel to the names in ActiveSkillAnimations, with an empty reference where a bundle
  // was missing.
  std::vector<Ref<ActorControllers::ActiveSkillAnimationPackage>> ActiveSkillAnimationPackages;
  Textures ActiveSkillButtonBackgrounds, ActiveSkillButtonFrames, ActiveSkillButtonIcons;
};

// One record for each hero of each player.
struct LoadedAssets {
  struct CharacterAssets : CharacterObjects {
    std::uint64_t UserAccountId = 0;
    std::uint32_t HeroEvolutionId = 0;
    CharacterBundles Bundles;
    std::vector<Ref<Media::CueSheetPackage>> CueSheetPackages;

    void TakeFrom(const ArrivedBundles& arrived);
  };

  const CharacterAssets* Find(std::uint64_t accountId, std::uint32_t heroEvolutionId) const;

  std::vector<CharacterAssets> CharacterAssetsList;
};

}  // namespace Radez::QV::Battle
