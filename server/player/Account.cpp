// Making an account, coming back to it, taking it to another device, and the first visit of a day.
#include "protocol/api/Account.h"

#include "engine/data/Crypto.h"
#include "engine/data/Text.h"
#include "protocol/api/Syncs.h"
#include "protocol/api/Town.h"
#include "protocol/records/Account.h"
#include "protocol/tables/Account.h"
#include "server/Records.h"
#include "server/friends/Friends.h"
#include "server/gachas/Gachas.h"
#include "server/parties/Parties.h"
#include "server/player/Heroes.h"
#include "server/player/Missions.h"
#include "server/player/Rewards.h"
#include "server/player/Visits.h"
#include "server/quests/Progress.h"
#include "server/rooms/RoomBroker.h"
#include "server/town/Town.h"

namespace Radez::QV::Server {

using namespace Protocol;

namespace {

// Who writes one down for a bad day has it for a season.
constexpr std::int64_t codeLifetime = 90 * 24 * 3600;

std::string NewTransferCode() {
  // Without letters that are read for one another.
  constexpr std::string_view letters = "23456789abcdefghijkmnpqrstuvwxyz";
  std::string code;
  for (const std::byte byte : Engine::RandomBytes(TransferCodeLength)) code += letters[std::to_integer<std::size_t>(byte) % letters.size()];
  return code;
}

// The pad as it is masked on its way, and as the device keeps it.
UsersCreateResponse KeyOf(std::span<const std::byte> pad) {
  UsersCreateResponse response;
  response.Payload.Key = PackUserKey(pad);
  return response;
}

UsersCreateResponse Create(Call& call, const UsersCreateRequest& request) {
  CheckName(request.Name);
  if (!call.Address.empty() && !call.database.Strangers().NewAccounts.Grants(call.Address, call.Now)) Refuse("TooManyAccounts");
  const Engine::Bytes pad = Engine::RandomBytes(SecureSessionPad::Size);
  call.Account = call.database.AddAccount(pad);
  // What everybody begins with is part of the content.
  for (const auto& [name, file] : call.Masters.Files())
    if (const TableInfo* table = FindTable(name); table && table->Set == DataSet::Player)
      call.database.Save(call.Account, name, OpenTable(file.Body, DataSet::Player));
  call.Change<User>([&](User& user) {
    user.AccountId = call.Account;
    user.Rank = std::max<std::uint16_t>(user.Rank, 1);
    user.CreatedAt = user.LastAccessedAt = call.Time();
  });
  call.Change<UserProfile>([&](UserProfile& profile) {
    profile.Name = request.Name;
    profile.UpdatedAt = call.Time();
  });
  call.Change<UserParam>(
      [&](UserParam& params) { params.StaminaRecoveredAt = params.LastGameLoginedAt = params.LastRealLoginedAt = call.Time(); });
  call.Change<Visits>([&](Visits& visits) { visits.LastBonusDay = call.Today(); });
  CountVisit(call);
  ReachMission(call, MissionType::MaxUserRank, call.One<User>().Rank);
  BringFirstDraw(call, request.GachaToken);
  NoteHeroes(call);
  RefreshPlaces(call);
  TendPlots(call);
  LetNewestFight(call);
  WelcomeNewcomer(call);
  return KeyOf(pad);
}
const Answers<UsersCreateRequest> create(&Create);

ResponseBase Login(Call& call, const UsersLoginRequest&) {
  CountVisit(call);
  // A code that has brought the account here has served.
  if (call.Load<UserTransfer>().empty()) call.database.ForgetTransferCode(call.Account);
  call.Change<User>([&](User& user) { user.LastAccessedAt = call.Time(); });
  call.Change<UserParam>([&](UserParam& params) {
    params.LastGameLoginedAt = params.LastRealLoginedAt = call.Time();
    // A clock that was ahead must not stop the recovery until it has caught up.
    if (params.StaminaRecoveredAt.ToUnixSeconds() > static_cast<double>(call.Now)) params.StaminaRecoveredAt = call.Time();
  });
  NoteHeroes(call);  // the content may have grown meanwhile
  RecountBox(call);
  TakeBackDoubles(call);
  return {};
}
const Answers<UsersLoginRequest> login(&Login);

TownInitResponse TownInit(Call& call, const TownInitRequest&) {
  TendPlots(call);
  TendZadezede(call);
  TownInitResponse response;
  const std::vector<Visits> visits = call.Load<Visits>();
  response.Payload.MiniBanners.push_back({.DestinationUrl = "popup?category=Mission&label=GeneralMission&tab=Event",
                                          .StartedAt = call.Time(-24 * 3600),
                                          .EndedAt = call.Time(24 * 3600),
                                          .ImageUrl = "/announces/2/banner.png"});
  response.Payload.NewDay = visits.empty() || visits.front().LastBonusDay != call.Today();
  return response;
}
const Answers<TownInitRequest> townInit(&TownInit);

// What the account was played on last.
struct Device {
  static constexpr std::string_view ShortName = "device";
  FIELDS(Device, (std::string, AdvertisingId), (std::string, PushToken), (std::string, Name), (std::string, System))
};

ResponseBase UpdateDevice(Call& call, const DevicesUpdateRequest& request) {
  call.Save(std::vector{Device{request.Aid, request.Pid, request.Name, request.Version}});
  return {};
}
const Answers<DevicesUpdateRequest> updateDevice(&UpdateDevice);

ResponseBase ValidateName(Call&, const ValidationsUserNameRequest& request) {
  CheckName(request.UserName);
  return {};
}
const Answers<ValidationsUserNameRequest> validateName(&ValidateName);

ResponseBase CreateTransfer(Call& call, const TransfersCreateRequest&) {
  const std::string code = NewTransferCode();
  call.database.SetTransferCode(call.Account, code);
  call.Save(std::vector{IssuedCode{call.Now + codeLifetime}});
  call.Change<UserTransfer>([&](UserTransfer& transfer) { transfer = {.Code = code, .CreatedAt = call.Time()}; });
  return {};
}
const Answers<TransfersCreateRequest> createTransfer(&CreateTransfer);

TransfersUpdateResponse Transfer(Call& call, const TransfersUpdateRequest& request) {
  // Codes are short, so nobody may guess at them for long. Whoever does locks out himself, not the owner.
  Allowance& wrongCodes = call.database.Strangers().WrongTransferCodes;
  if (wrongCodes.IsSpent(call.Address, call.Now)) Refuse("TooManyGuesses");
  const auto account = call.database.FindAccountByCode(request.Code);
  if (!account || account->Id != request.AccountId || call.As(account->Id).One<IssuedCode>().EndsAt < call.Now) {
    wrongCodes.Count(call.Address);
    Refuse("Transfer");
  }
  call.Account = account->Id;
  // The old device's key serves no longer. The code does, until the first login: the new device may die before it has kept its key.
  call.Save(std::vector<UserTransfer>());
  std::vector<FormerKey> former = call.Load<FormerKey>();
  if (former.size() >= FormerKey::MostKept) former.erase(former.begin());
  former.push_back({account->Pad});
  call.Save(former);
  const Engine::Bytes pad = Engine::RandomBytes(SecureSessionPad::Size);
  call.database.SetPad(account->Id, pad);
  if (call.Broker) call.Broker->Dismiss(account->Id);
  call.Change<User>([&](User& user) { user.LastAccessedAt = call.Time(); });
  return KeyOf(pad);
}
const Answers<TransfersUpdateRequest> transfer(&Transfer);

// The envelope brings all that is asked for.
template <class Request>
ResponseBase Nothing(Call&, const Request&) {
  return {};
}
const Answers<SyncsAllRequest> syncAll(&Nothing<SyncsAllRequest>);
const Answers<SyncsMasterRequest> syncMaster(&Nothing<SyncsMasterRequest>);
const Answers<SyncsAssetBundleKeyRequest> syncKey(&Nothing<SyncsAssetBundleKeyRequest>);
const Answers<HomeInitRequest> homeInit(&Nothing<HomeInitRequest>);

}  // namespace
}  // namespace Radez::QV::Server
