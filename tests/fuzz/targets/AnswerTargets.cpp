// What the game reads of its server: answers, and the tables that they bring. Inputs hold in the clear what travels encrypted, and are
// sealed here; a head that begins with "!" leaves the bytes as they are.
#include "engine/net/Http.h"
#include "game/data/Table.h"
#include "game/net/ErrorPrompts.h"
#include "game/net/Keychain.h"
#include "protocol/api/Rooms.h"
#include "protocol/records/Account.h"
#include "tests/fuzz/targets/Players.h"

namespace Radez::QV::Fuzz {
namespace {

using Engine::Bytes;

// --- Tables: the short name, then the flat array ---

Bytes FirstRows(const Protocol::TableInfo& table) {
  const auto rows = table.MakeRows();
  const Engine::Path file = PackedContent / Protocol::TableFileName(table.ShortName);
  if (std::filesystem::exists(file)) Engine::UnpackRows(*table.Rows, rows.get(), Protocol::OpenTable(Engine::ReadFile(file), table.Set));
  // Between one and three rows keep a seed short but not empty: a table of 500 is cut to 3, and
  // one without a packed file still gets a single row.
  table.Rows->Resize(rows.get(), std::clamp<std::size_t>(table.Rows->Count(rows.get()), 1, 3));
  return Engine::PackRows(*table.Rows, rows.get());
}

Inputs TableFiles() {
  Inputs files;
  for (const Protocol::TableInfo& table : Protocol::AllTables()) files.push_back(Joined(table.ShortName, FirstRows(table)));
  const Protocol::TableInfo& first = Protocol::AllTables().front();
  // Already sealed, so the "!" keeps ReadTableFile from sealing it a second time.
  files.push_back(Joined('!' + std::string(first.ShortName), Protocol::PackEmptyTable(first)));
  return files;
}

bool ReadTableFile(std::string_view input) {
  const bool isSealed = input.starts_with('!');
  // TakeUntil cuts the head off, so the "!" is looked for before, and afterwards input holds the
  // body alone. isSealed counts as 1 or 0 here and drops just the "!".
  const Protocol::TableInfo* table = Protocol::FindTable(TakeUntil(input, '\n').substr(isSealed));
  if (!table) return false;
  const auto given = Engine::AsBytes(input);
  const Bytes file = isSealed ? Bytes(given.begin(), given.end()) : Protocol::SealTable(given, table->Set);
  // Where the game keeps this table, its own loading is tried as well, from the file on the
  // device. An error out of All() is not caught here, and the cache is cleared so that these rows
  // do not serve for the next input.
  if (Models::Detail::TableCore* onDevice = Models::Reloader::Find(table->ShortName)) {
    Engine::WriteFile(onDevice->BinaryPath(), file);
    onDevice->All();
    onDevice->ClearCache();
  }
  const auto rows = table->MakeRows(), again = table->MakeRows();
  try {
    Engine::UnpackRows(*table->Rows, rows.get(), Protocol::OpenTable(file, table->Set));
  } catch (const Engine::DataError&) { return false; }
  // Rows that could be read must stay readable once PackRows has written them. Outside the try, a
  // DataError here does not pass for a refused input.
  Engine::UnpackRows(*table->Rows, again.get(), Engine::PackRows(*table->Rows, rows.get()));
  return true;
}

const Target tables({.Name = "tables", .Seeds = TableFiles, .Read = ReadTableFile});

// --- Answers: "200 /path runtime", then the body ---

// Every list has an element, and nothing is left out but what ends a request early.
Bytes FullAnswer(const Endpoint& endpoint) {
  const auto response = endpoint.MakeResponse();
  // The visitor runs before VisitFields goes inside a field, so a list that gets its one element
  // here has the lists of that element filled as well. Meta is an optional that is written through
  // below, which relies on this.
  VisitFields(endpoint.Response, response.get(), [](const Engine::Field& field, void* value) {
    if (field.Type->Resize && field.Type != &Engine::valueTypeOf<Bytes>) field.Type->Resize(value, 1);
  });
  response->Error.reset();
  response->Meta->Now = 1'800'000'000;
  response->Masters = {{"i", "1a", FirstRows(*Protocol::FindTable("i"))}};
  response->UserData = {{std::string(Protocol::User::ShortName), "2", Engine::PackRows(std::vector<Protocol::User>(1))}};
  if (Bytes* key = endpoint.UserKey(*response)) key->resize(Protocol::SecureSessionPad::Size);
  return Engine::Pack(endpoint.Response, response.get());
}

Inputs ServersAnswers() {
  const auto headOf = [](const Endpoint& endpoint) { return "200 " + std::string(endpoint.Path) + " 0.01"; };
  // Types are told apart by address. Each set lets a response type through once, so endpoints that
  // share one give a single filled answer, but Players may add a second answer of the same type.
  std::set<const Engine::ValueType*> filled, answered;
  Inputs answers;
  for (const Endpoint& endpoint : Endpoint::All())
    if (filled.insert(&endpoint.Response).second) answers.push_back(Joined(headOf(endpoint), FullAnswer(endpoint)));
  for (const std::string& session : Players::Get().Sessions()) {
    bool isRefused = false;
    for (const auto& [endpoint, body] : Players::Get().Play(session, isRefused))
      if (answered.insert(&endpoint->Response).second) answers.push_back(Joined(headOf(*endpoint), body));
  }
  // Only a server with a broker gives this one.
  Protocol::RoomsLoginResponse login;
  login.Meta.emplace().Now = 1'800'000'000;
  login.Payload.Login = Engine::Pack(Protocol::RoomsLogin{.Address = "nats://127.0.0.1:8471", .Token = "a.b.c", .Seconds = 600});
  answers.push_back(Joined("200 /rooms/login 0.01", Engine::Pack(login)));
  for (const Protocol::ResponseBase& unusual : std::initializer_list<Protocol::ResponseBase>{
           {.Meta = {{.Now = 1'800'000'000}}, .Error = {{.Code = std::string(Protocol::WrongClock)}}},
           {.Maintenance = {{.Message = "Soon", .To = Engine::DateTime::Of(2027, 1, 1)}}},
           {.Meta = {{.ForceUpdate = "2.0"}}},
           {.Meta = {{.NewAssetBundleKey = "0123456789abcdef"}}}})
    answers.push_back(Joined("503 /users/login 1", Engine::Pack(unusual)));
  return answers;
}

// Unpacks the body, seals the parts that travel encrypted and packs it again. A body that cannot
// be unpacked goes on as it came, so that the game's own reader still meets it.
Bytes SealAnswer(const Endpoint& endpoint, std::span<const std::byte> plain) try {
  const auto response = endpoint.Unpack(plain);
  // The part is encrypted with the time that the same answer names, so without Meta it stays as it
  // is. The time is cut to 32 bits: 1'800'000'000 fits, while INT64_MAX becomes -1.
  if (Bytes* part = endpoint.SealedPart(*response); part && !part->empty() && response->Meta)
    *part = Protocol::Encrypt(*part, Security::Keychain::Of(endpoint.Key), static_cast<std::int32_t>(response->Meta->Now));
  if (Bytes* key = endpoint.UserKey(*response)) *key = Protocol::PackUserKey(*key);
  for (Protocol::SyncableData& table : response->Masters) table.Body = Protocol::SealTable(table.Body, Protocol::DataSet::Master);
  for (Protocol::SyncableData& table : response->UserData) table.Body = Protocol::SealTable(table.Body, Protocol::DataSet::Player);
  return Engine::Pack(endpoint.Response, response.get());
} catch (const Engine::FormatError&) { return {plain.begin(), plain.end()}; }

bool HearAnswer(std::string_view input) {
  const bool isSealed = input.starts_with('!');
  std::string_view head = TakeUntil(input, '\n').substr(isSealed);
  // Each TakeUntil cuts one word off the head: "503 /users/login 1" gives 503, then the path, and
  // leaves "1" for the runtime. A status that is no number counts as 200.
  Engine::HttpResponse answer{.Status = Engine::Parse<int>(TakeUntil(head, ' ')).value_or(200)};
  const Endpoint* endpoint = Endpoint::Find(TakeUntil(head, ' '));
  if (!endpoint) return false;
  // Has to come before SealAnswer asks the keychain for a key, and is done for each input, since
  // an earlier answer may have brought another.
  Security::Keychain::SetUserKey(Protocol::PackUserKey(Bytes(Protocol::SecureSessionPad::Size)), 1);
  const auto given = Engine::AsBytes(input);
  answer.Headers = {{"X-Runtime", std::string(head)}};
  answer.Body = isSealed ? Bytes(given.begin(), given.end()) : SealAnswer(*endpoint, given);

  Engine::Http::SetTransport([answer](const Engine::HttpRequest& request) {
    for (const auto& [name, value] : request.Headers) Insist(value.find_first_of("\r\n") == std::string::npos, "a header has two lines");
    const bool isOfApi = Engine::FindHeader(request.Headers, "ST").has_value();
    return isOfApi ? Engine::Return(answer) : Engine::Never<Engine::HttpResponse>();
  });
  Networking::ErrorPrompts::Get().OpenForceUpdatePopup = [](const std::string&) {};
  // The question is never answered, so nothing is retried: a request that waits for it stays open
  // and is not heard.
  Networking::ErrorPrompts::Get().OpenRetryPopup = [](const std::string&, const std::string&) { return Engine::Never<bool>(); };
  // The second request is made with what the first answer has left behind.
  const auto heard = std::make_shared<int>(0);
  // Errors of the two kinds caught here end a request without a value, so it is not counted. The
  // count is shared because a request left open may hold its subscriber beyond the return.
  for (int count = 0; count < 2; ++count)
    endpoint->Send()
        .Catch<Exceptions::QVException>([](const auto&) { return Engine::Empty<Unit>(); })
        .Catch<Engine::DataError>([](const auto&) { return Engine::Empty<Unit>(); })
        .Subscribe([heard](Unit) { ++*heard; });
  Engine::FrameLoop::Steps(6);
  return *heard > 0;
}

const Target answers({.Name = "answers", .Seeds = ServersAnswers, .Read = HearAnswer});

}  // namespace
}  // namespace Radez::QV::Fuzz
