#pragma once
// The player's parties: who stands in them, in which skin, and with what.
#include "game/data/heroes/Growth.h"
#include "game/data/heroes/HeroLooks.h"
#include "protocol/records/Parties.h"

namespace Radez::QV::Models {

struct UserParty : Protocol::UserParty {
  // In the order of their slots; the leader stands first.
  RowList<UserPartyHero> UserPartyHeroes() const;
  RowList<UserHero> UserHeroes() const;
  RowPtr<UserPartyHero> LeaderPartyHero() const { return UserPartyHeroes().First(); }
  RowPtr<UserHero> LeaderHero() const;

  RowPtr<Models::UserDefaultParty> UserDefaultParty() const;  // there if this party is the default one
  RowPtr<UserParty> RefreshedInstance() const;
};
struct UserParties : Table<UserParty> {
  using UserParty = Models::UserParty;
  static constexpr std::int32_t MaxPartyHeroCount = Protocol::MostHeroesOfAParty;
  static RowPtr<UserParty> GetDefaultParty();
  static RowPtr<UserParty> Meant(std::uint64_t id);  // by whoever names one; the default one when nobody does, or it is gone
};

struct UserDefaultParty : Protocol::UserDefaultParty {
  RowPtr<Models::UserParty> UserParty() const;
};
struct UserDefaultParties : Table<UserDefaultParty> {
  using UserDefaultParty = Models::UserDefaultParty;
};

// A member of a party. His stats are those that the player sees: with what the town and the weapon add. An accessory adds nothing to them.
struct UserPartyHero : Protocol::UserPartyHero, FiveStats<UserPartyHero>, HeroLooks<UserPartyHero> {
  std::int32_t StatOf(Stat stat) const;
  RowPtr<UserPartyHeroEquip> Weapon() const;
  RowPtr<UserPartyHeroEquip> Accesssory() const;
  RowList<UserEquip> UserEquips() const;
  std::string IconAssetBundleName() const;  // whatever he wears here

  RowPtr<Models::UserParty> UserParty() const;
  RowPtr<Models::UserHero> UserHero() const;
  RowPtr<Models::HeroSkin> HeroSkin() const;
  RowList<UserPartyHeroEquip> UserPartyHeroEquips() const;
  RowPtr<UserPartyHero> RefreshedInstance() const;
};
struct UserPartyHeroes : Table<UserPartyHero> {
  using UserPartyHero = Models::UserPartyHero;
};

struct UserPartyHeroEquip : Protocol::UserPartyHeroEquip {
  bool IsMatchEquipPositionType(Protocol::EquipPositionType type) const { return IsMember(EquipPositionType, type); }
  RowPtr<Models::UserPartyHero> UserPartyHero() const;
  RowPtr<Models::UserEquip> UserEquip() const;
  RowPtr<Models::EquipSkin> EquipSkin() const;
};
struct UserPartyHeroEquips : Table<UserPartyHeroEquip> {
  using UserPartyHeroEquip = Models::UserPartyHeroEquip;
  using EquipPositionType = Protocol::EquipPositionType;
};

}  // namespace Radez::QV::Models
