/*
 * Plays one player against a shared server over a connection that the caller owns. The constructor
 * creates the account; from then on Ask numbers and signs each call, repeats it until an answer
 * comes, and keeps the tables and versions that the answer brings. The versions go out with the
 * next request, and the tables are what the server is held to, by CheckRecords or after an outage.
 * Nothing here is locked, so one player must not be used by two threads at once.
 */
#pragma once
#include <httplib.h>

#include <thread>

#include "engine/net/Form.h"
#include "protocol/TableFile.h"
#include "protocol/api/Account.h"
#include "protocol/api/Syncs.h"
#include "protocol/records/Account.h"

namespace Radez::QV::Server {

// Asks a shared server what a game would, and holds it to what it has answered: also after its end, no record may be another one than the
// player was last told of.
class Player {
public:
  // The server has answered, but with an error. No answer at all is a plain runtime_error, so a
  // caller who wants to tell them apart catches this one first.
  struct Refused : std::runtime_error {
    using std::runtime_error::runtime_error;
  };

  // The whole of 127.0.0.0/8 is this machine, so not all need to come from one address.
  static std::unique_ptr<httplib::Client> OpenLine(const std::string& url, const std::string& address = "127.0.0.1") {
    auto line = std::make_unique<httplib::Client>(url);
    line->set_interface(address);
    line->set_keep_alive(true);
    line->set_tcp_nodelay(true);
    // A call that waits longer than this counts as unanswered, and Ask then tries it again.
    line->set_read_timeout(std::chrono::seconds(20));
    return line;
  }

  // The first call has neither pad nor account yet, so it is signed with the application's pad and
  // sent as account 0. Its answer brings both the key and the User table from which the account is
  // read; without that table, at() throws.
  explicit Player(httplib::Client& sharedLine) : line(sharedLine) {
    pad.emplace(Protocol::UnpackUserKey(Ask(Protocol::UsersCreateRequest{.Name = "a", .GachaToken = ""}).Payload.Key));
    for (const Protocol::User& user : Protocol::UnpackTable<Protocol::User>(tables.at(std::string(Protocol::User::ShortName)).Body))
      account = user.AccountId;
  }

  std::uint64_t Account() const { return account; }

  // Waits for a server that is away, and asks it again, as who taps "Retry" does.
  template <class Request>
  typename Request::Response Ask(const Request& request) {
    // Made once for all tries of a call: the same key tells the server that a repeat is the same
    // call and not a second one.
    const std::string callKey = std::to_string(++asked);
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(2);
    auto answer = Try(request, callKey);
    std::optional<Protocol::ResponseBase> found;  // when it was back
    while (!answer) {
      if (std::chrono::steady_clock::now() > end) throw std::runtime_error("The server does not answer");
      std::this_thread::sleep_for(std::chrono::milliseconds(200));
      // A new player has no records to look up. For others the lookup must succeed before the
      // repeat is sent, so that it shows the records as the server had them before that repeat.
      if (account == 0 || (found = LookUp())) answer = Try(request, callKey);
    }
    // Copied before the answer is merged, since both states may be needed. An answer stamped 100
    // with a lookup stamped 105 was made before the outage, so the lookup must match the merged
    // tables; an answer stamped 110 is new, and the lookup must match the tables from before it.
    const Tables before = found ? tables : Tables();
    for (const Protocol::SyncableData& table : answer->Masters) masters += table.Name + '=' + table.Version + ',';
    for (const Protocol::SyncableData& table : answer->UserData) tables[table.Name] = table;
    // What had been done before the end is answered as it was then.
    if (found) Compare(*found, answer->Meta->Now < found->Meta->Now ? tables : before);
    // Comes after the merge and the comparison, so tables that arrive with a refusal are kept too.
    if (answer->Error) throw Refused(answer->Error->Message);
    return *std::move(answer);
  }

  // Once; nothing where no answer comes.
  template <class Request>
  std::optional<typename Request::Response> Try(const Request& request, const std::string& callKey = "") {
    std::string versions;
    for (const auto& [name, table] : tables) versions += name + '=' + table.Version + ',';
    return Exchange(request, callKey, versions);
  }

  // Asks just once and does not wait for a server that is away.
  void CheckRecords() {
    const auto found = LookUp();
    if (!found) throw std::runtime_error("The server does not answer");
    Compare(*found, tables);
  }

  const Protocol::SecureSessionPad& Pad() const { return *pad; }

private:
  using Tables = std::map<std::string, Protocol::SyncableData>;

  // Goes past Try and Ask, so its answer never enters tables and cannot change what the player was
  // told.
  std::optional<Protocol::ResponseBase> LookUp() { return Exchange(Protocol::SyncsAllRequest{}, "", ""); }

  // Compares the opened contents and not the sealed bodies. A table that the player was never told
  // of is an error as well.
  static void Compare(const Protocol::ResponseBase& found, const Tables& told) {
    for (const Protocol::SyncableData& table : found.UserData)
      if (const auto known = told.find(table.Name);
          known == told.end() ||
          Protocol::OpenTable(table.Body, Protocol::DataSet::Player) != Protocol::OpenTable(known->second.Body, Protocol::DataSet::Player))
        throw std::runtime_error("The table " + table.Name + " is not what the player was told");
  }

  template <class Request>
  std::optional<typename Request::Response> Exchange(const Request& request, const std::string& callKey, const std::string& versions) {
    const Protocol::FormFields form = Protocol::WriteForm(request);
    const auto now = static_cast<std::int32_t>(time(nullptr));
    const Protocol::SecureSessionPad& key = pad ? *pad : Protocol::ApplicationPad();
    // The call signature covers this signature, the path, the key and the time, so the headers
    // must carry the very values that were signed.
    const std::string signature = Protocol::Sign(form, now, key), path(Request::Path), fields = Engine::FormEncode(form);
    const bool isGet = Request::Method == Protocol::Verb::Get;
    // Reads carry no key. The empty value goes into both header and signature, or the two would
    // disagree.
    const std::string sentKey = isGet ? "" : callKey;
    const httplib::Headers head{{"Accept", "application/msgpack"},
                                {"AccountId", std::to_string(account)},
                                {"MasterVersions", masters},
                                {"UserDataVersions", versions},
                                {"TT", std::to_string(now)},
                                {"ST", signature},
                                {"CallSignature", Protocol::SignCall(signature, path, sentKey, now, key)},
                                {"Idempotency-Key", sentKey}};
    const auto answer = isGet ? line.Get(path + '?' + fields, head) : line.Post(path, head, fields, "application/x-www-form-urlencoded");
    // An empty result means that the connection failed or timed out. Any reply that did arrive is
    // unpacked, whatever its HTTP status.
    if (!answer) return std::nullopt;
    return Engine::Unpack<typename Request::Response>(Engine::AsBytes(answer->body));
  }

  // Not owned: the client must outlive the player.
  httplib::Client& line;
  std::optional<Protocol::SecureSessionPad> pad;
  // Zero until the account exists, which Ask takes as a sign that there is nothing to look up.
  std::uint64_t account = 0;
  std::string masters;
  Tables tables;
  int asked = 0;
};

}  // namespace Radez::QV::Server
