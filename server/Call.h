#pragma once
// What an endpoint works with while it answers one call. An endpoint is a function; it announces itself:
//
//   ProfilesCommentRequest::Response Comment(Call& call, const ProfilesCommentRequest& request) { ... }
//   const Answers<ProfilesCommentRequest> comment(&Comment);
#include <functional>
#include <random>

#include "protocol/api/Endpoint.h"
#include "protocol/api/ShortText.h"
#include "server/Database.h"
#include "server/MasterData.h"
#include "server/player/Calendar.h"

namespace Radez::QV::Server {

class RoomBroker;

// Tells the player why not; the game shows it.
struct Refusal {
  Protocol::ErrorData Error;
};
// Whether others may be shown it: whole letters on one line, not too many, without markup.
bool IsPlainText(const std::string& text, std::size_t longest);
// Refuses a player's name that is empty, or no such text.
void CheckName(const std::string& name);
// The message is the term Refusals/<reason>.
[[noreturn]] void Refuse(const std::string& reason, Protocol::ErrorAction action = Protocol::ErrorAction::Popup);

// Reads what was sent, and refuses it when it cannot be read.
template <class Read>
auto AsBadCall(Read read) {
  try {
    return read();
  } catch (const Engine::DataError&) {
  } catch (const std::invalid_argument&) {}
  Refuse("BadCall");
}

class Call {
public:
  Call(Database& database, const MasterData& masters, std::int64_t now, std::mt19937_64& luck)
      : database(database), Masters(masters), Now(now), Luck(luck) {}

  // The same call, on the records of another player.
  Call As(std::uint64_t account) const {
    Call other = *this;
    other.Account = account;
    other.UtcOffset.reset();
    other.clock.reset();
    return other;
  }

  // The player's records. Saving a table sends it to the device with this answer.
  template <class Row>
  std::vector<Row> Load() const {
    const Database::Records records = database.Load(Account, Row::ShortName);
    return records.Rows.empty() ? std::vector<Row>() : Engine::UnpackRows<Row>(records.Rows);
  }
  template <class Row>
  void Save(const std::vector<Row>& rows) {
    database.Save(Account, Row::ShortName, Engine::PackRows(rows));
  }
  // For tables of one row.
  template <class Row>
  Row One() const {
    const std::vector<Row> rows = Load<Row>();
    return rows.empty() ? Row() : rows.front();
  }
  template <class Row>
  void Change(const std::function<void(Row&)>& change) {
    std::vector<Row> rows = Load<Row>();
    if (rows.empty()) rows.emplace_back();
    change(rows.front());
    Save(rows);
  }
  // The player's own day and time: all rules go by these. The zone in which the server stands means nothing.
  const PlayerClock& Clock() const {
    if (!clock || clock->Account != Account) {
      const auto last = One<PlayerClock>();
      clock = {Account, last, last.At(Now, UtcOffset.value_or(last.UtcOffset))};
    }
    return clock->Current;
  }
  // His next day begins by this one.
  void KeepClock() {
    if (const PlayerClock& current = Clock(); current != clock->Last) Save(std::vector{current});
  }
  std::int64_t Today() const { return Clock().Today; }
  Engine::DateTime LocalTime() const { return {Time(Clock().UtcOffset).Ticks}; }
  // For what must be the same for all.
  Engine::DateTime Time(std::int64_t fromNow = 0) const { return Engine::DateTime::FromUnixSeconds(static_cast<double>(Now + fromNow)); }
  // The text of a term in the player's language.
  std::string Text(std::string_view term) const { return Masters.Text(term); }
  // A period of the tables; an empty date leaves its side open.
  bool IsWithin(Engine::DateTime start, Engine::DateTime end) const {
    const auto now = static_cast<double>(Now);
    return (start.Ticks == 0 || start.ToUnixSeconds() <= now) && (end.Ticks == 0 || now < end.ToUnixSeconds());
  }

  Database& database;
  const MasterData& Masters;
  const std::int64_t Now;  // seconds since 1970
  std::mt19937_64& Luck;   // for drops and draws
  std::uint64_t Account = 0;
  const Protocol::SecureSessionPad* Pad = nullptr;  // that the call was signed with
  const RoomBroker* Broker = nullptr;               // of a shared server
  std::string Address;                              // from which a stranger calls; empty inside the game
  std::optional<std::int32_t> UtcOffset;            // of the device that calls, in seconds

private:
  struct ReadClock {
    std::uint64_t Account;  // a newcomer has one only when his call is half answered
    PlayerClock Last, Current;
  };
  mutable std::optional<ReadClock> clock;  // is read once a call
};

// One of the player's records, by the id that he has sent.
template <class Row>
Row& Owned(std::vector<Row>& rows, std::uint64_t id) {
  Row* row = FindRow(rows, &Row::Id, id);
  if (!row) Refuse("NotOwned");
  return *row;
}

using Answerer = std::function<Engine::Bytes(Call&, const Protocol::FormFields&, const std::function<void(Protocol::ResponseBase&)>&)>;
struct EndpointInfo {
  Protocol::Verb Method;
  Protocol::KeyOwner Key;
  Answerer Answer;
};
void AddEndpoint(std::string_view path, EndpointInfo endpoint);
const EndpointInfo* FindEndpoint(std::string_view path);

template <class Request>
struct Answers {
  using Function = typename Request::Response (*)(Call&, const Request&);
  explicit Answers(Function function) {
    AddEndpoint(Request::Path,
                {Request::Method, Request::Key, [function](Call& call, const Protocol::FormFields& form, const auto& envelope) {
                   const Request request = AsBadCall([&] {
                     Request read = Protocol::ReadForm<Request>(form);
                     Protocol::CheckLengths(read);
                     return read;
                   });
                   typename Request::Response response = function(call, request);
                   envelope(response);  // it is put around the answer when its work is done
                   if constexpr (requires { response.SealedPart(); })
                     if (!response.SealedPart().empty()) Protocol::Seal(response, *call.Pad);
                   return Engine::Pack(response);
                 }});
  }
};

}  // namespace Radez::QV::Server
