/*
 * Plays battles for several players against one server. The fixture makes three accounts and keeps
 * their keys apart, and SendAs switches to one of them before it sends. A battle has its order of
 * calls: the master draws a seed and an id for a list of players, those players start it, and then
 * they report its end. Records and refusals show who paid, who was rewarded and who was turned
 * away.
 */
#include "protocol/api/Coop.h"
#include "protocol/records/Items.h"
#include "protocol/records/Quests.h"
#include "protocol/tables/Items.h"
#include "protocol/tables/Quests.h"
#include "server/rooms/RoomBroker.h"
#include "tests/server/ServerTest.h"

namespace Radez::QV::Server {
namespace {

class TogetherTest : public ServerWithContentTest {
protected:
  static constexpr std::uint32_t warden = 501001;
  enum Player { Master, Guest, Stranger };
  using Display = QuestsCompleteResponse::RoundRewardDisplayType;

  TogetherTest() {
    // The base class has already created the master, so only the other two are created here. Each
    // key is swapped out of own into pads, and accounts grows in the order of Player, so both can
    // be indexed by it.
    for (int player = Master; player <= Stranger; ++player) {
      if (player != Master) Create();
      Send(QuestsInitRequest{});
      accounts.push_back(std::stoull(account));
      pads[player].swap(own);
    }
    order = Draw({warden, {accounts[Master], accounts[Guest]}, {1, 1}});
  }

  // The start of the battle that the master has called to.
  PveStartRequest Draw(const PveNewSeedRequest& call) {
    // A refused draw is not noticed here: its seed and id go into the order as they are, and the
    // tests look at the refusal of the start.
    const auto drawn = SendAs(Master, call).Payload;
    return {call.QuestId, accounts[Master], call.AccountIds, call.UserPartyIds, drawn.Seed, drawn.Bid, ""};
  }

  // Puts the current player's pad back and takes out the other's. From Master to Guest, own goes
  // to pads[0], then pads[1] goes to own. For the same player the two swaps cancel out. own is
  // empty after the constructor's loop, and then there is nothing to put back.
  void Become(Player player) {
    if (own) own.swap(pads[current]);
    own.swap(pads[current = player]);
    account = std::to_string(accounts[player]);
  }
  template <class Request>
  typename Request::Response SendAs(Player player, const Request& request) {
    Become(player);
    return Send(request);
  }
  template <class Row>
  Row RecordOf(Player player) {
    Become(player);
    return Records<Row>().at(0);
  }
  static bool Shows(const QuestsCompleteResponse::PayloadData& result, Display display) {
    return std::ranges::any_of(result.RoundQuestRewards, [&](const auto& drop) { return drop.DisplayType == NumberOf(display); });
  }
  static bool IsMvp(const QuestsCompleteResponse::PayloadData& result) {
    return FindRow(result.FirstQuestRewards, &FirstQuestRewardViewModelData::RewardReason, NumberOf(RewardReason::Mvp));
  }

