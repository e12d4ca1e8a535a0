#pragma once
#include "game/data/heroes/Growth.h"
#include "game/data/heroes/HeroLooks.h"
#include "protocol/records/Heroes.h"
#include "protocol/tables/Heroes.h"

namespace Radez::QV::Models {

// A hero of the player's.
struct UserHero : Protocol::UserHero, OwnedGrowth<UserHero, HeroEvolution>, HeroLooks<UserHero> {
  // What the player's town adds to each stat. The stats themselves are without it.
  std::int32_t TownBuffOf(Stat stat) const;
  std::int32_t AttackTownBuff() const { return TownBuffOf(Stat::Attack); }
  std::int32_t DefenseTownBuff() const { return TownBuffOf(Stat::Defense); }
  std::int32_t HPTownBuff() const { return TownBuffOf(Stat::HP); }
  std::int32_t BlastTownBuff() const { return TownBuffOf(Stat::Blast); }
  std::int32_t SmashTownBuff() const { return TownBuffOf(Stat::Smash); }
  static float TownBuff(const RowPtr<UserTownBuff>& elementBuff, const RowPtr<UserTownBuff>& jobBuff);

  RowPtr<HeroSkin> DefaultHeroSkin() const;
  std::string IconAssetBundleName() const;
  RowList<UserEquip> EquippableWeapons() const;  // also those that others carry

  // The attacks of his job, in the order of their ids.
  RowList<Models::Attack> AttackHitData() const;
  RowList<AttackMove> AttackMoveHitData() const;
  RowList<FlickAttack> FlickAttackHitData() const;

  RowList<UserHeroScenario> UserHeroScenarios() const;
  std::int32_t TotalScenarioCount() const;
  std::int32_t ScenarioPhaseCount() const;   // open to the player, seen or not
  std::int32_t OpenedScenarioCount() const;  // not seen yet

  RowPtr<Models::Hero> Hero() const;
  RowPtr<Models::HeroEvolution> HeroEvolution() const;
  RowList<UserPartyHero> UserPartyHeroes() const;  // one for each party that he stands in
};
struct UserHeroes : Table<UserHero> {
  using UserHero = Models::UserHero;
  static RowList<UserHero> ScenarioUserHeroes();  // those with a story
  static RowList<HeroEvolution> AllEvolutions();
};

struct UserHeroSkin : Protocol::UserHeroSkin {
  RowPtr<Models::HeroSkin> HeroSkin() const;
};
struct UserHeroSkins : Table<UserHeroSkin> {
  using UserHeroSkin = Models::UserHeroSkin;
};

struct UserHeroScenario : Protocol::UserHeroScenario {
  bool IsMatchStatus(Protocol::HeroScenarioStatus status) const { return IsMember(Status, status); }
  bool IsCleared() const { return IsMatchStatus(Protocol::HeroScenarioStatus::Cleared); }
  RowPtr<Models::HeroScenario> HeroScenario() const;
};
struct UserHeroScenarios : Table<UserHeroScenario> {
  using UserHeroScenario = Models::UserHeroScenario;
  using Status = Protocol::HeroScenarioStatus;
};

// Kept by the device alone. What a hero carries stands with his party.
struct UserHeroEquip : Protocol::UserHeroEquip {
  RowPtr<Models::UserHero> UserHero() const;
  RowPtr<Models::UserEquip> UserEquip() const;
};
struct UserHeroEquips : Table<UserHeroEquip> {
  using UserHeroEquip = Models::UserHeroEquip;
};

}  // namespace Radez::QV::Models
