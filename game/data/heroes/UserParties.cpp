/*
 * Follows the links from a party to its members, and from a member to his hero, his skin and the
 * equips in his slots. Skin and equips hang on the member row, not on the hero, so one hero can
 * look and fight differently in each party. A member's stats are summed here from the hero, the
 * town and the weapon. Links are resolved by id at each call, and a lookup that finds nothing
 * gives an empty pointer.
 */
#include "game/data/heroes/UserParties.h"

#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"

namespace Radez::QV::Models {

REGISTER_TABLE(UserParty)
REGISTER_TABLE(UserDefaultParty)
REGISTER_TABLE(UserPartyHero)
REGISTER_TABLE(UserPartyHeroEquip)

RowList<UserPartyHero> UserParty::UserPartyHeroes() const { return UserPartyHeroes::Every<&UserPartyHero::UserPartyId>(Id); }
RowList<UserHero> UserParty::UserHeroes() const {
  RowList<UserHero> heroes;
  for (const auto member : UserPartyHeroes()) heroes.Add(member->UserHero());
  return heroes;
}
// Needs a party with at least one member, since the first member is used without a check.
RowPtr<UserHero> UserParty::LeaderHero() const { return LeaderPartyHero()->UserHero(); }
RowPtr<UserDefaultParty> UserParty::UserDefaultParty() const { return UserDefaultParties::First<&UserDefaultParty::UserPartyId>(Id); }
RowPtr<UserParty> UserParty::RefreshedInstance() const { return UserParties::First<&UserParty::Id>(Id); }

// Relies on the table of default parties holding a row, and on that row naming a party that
// exists.
RowPtr<UserParty> UserParties::GetDefaultParty() { return UserDefaultParties::All().First()->UserParty(); }
RowPtr<UserParty> UserParties::Meant(std::uint64_t id) {
  // An id that matches no party, such as that of a party since removed, gives an empty pointer
  // here and leads to the default party.
  const RowPtr<UserParty> named = First<&UserParty::Id>(id);
  return named ? named : GetDefaultParty();
}
RowPtr<UserParty> UserDefaultParty::UserParty() const { return UserParties::First<&UserParty::Id>(UserPartyId); }

std::int32_t UserPartyHero::StatOf(Stat stat) const {
  const RowPtr<Models::UserHero> hero = UserHero();
  const RowPtr<UserPartyHeroEquip> weapon = Weapon();
  // The town's part is reckoned from the hero's own stat, so it does not grow with the weapon. A
  // hero with 1000, a town part of 50 and a weapon of 200 come to 1250, and without a weapon to
  // 1050.
  return hero->StatOf(stat) + hero->TownBuffOf(stat) + (weapon ? weapon->UserEquip()->StatOf(stat) : 0);
}

namespace {

// Searches the member's slots for the position and gives an empty pointer when nothing is carried
// there, which StatOf counts as 0.
RowPtr<UserPartyHeroEquip> CarriedAt(const UserPartyHero& member, UserPartyHeroEquips::EquipPositionType position) {
  return member.UserPartyHeroEquips().First([=](const UserPartyHeroEquip& slot) { return slot.IsMatchEquipPositionType(position); });
}

}  // namespace

RowPtr<UserPartyHeroEquip> UserPartyHero::Weapon() const { return CarriedAt(*this, UserPartyHeroEquips::EquipPositionType::Weapon); }
RowPtr<UserPartyHeroEquip> UserPartyHero::Accesssory() const { return CarriedAt(*this, UserPartyHeroEquips::EquipPositionType::Accessory); }
// Takes every slot, accessories included, though StatOf counts the weapon alone.
RowList<UserEquip> UserPartyHero::UserEquips() const {
  RowList<UserEquip> equips;
  for (const auto slot : UserPartyHeroEquips()) equips.Add(slot->UserEquip());
  return equips;
}
// Comes from the hero's evolution, so the skin named by HeroSkinId has no influence on it.
std::string UserPartyHero::IconAssetBundleName() const { return UserHero()->IconAssetBundleName(); }

RowPtr<UserParty> UserPartyHero::UserParty() const { return UserParties::First<&UserParty::Id>(UserPartyId); }
RowPtr<UserHero> UserPartyHero::UserHero() const { return UserHeroes::First<&UserHero::Id>(UserHeroId); }
RowPtr<HeroSkin> UserPartyHero::HeroSkin() const { return HeroSkins::First<&HeroSkin::Id>(HeroSkinId); }
RowList<UserPartyHeroEquip> UserPartyHero::UserPartyHeroEquips() const {
  return UserPartyHeroEquips::Every<&UserPartyHeroEquip::UserPartyHeroId>(Id);
}
// Looks its own id up again, so that a caller who has held on to a row gets the one now in the
// table, or an empty pointer if it is gone.
RowPtr<UserPartyHero> UserPartyHero::RefreshedInstance() const { return UserPartyHeroes::First<&UserPartyHero::Id>(Id); }

RowPtr<UserPartyHero> UserPartyHeroEquip::UserPartyHero() const { return UserPartyHeroes::First<&UserPartyHero::Id>(UserPartyHeroId); }
RowPtr<UserEquip> UserPartyHeroEquip::UserEquip() const { return UserEquips::First<&UserEquip::Id>(UserEquipId); }
RowPtr<EquipSkin> UserPartyHeroEquip::EquipSkin() const { return EquipSkins::First<&EquipSkin::Id>(EquipSkinId); }

}  // namespace Radez::QV::Models
