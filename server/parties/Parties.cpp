#include "server/parties/Parties.h"

#include <set>

#include "protocol/api/Parties.h"
#include "protocol/records/Town.h"
#include "protocol/tables/Town.h"
#include "server/player/Heroes.h"
#include "server/player/Missions.h"
#include "server/town/Town.h"

namespace Radez::QV::Server {

using namespace Protocol;

namespace {

// A hero with what he is to carry; 0 is nothing.
struct Entrant {
  std::uint64_t HeroId, WeaponId, AccessoryId;
};

// The leader first. Nobody and nothing comes twice, and an empty slot holds no equipment.
std::vector<Entrant> EntrantsOf(const PartiesUpdateRequest& request) {
  const std::size_t slots = request.UserHeroIds.size();
  if (slots == 0 || slots > MostHeroesOfAParty || request.UserWeaponIds.size() != slots || request.UserAccessoryIds.size() != slots)
    Refuse("BadCall");
  if (request.UserHeroIds.front() == 0) Refuse("NoLeader");
  std::vector<Entrant> entrants;
  std::set<std::uint64_t> heroes, equips;
  for (std::size_t slot = 0; slot < slots; ++slot) {
    const Entrant entrant{request.UserHeroIds[slot], request.UserWeaponIds[slot], request.UserAccessoryIds[slot]};
    for (const std::uint64_t equip : {entrant.WeaponId, entrant.AccessoryId})
      if (equip != 0 && (entrant.HeroId == 0 || !equips.insert(equip).second)) Refuse("BadCall");
    if (entrant.HeroId == 0) continue;
    if (!heroes.insert(entrant.HeroId).second) Refuse("BadCall");
    entrants.push_back(entrant);
  }
  return entrants;
}

void CheckCost(const Call& call, int cost) {
  const std::vector<UserTownBuff> buffs = call.Load<UserTownBuff>();
  const UserTownBuff* limit = FindRow(buffs, &UserTownBuff::Parameter, NumberOf(TownBuffParameter::PartyCost));
  if (limit && cost > static_cast<int>(limit->Amount)) Refuse("CostOver");
}

ResponseBase Init(Call&, const PartiesInitRequest&) { return {}; }  // the tables come with every answer
const Answers<PartiesInitRequest> init(&Init);

ResponseBase Rename(Call& call, const PartiesRenameRequest& request) {
  CheckName(request.Name);
  std::vector<UserParty> parties = call.Load<UserParty>();
  Owned(parties, request.UserPartyId).Name = request.Name;
  call.Save(parties);
  return {};
}
const Answers<PartiesRenameRequest> rename(&Rename);

ResponseBase Update(Call& call, const PartiesUpdateRequest& request) {
  const std::vector<UserPartyHero> before = MembersOf(call, request.UserPartyId);
  std::vector<UserHero> heroes = call.Load<UserHero>();
  std::vector<UserEquip> equips = call.Load<UserEquip>();
  std::vector<UserPartyHero> members = call.Load<UserPartyHero>();
  std::vector<UserPartyHeroEquip> carried = call.Load<UserPartyHeroEquip>();
  std::uint64_t nextMemberId = NextId(members);
  std::erase_if(members, [&](const UserPartyHero& member) { return member.UserPartyId == request.UserPartyId; });
  std::erase_if(carried, [&](const UserPartyHeroEquip& piece) { return FindRow(before, &UserPartyHero::Id, piece.UserPartyHeroId); });

  int cost = 0;
  for (const Entrant& entrant : EntrantsOf(request)) {
    const UserHero& owned = Owned(heroes, entrant.HeroId);
    const Hero& hero = call.Masters.Get<Hero>(owned.HeroId);
    cost += hero.Cost;
    // Who stays keeps his row, and with it his clothes.
    const UserPartyHero* stayed = FindRow(before, &UserPartyHero::UserHeroId, owned.Id);
    const std::uint16_t skin = call.Masters.Get<HeroEvolution>(owned.HeroEvolutionId).DefaultHeroSkinId;
    members.push_back(stayed ? *stayed : UserPartyHero{nextMemberId++, request.UserPartyId, owned.Id, skin});

    const auto carry = [&](std::uint64_t equipId, std::uint8_t fittingType, EquipPositionType position) {
      if (equipId == 0) return;
      const auto& stage = call.Masters.Get<EquipEvolution>(Owned(equips, equipId).EquipEvolutionId);
      if (call.Masters.Get<Equip>(stage.EquipId).EquipType != fittingType) Refuse("WrongEquip");
      carried.push_back({NextId(carried), members.back().Id, equipId, stage.DefaultEquipSkinId, NumberOf(position)});
    };
    carry(entrant.WeaponId, hero.JobType, EquipPositionType::Weapon);
    carry(entrant.AccessoryId, NumberOf(EquipType::Accessory), EquipPositionType::Accessory);
  }
  // Equipment can always be taken off, also in a party that has come to cost too much.
  const auto isNew = [&](std::uint64_t heroId) { return heroId != 0 && !FindRow(before, &UserPartyHero::UserHeroId, heroId); };
  if (std::ranges::any_of(request.UserHeroIds, isNew)) CheckCost(call, cost);

  call.Save(members);
  call.Save(carried);
  CountMission(call, MissionType::CountUpdateParty);
  return {};
}
const Answers<PartiesUpdateRequest> update(&Update);

}  // namespace

void LetNewestFight(Call& call) {
  const std::vector<UserHero> heroes = call.Load<UserHero>();
  std::vector<UserPartyHero> members = call.Load<UserPartyHero>();
  if (heroes.empty() || FindRow(members, &UserPartyHero::UserHeroId, heroes.back().Id)) return;
  const UserHero& newcomer = heroes.back();
  const auto kindOf = [&](const UserHero& hero) -> const Hero& { return call.Masters.Get<Hero>(hero.HeroId); };
  const auto costOf = [&](const UserPartyHero& member) { return kindOf(*FindRow(heroes, &UserHero::Id, member.UserHeroId)).Cost; };

  int cost = kindOf(newcomer).Cost;
  std::vector<UserPartyHero*> party;  // the leader first
  for (UserPartyHero& member : members)
    if (member.UserPartyId == call.One<UserDefaultParty>().UserPartyId) cost += costOf(*party.emplace_back(&member));
  const auto limit = static_cast<int>(TownBuff(call, TownBuffTarget::UserParameter, TownBuffParameter::PartyCost));
  while (party.size() > 1 && cost - costOf(*party.back()) > limit) party.pop_back();
  if (party.size() < 2) return;
  UserPartyHero& place = *party.back();
  place.UserHeroId = newcomer.Id;
  place.HeroSkinId = call.Masters.Get<HeroEvolution>(newcomer.HeroEvolutionId).DefaultHeroSkinId;
  call.Save(members);

  std::vector<UserPartyHeroEquip> carried = call.Load<UserPartyHeroEquip>();
  std::erase_if(carried, [&](const UserPartyHeroEquip& piece) { return piece.UserPartyHeroId == place.Id; });
  // Where somebody of his job has stayed, that one keeps his weapon.
  const auto isTaken = [&](const UserEquip& equip) {
    return std::ranges::any_of(carried, [&](const UserPartyHeroEquip& piece) {
      const UserPartyHero* wearer = FindRow(members, &UserPartyHero::Id, piece.UserPartyHeroId);
      return piece.UserEquipId == equip.Id && wearer && wearer->UserPartyId == place.UserPartyId;
    });
  };
  for (const UserEquip& equip : call.Load<UserEquip>()) {
    const auto& stage = call.Masters.Get<EquipEvolution>(equip.EquipEvolutionId);
    if (call.Masters.Get<Equip>(stage.EquipId).EquipType != kindOf(newcomer).JobType || isTaken(equip)) continue;
    carried.push_back({NextId(carried), place.Id, equip.Id, stage.DefaultEquipSkinId, NumberOf(EquipPositionType::Weapon)});
    break;
  }
  call.Save(carried);
}

void TakeBackDoubles(Call& call) {
  const std::vector<UserPartyHero> members = call.Load<UserPartyHero>();
  std::vector<UserPartyHeroEquip> carried = call.Load<UserPartyHeroEquip>();
  std::set<std::pair<std::uint64_t, std::uint64_t>> given;  // a party, and a piece that one of it carries
  const auto isDouble = [&](const UserPartyHeroEquip& piece) {
    const UserPartyHero* wearer = FindRow(members, &UserPartyHero::Id, piece.UserPartyHeroId);
    return wearer && !given.emplace(wearer->UserPartyId, piece.UserEquipId).second;
  };
  if (std::erase_if(carried, isDouble) > 0) call.Save(carried);
}

}  // namespace Radez::QV::Server
