#include "server/player/Visits.h"

#include "protocol/api/Account.h"
#include "protocol/records/Account.h"
#include "protocol/tables/ServerOwn.h"
#include "server/Records.h"
#include "server/Seasons.h"
#include "server/player/Missions.h"
#include "server/player/Rewards.h"

namespace Radez::QV::Server {

using namespace Protocol;

namespace {

bool IsEndless(const LoginSheet& sheet) { return sheet.EndedAt.Ticks == 0; }

// Which of its days is stamped now. None for a dated sheet that is full.
std::optional<std::size_t> Stamp(Call& call, const LoginSheet& sheet, std::size_t days) {
  if (IsEndless(sheet)) {
    std::uint32_t before = 0;
    call.Change<Visits>([&](Visits& visits) { before = visits.Stamps++; });
    return before % days;
  }
  std::vector<StampedSheet> sheets = call.Load<StampedSheet>();
  StampedSheet* stamped = FindRow(sheets, &StampedSheet::Id, sheet.Id);
  if (!stamped) stamped = &sheets.emplace_back(sheet.Id, 0, sheet.StartedAt);
  if (stamped->Season.Ticks != 0 && stamped->Season != sheet.StartedAt) stamped->Stamps = 0;  // older records do not tell it
  stamped->Season = sheet.StartedAt;
  if (stamped->Stamps >= days) return std::nullopt;
  const std::size_t day = stamped->Stamps++;
  call.Save(sheets);
  return day;
}

UsersDawnResponse Dawn(Call& call, const UsersDawnRequest&) {
  constexpr std::int64_t month = 30 * 24 * 3600;
  CountVisit(call);
  UsersDawnResponse response;
  const std::int64_t today = call.Today();
  if (call.One<Visits>().LastBonusDay == today) return response;
  call.Change<Visits>([&](Visits& visits) { visits.LastBonusDay = today; });

  // A sheet's dates are days of the player's own calendar, and so is its season.
  const std::chrono::seconds ahead(call.Clock().UtcOffset);
  const auto date = static_cast<double>(today * 24 * 3600);
  for (LoginSheet sheet : call.Masters.Rows<LoginSheet>()) {
    TurnSeason(sheet.StartedAt, sheet.EndedAt, today * 24 * 3600);
    const bool isOn = sheet.StartedAt.ToUnixSeconds() <= date && (IsEndless(sheet) || date < sheet.EndedAt.ToUnixSeconds());
    const Engine::DateTime start = IsEndless(sheet) ? call.Time() : sheet.StartedAt - ahead;
    const Engine::DateTime end = IsEndless(sheet) ? call.Time(month) : sheet.EndedAt - ahead;
    std::vector<Reward> stamps;
    for (const LoginStamp& stamp : call.Masters.Rows<LoginStamp>())
      if (stamp.SheetId == sheet.Id) stamps.push_back({stamp.PresentType, stamp.PresentId, stamp.Amount});
    if (stamps.empty() || !isOn) continue;
    const std::optional<std::size_t> day = Stamp(call, sheet, stamps.size());
    if (!day) continue;
    PutIntoBox(call, stamps[*day], PresentReason::LoginBonus);

    using enum UsersDawnResponse::LoginBonusType;
    LoginBonusSheetViewModelData shown;
    shown.LoginBonusType = NumberOf(IsEndless(sheet) ? Normal : OpenTerm);
    shown.Digest = sheet.Digest;
    shown.Day = static_cast<std::int8_t>(*day + 1);
    shown.HasNextSheet = IsEndless(sheet);
    shown.StartedOn = start;
    shown.EndedOn = end - std::chrono::seconds(1);  // its last day
    for (const Reward& stamp : stamps)
      shown.LoginBonusStamps.push_back({static_cast<std::int8_t>(shown.LoginBonusStamps.size() + 1), stamp.Type, stamp.Id, stamp.Amount});
    response.Payload.LoginBonusSheets.push_back(std::move(shown));
  }
  return response;
}
const Answers<UsersDawnRequest> dawn(&Dawn);

}  // namespace

void CountVisit(Call& call) {
  // A transfer code that has ended is shown no more.
  if (call.One<IssuedCode>().EndsAt < call.Now && !call.Load<UserTransfer>().empty()) call.Save(std::vector<UserTransfer>());
  const std::int64_t today = call.Today();
  if (call.One<Visits>().LastDay == today) return;
  call.Change<Visits>([&](Visits& visits) {
    visits.LastDay = today;
    ++visits.Days;
  });
  CountMission(call, MissionType::CountLoginDay);
}

}  // namespace Radez::QV::Server
