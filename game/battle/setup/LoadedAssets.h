#pragma once
#include <map>

#include "engine/animation/AnimatorController.h"
#include "engine/ui/Fwd.h"
#include "game/battle/models/WeaponModels.h"

namespace Radez::QV::ActorControllers {
class ActiveSkillAnimationPackage;
}
namespace Radez::QV::Media {
class CueSheetPackage;
}

namespace Radez::QV::Battle {

class BattleFinishPhaseBFacialPackage;

// The bundles that one hero needs in a battle, by name.
struct CharacterBundles {
  std::string Model, AnimatorController;
  std::vector<WeaponModels::Descriptor> Weapons;
  std::string FacialIcon;
  std::string FinishCamera, FinishCharacter, FinishFacial;
  std::vector<std::string> ActiveSkillAnimations;
  std::vector<std::string> ButtonBackgrounds, ButtonFrames, ButtonIcons;
  std::vector<std::string> CueSheetPackages;
};

// What came of them.
struct CharacterObjects {
  using Textures = std::map<std::string, Ref<Engine::Texture>, std::less<>>;  // by bundle name

  Ref<SceneObject> ModelTemplate;
  WeaponModels WeaponModel;
  Ref<Engine::AnimatorOverrideController> RuntimeAnimatorController;  // this hero's own
  std::string FacialIconPath;
  Ref<Engine::Texture> FacialIcon;
  Ref<Engine::AnimatorOverrideController> BattleFinishPhaseBCameraAnimatorController, BattleFinishPhaseBCharacterAnimatorController;
  Ref<Battle::BattleFinishPhaseBFacialPackage> BattleFinishPhaseBFacialPackage;
  std::vector<Ref<ActorControllers::ActiveSkillAnimationPackage>> ActiveSkillAnimationPackages;
  Textures ActiveSkillButtonBackgrounds, ActiveSkillButtonFrames, ActiveSkillButtonIcons;
};

// One record for each hero of each player. They fill while the bundles arrive.
struct LoadedAssets {
  struct CharacterAssets : CharacterObjects {
    std::uint64_t UserAccountId = 0;
    std::uint32_t HeroEvolutionId = 0;
    CharacterBundles Bundles;
    std::vector<Ref<Media::CueSheetPackage>> CueSheetPackages;
  };

  const CharacterAssets* Find(std::uint64_t accountId, std::uint32_t heroEvolutionId) const;

  std::vector<std::shared_ptr<CharacterAssets>> CharacterAssetsList;
};

}  // namespace Radez::QV::Battle
