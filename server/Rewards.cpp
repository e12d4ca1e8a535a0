/*
 * Turns a Reward into rows of the player's tables. Pay chooses by the reward's type: items, jewels
 * and wallet money add to a stack, heroes and equips become one new row per copy, and experience
 * may raise the rank. PutIntoBox stores the reward as a present instead, so that accepting it can
 * pass the same type, id and amount to Pay later. GameDay stands apart and turns a time into the
 * number of its day.
 */
#include "server/Rewards.h"

#include "engine/data/WallClock.h"
#include "protocol/tables/Account.h"
#include "protocol/tables/Equips.h"
#include "protocol/tables/Heroes.h"
#include "protocol/tables/Items.h"
#include "protocol/tables/Town.h"
#include "server/Records.h"

namespace Radez::QV::Server {
namespace {

// The pointer leads into rows, so these must outlive it: AddHeroes keeps its table in a variable,
// while AddEquips merely tests for null.
template <class Row, class Column, class Value>
const Row* Find(const std::vector<Row>& rows, Column column, Value value) {
  const auto found = std::find_if(rows.begin(), rows.end(), [&](const Row& row) { return row.*column == value; });
  return found == rows.end() ? nullptr : &*found;
}

// Adds to the player's stack of one thing, or begins one.
template <class Row, class Kind, class Value>
void AddToStack(Call& call, Kind kind, Value value, std::uint32_t amount) {
  std::vector<Row> rows = call.Load<Row>();
  auto found = std::find_if(rows.begin(), rows.end(), [&](const Row& row) { return row.*kind == value; });
  if (found == rows.end()) {
    Row row;
    row.Id = NextId(rows);
    row.*kind = value;
    // Inserting may move the rows, so found is taken anew from what insert returns.
    found = rows.insert(rows.end(), row);
  }
  found->Amount += amount;
  call.Save(rows);
}

void AddExp(Call& call, std::uint32_t amount) {
  const auto ranks = call.Masters.Rows<Protocol::RankParam>();
  bool hasRisen = false;
  std::uint16_t maxStamina = 0;
  call.Change<Protocol::User>([&](Protocol::User& user) {
    user.Exp += amount;
    // One gain may pass several ranks: with 100 needed at rank 1 and 150 at rank 2, 270 at rank 1
    // become 170 at rank 2 and 20 at rank 3. The climb ends at a rank without a successor or with
    // 0 needed; from there experience just adds up.
    for (const Protocol::RankParam* rank; (rank = Find(ranks, &Protocol::RankParam::Rank, user.Rank)) && rank->NextRankExp > 0 &&
                                          user.Exp >= rank->NextRankExp &&
                                          Find(ranks, &Protocol::RankParam::Rank, static_cast<std::uint16_t>(user.Rank + 1));) {
      user.Exp -= rank->NextRankExp;  // it counts within the rank
      ++user.Rank;
      hasRisen = true;
    }
    // Read after the climb, so that it is the limit of the final rank.
    if (const auto* rank = Find(ranks, &Protocol::RankParam::Rank, user.Rank)) maxStamina = rank->MaxStamina;
  });
  // A new rank fills the stamina.
  if (hasRisen)
    call.Change<Protocol::UserParam>([&](Protocol::UserParam& params) {
      params.Stamina = maxStamina;
      params.StaminaRecoveredAt = call.Time();
    });
}

bool AddHeroes(Call& call, std::uint32_t stageId, std::uint32_t amount) {
  const auto stages = call.Masters.Rows<Protocol::HeroEvolution>();
  const auto* stage = Find(stages, &Protocol::HeroEvolution::Id, stageId);
  // Checked before the heroes are loaded, so an unknown stage changes nothing.
  if (!stage) return false;
  std::vector<Protocol::UserHero> heroes = call.Load<Protocol::UserHero>();
  for (std::uint32_t i = 0; i < amount; ++i) {
    Protocol::UserHero hero;
    // NextId looks at the grown list, so the copies of one reward get different ids.
    hero.Id = NextId(heroes);
    hero.HeroId = stage->HeroId;
    hero.HeroEvolutionId = stageId;
    hero.Level = 1;
    heroes.push_back(hero);
  }
  call.Save(heroes);
  return true;
}

bool AddEquips(Call& call, std::uint32_t stageId, std::uint32_t amount) {
  if (!Find(call.Masters.Rows<Protocol::EquipEvolution>(), &Protocol::EquipEvolution::Id, stageId)) return false;
  std::vector<Protocol::UserEquip> equips = call.Load<Protocol::UserEquip>();
  for (std::uint32_t i = 0; i < amount; ++i) {
    Protocol::UserEquip equip;
    equip.Id = NextId(equips);
    equip.EquipEvolutionId = stageId;
    equip.Level = 1;
    equips.push_back(equip);
  }
  call.Save(equips);
  return true;
}

}  // namespace

// For heroes and equips the reward's Id is an evolution stage, for a wallet its type; jewels and
// experience ignore it.
bool Pay(Call& call, const Reward& reward) {
  switch (static_cast<PresentType>(reward.Type)) {
    case PresentType::Item: AddToStack<Protocol::UserItem>(call, &Protocol::UserItem::ItemId, reward.Id, reward.Amount); return true;
    case PresentType::Hero: return AddHeroes(call, reward.Id, reward.Amount);
    case PresentType::Equip: return AddEquips(call, reward.Id, reward.Amount);
    case PresentType::Jewel:
      AddToStack<Protocol::UserJewel>(call, &Protocol::UserJewel::JewelType, static_cast<std::uint8_t>(Protocol::JewelType::Free),
                                      reward.Amount);
      return true;
    case PresentType::UserExp: AddExp(call, reward.Amount); return true;
    case PresentType::Wallet:
      AddToStack<Protocol::UserWallet>(call, &Protocol::UserWallet::WalletType, static_cast<std::uint8_t>(reward.Id), reward.Amount);
      return true;
    case PresentType::Building: return false;  // the town is not open yet
  }
  // A number outside the enumeration ends here. On false nothing was given, so the caller can keep
  // the present.
  return false;
}

void PutIntoBox(Call& call, const Reward& reward, PresentReason reason, std::uint32_t reasonId) {
  constexpr std::int64_t month = 30 * 24 * 3600;
  std::vector<StoredPresent> box = call.Load<StoredPresent>();
  StoredPresent present;
  present.Id = NextId(box);
  present.Type = reward.Type;
  present.ThingId = reward.Id;
  present.Amount = reward.Amount;
  present.ReasonType = static_cast<std::uint8_t>(reason);
  present.ReasonId = reasonId;
  // 30 days, or 2,592,000 seconds.
  present.ExpiredAt = call.Time(month);
  box.push_back(present);
  call.Save(box);
  call.Change<Protocol::UserParam>([&](Protocol::UserParam& params) { params.PresentCount = static_cast<std::uint16_t>(box.size()); });
}

std::int64_t GameDay(std::int64_t unixSeconds) {
  // The offset at that very moment, since a zone's offset may change within the year.
  const auto offset = std::chrono::duration_cast<std::chrono::seconds>(
      Engine::WallClock::ZoneOffset(Engine::DateTime::FromUnixSeconds(static_cast<double>(unixSeconds))));
  // Taking four hours off the local time makes the quotient step at 4:00. With an offset of nine
  // hours, 68,399 becomes 86,399 and gives day 0; one second later it is 86,400 and gives day 1.
  return (unixSeconds + offset.count() - 4 * 3600) / (24 * 3600);
}

}  // namespace Radez::QV::Server
