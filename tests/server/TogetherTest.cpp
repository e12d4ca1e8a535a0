#include "protocol/api/Coop.h"
#include "protocol/records/Items.h"
#include "protocol/tables/Items.h"
#include "protocol/tables/Quests.h"
#include "tests/server/ServerTest.h"

namespace Radez::QV::Server {
namespace {

class TogetherTest : public ServerWithContentTest {
protected:
  static constexpr std::uint32_t warden = 501001;
  enum Player { Master, Guest, Stranger };
  using Display = QuestsCompleteResponse::RoundRewardDisplayType;

  TogetherTest() {
    for (int player = Master; player <= Stranger; ++player) {
      if (player != Master) Create();
      Send(QuestsInitRequest{});
      accounts.push_back(std::stoull(account));
      pads[player].swap(own);
    }
    const auto drawn = SendAs(Master, PveNewSeedRequest{}).Payload;
    order = {warden, accounts[Master], {accounts[Master], accounts[Guest]}, {1, 1}, drawn.Seed, drawn.Bid, ""};
  }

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
  // Somebody has left meanwhile, by the master's list.
  PveStartRequest late = order;
  late.AccountIds.pop_back();
  late.UserPartyIds.pop_back();
  const Battle::Quest masters = Opened(SendAs(Master, late));
  EXPECT_EQ(RecordOf<UserParam>(Master).Stamina, stamina - server->Masters().Get<Quest>(warden).StaminaCost);
  EXPECT_EQ(RecordOf<UserParam>(Guest).Stamina, stamina);
  EXPECT_EQ(masters.Users.at(masters.MyIndex).AccountId, accounts[Master]);
  EXPECT_EQ(guests.Users.at(guests.MyIndex).AccountId, accounts[Guest]);
  EXPECT_EQ(Engine::Pack(masters.Users.at(1).Heroes), Engine::Pack(guests.Users.at(1).Heroes));
  EXPECT_EQ(masters.Seed, guests.Seed);
  EXPECT_EQ(Engine::Pack(masters.Treasures.value()), Engine::Pack(guests.Treasures.value()));

  // Each says that he was the best.
  PveCompleteRequest report{.Gold = 7, .TreasureSourceIds = {1, 2, 3}, .AccountIds = order.AccountIds, .AccountTotalDamages = {10, 20}};
  const auto guest = SendAs(Guest, report).Payload;
  report.AccountTotalDamages = {30, 20};
  const auto master = SendAs(Master, report).Payload;
  EXPECT_EQ(guest.Gold, 7u);
  EXPECT_TRUE(IsMvp(guest) && !IsMvp(master));
  EXPECT_TRUE(Shows(master, Display::RoomMasterBonus) && !Shows(guest, Display::RoomMasterBonus));
  EXPECT_TRUE(Shows(master, Display::HeadcountBonus) && Shows(guest, Display::HeadcountBonus));
  const std::uint32_t gold = RecordOf<UserWallet>(Guest).Amount;
  EXPECT_EQ(RecordOf<UserWallet>(Master).Amount, gold);

  EXPECT_EQ(Engine::Pack(SendAs(Guest, report).Payload), Engine::Pack(guest));
  EXPECT_EQ(Refusal(SendAs(Guest, order)), "NoRun");
  EXPECT_EQ(RecordOf<UserWallet>(Guest).Amount, gold);
}

TEST_F(TogetherTest, ABadStartCostsNothingAndLeavesTheBattleToTheOthers) {
  const std::uint16_t stamina = RecordOf<UserParam>(Master).Stamina;
  const auto opened = SendAs(Master, PveOpenRoomRequest{}).Payload;
  const std::pair<const char*, std::function<void(PveStartRequest&)>> cases[] = {
      {"NoRun", [&](auto& start) { std::tie(start.Seed, start.Bid) = std::tie(opened.Seed, opened.Bid); }},
      {"NoRun", [](auto& start) { ++start.Seed; }},
      {"NoRun", [](auto& start) { start.Bid += '0'; }},
      {"NoRun", [this](auto& start) { start.AccountIds[1] = accounts[Stranger]; }},
      {"QuestClosed", [](auto& start) { start.QuestId = 110110101; }},
      {"QuestClosed", [](auto& start) { start.QuestId = 999; }},
      {"BadCall", [](auto& start) { start.UserPartyIds.pop_back(); }},
      {"BadCall", [](auto& start) { start.AccountIds[0] = start.AccountIds[1]; }},
      {"NoSuchPlayer", [](auto& start) { start.AccountIds[0] = 77; }}};
  for (const auto& [refusal, spoil] : cases) {
    PveStartRequest start = order;
    spoil(start);
    EXPECT_EQ(Refusal(SendAs(Guest, start)), refusal);
  }
  EXPECT_EQ(RecordOf<UserParam>(Master).Stamina, stamina);
  EXPECT_EQ(Refusal(SendAs(Guest, PveCompleteRequest{})), "NoRun");

  // Who is named and never comes earns the master no bonus, and a party that he has not keeps nobody back.
  order.UserPartyIds[1] = 77;
  EXPECT_EQ(Refusal(SendAs(Master, order)), "");
  EXPECT_EQ(Refusal(SendAs(Stranger, order)), "NoRun");
  const auto alone = SendAs(Master, PveCompleteRequest{.AccountIds = order.AccountIds, .AccountTotalDamages = {9, 0}}).Payload;
  EXPECT_FALSE(Shows(alone, Display::HeadcountBonus) || IsMvp(alone));
}

}  // namespace
}  // namespace Radez::QV::Server
