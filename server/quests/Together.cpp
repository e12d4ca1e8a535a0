// The road of a quest for the members of a room. The server knows nothing of rooms: what joins the members is the battle's id, which their
// master draws here and hands round. He pays the stamina, and everybody reports his own win.
#include "engine/data/Crypto.h"
#include "engine/data/Text.h"
#include "protocol/api/Coop.h"
#include "protocol/records/Parties.h"
#include "server/friends/Friends.h"
#include "server/player/Rewards.h"
#include "server/quests/Fighters.h"
#include "server/quests/Progress.h"
#include "server/quests/Runs.h"
#include "server/rooms/RoomBroker.h"

namespace Radez::QV::Server {

using namespace Protocol;

namespace {

constexpr std::size_t keptGatherings = 16;  // a master may have gone on to other rooms while his guests still fight

// One battle, among the records of the master who drew its seed and said who fights in it.
struct Gathering {
  static constexpr std::string_view ShortName = "gatherings";
  FIELDS(Gathering, (std::string, Bid), (std::uint32_t, Seed), (std::uint32_t, QuestId), (std::vector<std::uint64_t>, AccountIds),
         (std::vector<std::uint64_t>, PartyIds),
         (Engine::Bytes, Fighters),  // packed as they were then, so that all compute with the same heroes
         (std::vector<std::uint64_t>, Started), (Engine::Bytes, Victory))  // the best that was reported of it
};

// The battle that the player has started last.
struct Seat {
  static constexpr std::string_view ShortName = "seat";
  FIELDS(Seat, (std::string, Bid))
};

// A battle's id is the master's account, a dash, and what nobody outside the room can guess.
Call HostOf(const Call& call, std::string_view bid) {
  return call.As(Engine::Parse<std::uint64_t>(bid.substr(0, bid.find('-'))).value_or(0));
}

Gathering* FindGathering(std::vector<Gathering>& gatherings, const std::string& bid) {
  const auto found = std::ranges::find(gatherings, bid, &Gathering::Bid);
  return found == gatherings.end() ? nullptr : &*found;
}

Gathering DrawSeed(Call& call) {
  return {.Bid = std::to_string(call.Account) + '-' + Engine::Hex(Engine::RandomBytes(16)),
          .Seed = static_cast<std::uint32_t>(call.Luck())};
}

// --- The start ---

Battle::User MemberOf(const Call& call, std::uint64_t account, std::uint64_t partyId) {
  if (call.database.FindAccount(account)) return FighterOf(call, account, partyId);
  const std::optional<Battle::User> resident = OtherPlayer(call, account);
  if (!resident) Refuse("NoSuchPlayer", ErrorAction::Arena);
  return *resident;
}

// A member names his party himself. One that he has not must not keep the others from their battle.
std::uint64_t PartyOf(const Call& member, std::uint64_t named) {
  const bool isHis = std::ranges::count(member.Load<UserPartyHero>(), named, &UserPartyHero::UserPartyId) > 0;
  return isHis ? named : member.One<UserDefaultParty>().UserPartyId;
}

// One member who has come so far takes the others along. A master could name a strong player who is not with him; and who leaves just now
// must not keep the others from their battle.
void LineUp(Call& host, Gathering& gathering) {
  const std::vector<std::uint64_t>& accounts = gathering.AccountIds;
  if (host.Broker && !host.Broker->HaveMet(accounts)) Refuse("NoSuchPlayer", ErrorAction::Arena);
  const Quest* quest = host.Masters.Find<Quest>(gathering.QuestId);
  const auto takesAlong = [&](std::uint64_t account) {
    return (!host.Broker || host.Broker->AreTogether(host.Account, account)) && IsOpen(host.As(account), *quest);
  };
  if (!quest || quest->QuestType != NumberOf(QuestType::Pve) || std::ranges::none_of(accounts, takesAlong))
    Refuse("QuestClosed", ErrorAction::Arena);

  std::vector<Battle::User> fighters;
  for (std::size_t index = 0; index < accounts.size(); ++index) {
    gathering.PartyIds[index] = PartyOf(host.As(accounts[index]), gathering.PartyIds[index]);
    fighters.push_back(MemberOf(host, accounts[index], gathering.PartyIds[index]));
  }
  ChangeStamina(host, -quest->StaminaCost);
  gathering.Fighters = Engine::Pack(fighters);
}

const Answers<ArenaInitRequest> arenaInit([](Call& call, const ArenaInitRequest&) {
  OpenEvents(call);
  return ResponseBase{};
});

// The battle that a room opens with is never fought, and so is not kept: whoever comes in reads its id, and could start it at the master's
// cost.
const Answers<PveOpenRoomRequest> pveOpenRoom([](Call& call, const PveOpenRoomRequest&) {
  const Gathering drawn = DrawSeed(call);
  PveOpenRoomResponse response;
  response.Payload = {std::to_string(100'000 + call.Luck() % 900'000), drawn.Seed, drawn.Bid};
  return response;
});

const Answers<PveNewSeedRequest> pveNewSeed([](Call& call, const PveNewSeedRequest& request) {
  const std::vector<std::uint64_t>& accounts = request.AccountIds;
  if (accounts.size() > MostPlayersOfARoom || accounts.size() != request.UserPartyIds.size() ||
      std::set(accounts.begin(), accounts.end()).size() != accounts.size())
    Refuse("BadCall", ErrorAction::Arena);
  Gathering drawn = DrawSeed(call);
  drawn.QuestId = request.QuestId;
  drawn.AccountIds = accounts;
  drawn.PartyIds = request.UserPartyIds;
  std::vector<Gathering> gatherings = call.Load<Gathering>();
  if (gatherings.size() >= keptGatherings) gatherings.erase(gatherings.begin());
  gatherings.push_back(drawn);
  call.Save(gatherings);
  PveNewSeedResponse response;
  response.Payload = {drawn.Seed, drawn.Bid};
  return response;
});

const Answers<PveStartRequest> pveStart([](Call& call, const PveStartRequest& request) {
  Call host = HostOf(call, request.Bid);
  std::vector<Gathering> gatherings = host.Load<Gathering>();
  Gathering* gathering = FindGathering(gatherings, request.Bid);
  if (!gathering || gathering->Seed != request.Seed || std::ranges::count(gathering->Started, call.Account) > 0)
    Refuse("NoRun", ErrorAction::Arena);
  const auto place = static_cast<std::size_t>(std::ranges::find(gathering->AccountIds, call.Account) - gathering->AccountIds.begin());
  if (place == gathering->AccountIds.size() || request.QuestId != gathering->QuestId) Refuse("NoRun", ErrorAction::Arena);
  if (gathering->Fighters.empty()) LineUp(host, *gathering);
  gathering->Started.push_back(call.Account);
  host.Save(gatherings);
  call.Save(std::vector{Seat{request.Bid}});

  Battle::Quest battle = EnterRun(call, {.QuestId = gathering->QuestId,
                                         .PartyId = gathering->PartyIds[place],
                                         .Seed = gathering->Seed,
                                         .IsMaster = host.Account == call.Account,
                                         .Bid = request.Bid});
  battle.MyIndex = static_cast<std::uint8_t>(place);
  battle.Users = Engine::Unpack<std::vector<Battle::User>>(gathering->Fighters);
  for (Battle::User& user : battle.Users)
    user.FollowType = NumberOf(user.AccountId == call.Account ? Battle::FollowType::CantFollow : RelationTo(call, user.AccountId));
  PveStartResponse response;
  response.Payload.Quest = Engine::Pack(battle);
  return response;
});

// --- The end ---

// Of two who have dealt the same, the first in the room.
bool HasDealtMost(std::uint64_t account, const PveCompleteRequest& report) {
  const std::vector<std::uint32_t>& damages = report.AccountTotalDamages;
  if (damages.size() != report.AccountIds.size() || damages.empty()) return false;
  const auto most = std::ranges::max_element(damages);
  return *most > 0 && report.AccountIds[static_cast<std::size_t>(most - damages.begin())] == account;
}

// Those who were there to the end say what the battle has yielded; who had to leave before gets the same, if he was there for most of it.
// Of several reports the best counts for him: one with false numbers takes nothing from him.
PveCompleteRequest SettleYield(const Call& call, PveCompleteRequest report) {
  const std::string bid = call.One<Seat>().Bid;
  Call host = HostOf(call, bid);
  std::vector<Gathering> gatherings = host.Load<Gathering>();
  Gathering* gathering = FindGathering(gatherings, bid);
  if (!report.HasLeft) {
    if (!gathering) return report;
    PveCompleteRequest best = report;
    if (!gathering->Victory.empty()) {
      const auto known = Engine::Unpack<PveCompleteRequest>(gathering->Victory);
      best.ClearTime = std::min(best.ClearTime, known.ClearTime);
      best.Gold = std::max(best.Gold, known.Gold);
      best.Mana = std::max(best.Mana, known.Mana);
      if (known.TreasureSourceIds.size() > best.TreasureSourceIds.size()) best.TreasureSourceIds = known.TreasureSourceIds;
    }
    gathering->Victory = Engine::Pack(best);
    host.Save(gatherings);
    return report;
  }
  if (!gathering || gathering->Victory.empty()) Refuse("NoRun", ErrorAction::Arena);
  const auto victory = Engine::Unpack<PveCompleteRequest>(gathering->Victory);
  if (2 * report.ClearTime < victory.ClearTime) Refuse("NoRun", ErrorAction::Arena);
  std::tie(report.ClearTime, report.Gold, report.Mana, report.TreasureSourceIds) =
      std::tie(victory.ClearTime, victory.Gold, victory.Mana, victory.TreasureSourceIds);
  return report;
}

// Only those count who have really started. Who says falsely that he was the best player does not take the prize from him who was.
std::vector<RewardReason> ClaimBonuses(Call& call, const PveCompleteRequest& report) {
  const std::string bid = call.One<Seat>().Bid;
  Call host = HostOf(call, bid);
  std::vector<Gathering> gatherings = host.Load<Gathering>();
  Gathering* gathering = FindGathering(gatherings, bid);
  std::vector<RewardReason> bonuses;
  if (!gathering) return bonuses;
  if (host.Account == call.Account) bonuses.push_back(RewardReason::RoomMasterBonus);
  if (gathering->Started.size() < 2) return bonuses;
  bonuses.push_back(static_cast<RewardReason>(NumberOf(RewardReason::Headcount2Bonus) + gathering->Started.size() - 2));
  if (HasDealtMost(call.Account, report)) bonuses.push_back(RewardReason::Mvp);
  return bonuses;
}

const Answers<PveCompleteRequest> pveComplete([](Call& call, const PveCompleteRequest& told) {
  // Whose line broke may have gone on to a quest of his own before he asks for his share.
  const Quest* last = LastQuest(call);
  if (last && last->QuestType != NumberOf(QuestType::Pve)) Refuse("NoRun", ErrorAction::Home);
  const bool isRunning = last && !IsPaid(call);
  const PveCompleteRequest report = isRunning ? SettleYield(call, told) : told;
  // The two reports name alike what they share.
  return CompleteRun(call, ReadForm<QuestsCompleteRequest>(WriteForm(report)),
                     isRunning ? ClaimBonuses(call, report) : std::vector<RewardReason>());
});

const Answers<PveContinueRequest> pveContinue([](Call& call, const PveContinueRequest&) {
  ContinueRun(call);
  return ResponseBase();
});

const Answers<PveRetireRequest> pveRetire([](Call& call, const PveRetireRequest&) {
  RetireRun(call);
  return ResponseBase();
});

}  // namespace
}  // namespace Radez::QV::Server
