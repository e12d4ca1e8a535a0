// What the server reads: the forms of its endpoints, and the requests around them.
#include "engine/data/WallClock.h"
#include "tests/fuzz/targets/Players.h"

namespace Radez::QV::Fuzz {
namespace {

// --- Forms: a session ---

bool PlaySession(std::string_view session) {
  bool isRefused = false;
  // A session that only lets time pass gives no answers, and counts as turned down.
  return !Players::Get().Play(session, isRefused).empty() && !isRefused;
}

// Changes the value of one field and leaves the rest of the call intact. A line that lets time
// pass, an unknown path or a field missing from the line leaves all as it was.
void GuessOneField(std::string& line, Luck& luck) {
  std::string_view rest = line;
  TakeUntil(rest, ' ');
  const Endpoint* endpoint = Endpoint::Find(TakeUntil(rest, ' '));
  if (!endpoint || endpoint->Request.Fields.empty()) return;
  const Engine::Field& field = endpoint->Request.Fields[luck() % endpoint->Request.Fields.size()];
  const std::size_t name = line.find(Engine::WireName(field.Name) + '=');
  if (name == std::string::npos) return;
  const std::size_t value = line.find('=', name) + 1;
  // Replaces up to the next "&" or the end of the line and keeps that character: in
  // "quest_id=5&token=1" only the 5 goes.
  line.replace(value, line.find_first_of("&\n", value) - value, Players::Get().GuessValue(field, luck));
}

void ChangeSession(std::string& session, Luck& luck) {
  constexpr std::size_t longest = 12;
  Inputs lines;
  // Every line gets its newline back, also a last one that had none, so that lines can be moved
  // and joined freely.
  for (std::string_view rest = session; !rest.empty();) lines.push_back(std::string(TakeUntil(rest, '\n')) + '\n');
  if (lines.empty()) lines.push_back("+1\n");
  const auto line = lines.begin() + luck() % lines.size();
  // Above twelve lines one is always removed, so that sessions do not grow without end. Otherwise
  // three draws in twelve bring in a new call and six change a field.
  switch (lines.size() > longest ? 0 : luck() % 12) {
    case 0: lines.erase(line); break;
    case 1: lines.insert(line, std::string(*line)); break;
    // At most 2 to the power of 22, or 4,194,304 seconds, which fits in the seven digits that Play
    // reads.
    case 2: lines.insert(line, '+' + std::to_string(1 << luck() % 23) + '\n'); break;
    case 3:
    case 4:
    case 5: lines.insert(line + luck() % 2, Players::Get().GuessCall(Endpoint::All()[luck() % Endpoint::All().size()], luck)); break;
    default: GuessOneField(*line, luck);
  }
  session.clear();
  for (const std::string& each : lines) session += each;
}

const Target forms({.Name = "forms", .Seeds = [] { return Players::Get().Sessions(); }, .Read = PlaySession, .Mutate = ChangeSession});

// --- Requests: "POST /path", a line for each header, an empty line, the body ---

Engine::HttpRequest ReadRequest(std::string_view text) {
  // The initializers in braces run from left to right, so the method is cut off before the
  // address.
  Engine::HttpRequest request{.Method = std::string(TakeUntil(text, ' ')), .Url = std::string(TakeUntil(text, '\n'))};
  for (std::string_view header; !(header = TakeUntil(text, '\n')).empty();) {
    // A line without a colon becomes a name with an empty value.
    const std::string_view name = TakeUntil(header, ':');
    request.Headers.emplace_back(name, header);
  }
  request.Body.assign(Engine::AsBytes(text).begin(), Engine::AsBytes(text).end());
  return request;
}

// With the right key for whatever it has become, unless it brings a signature of its own.
void SignRequest(Engine::HttpRequest& request, Server::GameServer& server) {
  std::string_view query = request.Url;
  const Endpoint* endpoint = Endpoint::Find(TakeUntil(query, '?'));
  const auto header = [&](std::string_view name) { return Engine::FindHeader(request.Headers, name).value_or(""); };
  // A missing or unreadable number is looked up as 0.
  auto account = server.Records().FindAccount(Engine::Parse<std::uint64_t>(header("AccountId")).value_or(0));
  const bool isOwn = account && endpoint && endpoint->Key == Protocol::KeyOwner::Player;
  using Pad = Protocol::SecureSessionPad;
  // The player's pad is used only when the account exists and the endpoint asks for a player's
  // key.
  const Pad pad = isOwn ? Pad(std::span<std::byte, Pad::Size>(account->Pad)) : Protocol::ApplicationPad();
  try {
    const Protocol::FormFields form = Engine::FormDecode(request.Method == "POST" ? Engine::AsText(request.Body) : query);
    // The signature covers the body of a POST and the query of anything else. It is added at the
    // end, behind any ST header that the text brought along.
    request.Headers.emplace_back("ST", Protocol::Sign(form, Engine::Parse<std::int32_t>(header("TT")).value_or(0), pad));
  } catch (const Engine::FormatError&) {}  // it cannot be signed, and goes as it is
}

bool AskTwice(std::string_view text) {
  bool isAccepted = false;
  Players::Get().WithServer([&](Server::GameServer& server) {
    Engine::HttpRequest request = ReadRequest(text);
    SignRequest(request, server);
    // The same request goes in twice, with the same Idempotency-Key if it has one, so that the
    // repeated answer is checked too. One acceptance out of two is enough.
    for (int tries = 0; tries < 2; ++tries) {
      const Engine::HttpResponse answer = server.Answer(request);
      Insist(answer.Status != 500, "the server has failed");
      Insist(Engine::AsText(answer.Body) != "private", "a file was given away that is not hosted");
      // Only answers with this header are unpacked; a hosted file is not a packed response, and
      // its status alone decides.
      const bool isOfApi = Engine::FindHeader(answer.Headers, "X-Runtime").has_value();
      isAccepted |= answer.Status == 200 && !(isOfApi && Engine::Unpack<Protocol::ResponseBase>(answer.Body).Error);
    }
  });
  return isAccepted;
}

Inputs Requests() {
  // Begins with a newline that ends the request line, and closes with the empty line that ends the
  // headers. What is appended to it is the body.
  const std::string head = Engine::Format(
      "\nAccept:application/msgpack\nAccountId:{0}\nTT:{1}\nIdempotency-Key:1\nAssetBundleKey:1\nMasterVersions:h=1a,i=3\n"
      "UserDataVersions:u=1,ui=2\n\n",
      Players::Get().Account('a'), static_cast<std::int64_t>(Engine::WallClock::Now().ToUnixSeconds()));
  return {"GET /webassets/picture.png\n",
          "GET http://127.0.0.1:5000/webassets/%2e%2e/private.txt?x\n",
          "GET /syncs/master?" + head,
          "GET /friends/follows?page=1" + head,
          "POST /users/login" + head,
          "POST /transfers/create" + head,
          "POST /transfers/update" + head + "account_id=1&code=abcdefgh",
          "POST /users/create" + head + "name=Alice&gacha_token=",
          "POST /quests/start" + head + "quest_id=110110101&user_party_id=1&helper=&token=1"};
}

const Target requests({.Name = "requests", .Seeds = Requests, .Read = AskTwice});

}  // namespace
}  // namespace Radez::QV::Fuzz
