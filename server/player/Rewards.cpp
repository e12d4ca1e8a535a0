#include "server/player/Rewards.h"

#include "protocol/records/Account.h"
#include "protocol/records/Equips.h"
#include "protocol/records/Items.h"
#include "protocol/tables/Account.h"
#include "protocol/tables/Equips.h"
#include "server/player/Heroes.h"
#include "server/player/Missions.h"
#include "server/town/Town.h"

namespace Radez::QV::Server {

using namespace Protocol;

namespace {

// Changes the player's stack of one thing, or begins one.
template <class Row, class Kind>
void ChangeStack(Call& call, Kind Row::*kind, std::uint32_t value, std::int64_t change, const char* lack) {
  std::vector<Row> rows = call.Load<Row>();
  Row* stack = FindRow(rows, kind, value);
  if (!stack) {
    const std::uint64_t id = NextId(rows);
    stack = &rows.emplace_back();
    stack->Id = id;
    stack->*kind = static_cast<Kind>(value);
  }
  const std::int64_t amount = static_cast<std::int64_t>(stack->Amount) + change;
  if (amount < 0) Refuse(lack);
  stack->Amount = static_cast<std::uint32_t>(std::min<std::int64_t>(amount, std::numeric_limits<std::int32_t>::max()));
  call.Save(rows);
}

// False for what does not lie in stacks.
bool ChangeStackOf(Call& call, const Reward& thing, std::int64_t change) {
  switch (static_cast<PresentType>(thing.Type)) {
    case PresentType::Item: ChangeStack(call, &UserItem::ItemId, thing.Id, change, "TooFewItems"); return true;
    case PresentType::Jewel: ChangeStack(call, &UserJewel::JewelType, NumberOf(JewelType::Free), change, "TooFewJewels"); return true;
    case PresentType::Wallet: ChangeStack(call, &UserWallet::WalletType, thing.Id, change, "TooLittleMoney"); return true;
    default: return false;
  }
}

const RankParam* RankRow(const Call& call, std::uint32_t rank) { return FindRow(call.Masters.Rows<RankParam>(), &RankParam::Rank, rank); }

void AddExp(Call& call, std::uint32_t amount) {
  User user = call.One<User>();
  const std::uint16_t before = user.Rank;
  user.Exp += amount;
  for (const RankParam* rank = RankRow(call, user.Rank); rank && rank->NextRankExp > 0 && user.Exp >= rank->NextRankExp;) {
    const RankParam* next = RankRow(call, user.Rank + 1u);
    if (!next) break;
    user.Exp -= rank->NextRankExp;  // it counts within the rank
    user.Rank = next->Rank;
    rank = next;
  }
  call.Save(std::vector{user});
  if (user.Rank == before) return;
  ReachMission(call, MissionType::MaxUserRank, user.Rank);
  // A new rank fills the stamina.
  call.Change<UserParam>([&](UserParam& params) {
    params.Stamina = std::max(params.Stamina, MaxStamina(call));
    params.StaminaRecoveredAt = call.Time();
  });
}

bool AddEquips(Call& call, std::uint32_t stageId, std::uint32_t amount) {
  if (!call.Masters.Find<EquipEvolution>(stageId)) return false;
  std::vector<UserEquip> equips = call.Load<UserEquip>();
  for (std::uint32_t i = 0; i < amount; ++i) equips.push_back({.Id = NextId(equips), .EquipEvolutionId = stageId, .Level = 1});
  KeepEquips(call, equips);
  return true;
}

}  // namespace

bool Pay(Call& call, const Reward& reward) {
  switch (static_cast<PresentType>(reward.Type)) {
    case PresentType::Hero:
      if (!call.Masters.Find<HeroEvolution>(reward.Id)) return false;
      for (std::uint32_t i = 0; i < reward.Amount; ++i) AddHero(call, reward.Id);
      return true;
    case PresentType::Equip: return AddEquips(call, reward.Id, reward.Amount);
    case PresentType::Building: return GrantPlacement(call, reward.Id);
    case PresentType::UserExp: AddExp(call, reward.Amount); return true;
    default: break;
  }
  if (!ChangeStackOf(call, reward, reward.Amount)) return false;
  // When it is there: with it, another mission may become one that can be done.
  if (reward.Type == NumberOf(PresentType::Item)) CountMission(call, MissionType::CountGainItem, reward.Amount, reward.Id);
  if (reward.Type == NumberOf(PresentType::Wallet)) CountMission(call, MissionType::CountGainTargetWallet, reward.Amount, reward.Id);
  return true;
}

bool HasRoomFor(const Call& call, const Reward& reward) {
  if (reward.Type != NumberOf(PresentType::Equip)) return true;
  const Inventory* box = call.Masters.Find<Inventory>(call.One<UserParam>().InventoryId);
  return !box || call.Load<UserEquip>().size() + reward.Amount <= box->Amount;
}

void Charge(Call& call, const Reward& price) {
  if (!ChangeStackOf(call, price, -std::int64_t{price.Amount})) throw std::logic_error("only items, jewels and money are prices");
}

// --- Stamina ---

std::uint16_t MaxStamina(const Call& call) {
  const RankParam* rank = RankRow(call, call.One<User>().Rank);
  return rank ? rank->MaxStamina : 0;
}

void ChangeStamina(Call& call, std::int32_t change) {
  const std::int64_t most = MaxStamina(call);
  call.Change<UserParam>([&](UserParam& params) {
    const std::int64_t waited = std::max<std::int64_t>(call.Now - static_cast<std::int64_t>(params.StaminaRecoveredAt.ToUnixSeconds()), 0);
    const std::int64_t regained = std::clamp<std::int64_t>(most - params.Stamina, 0, waited / SecondsPerStamina);
    const std::int64_t present = params.Stamina + regained;
    if (present + change < 0) Refuse("TooLittleStamina");
    // What has passed of the next point's time is kept.
    params.StaminaRecoveredAt = call.Time(present >= most ? 0 : -(waited % SecondsPerStamina));
    params.Stamina = static_cast<std::uint16_t>(std::min<std::int64_t>(present + change, std::numeric_limits<std::uint16_t>::max()));
  });
  if (change < 0) CountMission(call, MissionType::CountConsumeStamina, static_cast<std::uint32_t>(-change));
}

// --- The present box ---

namespace {

// Only gifts go, after a month. What was earned, drawn or paid for waits for its owner, however long he is away.
std::vector<StoredPresent> WholeBox(const Call& call) {
  std::vector<StoredPresent> box = call.Load<StoredPresent>();
  for (StoredPresent& each : box)
    if (each.ReasonType != NumberOf(PresentReason::LoginBonus) && each.ReasonType != NumberOf(PresentReason::StartCampaign))
      each.ExpiredAt = Engine::DateTime::Latest;
  return box;
}

}  // namespace

void PutIntoBox(Call& call, const Reward& reward, PresentReason reason, std::uint32_t reasonId) {
  constexpr std::int64_t month = 30 * 24 * 3600;
  std::vector<StoredPresent> box = OpenBox(call);
  box.push_back({NextId(WholeBox(call)), reward.Type, reward.Id, reward.Amount, NumberOf(reason), reasonId, call.Time(month)});
  KeepBox(call, box);
}

std::vector<StoredPresent> OpenBox(const Call& call) {
  std::vector<StoredPresent> box = WholeBox(call);
  std::erase_if(box, [&](const StoredPresent& each) { return !call.IsWithin({}, each.ExpiredAt); });
  return box;
}

// What has expired stays out of sight for a while: the clock may have been ahead, even by a year.
void KeepBox(Call& call, const std::vector<StoredPresent>& box) {
  constexpr std::chrono::hours hidden(400 * 24);
  std::vector<StoredPresent> whole = box;
  for (const StoredPresent& each : WholeBox(call))
    if (!call.IsWithin({}, each.ExpiredAt) && call.IsWithin({}, each.ExpiredAt + hidden)) whole.push_back(each);
  std::ranges::stable_sort(whole, {}, &StoredPresent::Id);
  call.Save(whole);
  call.Change<UserParam>([&](UserParam& params) { params.PresentCount = static_cast<std::uint16_t>(box.size()); });
}

void RecountBox(Call& call) {
  if (const std::vector<StoredPresent> box = OpenBox(call); box.size() != call.One<UserParam>().PresentCount) KeepBox(call, box);
}

}  // namespace Radez::QV::Server
