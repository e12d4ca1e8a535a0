#include "server/GameServer.h"

#include "engine/data/Crypto.h"
#include "engine/data/Localization.h"
#include "engine/data/Log.h"
#include "engine/data/Text.h"
#include "engine/data/WallClock.h"
#include "protocol/Version.h"
#include "protocol/api/Account.h"
#include "server/Records.h"
#include "server/player/Rewards.h"

namespace Radez::QV::Server {

using Engine::HttpRequest;
using Engine::HttpResponse;
using Protocol::ErrorAction;

namespace {

// How far a request's time may lie from the server's.
constexpr std::int64_t tolerance = 5 * 60;

std::unordered_map<std::string_view, EndpointInfo>& Endpoints() {
  static auto* endpoints = new std::unordered_map<std::string_view, EndpointInfo>();
  return *endpoints;
}

std::string Header(const HttpRequest& request, std::string_view name) { return Engine::FindHeader(request.Headers, name).value_or(""); }

// Its message is a term until it is told.
Protocol::ErrorData ErrorOf(const std::string& reason, ErrorAction action = ErrorAction::Popup, std::string_view code = "") {
  return {.Code = std::string(code), .Action = action, .Message = "Refusals/" + reason};
}

// Seconds; nothing where no zone has such an offset.
std::optional<std::int32_t> UtcOffsetOf(const HttpRequest& request) {
  constexpr std::int32_t farthest = 14 * 3600;
  const auto offset = Engine::Parse<std::int32_t>(Header(request, "UtcOffset"));
  return offset && std::abs(std::int64_t{*offset}) <= farthest ? offset : std::nullopt;
}

// The title asks the player whether he wants to begin anew; from elsewhere he is led there.
ErrorAction WithoutAccount(std::string_view path) {
  return path == Protocol::UsersLoginRequest::Path ? Protocol::NoErrorAction : ErrorAction::Title;
}

Protocol::SecureSessionPad PadOf(Engine::Bytes masked) {
  return Protocol::SecureSessionPad(std::span<std::byte, Protocol::SecureSessionPad::Size>(masked));
}

// Signed with a key that the account had before it was taken to another device.
bool IsOfFormerDevice(const Call& call, const Protocol::FormFields& form, std::int64_t time, const std::string& signature) {
  return std::ranges::any_of(call.Load<FormerKey>(), [&](const FormerKey& key) {
    return Engine::SameBytes(Engine::AsBytes(signature), Engine::AsBytes(Protocol::Sign(form, time, PadOf(key.Pad))));
  });
}

}  // namespace

void Refuse(const std::string& reason, ErrorAction action) { throw Refusal{ErrorOf(reason, action)}; }

void AddEndpoint(std::string_view path, EndpointInfo endpoint) { Endpoints().emplace(path, std::move(endpoint)); }

const EndpointInfo* FindEndpoint(std::string_view path) {
  const auto found = Endpoints().find(path);
  return found == Endpoints().end() ? nullptr : &found->second;
}

GameServer::GameServer(const Settings& settings) : GameServer(settings, DailyCopy::Open(settings.Database)) {}

GameServer::GameServer(const Settings& settings, DailyCopy::Opened records)
    : database(std::move(records.Records)),
      content(settings.Content),
      luck(settings.Seed ? *settings.Seed : std::random_device()()),
      broker(settings.Broker),
      recordsFile(settings.Database) {
  for (const std::string_view language : Engine::Localization::Languages)
    masters.emplace(language, language).first->second.Load(settings.Content);
  assetBundleKey = content.AssetBundleKey();
  if (!records.AreOfTheCopy) return;
  constexpr std::uint32_t lostRecords = 2;  // of the table's apologies
  for (const std::uint64_t account : database.AllAccounts())
    AsPlayer(account, [](Call& call) { PutIntoBox(call, Reward::Jewels(100), PresentReason::Apology, lostRecords); });
}

// Records that somebody plays with are worth a copy.
void GameServer::CopyDaily() {
  const auto now = std::chrono::steady_clock::now();
  if (now < nextCopy) return;
  nextCopy = now + std::chrono::hours(1);
  copying = std::jthread([records = recordsFile] {
    if (DailyCopy::IsDue(records)) DailyCopy::Make(records);
  });
}

std::int64_t GameServer::Now() const { return static_cast<std::int64_t>(Engine::WallClock::Now().ToUnixSeconds()); }

void GameServer::AsPlayer(std::uint64_t account, const std::function<void(Call&)>& work) {
  const std::lock_guard lock(mutex);
  Masters().TurnTo(Now());
  Call call(database, Masters(), Now(), luck);
  call.Account = account;
  Database::Transaction transaction(database);
  work(call);
  transaction.Commit();
}

std::string_view GameServer::LanguageOf(std::string_view acceptLanguage) {
  return Engine::Localization::Spoken(acceptLanguage.substr(0, 2));
}

HttpResponse GameServer::Answer(const HttpRequest& request, const std::string& address) {
  // Everything before the path names this server.
  const auto scheme = request.Url.find("://");
  const auto start = request.Url.find('/', scheme == std::string::npos ? 0 : scheme + 3);
  const std::string_view target = start == std::string::npos ? "/" : std::string_view(request.Url).substr(start);
  const std::string_view path = target.substr(0, target.find('?'));
  const std::string_view query = path.size() < target.size() ? target.substr(path.size() + 1) : "";
  if (Header(request, "Accept") != "application/msgpack") {
    if (request.Method != "GET") return {.Status = 405, .Headers = {}, .Body = {}, .Error = ""};
    return content.Answer(path, LanguageOf(Header(request, "Accept-Language")));
  }

  ++calls;
  if (faults.empty()) return AnswerCall(request, address, path, query);
  const Fault fault = faults.front();
  faults.erase(faults.begin());
  if (fault.DoesTheWork) AnswerCall(request, address, path, query);
  return {.Status = fault.Status, .Headers = {}, .Body = {}, .Error = fault.Error};
}

HttpResponse GameServer::AnswerCall(const HttpRequest& request, const std::string& address, std::string_view path, std::string_view query) {
  const Engine::Stopwatch stopwatch;
  const std::string_view language = LanguageOf(Header(request, "Accept-Language"));
  const auto refuse = [&](Protocol::ErrorData error) {
    error.Message = masters.at(language).Text(error.Message);
    Protocol::ResponseBase response;
    response.Meta.emplace().Now = Now();
    response.Error = std::move(error);
    return Engine::Pack(response);
  };
  HttpResponse answer{.Status = 200, .Headers = {}, .Body = {}, .Error = ""};
  std::chrono::seconds age{0};
  try {
    const EndpointInfo* endpoint = FindEndpoint(path);
    if (!endpoint) {
      answer.Status = 404;
      Refuse("BadCall");
    }
    const bool isPost = request.Method == "POST";
    if (isPost != (endpoint->Method == Protocol::Verb::Post)) Refuse("Verb");
    const Protocol::FormFields form = Engine::FormDecode(isPost ? Engine::AsText(request.Body) : query);
    if (form.size() > Limits::FieldsOfAForm) Refuse("BadCall");
    // Calls wait for one another from there on, so what can be read before is read here.
    const std::string masterVersions = Header(request, "MasterVersions"), recordVersions = Header(request, "UserDataVersions");
    Reply reply =
        Protocol::IsOutdated(Header(request, "ClientVersion"))
            ? AskToUpdate(language)
            : Work({path, *endpoint, request, form, language, ReadVersions(masterVersions), ReadVersions(recordVersions)}, address);
    answer.Body = std::move(reply.Body);
    age = reply.Age;
  } catch (const Refusal& refusal) { answer.Body = refuse(refusal.Error); } catch (const DiskFull& error) {
    Engine::Log::Warn("{} failed: {}", path, error.what());
    // On a shared server it is not the player's own.
    answer.Body = refuse(ErrorOf(address.empty() ? "DiskFull" : "ServerFull", ErrorAction::Busy));
  } catch (const std::exception& error) {
    Engine::Log::Error("{} failed: {}", path, error.what());
    answer.Status = 500;
    answer.Body = refuse(ErrorOf("Failed"));
  }
  // The device sets its clock to the answer's time plus this.
  const Engine::Seconds runtime = stopwatch.Elapsed() + age;
  answer.Headers = {{"Content-Type", "application/msgpack"}, {"X-Runtime", Engine::Format("{0:F6}", runtime.count())}};
  return answer;
}

// A game of that age would misread anything more.
GameServer::Reply GameServer::AskToUpdate(std::string_view language) const {
  Protocol::ResponseBase response;
  response.Meta = Protocol::MetaData{
      .Now = Now(), .NewAssetBundleKey = "", .ClearAssetBundle = false, .ForceUpdate = masters.at(language).Text("Refusals/Outdated")};
  return {Engine::Pack(response)};
}

GameServer::Reply GameServer::Work(const Received& received, const std::string& address) {
  const std::lock_guard lock(mutex);
  masters.at(received.Language).TurnTo(Now());
  Call call(database, masters.at(received.Language), Now(), luck);
  call.Broker = broker;
  call.Address = address;
  call.UtcOffset = UtcOffsetOf(received.Request);
  const std::optional<Protocol::SecureSessionPad> pad = FindCaller(call, received);
  call.Pad = pad ? &*pad : &Protocol::ApplicationPad();
  CheckSignature(call, received);
  if (call.Account != 0) CopyDaily();
  const TryName name = NameOf(call, received);
  if (auto earlier = FindEarlierReply(call, name)) return std::move(*earlier);
  return AnswerAnew(call, received, name);
}

// The account in the head alone proves nothing: the signature must be made with its key, which this gives.
std::optional<Protocol::SecureSessionPad> GameServer::FindCaller(Call& call, const Received& received) const {
  if (received.Endpoint.Key != Protocol::KeyOwner::Player) return std::nullopt;
  const auto account = database.FindAccount(Engine::Parse<std::uint64_t>(Header(received.Request, "AccountId")).value_or(0));
  if (!account) throw Refusal{ErrorOf("Account", WithoutAccount(received.Path), Protocol::UnknownAccount)};
  call.Account = account->Id;
  return PadOf(account->Pad);
}

void GameServer::CheckSignature(const Call& call, const Received& received) {
  const auto time = Engine::Parse<std::int64_t>(Header(received.Request, "TT"));
  const std::string signature = Header(received.Request, "ST");
  if (!time || std::abs(*time - call.Now) > tolerance) throw Refusal{ErrorOf("Time", ErrorAction::Title, Protocol::WrongClock)};
  const std::string expected = AsBadCall([&] { return Protocol::Sign(received.Form, *time, *call.Pad); });
  if (!Engine::SameBytes(Engine::AsBytes(signature), Engine::AsBytes(expected))) {
    if (call.Account != 0 && IsOfFormerDevice(call, received.Form, *time, signature))
      throw Refusal{ErrorOf("Moved", WithoutAccount(received.Path), Protocol::MovedAccount)};
    Refuse("Signature", ErrorAction::Title);
  }
  const std::string callSignature = Header(received.Request, "CallSignature");
  if (!callSignature.empty()) {
    // It covers what the device tells of its zone, by which the player has his days.
    const std::string zone = Header(received.Request, "UtcOffset");
    const std::string callKey = Header(received.Request, "Idempotency-Key") + (zone.empty() ? "" : '/' + zone);
    const std::string bound = Protocol::SignCall(signature, received.Path, callKey, *time, *call.Pad);
    if (!Engine::SameBytes(Engine::AsBytes(callSignature), Engine::AsBytes(bound))) Refuse("Signature", ErrorAction::Title);
  }
  // All games sign with the application's key, so equal signatures of theirs mean nothing.
  if (call.Account != 0 && IsReplay(received.Path, signature, callSignature, *time)) Refuse("Repeated", ErrorAction::Busy);
}

// A player's calls run one after the other, so only his last one can be tried again. A transfer names its player by what it brings, not by
// its signature; when it is tried again it gets the same key, not another one.
GameServer::TryName GameServer::NameOf(const Call& call, const Received& received) {
  TryName name{.Token = Engine::FindHeader(received.Form, "token").value_or(""), .Caller = call.Account, .Call = ""};
  std::string proof;
  if (received.Path == Protocol::TransfersUpdateRequest::Path) {
    const auto transfer = AsBadCall([&] { return Protocol::ReadForm<Protocol::TransfersUpdateRequest>(received.Form); });
    name.Caller = transfer.AccountId;
    proof = ' ' + Engine::Hex(Engine::Sha256(Engine::AsBytes(transfer.Code)));
  }
  const std::string id = Header(received.Request, "Idempotency-Key");
  if (name.Caller != 0 && !id.empty()) name.Call = std::string(received.Path) + ' ' + id + proof;
  return name;
}

// A retry must not pay or start twice.
std::optional<GameServer::Reply> GameServer::FindEarlierReply(const Call& call, const TryName& name) const {
  std::optional<Engine::Bytes> earlier;
  if (!name.Token.empty()) earlier = database.FindAnswer(call.Account, name.Token);
  if (!earlier && !name.Call.empty()) earlier = database.FindLastAnswer(name.Caller, name.Call);
  if (!earlier) return std::nullopt;
  const std::int64_t givenAt = Engine::Unpack<Protocol::ResponseBase>(*earlier).Meta->Now;
  return Reply{std::move(*earlier), std::chrono::seconds(call.Now - givenAt)};
}

GameServer::Reply GameServer::AnswerAnew(Call& call, const Received& received, const TryName& name) {
  Database::Transaction transaction(database);
  Engine::Bytes answer =
      received.Endpoint.Answer(call, received.Form, [&](Protocol::ResponseBase& response) { Envelop(call, received, response); });
  if (call.Account != 0) call.KeepClock();
  if (!name.Token.empty()) database.KeepAnswer(call.Account, name.Token, answer);
  if (!name.Call.empty()) database.KeepLastAnswer(name.Caller, name.Call, answer);
  transaction.Commit();
  return {std::move(answer)};
}

// A signature covers a call's fields and its second, so honest calls may share one. The game therefore binds each to its call, and none
// that it has bound serves for another. Of a client that does not, equal ones are honest when they come one upon the other; what was
// overheard later must not fetch the code that hands the account over.
bool GameServer::IsReplay(std::string_view path, const std::string& signature, const std::string& callSignature, std::int64_t signedAt) {
  constexpr std::int64_t together = 2;
  const std::int64_t now = Now();
  signatures.erase(signatures.begin(), signatures.lower_bound({now - tolerance, ""}));
  const bool isBound = !callSignature.empty();
  const auto [seen, isNew] = signatures.emplace(std::pair(signedAt, signature), Seen{now, isBound});
  if (!isBound && seen->second.IsBound) return true;
  seen->second.IsBound |= isBound;
  if (path != Protocol::TransfersCreateRequest::Path) return false;
  return isBound ? !signatures.emplace(std::pair(signedAt, callSignature), Seen{now, true}).second
                 : !isNew && now - seen->second.CameAt > together;
}

// "gl=1a,h=3"
GameServer::Versions GameServer::ReadVersions(std::string_view header) {
  Versions versions;
  while (!header.empty()) {
    const std::string_view pair = header.substr(0, header.find(','));
    if (const auto equals = pair.find('='); equals != pair.npos) versions.emplace(pair.substr(0, equals), pair.substr(equals + 1));
    header.remove_prefix(std::min(pair.size() + 1, header.size()));
  }
  return versions;
}

void GameServer::Envelop(const Call& call, const Received& received, Protocol::ResponseBase& response) const {
  Protocol::MetaData& meta = response.Meta.emplace();
  meta.Now = call.Now;
  if (Header(received.Request, "AssetBundleKey") != assetBundleKey) meta.NewAssetBundleKey = assetBundleKey;

  // Each account counts its versions by itself: those of the account that the device had until now say nothing about this one's tables.
  const bool isSameAccount = Header(received.Request, "AccountId") == std::to_string(call.Account);
  const auto holds = [](const Versions& held, std::string_view name, std::string_view version) {
    const auto found = held.find(name);
    return found != held.end() && found->second == version;
  };
  const auto recordVersions = database.Versions(call.Account);
  for (const std::string_view name : Protocol::SynchronisedTables()) {
    const Protocol::TableInfo& table = *Protocol::FindTable(name);
    if (table.Set == Protocol::DataSet::Master) {
      const auto file = call.Masters.Files().find(name);
      if (file != call.Masters.Files().end() && !holds(received.Masters, name, file->second.Version))
        response.Masters.push_back({std::string(name), file->second.Version, file->second.Body});
    } else if (call.Account != 0) {
      const auto found = recordVersions.find(name);
      const std::string version = VersionText(found == recordVersions.end() ? 0 : found->second);
      if (isSameAccount && holds(received.Records, name, version)) continue;
      const Engine::Bytes rows = database.Load(call.Account, name).Rows;
      response.UserData.push_back({std::string(name), version,
                                   rows.empty() ? Protocol::PackEmptyTable(table) : Protocol::SealTable(rows, Protocol::DataSet::Player)});
    }
  }
}

}  // namespace Radez::QV::Server