  std::vector<std::uint64_t> accounts;
  std::optional<SecureSessionPad> pads[3];
  Player current = Master;
  PveStartRequest order;
};

TEST_F(TogetherTest, AllFightTheSameBattleAtTheMastersCostAndArePaidOnce) {
  const std::uint16_t stamina = RecordOf<UserParam>(Master).Stamina;
  const Battle::Quest guests = Opened(SendAs(Guest, order));
  // Somebody has left meanwhile, by the master's new list: those whom he has called stay the same.
  PveStartRequest late = order;
  late.AccountIds.pop_back();
  late.UserPartyIds.pop_back();
  const Battle::Quest masters = Opened(SendAs(Master, late));
  EXPECT_EQ(RecordOf<UserParam>(Master).Stamina, stamina - server->Masters().Get<Quest>(warden).StaminaCost);
  EXPECT_EQ(RecordOf<UserParam>(Guest).Stamina, stamina);
  EXPECT_EQ(masters.Users.at(masters.MyIndex).AccountId, accounts[Master]);
  EXPECT_EQ(guests.Users.at(guests.MyIndex).AccountId, accounts[Guest]);
  // Index 1 is the guest in both battles, though the master's late list no longer names him.
  EXPECT_EQ(Engine::Pack(masters.Users.at(1).Heroes), Engine::Pack(guests.Users.at(1).Heroes));
  EXPECT_EQ(masters.Seed, guests.Seed);
  EXPECT_EQ(Engine::Pack(masters.Treasures.value()), Engine::Pack(guests.Treasures.value()));

  // Each says that he was the best, and one of them may lie.
  PveCompleteRequest report{.Gold = 7, .TreasureSourceIds = {1, 2, 3}, .AccountIds = order.AccountIds, .AccountTotalDamages = {10, 20}};
  const auto guest = SendAs(Guest, report).Payload;
  report.AccountTotalDamages = {30, 20};
  const auto master = SendAs(Master, report).Payload;
  EXPECT_EQ(guest.Gold, 7u);
  EXPECT_TRUE(IsMvp(guest) && IsMvp(master));
  EXPECT_TRUE(Shows(master, Display::RoomMasterBonus) && !Shows(guest, Display::RoomMasterBonus));
  EXPECT_TRUE(Shows(master, Display::HeadcountBonus) && Shows(guest, Display::HeadcountBonus));
  const std::uint32_t gold = RecordOf<UserWallet>(Guest).Amount;
  EXPECT_EQ(RecordOf<UserWallet>(Master).Amount, gold);

  // The report now says {30, 20}, by which the guest is not the best. The unchanged answer shows
  // that his first result is given again, not worked out anew.
  EXPECT_EQ(Engine::Pack(SendAs(Guest, report).Payload), Engine::Pack(guest));
  EXPECT_EQ(Refusal(SendAs(Guest, order)), "NoRun");
  EXPECT_EQ(RecordOf<UserWallet>(Guest).Amount, gold);
}

TEST_F(TogetherTest, ABadStartCostsNothingAndLeavesTheBattleToTheOthers) {
  const std::uint16_t stamina = RecordOf<UserParam>(Master).Stamina;
  const auto opened = SendAs(Master, PveOpenRoomRequest{}).Payload;
  // Each entry spoils one thing in a good order: it takes the seed and id of a room that was
  // merely opened, or changes the seed, the id or the quest.
  const std::pair<const char*, std::function<void(PveStartRequest&)>> starts[] = {
      {"NoRun", [&](auto& start) { std::tie(start.Seed, start.Bid) = std::tie(opened.Seed, opened.Bid); }},
      {"NoRun", [](auto& start) { ++start.Seed; }},
      {"NoRun", [](auto& start) { start.Bid += '0'; }},
      {"NoRun", [](auto& start) { ++start.QuestId; }}};
  for (const auto& [refusal, spoil] : starts) {
    PveStartRequest start = order;
    spoil(start);
    EXPECT_EQ(Refusal(SendAs(Guest, start)), refusal);
  }
  const PveNewSeedRequest calls[] = {
      {110110101, order.AccountIds, {1, 1}}, {999, order.AccountIds, {1, 1}}, {warden, {accounts[Guest], 77}, {1, 1}}};
  for (const PveNewSeedRequest& call : calls)
    EXPECT_EQ(Refusal(SendAs(Guest, Draw(call))), call.AccountIds[1] == 77 ? "NoSuchPlayer" : "QuestClosed");
  // Two players with one party, or the same player twice, are refused as soon as the battle is
  // drawn.
  EXPECT_EQ(Refusal(SendAs(Master, PveNewSeedRequest{warden, order.AccountIds, {1}})), "BadCall");
  EXPECT_EQ(Refusal(SendAs(Master, PveNewSeedRequest{warden, {accounts[Master], accounts[Master]}, {1, 1}})), "BadCall");
  // Whoever reads the battle's id before the others have started: he is not among those whom the master has named.
  PveStartRequest alone = order;
  std::tie(alone.AccountIds, alone.UserPartyIds) = std::tuple(std::vector{accounts[Stranger]}, std::vector<std::uint64_t>{1});
  EXPECT_EQ(Refusal(SendAs(Stranger, alone)), "NoRun");
  EXPECT_EQ(RecordOf<UserParam>(Master).Stamina, stamina);
  EXPECT_EQ(Refusal(SendAs(Guest, PveCompleteRequest{})), "NoRun");

  // Who is named and never comes earns the master no bonus, and a party that he has not keeps nobody back.
  order = Draw({warden, order.AccountIds, {1, 77}});
  EXPECT_EQ(Refusal(SendAs(Master, order)), "");
  const auto rewarded = SendAs(Master, PveCompleteRequest{.AccountIds = order.AccountIds, .AccountTotalDamages = {9, 0}}).Payload;
  // 9 against 0 would make the master the best, but the guest never started, so there is nobody to
  // be better than.
  EXPECT_FALSE(Shows(rewarded, Display::HeadcountBonus) || IsMvp(rewarded));
}

TEST_F(TogetherTest, OnASharedServerNobodyIsTakenAlongWhoIsNotInTheRoom) {
  const RoomBroker broker({.Folder = Engine::Folders::Data() / "broker"});
  settings.Broker = &broker;
  // The new server has the broker but the same database, so the accounts and the order drawn
  // before still hold.
  server.emplace(settings);
  broker.Admit(accounts[Master], "a");
  EXPECT_EQ(Refusal(SendAs(Master, order)), "NoSuchPlayer");
  for (const std::string room : {"a", "b"}) broker.Admit(accounts[Guest], room);
  EXPECT_EQ(Refusal(SendAs(Master, order)), "") << "who goes on to another room when the battle begins does not hold it up";
  // But he takes the others nowhere where they have not been.
  Become(Master);
  // Without quest records of his own the master needs the guest's company to open the quest. It
  // does not count while the guest was last admitted to b, and counts once he is back in a.
  server->AsPlayer(accounts[Master], [](Call& call) { call.Save(std::vector<Protocol::UserQuest>()); });
  const auto next = [&] { return Refusal(SendAs(Master, Draw({warden, order.AccountIds, {1, 1}}))); };
  EXPECT_EQ(next(), "QuestClosed");
  broker.Admit(accounts[Guest], "a");
  EXPECT_EQ(next(), "");
}

TEST_F(TogetherTest, WhoHasLostHisLineSharesAVictoryThatHeWasThereForMostOf) {
  order = Draw({warden, accounts, {1, 1, 1}});
  for (const Player player : {Master, Guest, Stranger}) SendAs(player, order);
  PveCompleteRequest left{.ClearTime = 40, .Gold = 5000, .HasLeft = true};
  EXPECT_EQ(Refusal(SendAs(Guest, left)), "NoRun") << "nobody has won yet";
  SendAs(Stranger, PveCompleteRequest{.ClearTime = 65'535});  // with false numbers, before it is over
  SendAs(Master, PveCompleteRequest{.ClearTime = 70, .Gold = 9});
  // Half of the master's 70 is 35: 30 falls short and 40 is enough. Had the stranger's 65'535
  // counted, 40 would be far too little. The gold is the master's 9, not the 5000 claimed.
  left.ClearTime = 30;
  EXPECT_EQ(Refusal(SendAs(Guest, left)), "NoRun");
  left.ClearTime = 40;
  EXPECT_EQ(SendAs(Guest, left).Payload.Gold, 9u);
  const std::uint32_t gold = RecordOf<UserWallet>(Guest).Amount;
  EXPECT_EQ(SendAs(Guest, left).Payload.Gold, 9u);
  EXPECT_EQ(RecordOf<UserWallet>(Guest).Amount, gold);

  // A story that he has read meanwhile is no share.
  constexpr std::uint32_t story = 110110102;
  server->AsPlayer(accounts[Guest], [](Call& call) { call.Save(std::vector{UserQuest{.QuestId = story}}); });
  SendAs(Guest, QuestsStartRequest{.QuestId = story, .UserPartyId = 1, .Token = "story"});
  EXPECT_EQ(Refusal(SendAs(Guest, QuestsCompleteRequest{})), "");
  // The story is now the guest's latest run, so the report that was answered twice above no longer
  // finds its battle.
  EXPECT_EQ(Refusal(SendAs(Guest, left)), "NoRun");
}

}  // namespace
}  // namespace Radez::QV::Server
