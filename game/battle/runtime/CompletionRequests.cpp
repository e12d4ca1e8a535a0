/*
 * Gathers what the battle's singletons hold into the completion request of a solo quest or of a
 * room. A shared template copies the result, the statistics and the heroes' hit points into fields
 * that both request types have; each public function then adds its own part, the helper for solo
 * and the damage by account for a room. The values are read at the moment of the call, so it has
 * to come before Environment::Clear, which destroys the battle manager and the drops.
 */
#include "game/battle/runtime/CompletionRequests.h"

#include "engine/maths/Rounding.h"
#include "game/battle/runtime/BattleDrops.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/BattleSynchronizer.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/status/ActorStatus.h"
#include "game/data/account/Users.h"
#include "game/data/battle/BattleRecords.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/quests/Quests.h"
#include "game/world/gimmicks/Targets.h"

namespace Radez::QV::Battle {
namespace {

// The status of the first member of the player's party who fits, or none.
const ActorStatus* StatusOfMember(const std::function<bool(const ActorStatus&)>& fits) {
  // The pointer is borrowed from the member's shared status and holds just as long as that lives.
  // No party and no fitting member both give null, so callers need one check.
  if (const PartyPtr& party = Environment::Instance().MyParty())
    for (const PartyMemberPtr& member : party->Members())
      if (fits(*member->Status())) return member->Status().get();
  return nullptr;
}

bool AreAllTreasuresOpened() {
  using namespace Maps::Gimmicks;
  std::vector<Ref<GimmickBehaviorTreasure>> treasures;
  GimmickBuilder::GetGimmicks(treasures);
  // With no treasure on the map, all_of over the empty list is true, so such a battle counts as
  // having opened them all.
  return std::ranges::all_of(treasures, [](const auto& treasure) { return treasure->IsOpened(); });
}

// What both requests have.
template <class Request>
Request CompletionOfBattle() {
  const BattleResult& result = Environment::Instance().Drops().Result();
  const BattleStatistics& seen = BattleSynchronizer::Instance()->Statistics();
  Request request;
  request.ClearTime = result.ClearTime;
  request.Mana = result.Mana;
  request.Gold = result.Gold;
  request.TreasureSourceIds = result.TreasureSourceIDs;
  request.GetAllTreasures = AreAllTreasuresOpened();
  request.MaxDamage = seen.MaxDamage;
  request.MaxBlastDamage = seen.MaxBlast;
  request.MaxSmashDamage = seen.MaxSmash;
  request.MaxReceivedDamage = seen.MaxDamageTaken;
  request.ReceivedDamageCount = seen.DamageTakenCount;
  request.KnockoutEnemyCount = seen.KnockoutEnemyCount;
  request.KnockoutHeroCount = seen.KnockoutCharacterNum;
  request.ContinueCount = seen.ContinueCount;
  request.ActiveSkillCount = seen.UseActiveSkillCount;
  request.MemberChangeCount = seen.MemberChangeCount;
  request.SmashKnockoutCount = seen.KnockoutEnemyCountBySmash;
  // Goes by the quest's hero list and not by the party's, and pushes to both lists in every round,
  // so index i means the same hero in each. A hero without a member gives 0 and 0: if the second
  // of three is not found, the maximums might read 900, 0, 700.
  for (const Models::Battle::Hero& hero : BattleManager::QuestData()->My().Heroes) {
    const std::int32_t personalId = hero.HeroEvolution()->Hero()->HeroPersonalId;
    const ActorStatus* status = StatusOfMember([personalId](const ActorStatus& each) { return each.CharacterID() == personalId; });
    request.PartyMaxHps.push_back(status ? static_cast<std::uint32_t>(status->HP()) : 0);
    request.PartyCurrentHps.push_back(status ? static_cast<std::uint32_t>(status->RemainHP()) : 0);
  }
  return request;
}

}  // namespace

Protocol::QuestsCompleteRequest GetSoloQuestCompleteParameter() {
  const Models::Battle::Quest& quest = *BattleManager::QuestData();
  auto request = CompletionOfBattle<Protocol::QuestsCompleteRequest>();
  if (quest.Helper && quest.TargetQuest()->IsMatchHelperType(Protocol::HelperType::FriendHelper))
    request.AccountId = quest.Helper->AccountId;
  // The three helper fields are set just when the party has a helper; otherwise they keep what the
  // request began with.
  if (const ActorStatus* helper = StatusOfMember(&ActorStatus::IsHelper)) {
    request.HelperMaxHp = static_cast<std::uint32_t>(helper->HP());
    request.HelperCurrentHp = static_cast<std::uint32_t>(helper->RemainHP());
    request.HelperLeftTime = Engine::Truncate<std::uint16_t>(Environment::Instance().HelperAvailableTime().Value());
  }
  return request;
}

Protocol::PveCompleteRequest GetPvEQuestCompleteParameter() {
  const auto& damages = BattleSynchronizer::Instance()->Statistics().AccountTotalDamages;
  auto request = CompletionOfBattle<Protocol::PveCompleteRequest>();
  for (const Models::Battle::User& user : BattleManager::QuestData()->Users) {
    const auto dealt = damages.find(user.AccountId);
    request.AccountIds.push_back(user.AccountId);
    // An account without an entry in the damage table still gets a 0, which keeps this list as
    // long as the account ids beside it.
    request.AccountTotalDamages.push_back(dealt == damages.end() ? 0 : dealt->second);
  }
  return request;
}

}  // namespace Radez::QV::Battle
