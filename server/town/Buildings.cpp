// Building, enhancing, hurrying and completing, and what the town grants by it.
#include "protocol/api/Town.h"
#include "protocol/records/Account.h"
#include "protocol/records/Town.h"
#include "protocol/tables/Account.h"
#include "server/player/Missions.h"
#include "server/player/Rewards.h"
#include "server/town/Town.h"

namespace Radez::QV::Server {

using namespace Protocol;

namespace {

constexpr std::uint8_t initiallyBuilt = 2;  // a placement's DefaultType
constexpr double clockLeeway = 2;           // seconds by which a device may be ahead

bool IsIn(const UserPlacement& plot, PlacementStatus status) { return plot.Status == NumberOf(status); }
// Work of either kind keeps a carpenter busy until it is completed, even when its time is already
// up.
bool IsUnderConstruction(const UserPlacement& plot) { return IsIn(plot, PlacementStatus::Build) || IsIn(plot, PlacementStatus::Enhance); }
// Negative once the work's time is over.
double SecondsLeft(const Call& call, const UserPlacement& plot) { return plot.EndedAt.ToUnixSeconds() - static_cast<double>(call.Now); }

// While a plot is being built this is the level to come; while it is being enhanced it is still
// the old one, as FinishWork alone moves it on.
const PlacementLevel& LevelOf(const Call& call, const UserPlacement& plot) {
  return call.Masters.Get<PlacementLevel>(plot.PlacementLevelId);
}
// Levels form a chain, each naming the one before it. The search finds the level that names the
// plot's present one, and refuses at the chain's end.
const PlacementLevel& LevelAfter(const Call& call, const UserPlacement& plot) {
  const PlacementLevel* next = FindRow(call.Masters.Rows<PlacementLevel>(), &PlacementLevel::FromPlacementLevelId, plot.PlacementLevelId);
  if (!next) Refuse("TopLevel");
  return *next;
}

// What stands grants the buffs of its level, also while it is being enhanced.
void AddUpBuffs(Call& call, const std::vector<UserPlacement>& plots) {
  // Two buildings that grant 5 each of the same target and parameter end up as one row of 10.
  // TownBuff relies on this, as it returns the first row that fits.
  std::map<std::pair<std::uint16_t, std::uint16_t>, float> sums;
  for (const UserPlacement& plot : plots) {
    if (!IsIn(plot, PlacementStatus::Built) && !IsIn(plot, PlacementStatus::Enhance)) continue;
    for (const PlacementLevelBuff& buff : call.Masters.Rows<PlacementLevelBuff>())
      if (buff.PlacementLevelId == plot.PlacementLevelId) sums[{buff.Target, buff.Parameter}] += buff.Amount;
  }
  std::vector<UserTownBuff> buffs;
  for (const auto& [what, amount] : sums) buffs.push_back({what.first, what.second, amount});
  // The map yields its rows in key order, so equal sums pack to equal bytes and nothing is saved
  // without a change.
  if (Engine::PackRows(buffs) != Engine::PackRows(call.Load<UserTownBuff>())) call.Save(buffs);
}

// The look of what has stood in the town is the player's for good.
void KeepLooks(Call& call, const std::vector<UserPlacement>& plots) {
  std::vector<UserPlacementSkin> looks = call.Load<UserPlacementSkin>();
  const std::size_t known = looks.size();
  // The search includes the looks just added, so two plots with the same skin add one row.
  for (const UserPlacement& plot : plots)
    if ((IsIn(plot, PlacementStatus::Built) || IsIn(plot, PlacementStatus::Enhance)) &&
        !FindRow(looks, &UserPlacementSkin::PlacementSkinId, plot.PlacementSkinId))
      looks.push_back({NextId(looks), plot.PlacementSkinId});
  // Looks are only ever added here, so an unchanged size means that nothing is new.
  if (looks.size() != known) call.Save(looks);
}

// The plot must be an element of the list given with it, because the list is what gets saved. Rank
// and carpenters are checked before anything is charged.
void BeginWork(Call& call, std::vector<UserPlacement>& plots, UserPlacement& plot, const PlacementLevel& level, PlacementStatus work) {
  if (call.One<User>().Rank < level.RequiredUserRank) Refuse("RankTooLow");
  const Carpenter* carpenter = call.Masters.Find<Carpenter>(call.One<UserParam>().CarpenterId);
  // The plot itself is not counted yet, as its status changes further down. With an Amount of 2,
  // one running work lets another begin and two refuse it.
  if (!carpenter || std::ranges::count_if(plots, IsUnderConstruction) >= carpenter->Amount) Refuse("NoCarpenter");
  Charge(call, Reward::Money(WalletType::Gold, level.GoldCost));
  Charge(call, Reward::Money(WalletType::Mana, level.ManaCost));
  plot.Status = NumberOf(work);
  plot.StartedAt = call.Time();
  plot.EndedAt = call.Time(level.TimeCost);
  call.Save(plots);
  PickMissionAnew(call);
}

// The caller decides whether the work may end; nothing is checked here. The plot must belong to
// the given list.
void FinishWork(Call& call, std::vector<UserPlacement>& plots, UserPlacement& plot) {
  // Must be read before the row is replaced, which sets the status to Built.
  const bool isNew = IsIn(plot, PlacementStatus::Build);
  // New work already carries its level in the plot; an enhancement has yet to move to the next.
  const PlacementLevel& level = isNew ? LevelOf(call, plot) : LevelAfter(call, plot);
  // The whole row is replaced, so the start and end times fall back to their defaults and the skin
  // becomes the new level's own.
  plot = {.Id = plot.Id,
          .PlacementLevelId = level.Id,
          .PlacementSkinId = level.DefaultPlacementSkinId,
          .Status = NumberOf(PlacementStatus::Built)};
  call.Save(plots);
  // Follows the change of level and status, since both this and KeepLooks go by what now stands in
  // the list.
  AddUpBuffs(call, plots);
  KeepLooks(call, plots);
  CountMission(call, isNew ? MissionType::CountBuildPlacement : MissionType::CountEnhancePlacement);
  ReachMission(call, MissionType::MaxTargetPlacementLevel, level.Level, level.PlacementId);
}

ResponseBase BuildPlacement(Call& call, const TownBuildRequest& request) {
  std::vector<UserPlacement> plots = call.Load<UserPlacement>();
  UserPlacement& plot = Owned(plots, request.UserPlacementId);
  if (!IsIn(plot, PlacementStatus::Unused)) Refuse("PlotChanged");
  // Plots under construction count as used too, so work that has merely begun already takes up
  // room.
  const auto used = std::ranges::count_if(plots, [](const UserPlacement& each) { return !IsIn(each, PlacementStatus::Unused); });
  // The town's room is itself a buff, rounded down. Without such a buff it is 0, and no building
  // can be begun.
  if (used >= Engine::Floor<int>(TownBuff(call, TownBuffTarget::UserParameter, TownBuffParameter::MaxPlacements))) Refuse("TownFull");
  BeginWork(call, plots, plot, LevelOf(call, plot), PlacementStatus::Build);
  return {};
}
const Answers<TownBuildRequest> buildPlacement(&BuildPlacement);

ResponseBase EnhancePlacement(Call& call, const TownEnhanceRequest& request) {
  std::vector<UserPlacement> plots = call.Load<UserPlacement>();
  UserPlacement& plot = Owned(plots, request.UserPlacementId);
  if (!IsIn(plot, PlacementStatus::Built)) Refuse("PlotChanged");
  // The next level is looked up before BeginWork runs, so a building at its top is refused without
  // a charge.
  BeginWork(call, plots, plot, LevelAfter(call, plot), PlacementStatus::Enhance);
  return {};
}
const Answers<TownEnhanceRequest> enhancePlacement(&EnhancePlacement);

ResponseBase ShortenWork(Call& call, const TownShortenRequest& request) {
  std::vector<UserPlacement> plots = call.Load<UserPlacement>();
  UserPlacement& plot = Owned(plots, request.UserPlacementId);
  if (!IsUnderConstruction(plot)) Refuse("PlotChanged");
  // The price follows from the seconds that remain, so it must be worked out before FinishWork
  // clears the times.
  Charge(call, Reward::Jewels(call.Masters.Get<Placement>(LevelOf(call, plot).PlacementId).ShorteningCost(SecondsLeft(call, plot))));
  FinishWork(call, plots, plot);
  return {};
}
const Answers<TownShortenRequest> shortenWork(&ShortenWork);

ResponseBase CompleteWork(Call& call, const TownCompleteRequest& request) {
  std::vector<UserPlacement> plots = call.Load<UserPlacement>();
  UserPlacement& plot = Owned(plots, request.UserPlacementId);
  if (!IsUnderConstruction(plot)) Refuse("PlotChanged");
  // A work with 1.5 seconds left may be completed, one with 3 may not.
  if (SecondsLeft(call, plot) > clockLeeway) Refuse("StillBuilding");
  FinishWork(call, plots, plot);
  return {};
}
const Answers<TownCompleteRequest> completeWork(&CompleteWork);

ResponseBase HireCarpenter(Call& call, const CarpentersUpgradeRequest&) {
  // Carpenter rows are stepped through by consecutive ids. The price is that of the row to come,
  // whose Amount then bounds the works that can run at once.
  const Carpenter* next = call.Masters.Find<Carpenter>(call.One<UserParam>().CarpenterId + 1u);
  if (!next) Refuse("TopLevel");
  Charge(call, Reward::Jewels(next->Jewel));
  call.Change<UserParam>([&](UserParam& params) { params.CarpenterId = next->Id; });
  return {};
}
const Answers<CarpentersUpgradeRequest> hireCarpenter(&HireCarpenter);

}  // namespace

void TendPlots(Call& call) {
  std::vector<UserPlacement> plots = call.Load<UserPlacement>();
  // Compared with the packed rows at the end, so that an unchanged town is not saved again.
  const Engine::Bytes before = Engine::PackRows(plots);
  for (const PlacementLevel& level : call.Masters.Rows<PlacementLevel>()) {
    const auto isItsPlot = [&](const UserPlacement& plot) { return LevelOf(call, plot).PlacementId == level.PlacementId; };
    // Only the first level of a placement gives a plot, and only if no plot of that placement
    // exists at whatever level. An enhanced building therefore does not bring a second, empty
    // plot.
    if (level.FromPlacementLevelId != 0 || std::ranges::any_of(plots, isItsPlot)) continue;
    const bool stands = call.Masters.Get<Placement>(level.PlacementId).DefaultType == initiallyBuilt;
    plots.push_back({.Id = NextId(plots),
                     .PlacementLevelId = level.Id,
                     .PlacementSkinId = level.DefaultPlacementSkinId,
                     .Status = NumberOf(stands ? PlacementStatus::Built : PlacementStatus::Unused)});
  }
  // A clock that was set back makes work begin anew, not last until it has caught up.
  for (UserPlacement& plot : plots) {
    // How far the start lies ahead of the clock. With a start of 1000, an end of 1600 and a clock
    // at 700 it is 300: the work now runs from 700 to 1300, its full 600 seconds.
    const auto early = static_cast<std::int64_t>(plot.StartedAt.ToUnixSeconds()) - call.Now;
    if (!IsUnderConstruction(plot) || early <= 0) continue;
    plot.EndedAt = plot.EndedAt - std::chrono::seconds(early);
    plot.StartedAt = call.Time();
  }
  if (Engine::PackRows(plots) != before) call.Save(plots);
  // Done even when no plot changed, so that the stored buffs follow the amounts in the tables.
  if (!plots.empty()) AddUpBuffs(call, plots);
  KeepLooks(call, plots);
}

bool GrantPlacement(Call& call, std::uint32_t placementId) {
  // Adds the plots that are lacking first, so a search without result means that the tables offer
  // no such placement.
  TendPlots(call);
  std::vector<UserPlacement> plots = call.Load<UserPlacement>();
  const auto plot = std::ranges::find(plots, placementId, [&](const UserPlacement& each) { return LevelOf(call, each).PlacementId; });
  if (plot == plots.end()) return false;
  // A plot already in use is left as it is, and the present still counts as given.
  if (!IsIn(*plot, PlacementStatus::Unused)) return true;
  plot->Status = NumberOf(PlacementStatus::Build);
  // Start and end are both now, so CompleteWork accepts it at once. Neither rank, price nor room
  // is checked, but until it is completed the plot counts among the works under construction.
  plot->StartedAt = plot->EndedAt = call.Time();
  call.Save(plots);
  return true;
}

// Reads the stored rows, so a change to the plots shows here once AddUpBuffs has saved its sums.
float TownBuff(const Call& call, TownBuffTarget target, TownBuffParameter parameter) {
  for (const UserTownBuff& buff : call.Load<UserTownBuff>())
    if (buff.Target == NumberOf(target) && buff.Parameter == NumberOf(parameter)) return buff.Amount;
  return 0;
}

}  // namespace Radez::QV::Server
