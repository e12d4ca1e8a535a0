#include "game/net/ApiRequest.h"

#include "engine/core/ErrorHook.h"
#include "engine/core/Single.h"
#include "engine/data/Localization.h"
#include "engine/data/Log.h"
#include "engine/data/Text.h"
#include "engine/data/WallClock.h"
#include "engine/maths/Random.h"
#include "engine/maths/Rounding.h"
#include "engine/net/Http.h"
#include "game/app/boot/AppInfo.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/data/account/Users.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/PrefsKeys.h"
#include "game/foundation/time/Times.h"
#include "game/net/ApiQueue.h"
#include "game/net/ErrorPrompts.h"
#include "game/net/Hosts.h"
#include "game/net/Keychain.h"
#include "game/net/QVResponseException.h"
#include "game/net/Syncables.h"
#include "protocol/TableFile.h"

namespace Radez::QV::Networking {
namespace {

using Detail::ApiCall;
using Detail::ResponsePtr;
using Engine::HttpRequest;
using Engine::HttpResponse;
using Engine::Localize;
using Exceptions::QVResponseException;
using Protocol::ErrorAction;
using Serialization::PlayerPrefsSerializer;
using TimeManagements::Times;

// Where requests stay that may not end, and with them all that wait behind them.
struct Halt {
  Subject<ResponsePtr> subject;
};

// --- What is sent ---

std::string AccountId() {
  const auto user = Models::Users::My();
  const std::optional<std::uint64_t> account = user ? user->AccountId : Security::Keychain::AccountId();
  return account ? std::to_string(*account) : "";
}

// All tries of a call bear one key: by that the server knows what it has done already, when only its answer was lost.
struct KeyedCall : ApiCall {
  std::string IdempotencyKey = Engine::Random::Guid();
  bool MayHaveArrived = false;  // one of its tries
  int Knocks = 0;               // at a server that was not there
};

// Made anew for each try, since the signature holds for its moment only.
HttpRequest MakeRequest(const KeyedCall& call) {
  const auto now = Engine::RoundEven<std::int64_t>(Times::ToUnixTime(Times::UtcNow()));
  const Protocol::SecureSessionPad& pad = Security::Keychain::Of(call.Key);
  const std::string signature = Protocol::Sign(call.Fields, now, pad);
  const std::string callKey = call.Method == Protocol::Verb::Get ? "" : call.IdempotencyKey;
  // The server reckons the player's days by it.
  const auto zone = std::chrono::duration_cast<std::chrono::seconds>(Engine::WallClock::ZoneOffset(Times::UtcNow()));
  const std::string utcOffset = std::to_string(zone.count());
  HttpRequest request{.Url = Hosts::Get().Api + std::string(call.Path),
                      .Headers = {{"Accept", "application/msgpack"},
                                  {"ClientVersion", AppInfo::Version()},
                                  {"Platform", std::string(AppInfo::Platform)},
                                  {"AssetBundleKey", PlayerPrefsSerializer::GetString(Serialization::PrefsKeys::AssetBundleKey)},
                                  {"MasterVersions", PlayerPrefsSerializer::GetString(Models::SyncableVersions::MasterKey)},
                                  {"UserDataVersions", PlayerPrefsSerializer::GetString(Models::SyncableVersions::UserKey)},
                                  {"AccountId", AccountId()},
                                  {"TT", std::to_string(now)},
                                  {"ST", signature},
                                  {"UtcOffset", utcOffset},
                                  {"CallSignature", Protocol::SignCall(signature, call.Path, callKey + '/' + utcOffset, now, pad)}},
                      .TimeoutSeconds = call.Option.Timeout};
  const std::string form = Engine::FormEncode(call.Fields);
  if (call.Method == Protocol::Verb::Get) {
    request.Url += "?" + form;
  } else {
    request.Method = "POST";
    request.Headers.emplace_back("Idempotency-Key", callKey);
    const auto body = Engine::AsBytes(form);
    request.Body.assign(body.begin(), body.end());
  }
  return request;
}

// --- What comes back ---

[[noreturn]] void Fail(std::string_view title, Protocol::ErrorData error) { throw QVResponseException(Localize(title), std::move(error)); }
[[noreturn]] void FailBusy(std::string_view title, std::string_view message = "Messages/Busy") {
  Fail(title, {.Action = ErrorAction::Busy, .Message = Localize(message)});
}

Protocol::ErrorData ErrorOf(const Protocol::MaintenanceData& maintenance) {
  constexpr std::string_view pattern = "yyyy-MM-dd HH:mm";
  const std::string end = maintenance.IsTBD() ? Localize("Words/TBD") : Engine::FormatDate(pattern, maintenance.To);
  return {.Action = ErrorAction::Title,
          .Message = Localize("Messages/MaintenanceDescription", maintenance.Message, Engine::FormatDate(pattern, maintenance.From), end)};
}

// The server has nothing to say to a game of this age but that it is too old.
bool IsForcedToUpdate(const Protocol::ResponseBase& response) { return response.Meta && !response.Meta->ForceUpdate.empty(); }

// What stands around every answer, where the rest of it has a form that this game does not know yet.
ResponsePtr ReadEnvelope(const HttpResponse& answer) {
  try {
    const auto envelope = std::make_shared<Protocol::ResponseBase>(Engine::Unpack<Protocol::ResponseBase>(answer.Body));
    return IsForcedToUpdate(*envelope) ? envelope : nullptr;
  } catch (const Engine::FormatError&) { return nullptr; }
}

ResponsePtr Read(const ApiCall& call, const HttpResponse& answer) {
  const bool isTrouble = !answer.Error.empty() || (answer.Status >= 400 && answer.Status < 600);
  if (answer.Body.empty()) FailBusy("Messages/ResponseError");
  try {
    return call.Read(answer.Body);
  } catch (const Engine::FormatError&) {
    if (ResponsePtr envelope = ReadEnvelope(answer)) return envelope;
    // The page of a proxy, or half an answer.
    if (isTrouble) FailBusy("Messages/ResponseError");
    throw;
  }
}

void SetClock(const Protocol::MetaData& meta, const HttpResponse& answer) {
  if (meta.Now <= 0) return;
  // How long the server has worked since it looked at its clock.
  const auto runtime = Engine::Parse<float>(Engine::FindHeader(answer.Headers, "X-Runtime").value_or(""));
  Times::SetServerUnixTime(static_cast<double>(meta.Now) + Engine::RoundEven<std::int32_t>(runtime.value_or(0)));
}

// A response that is good, or the error that the player is to see.
ResponsePtr Judge(const ApiCall& call, const HttpResponse& answer) {
  if (answer.Error == HttpResponse::Timeout) FailBusy("Words/Timeout");
  const ResponsePtr response = Read(call, answer);
  response->HttpResponseCode = answer.Status;
  if (response->Error) {
    if (response->Meta) SetClock(*response->Meta, answer);  // the refusal may be about this very clock
    Fail("Messages/ApplicationError", *response->Error);
  }
  if (answer.Status == 500) FailBusy("Messages/ServerError");
  if (const auto& maintenance = response->Maintenance; maintenance && Times::IsBetween(maintenance->From, maintenance->To))
    Fail("Words/Maintenance", ErrorOf(*maintenance));
  if (!response->Meta) throw Engine::FormatError("meta", "an answer without it");
  if (IsForcedToUpdate(*response)) return response;
  try {
    call.Finish(*response, call.Key);
  } catch (const Engine::FileError&) { throw; } catch (const Engine::DataError& error) {
    Engine::Log::Warn("The answer to {} cannot be used: {}", call.Path, error.what());
    Fail("Messages/ResponseError", {.Action = ErrorAction::Popup, .Message = Localize("Messages/Busy")});
  }
  return response;
}

// --- The road of a request ---

Observable<HttpResponse> Exchange(const std::shared_ptr<KeyedCall>& call) {
  try {
    if (!Engine::Http::HasWayTo(Hosts::Get().Api)) FailBusy("Messages/NetworkError", "Messages/NetworkError_Message");
    return Engine::Http::Send(MakeRequest(*call)).SelectMany([call](const HttpResponse& answer) {
      call->MayHaveArrived |= !answer.IsUnsent;
      // A server that was started with the game may be a moment behind it, and one that is started anew is soon back.
      constexpr int mostKnocks = 5;
      const bool isAway = answer.IsUnsent && answer.Error != HttpResponse::Timeout && !call->Option.DisableErrorAction;
      if (!isAway || ++call->Knocks > mostKnocks) return Engine::Return(answer);
      return Engine::Timer(1s).SelectMany([call](auto&&...) { return Exchange(call); });
    });
  } catch (...) {
    // Who has just subscribed hears of it a frame later, as of everything else.
    return Engine::Timer(0s).SelectMany([error = std::current_exception()] { return Engine::Throw<HttpResponse>(error); });
  }
}

// Hands the response on when its assets can be used; never, when the app itself is too old.
Observable<ResponsePtr> TakeOver(const ResponsePtr& response, const HttpResponse& answer) {
  const Protocol::MetaData& meta = *response->Meta;
  SetClock(meta, answer);
  Observable<ResponsePtr> ready = Engine::Return(response);
  if (IsForcedToUpdate(*response)) {
    ErrorPrompts::Get().OpenForceUpdatePopup(meta.ForceUpdate);
    ready = Engine::Single<Halt>().subject;
  } else if (!meta.NewAssetBundleKey.empty()) {
    ready = AssetManagements::AssetBundleManager::Instance().RegisterAssetBundleKey(meta.NewAssetBundleKey).First().Select([response] {
      return response;
    });
  }
  WriteSyncables(Models::SyncableVersions::MasterKey, std::exchange(response->Masters, {}));
  WriteSyncables(Models::SyncableVersions::UserKey, std::exchange(response->UserData, {}));
  return ready;
}

Observable<ResponsePtr> Try(const std::shared_ptr<KeyedCall>& call, bool hasSetClock = false) {
  return Exchange(call)
      .SelectMany([call](const HttpResponse& answer) { return TakeOver(Judge(*call, answer), answer); })
      .Catch<QVResponseException>([call, hasSetClock](const QVResponseException& error) {
        if (error.Error.Code == Protocol::WrongClock && !hasSetClock) return Try(call, true);
        QVResponseException last = error;
        last.MayHaveArrived = call->MayHaveArrived;
        const auto failure = Engine::Throw<ResponsePtr>(last);
        if (call->Option.DisableErrorAction) {
          if (error.Error.Action != ErrorAction::Busy || --call->Option.QuietTries <= 0) return failure;
          return Engine::Timer(1s).SelectMany([call](auto&&...) { return Try(call); });
        }
        return ErrorPrompts::Get()
            .OpenErrorPopup(error.what(), error.Error)
            .First()
            .DelayFrames(1)
            .SelectMany([call, failure](bool isToTryAgain) { return isToTryAgain ? Try(call) : failure; });
      });
}

}  // namespace

Observable<ResponsePtr> Detail::Send(ApiCall call) {
  return Engine::Defer([wanted = std::move(call)] {
    const auto call = std::make_shared<KeyedCall>(KeyedCall{wanted});
    if (call->IsUrgent) return Try(call);
    const auto ticket = std::make_shared<ApiTicket>(call->Option.IsBackgroundConnection);
    return ticket->Turn().SelectMany([call] { return Try(call); }).Finally([ticket] { ticket->Leave(); });
  });
}

Observable<Unit> TellUnexpected(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const QVResponseException&) { return Engine::ReturnUnit(); } catch (...) {
  }
  Engine::Log::Exception(error, "a request");
  const std::string message = DiskTrouble(error).value_or(Localize("Messages/UnexpectedError_Message"));
  return ErrorPrompts::Get().OpenErrorPopup("", {.Action = ErrorAction::Popup, .Message = message}).AsUnit();
}

// Before its tables: an account whose key is missing is of no use.
void Detail::KeepKey(const Protocol::ResponseBase& response, std::span<const std::byte> key) {
  for (const Protocol::SyncableData& table : response.UserData)
    if (table.Name == Protocol::User::ShortName)
      for (const Protocol::User& user : Protocol::UnpackTable<Protocol::User>(table.Body))
        Security::Keychain::SetUserKey(key, user.AccountId);
}

const Protocol::SecureSessionPad& Detail::PadOf(Protocol::KeyOwner owner) { return Security::Keychain::Of(owner); }

}  // namespace Radez::QV::Networking
