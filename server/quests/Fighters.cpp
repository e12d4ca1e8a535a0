#include "server/quests/Fighters.h"

#include "engine/maths/Rounding.h"
#include "protocol/records/Account.h"
#include "protocol/records/Town.h"
#include "protocol/tables/Account.h"
#include "protocol/tables/TownBonus.h"
#include "server/player/Heroes.h"

namespace Radez::QV::Server {

using namespace Protocol;

namespace {

struct GrowingStat {
  Stat Which;
  std::int32_t Battle::Status::*Field;
};
constexpr GrowingStat growingStats[] = {{Stat::HP, &Battle::Status::Hp},
                                        {Stat::Attack, &Battle::Status::Attack},
                                        {Stat::Defense, &Battle::Status::Defense},
                                        {Stat::Blast, &Battle::Status::Blast},
                                        {Stat::Smash, &Battle::Status::Smash}};

float Share(float part, float whole) { return whole > 0 ? std::clamp(part / whole, 0.0f, 1.0f) : 0; }

// The five stats follow their curves, as the screens show them; the rates grow in a straight line.
template <class Stage>
void AddLevel(Battle::Status& status, const Stage& stage, std::uint16_t level, std::uint16_t maxLevel) {
  for (const GrowingStat& stat : growingStats) status.*stat.Field += stage.OnLevel(stat.Which, level, maxLevel);
  const auto between = [share = Share(level - 1, maxLevel - 1)](float least, float most) { return std::lerp(least, most, share); };
  status.CriticalRate += between(stage.MinCriticalRate, stage.MaxCriticalRate);
  status.CriticalDamage += between(stage.MinCriticalDamage, stage.MaxCriticalDamage);
  status.CooltimeReduction += Engine::Truncate<std::int32_t>(between(stage.MinCooltimeReduction, stage.MaxCooltimeReduction));
  status.BlastDurability += between(stage.MinBlastDurability, stage.MaxBlastDurability);
  status.BlastResist += between(stage.MinBlastResist, stage.MaxBlastResist);
  status.SmashResist += between(stage.MinSmashResist, stage.MaxSmashResist);
  status.CooltimeOnAttack += between(stage.MinCooltimeOnAttack, stage.MaxCooltimeOnAttack);
}

void AddAwakening(Battle::Status& status, const GrowthStage& stage, std::uint16_t awakening) {
  for (const GrowingStat& stat : growingStats) status.*stat.Field += stage.OnAwakening(stat.Which, awakening);
  const float share = Share(awakening, stage.MaxAwakeningLevel);
  status.CriticalRate += share * stage.AwakeCriticalRate;
  status.CriticalDamage += share * stage.AwakeCriticalDamage;
  status.CooltimeReduction += Engine::Truncate<std::int32_t>(share * stage.AwakeCooltimeReduction);
  status.BlastDurability += share * stage.AwakeBlastDurability;
  status.BlastResist += share * stage.AwakeBlastResist;
  status.SmashResist += share * stage.AwakeSmashResist;
  status.CooltimeOnAttack += share * stage.AwakeCooltimeOnAttack;
}

void AddTown(Battle::Hero& fighter, const Hero& hero, const std::vector<UserTownBuff>& buffs) {
  for (const GrowingStat& stat : growingStats) {
    const auto buffFor = [&](TownBuffTarget target) {
      const auto found = std::ranges::find_if(buffs, [&](const UserTownBuff& buff) {
        return buff.Target == NumberOf(target) && buff.Parameter == NumberOf(TownBonus::ParameterOf(stat.Which));
      });
      return found == buffs.end() ? nullptr : &*found;
    };
    const float rate =
        TownBonus::Rate(buffFor(TownBonus::TargetOf(ElementType{hero.ElementType})), buffFor(TownBonus::TargetOf(JobType{hero.JobType})));
    fighter.TownStatus.*stat.Field = TownBonus::On(fighter.NormalStatus.*stat.Field + fighter.AwakeningStatus.*stat.Field, rate);
  }
}

Battle::Equip Armed(const Call& call, const UserEquip& equip) {
  const EquipEvolution& stage = call.Masters.Get<EquipEvolution>(equip.EquipEvolutionId);
  Battle::Equip piece{stage.Id, equip.Level, equip.AwakeningLevel, {}, stage.DefaultEquipSkinId};
  AddLevel(piece.EquipStatus, stage, equip.Level, call.Masters.Get<EquipLevelupExp>(stage.EquipLevelupExpId).MaxLevel);
  AddAwakening(piece.EquipStatus, stage, equip.AwakeningLevel);
  return piece;
}

Battle::Hero Unarmed(const Call& call, const UserHero& hero) {
  const HeroEvolution& stage = call.Masters.Get<HeroEvolution>(hero.HeroEvolutionId);
  Battle::Hero fighter{.HeroEvolutionId = stage.Id,
                       .Level = hero.Level,
                       .AwakeningLevel = hero.AwakeningLevel,
                       .SelectedHeroSkinId = stage.DefaultHeroSkinId};
  AddLevel(fighter.NormalStatus, stage, hero.Level, call.Masters.Get<HeroLevelupExp>(stage.HeroLevelupExpId).MaxLevel);
  AddAwakening(fighter.AwakeningStatus, stage, hero.AwakeningLevel);
  return fighter;
}

// The first stage of a job's weapon: the plain one for beginners, a rarer one for every ten levels.
UserEquip WeaponFor(const Call& call, const Hero& hero, std::uint16_t level) {
  std::vector<const EquipEvolution*> weapons;
  for (const EquipEvolution& stage : call.Masters.Rows<EquipEvolution>())
    if (stage.EvolutionLevel == 0 && call.Masters.Get<Equip>(stage.EquipId).EquipType == hero.JobType) weapons.push_back(&stage);
  std::ranges::stable_sort(weapons, {}, [&](const EquipEvolution* stage) { return call.Masters.Get<Equip>(stage->EquipId).Rarity; });
  return {.EquipEvolutionId = weapons.at(std::min<std::size_t>(level / 10, weapons.size() - 1))->Id, .Level = 1};
}

}  // namespace

Battle::User FighterOf(const Call& asker, std::uint64_t account, std::optional<std::uint64_t> partyId) {
  const Call call = asker.As(account);
  const User user = call.One<User>();
  const UserProfile profile = call.One<UserProfile>();
  Battle::User fighter{.AccountId = account,
                       .Name = profile.Name,
                       .lastLoginedAt = static_cast<std::uint32_t>(user.LastAccessedAt.ToUnixSeconds()),
                       .FollowType = NumberOf(Battle::FollowType::CantFollow),  // as he sees himself
                       .Comment = profile.Comment,
                       .Rank = user.Rank};
  std::vector<UserHero> heroes = call.Load<UserHero>();
  std::vector<UserEquip> equips = call.Load<UserEquip>();
  const std::vector<UserPartyHeroEquip> carried = call.Load<UserPartyHeroEquip>();
  const std::vector<UserTownBuff> buffs = call.Load<UserTownBuff>();
  for (const UserPartyHero& member : MembersOf(call, partyId.value_or(call.One<UserDefaultParty>().UserPartyId))) {
    const UserHero& owned = Owned(heroes, member.UserHeroId);
    const Hero& hero = call.Masters.Get<Hero>(owned.HeroId);
    Battle::Hero& armed = fighter.Heroes.emplace_back(Unarmed(call, owned));
    armed.SelectedHeroSkinId = member.HeroSkinId;
    AddTown(armed, hero, buffs);
    armed.Weapon = Armed(call, WeaponFor(call, hero, 1));
    for (const UserPartyHeroEquip& slot : carried) {
      if (slot.UserPartyHeroId != member.Id) continue;
      const bool isWeapon = slot.EquipPositionType == NumberOf(EquipPositionType::Weapon);
      Battle::Equip& piece = isWeapon ? armed.Weapon : armed.Accessories.emplace_back();
      piece = Armed(call, Owned(equips, slot.UserEquipId));
      piece.SelectedEquipSkinId = slot.EquipSkinId;
    }
  }
  return fighter;
}

Battle::Hero LentHero(const Call& call, std::uint16_t heroId, std::uint16_t level) {
  // The level counts as that of quests does: what a stage adds to the last level of the one before stands for all its own levels.
  UserHero hero{.HeroId = heroId};
  int passed = 0;
  for (const HeroEvolution& stage : call.Masters.Rows<HeroEvolution>()) {
    if (stage.HeroId != heroId || passed >= level) continue;
    const int last = call.Masters.Get<HeroLevelupExp>(stage.HeroLevelupExpId).MaxLevel;
    hero.HeroEvolutionId = stage.Id;
    hero.Level = static_cast<std::uint16_t>(level >= last ? last : last * (level - passed) / (last - passed));
    passed = last;
  }
  Battle::Hero fighter = Unarmed(call, hero);
  fighter.Weapon = Armed(call, WeaponFor(call, call.Masters.Get<Hero>(heroId), level));
  return fighter;
}

}  // namespace Radez::QV::Server
