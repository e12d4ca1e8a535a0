/*
 * Joins the rows of the player's heroes with the game's own tables to work out what a hero gains
 * from the town, which weapons and attacks fit him, and how far his story has come. Element, job,
 * skin and icon are reached through his evolution, the story through his hero id. Nothing is kept
 * between calls: each method looks its rows up by id again. The evolution and hero tables must
 * therefore be filled before the methods that follow these links without a check.
 */
#include "game/data/heroes/UserHeroes.h"

#include <algorithm>

#include "engine/maths/Rounding.h"
#include "game/data/battle/Attacks.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserParties.h"
#include "game/data/town/Town.h"
#include "protocol/tables/TownBonus.h"

namespace Radez::QV::Models {

REGISTER_TABLE(UserHero)
REGISTER_TABLE(UserHeroSkin)
REGISTER_TABLE(UserHeroScenario)
REGISTER_TABLE(UserHeroEquip)

using Protocol::TownBonus;

float UserHero::TownBuff(const RowPtr<UserTownBuff>& elementBuff, const RowPtr<UserTownBuff>& jobBuff) {
  // Either buff may be missing, and an empty RowPtr must not be dereferenced, so a missing one
  // goes on as a plain null pointer.
  return TownBonus::Rate(elementBuff ? &*elementBuff : nullptr, jobBuff ? &*jobBuff : nullptr);
}

// Gives only the addition, not the raised stat: UserPartyHero::StatOf adds it to the hero's own
// value, and a full value here would count that twice.
std::int32_t UserHero::TownBuffOf(Stat stat) const {
  // Written with Models:: because the method Hero() hides the type of that name inside this class.
  const RowPtr<Models::Hero> hero = HeroEvolution()->Hero();
  const UserTownBuffs::Parameter parameter = TownBonus::ParameterOf(stat);
  // The same parameter is looked up twice, once for the hero's element and once for his job, and
  // both buffs make up one rate.
  const float rate = TownBuff(UserTownBuffs::Get(parameter, static_cast<Heroes::ElementType>(hero->ElementType)),
                              UserTownBuffs::Get(parameter, static_cast<Heroes::JobType>(hero->JobType)));
  return TownBonus::On(StatOf(stat), rate);
}

RowPtr<HeroSkin> UserHero::DefaultHeroSkin() const { return HeroEvolution()->HeroSkin(); }
std::string UserHero::IconAssetBundleName() const { return HeroEvolution()->IconAssetBundleName(); }

RowList<UserEquip> UserHero::EquippableWeapons() const {
  const std::uint8_t job = HeroEvolution()->Hero()->JobType;
  // The job's number is compared directly with the equip's type, so weapon types and jobs must
  // keep the same numbering.
  return UserEquips::All().Where([job](const UserEquip& equip) { return equip.EquipEvolution()->Equip()->EquipType == job; });
}

RowList<Attack> UserHero::AttackHitData() const { return AttacksOfJob<Models::Attack>(HeroEvolution()->Hero()->JobType); }
RowList<AttackMove> UserHero::AttackMoveHitData() const { return AttacksOfJob<AttackMove>(HeroEvolution()->Hero()->JobType); }
RowList<FlickAttack> UserHero::FlickAttackHitData() const { return AttacksOfJob<FlickAttack>(HeroEvolution()->Hero()->JobType); }

RowList<UserHeroScenario> UserHero::UserHeroScenarios() const {
  return UserHeroScenarios::All().Where([this](const UserHeroScenario& progress) {
    // A progress row names a scenario and no hero, so the hero is found through the scenario. Rows
    // whose scenario is not in the table are left out.
    const RowPtr<HeroScenario> scenario = progress.HeroScenario();
    return scenario && scenario->HeroId == HeroId;
  });
}
std::int32_t UserHero::TotalScenarioCount() const { return static_cast<std::int32_t>(Hero()->HeroScenarios().size()); }
std::int32_t UserHero::ScenarioPhaseCount() const { return static_cast<std::int32_t>(UserHeroScenarios().size()); }
// Counts the progress rows that are not cleared. With 5 scenarios in all, 3 progress rows and 1 of
// them cleared, the total is 5, the phase count 3, and this gives 2.
std::int32_t UserHero::OpenedScenarioCount() const {
  return static_cast<std::int32_t>(std::ranges::count_if(UserHeroScenarios(), [](const auto& progress) { return !progress->IsCleared(); }));
}

// Before :: the compiler looks only for types and namespaces, so Hero::Id means the type although
// the method has the same name. The other lookups by id rely on this too.
RowPtr<Hero> UserHero::Hero() const { return Heroes::First<&Hero::Id>(HeroId); }
RowPtr<HeroEvolution> UserHero::HeroEvolution() const { return HeroEvolutions::First<&HeroEvolution::Id>(HeroEvolutionId); }
RowList<UserPartyHero> UserHero::UserPartyHeroes() const { return UserPartyHeroes::Every<&UserPartyHero::UserHeroId>(Id); }

RowList<UserHero> UserHeroes::ScenarioUserHeroes() {
  // Asks the game's scenarios and not the player's progress, so a hero whose story has not begun
  // is listed as well.
  return All().Where([](const UserHero& hero) { return !hero.Hero()->HeroScenarios().empty(); });
}
RowList<HeroEvolution> UserHeroes::AllEvolutions() { return UserHero::EvolutionsOf(All()); }

RowPtr<HeroSkin> UserHeroSkin::HeroSkin() const { return HeroSkins::First<&HeroSkin::Id>(HeroSkinId); }
RowPtr<HeroScenario> UserHeroScenario::HeroScenario() const { return HeroScenarios::First<&HeroScenario::Id>(HeroScenarioId); }
RowPtr<UserHero> UserHeroEquip::UserHero() const { return UserHeroes::First<&UserHero::Id>(UserHeroId); }
RowPtr<UserEquip> UserHeroEquip::UserEquip() const { return UserEquips::First<&UserEquip::Id>(UserEquipId); }

}  // namespace Radez::QV::Models
