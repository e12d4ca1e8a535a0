#pragma once
// What the game asks of its server. An endpoint is a record whose fields are what is sent, in their order; its answer is another record:
//
//   struct QuestsHelperRequest {
//     ENDPOINT(Get, "/quests/helper", Player, QuestsHelperResponse)
//     FIELDS(QuestsHelperRequest, (std::uint32_t, QuestId))
//   };
//
// The game sends one with Networking::Send, the server reads it with ReadForm.
#include <optional>

#include "engine/core/Fields.h"
#include "engine/data/Bytes.h"
#include "engine/data/Crypto.h"
#include "engine/data/DateTime.h"
#include "engine/data/MessagePack.h"
#include "protocol/Ciphers.h"

namespace Radez::QV::Protocol {

enum class Verb : std::uint8_t { Get, Post };
// Whose key signs a request, and covers what is secret in its answer. Players without an account use the application's.
enum class KeyOwner : std::uint8_t { Player, Application };

#define ENDPOINT(verb, path, owner, Answer)                                                      \
  static constexpr ::Radez::QV::Protocol::Verb Method = ::Radez::QV::Protocol::Verb::verb;       \
  static constexpr std::string_view Path = path;                                                 \
  static constexpr ::Radez::QV::Protocol::KeyOwner Key = ::Radez::QV::Protocol::KeyOwner::owner; \
  using Response = Answer;

// Every field is written, also an empty one: numbers in digits, "True" or "False", lists as "3,17,25", bytes in Base64.
FormFields WriteForm(const Engine::RecordType& type, const void* request);
// What is missing keeps its default; what does not fit its field is a FormatError.
void ReadForm(const Engine::RecordType& type, void* request, const FormFields& form);

template <class Request>
FormFields WriteForm(const Request& request) {
  return WriteForm(Engine::RecordTypeOf<Request>(), &request);
}
template <class Request>
Request ReadForm(const FormFields& form) {
  Request request;
  ReadForm(Engine::RecordTypeOf<Request>(), &request, form);
  return request;
}

// What the game does after the popup of an error. Busy: the player may try the call again.
enum class ErrorAction : std::int8_t { Busy = -1, Popup, Title, Home, Quest, Arena, Chara, Gacha };
// Beyond these there is no popup: whoever asked tells the player himself.
inline constexpr ErrorAction NoErrorAction{7};

// A table that is new to the device.
struct SyncableData {
  FIELDS(SyncableData, (std::string, Name), (std::string, Version), (Engine::Bytes, Body))
};

struct MetaData {
  FIELDS(MetaData, (std::int64_t, Now), (std::string, NewAssetBundleKey), (bool, ClearAssetBundle), (std::string, ForceUpdate))
};
struct ErrorData {
  FIELDS(ErrorData, (std::string, Code), (ErrorAction, Action), (std::string, Message), (std::string, Backtrace))
};
// Codes of errors that the game acts on. A code is shown above its sentence, so no other error has one.
inline constexpr std::string_view WrongClock = "E101", UnknownAccount = "E102", MovedAccount = "E103";
struct MaintenanceData {
  FIELDS(MaintenanceData, (ErrorAction, Action), (std::string, Message), (Engine::DateTime, From), (Engine::DateTime, To))
  bool IsTBD() const { return To.Year() == 9999; }  // the end is not decided yet
};
// What every answer carries around its own members.
struct ResponseBase {
  FIELDS(ResponseBase, (std::optional<MetaData>, Meta), (std::optional<ErrorData>, Error), (std::optional<MaintenanceData>, Maintenance),
         (std::vector<SyncableData>, Masters), (std::vector<SyncableData>, UserData))

  int HttpResponseCode = 0;
};

// A part of an answer that is a packed record and travels encrypted. The server closes it before it sends the answer, and the game opens it
// when it comes: who receives the answer only unpacks.
#define SEALED(part, Record)   \
  using SealedRecord = Record; \
  Engine::Bytes& SealedPart() { return part; }

template <class Response>
void Seal(Response& response, const SecureSessionPad& pad) {
  response.SealedPart() = Encrypt(response.SealedPart(), pad, static_cast<std::int32_t>(response.Meta->Now));
}
template <class Response>
void Unseal(Response& response, const SecureSessionPad& pad) {
  Engine::Bytes& part = response.SealedPart();
  if (part.empty()) return;
  part = Decrypt(part, pad, static_cast<std::int32_t>(response.Meta->Now));
  Engine::Unpack<typename Response::SealedRecord>(part);  // so that nobody receives what cannot be read
}

// What an answer's sealed part holds, as that record or one derived from it. The bytes are wiped: it can be taken once.
template <class Record, class Response>
Record TakeSealed(Response& response) {
  struct Wiped {
    Engine::Bytes Plain;
    ~Wiped() { Engine::Wipe(Plain); }
  } const part{std::exchange(response.SealedPart(), {})};
  return Engine::Unpack<Record>(part.Plain);
}

// Something won, by its kind and its id in the table of that kind.
struct RewardViewModelData {
  FIELDS(RewardViewModelData, (std::uint8_t, PresentType), (std::uint32_t, PresentId), (std::uint32_t, Amount))
};

// Leads somewhere when it is touched, and is shown for a while.
struct MiniBannerViewModelData {
  FIELDS(MiniBannerViewModelData, (std::string, DestinationUrl), (Engine::DateTime, StartedAt), (Engine::DateTime, EndedAt),
         (std::string, ImageUrl))
};

}  // namespace Radez::QV::Protocol
