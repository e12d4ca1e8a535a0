#include "server/player/Heroes.h"

#include "protocol/records/Account.h"
#include "protocol/tables/Account.h"
#include "server/player/Missions.h"

namespace Radez::QV::Server {

using namespace Protocol;

namespace {

// The phases alternate: a stage, then its last level.
std::uint16_t PhaseOf(const Call& call, const UserHero& hero) {
  const HeroEvolution& stage = call.Masters.Get<HeroEvolution>(hero.HeroEvolutionId);
  const bool isAtLastLevel = hero.Level >= call.Masters.Get<HeroLevelupExp>(stage.HeroLevelupExpId).MaxLevel;
  return static_cast<std::uint16_t>(NumberOf(ScenarioPhase::GotHero) + 2 * stage.EvolutionLevel + isAtLastLevel);
}

}  // namespace

std::optional<Reward> MemoriesInsteadOf(const Call& call, std::uint32_t stageId) {
  const std::vector<UserHero> heroes = call.Load<UserHero>();
  const HeroEvolution* stage = call.Masters.Find<HeroEvolution>(stageId);
  if (!stage || !FindRow(heroes, &UserHero::HeroId, stage->HeroId)) return std::nullopt;
  const auto* memories = FindRow(call.Masters.Rows<HeroToAwakeningItem>(), &HeroToAwakeningItem::HeroId, stage->HeroId);
  return memories ? std::optional(Reward::Item(memories->ItemId, memories->Amount)) : std::nullopt;
}

void AddHero(Call& call, std::uint32_t stageId) {
  if (const std::optional<Reward> memories = MemoriesInsteadOf(call, stageId)) {
    Pay(call, *memories);
    return;
  }
  const HeroEvolution& stage = call.Masters.Get<HeroEvolution>(stageId);
  std::vector<UserHero> heroes = call.Load<UserHero>();
  heroes.push_back({.Id = NextId(heroes), .HeroId = stage.HeroId, .HeroEvolutionId = stageId, .Level = 1});
  call.Save(heroes);
  if (std::vector<UserHeroSkin> skins = call.Load<UserHeroSkin>(); !FindRow(skins, &UserHeroSkin::HeroSkinId, stage.DefaultHeroSkinId)) {
    skins.push_back({NextId(skins), stage.DefaultHeroSkinId});
    call.Save(skins);
  }
  NoteHeroes(call);
}

void AddHeroExp(const Call& call, UserHero& hero, std::uint32_t exp) {
  const auto& curve = call.Masters.Get<HeroLevelupExp>(call.Masters.Get<HeroEvolution>(hero.HeroEvolutionId).HeroLevelupExpId);
  const LevelAndExp reached = curve.Reached(hero.Level, static_cast<std::int32_t>(std::min(hero.Exp + exp, 1u << 30)));
  hero.Level = static_cast<std::uint16_t>(reached.Level);
  hero.Exp = static_cast<std::uint32_t>(reached.Exp);
}

std::vector<std::uint16_t> NoteHeroes(Call& call) {
  const std::vector<UserHero> heroes = call.Load<UserHero>();
  if (heroes.empty()) return {};
  ReachMission(call, MissionType::MaxHeroesCount, static_cast<std::uint32_t>(heroes.size()));
  ReachMission(call, MissionType::MaxHeroLevel, std::ranges::max(heroes, {}, &UserHero::Level).Level);
  ReachMission(call, MissionType::MaxHeroAwakeningLevel, std::ranges::max(heroes, {}, &UserHero::AwakeningLevel).AwakeningLevel);

  std::vector<UserHeroScenario> stories = call.Load<UserHeroScenario>();
  std::vector<std::uint16_t> opened;
  for (const HeroScenario& story : call.Masters.Rows<HeroScenario>()) {
    const UserHero* hero = FindRow(heroes, &UserHero::HeroId, story.HeroId);
    if (!hero || PhaseOf(call, *hero) < story.ScenarioPhase || FindRow(stories, &UserHeroScenario::HeroScenarioId, story.Id)) continue;
    stories.push_back({story.Id, NumberOf(HeroScenarioStatus::Opened)});
    if (std::ranges::count(opened, story.HeroId) == 0) opened.push_back(story.HeroId);
  }
  if (!opened.empty()) call.Save(stories);
  return opened;
}

void KeepEquips(Call& call, const std::vector<UserEquip>& equips) {
  call.Save(equips);
  call.Change<UserParam>([&](UserParam& params) { params.InventoryCount = static_cast<std::uint16_t>(equips.size()); });
}

std::vector<UserPartyHero> MembersOf(const Call& call, std::uint64_t partyId) {
  std::vector<UserPartyHero> members = call.Load<UserPartyHero>();
  std::erase_if(members, [&](const UserPartyHero& member) { return member.UserPartyId != partyId; });
  if (members.empty()) Refuse("NotOwned");
  return members;
}

}  // namespace Radez::QV::Server
