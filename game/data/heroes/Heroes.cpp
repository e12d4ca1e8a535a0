/*
 * Answers what can be said of a hero apart from any one owned copy: the words for his type codes,
 * his first, last and newly dressed stages, and the default weapon of his job. It also ties
 * heroes, texts, scenarios and skins to their related rows. Stages are put in level order before
 * one is picked, since the table's own order is not relied on. All weapon methods depend on
 * HasDefaultWeapon, so a job outside its range gives empty names and no descriptors.
 */
#include "game/data/heroes/Heroes.h"

#include <algorithm>

#include "game/data/Words.h"
#include "game/data/account/Users.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/HeroGrowth.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/heroes/UserParties.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Models {

REGISTER_TABLE(Hero)
REGISTER_TABLE(HeroText)
REGISTER_TABLE(HeroScenario)
REGISTER_TABLE(HeroSkin)

using CharacterControllers::HandType;

std::string Heroes::JobName(std::uint8_t type) {
  // The words carry no codes of their own; only their place in the list ties them to a type.
  // Reordering or inserting one shifts the names after it, here and in the lists below.
  return WordOf(type, {"Job_Saber", "Job_Mage", "Job_Gunner", "Job_Fighter", "Job_Warrior", "Job_Archer", "Job_DoubleSaber", "Job_Lancer",
                       "Job_HeavyGunner"});
}
std::string Heroes::ElementName(std::uint8_t type) {
  return WordOf(type, {"Element_Red", "Element_Blue", "Element_Green", "Element_Yellow", "Element_Purple", "Element_None"});
}
std::string Heroes::SexName(std::uint8_t type) { return WordOf(type, {"HeroSex_NoGender", "HeroSex_Male", "HeroSex_Female"}); }
std::string Heroes::CharacterSizeName(std::uint8_t type) { return WordOf(type, {"HeroSize_S", "HeroSize_M", "HeroSize_L"}); }
std::string Heroes::ParameterTypeName(std::uint8_t type) {
  return WordOf(type, {"Hero_ParameterType_Attack", "Hero_ParameterType_Defense", "Hero_ParameterType_Balance",
                       "Hero_ParameterType_Technique", "Hero_ParameterType_Heavy"});
}

std::string Heroes::DisplayName(std::uint16_t heroId, const std::string& name) {
  // Other heroes are done here, without a look at the profile.
  if (heroId != 1) return name;
  const RowPtr<UserProfile> profile = UserProfiles::My();  // none before the tutorial ends
  return profile ? profile->Name : name;
}

std::string Hero::JobName() const { return Heroes::JobName(JobType); }
std::string Hero::SexName() const { return Heroes::SexName(Sex); }
std::string Hero::CharacterSizeName() const { return Heroes::CharacterSizeName(CharacterSize); }
std::string Hero::ParameterTypeName() const { return Heroes::ParameterTypeName(ParameterType); }

// With rarity 3 and a last stage at evolution level 4 this gives 7, the same as Rarity() of that
// stage. The hero must have at least one stage.
std::int32_t Hero::MaxRarity() const { return Rarity + InLevelOrder(HeroEvolutions()).Last()->EvolutionLevel; }
RowPtr<HeroEvolution> Hero::OriginalEvolution() const { return InLevelOrder(HeroEvolutions()).First(); }
RowPtr<HeroSkin> Hero::DefaultHeroSkin() const { return OriginalEvolution()->HeroSkin(); }
// Skins 10, 10, 12, 12 in level order give the third stage. Skins 10, 12, 10 give the second,
// because all skins seen so far are remembered and a return to 10 is not new. With a single skin
// throughout it is the first stage, and without stages null.
RowPtr<HeroEvolution> Hero::SkinChangedEvolution() const {
  RowPtr<HeroEvolution> changed;
  std::set<std::uint16_t> worn;
  for (const auto stage : InLevelOrder(HeroEvolutions()))
    if (worn.insert(stage->DefaultHeroSkinId).second) changed = stage;
  return changed;
}

