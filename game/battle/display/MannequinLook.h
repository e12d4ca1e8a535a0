#pragma once
#include "game/app/bundles/AssetBundleManager.h"
#include "game/data/Fwd.h"
#include "game/data/battle/BattleRecords.h"

namespace Radez::QV {

namespace Weapon {

// The bundles of what two hands hold. The name for a free hand is empty.
struct WeaponLook {
  static WeaponLook Of(const Models::EquipSkin& skin);
  static WeaponLook Of(const Models::Battle::Equip& weapon);
  static WeaponLook DefaultOf(const Models::Hero& hero);

  std::vector<std::string> Bundles() const;  // the right hand's first

  std::string Right, Left;
};

}  // namespace Weapon

namespace Mannequin {

enum class NPCType : std::int32_t { Heroine, Arena, Smith };

// Those who stand in the game's rooms and never fight.
struct NpcRegulations {
  struct Data {
    std::uint32_t PersonalId, BoneType, SkinCode;
  };
  static Data GetNpcData(NPCType type);
};

// The bundles that a display character is made of. A screen that wants them at hand beforehand asks here:
//
//   co_await AssetBundleManager::Instance().LoadAll(MannequinLook::Of(*hero).Bundles());
struct MannequinLook {
  // With the weapon of their job...
  static MannequinLook Of(const Models::Hero& hero);
  static MannequinLook Of(const Models::HeroEvolution& stage);
  static MannequinLook Of(const Models::UserHero& hero);
  static MannequinLook Of(const Models::UserPartyHero& member);
  // ...with the weapon that the hero carries, and with none.
  static MannequinLook Of(const Models::Battle::Hero& hero);
  static MannequinLook Of(const NpcRegulations::Data& npc);

  std::vector<std::string> Bundles() const;

  std::string CharacterModel, Animator, UniqueClipPackage;
  std::string VoiceCueSheetPackage;  // may be empty
  Weapon::WeaponLook Weapons;
};

// All that the screens show of something that the player owns, or of a party as it stands: icons and models.
std::vector<std::string> BundlesOf(const Models::UserHero& hero);
std::vector<std::string> BundlesOf(const Models::UserEquip& equip);
std::vector<std::string> BundlesOf(const Models::UserParty& party);

// One value when all are in memory, whoever has them loaded. None when one of them does not exist: the log names it.
Observable<Unit> WhenInMemory(const std::vector<std::string>& bundles);

}  // namespace Mannequin
}  // namespace Radez::QV
