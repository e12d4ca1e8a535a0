// The Zadezede. Those with items come by the server's clock. Those with gold and mana grow on the device, which tells what it has gathered;
// it is believed as far as the town's reserves reach.
#include "protocol/api/Town.h"
#include "protocol/records/Town.h"
#include "protocol/tables/Account.h"
#include "protocol/tables/ServerOwn.h"
#include "server/player/Missions.h"
#include "server/player/Rewards.h"
#include "server/town/Town.h"

namespace Radez::QV::Server {

using namespace Protocol;

namespace {

// Above what a town full of creatures holds, and what it yields to the busiest player (content/parts/town/Zadezedes.yaml); before buffs.
struct Reserve {
  TownBuffParameter Buff;
  double Limit, PerSecond;
};
constexpr Reserve manaReserve{TownBuffParameter::Mana, 2400, 9}, goldReserve{TownBuffParameter::Gold, 9600, 36};
constexpr std::uint32_t leastManaOfOne = 5;
constexpr std::int64_t firstVisitors = 2;

// So that no creature bears the id of an earlier one.
struct ZadezedeSerial {
  static constexpr std::string_view ShortName = "zadezede";
  FIELDS(ZadezedeSerial, (std::uint32_t, LastId))
};

std::int64_t LimitOf(const Call& call, LimitKey key) {
  const GlobalLimit* limit = FindRow(call.Masters.Rows<GlobalLimit>(), &GlobalLimit::KeyId, NumberOf(key));
  return limit ? limit->Value : 0;
}

// Never below 0, whatever the clock has done.
std::int64_t SecondsSince(const Call& call, Engine::DateTime moment) {
  return std::max<std::int64_t>(call.Now - static_cast<std::int64_t>(moment.ToUnixSeconds()), 0);
}

// Empty for a kind that needs a building which the town lacks.
std::vector<Reward> LootOf(const Call& call, const Zadezede& kind) {
  std::map<std::uint8_t, std::vector<Reward>> lots;
  for (const ZadezedeLoot& row : call.Masters.Rows<ZadezedeLoot>()) {
    if (row.ZadezedeId != kind.Id) continue;
    const auto target = static_cast<TownBuffTarget>(row.BuffTarget);
    const float times = target == TownBuffTarget::None ? 1 : TownBuff(call, target, static_cast<TownBuffParameter>(row.BuffParameter));
    if (times >= 1) lots[row.Lot].push_back({row.PresentType, row.PresentId, row.Amount * Engine::Truncate<std::uint32_t>(times)});
  }
  std::vector<Reward> loot;
  for (const auto& [number, lot] : lots) loot.push_back(lot[call.Luck() % lot.size()]);
  return loot;
}

void LetVisitorsCome(Call& call, UserZadezedeSchedule& schedule) {
  std::vector<UserZadezede> visitors = call.Load<UserZadezede>();
  const std::int64_t interval = std::max<std::int64_t>(LimitOf(call, LimitKey::ZadezedeIntervalSec), 1);
  const std::int64_t room = LimitOf(call, LimitKey::ZadezedeMaxCount) - std::ssize(visitors);
  const std::int64_t waited = SecondsSince(call, schedule.AppearedAt), coming = std::min(waited / interval, room);
  // In a full town nobody is on his way.
  schedule.AppearedAt = call.Time(coming == room ? 0 : -(waited % interval));

  std::vector<std::uint8_t> kinds;
  for (const Zadezede& kind : call.Masters.Rows<Zadezede>())
    if (coming > 0 && !LootOf(call, kind).empty()) kinds.push_back(kind.Id);
  if (kinds.empty()) return;
  call.Change<ZadezedeSerial>([&](ZadezedeSerial& serial) {
    for (std::int64_t each = 0; each < coming; ++each) visitors.push_back({++serial.LastId, kinds[call.Luck() % kinds.size()]});
  });
  call.Save(visitors);
}

void RefillReserves(const Call& call, UserZadezedeSchedule& schedule) {
  const auto seconds = static_cast<double>(SecondsSince(call, schedule.GatheredAt));
  const auto refill = [&](std::uint32_t& left, const Reserve& reserve) {
    const double factor = 1 + TownBuff(call, TownBuffTarget::Resource, reserve.Buff) / 100.0;
    left = Engine::Floor<std::uint32_t>(std::min(left + seconds * reserve.PerSecond * factor, reserve.Limit * factor));
  };
  refill(schedule.TownManaReserve, manaReserve);
  refill(schedule.TownGoldReserve, goldReserve);
  schedule.GatheredAt = call.Time();
}

// Gives what was paid.
std::uint32_t PayFromReserve(Call& call, WalletType wallet, std::uint32_t& reserve, std::uint32_t reported) {
  const std::uint32_t amount = std::min(reported, reserve);
  reserve -= amount;
  if (amount > 0) Pay(call, Reward::Money(wallet, amount));
  return amount;
}

ZadezedeGatherResponse Gather(Call& call, const ZadezedeGatherRequest& request) {
  TendZadezede(call);
  std::uint32_t credible = 0;  // creatures
  call.Change<UserZadezedeSchedule>([&](UserZadezedeSchedule& schedule) {
    credible = PayFromReserve(call, WalletType::Mana, schedule.TownManaReserve, request.Mana) / leastManaOfOne;
    PayFromReserve(call, WalletType::Gold, schedule.TownGoldReserve, request.Gold);
  });

  ZadezedeGatherResponse response;
  std::vector<UserZadezede> visitors = call.Load<UserZadezede>();
  const std::size_t broken = std::erase_if(visitors, [&](const UserZadezede& visitor) {
    if (std::ranges::count(request.ZadezedeIds, visitor.Id) == 0) return false;
    for (const Reward& reward : LootOf(call, call.Masters.Get<Zadezede>(visitor.ZadezedeId)))
      if (Pay(call, reward)) response.Payload.Rewards.push_back(reward.Shown());
    return true;
  });
  if (broken > 0) call.Save(visitors);
  if (const auto count = std::min<std::uint32_t>(request.Count, credible + static_cast<std::uint32_t>(broken)); count > 0)
    CountMission(call, MissionType::CountGainZadezede, count);
  return response;
}
const Answers<ZadezedeGatherRequest> gather(&Gather);

}  // namespace

void TendZadezede(Call& call) {
  call.Change<UserZadezedeSchedule>([&](UserZadezedeSchedule& schedule) {
    // A new town is full of gold and mana, and has its first visitors.
    if (schedule.Id == 0)
      schedule = {.Id = 1,
                  .AppearedAt = call.Time(-firstVisitors * LimitOf(call, LimitKey::ZadezedeIntervalSec)),
                  .GatheredAt = Engine::DateTime::UnixEpoch};
    LetVisitorsCome(call, schedule);
    RefillReserves(call, schedule);
  });
}

}  // namespace Radez::QV::Server