namespace {

// Used for both the model and the cue sheet, so that look and sound belong to the same weapon.
constexpr std::uint32_t defaultWeaponSkinCode = 11;

// Relies on Saber having the lowest code and HeavyGunner the highest; a job added outside these
// bounds has no default weapon until they are moved.
bool HasDefaultWeapon(const Hero& hero) {
  return hero.JobType >= static_cast<std::uint8_t>(Heroes::JobType::Saber) &&
         hero.JobType <= static_cast<std::uint8_t>(Heroes::JobType::HeavyGunner);
}
std::string DefaultWeapon(const Hero& hero, HandType hand) {
  // Empty for two reasons: the job is out of range, or this kind of weapon leaves the hand free.
  return HasDefaultWeapon(hero) ? Weapon::ModelNameOf(hero.JobType, defaultWeaponSkinCode, hand) : "";
}

}  // namespace

std::string Hero::DefaultRightWeaponModelAssetBundleName() const { return DefaultWeapon(*this, HandType::Right); }
std::string Hero::DefaultLeftWeaponModelAssetBundleName() const { return DefaultWeapon(*this, HandType::Left); }
std::vector<AssetManagements::AssetBundleDescriptorPtr> Hero::WeaponModelAssetBundleDescriptors() const {
  std::vector<AssetManagements::AssetBundleDescriptorPtr> models;
  // Right comes before left and a free hand is skipped, so there are none to two entries. An
  // archer gets just one, for the left hand; tell the hands apart by HandType, not by position.
  for (const HandType hand : {HandType::Right, HandType::Left})
    if (std::string name = DefaultWeapon(*this, hand); !name.empty())
      models.push_back(std::make_shared<Weapon::WeaponModelAssetBundleDescriptor>(std::move(name), hand));
  return models;
}
std::string Hero::DefaultWeaponCueSheetPackageAssetBundleName() const {
  // Needs its own check, as it does not pass through DefaultWeapon. No hand is asked for: one cue
  // sheet serves both.
  if (!HasDefaultWeapon(*this)) return {};
  return AssetManagements::AssetNamingConventions::WeaponCueSheetPackage(JobType, defaultWeaponSkinCode);
}

RowList<HeroEvolution> Hero::HeroEvolutions() const { return HeroEvolutions::Every<&HeroEvolution::HeroId>(Id); }
RowList<HeroAwakeningItem> Hero::HeroAwakeningItems() const { return HeroAwakeningItems::OfHero(*this); }
// Only the first match counts, even if the table held more for this hero.
RowPtr<HeroToAwakeningItem> Hero::HeroToAwakeningItem() const { return HeroToAwakeningItems::First<&HeroToAwakeningItem::HeroId>(Id); }
RowList<HeroScenario> Hero::HeroScenarios() const { return HeroScenarios::Every<&HeroScenario::HeroId>(Id); }
RowPtr<HeroText> Hero::HeroText() const { return HeroTexts::First<&HeroText::HeroId>(Id); }
RowList<UserHero> Hero::UserHeroes() const { return UserHeroes::Every<&UserHero::HeroId>(Id); }

RowPtr<Hero> HeroText::Hero() const { return Heroes::First<&Hero::Id>(HeroId); }

RowPtr<Hero> HeroScenario::Hero() const { return Heroes::First<&Hero::Id>(HeroId); }
RowList<UserHeroScenario> HeroScenario::UserHeroScenarios() const {
  return UserHeroScenarios::Every<&UserHeroScenario::HeroScenarioId>(Id);
}

RowList<UserHeroSkin> HeroSkin::UserHeroSkins() const { return UserHeroSkins::Every<&UserHeroSkin::HeroSkinId>(Id); }
RowList<UserPartyHero> HeroSkin::UserPartyHeroes() const { return UserPartyHeroes::Every<&UserPartyHero::HeroSkinId>(Id); }
// The stages that have this skin by default. Party members refer to a skin by their own
// HeroSkinId, so the two lists do not depend on each other.
RowList<HeroEvolution> HeroSkin::HeroEvolutions() const { return HeroEvolutions::Every<&HeroEvolution::DefaultHeroSkinId>(Id); }

}  // namespace Radez::QV::Models
