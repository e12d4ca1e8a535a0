/*
 * Plays text sessions against the server's endpoints inside the process, and guesses new sessions
 * that stand a chance of being accepted. The constructor fills one database with two accounts and
 * copies it: the original stays as it is for WithServer to lend out, the copy is what Play works
 * on. Play runs each session in a transaction that it does not commit, so that the next one meets
 * the same records. NoteIds gathers the ids that occur in the tables, GuessValue and GuessCall
 * draw on them, and Sessions sends such guesses through Play until one is accepted.
 */
#include "tests/fuzz/targets/Players.h"

#include "engine/data/Numbers.h"
#include "engine/data/WallClock.h"
#include "protocol/records/Account.h"
#include "protocol/records/Items.h"
#include "protocol/tables/Gachas.h"
#include "server/player/Rewards.h"
#include "server/quests/Progress.h"

namespace Radez::QV::Fuzz {
namespace {

using Engine::FieldKind;
using Protocol::FormFields;

std::int64_t SecondsNow() { return static_cast<std::int64_t>(Engine::WallClock::Now().ToUnixSeconds()); }

// The answer comes back as bytes and is unpacked into the endpoint's own response type. A sealed
// part is then decrypted in place with the pad and the time that this call was given, so both must
// stay unchanged between the answer and the decryption.
std::shared_ptr<Protocol::ResponseBase> Perform(Server::Call& call, const Endpoint& endpoint, const FormFields& form) {
  const Server::EndpointInfo* answerer = Server::FindEndpoint(endpoint.Path);
  if (!answerer) Server::Refuse("BadCall");
  call.Pad = &Protocol::ApplicationPad();
  const auto stamp = [&](Protocol::ResponseBase& response) { response.Meta.emplace().Now = call.Now; };
  const auto response = endpoint.Unpack(answerer->Answer(call, form, stamp));
  if (Engine::Bytes* part = endpoint.SealedPart(*response); part && !part->empty())
    *part = Protocol::Decrypt(*part, *call.Pad, static_cast<std::int32_t>(call.Now));
  return response;
}

// A session holds the chosen helper in the clear.
FormFields WithSealedHelper(FormFields form) {
  // The quest's number goes into the encryption, so a helper can only be sealed when the form also
  // has a readable quest_id. Without one, or with an empty helper, the form goes on unchanged.
  const auto helper = std::ranges::find(form, "helper", &FormFields::value_type::first);
  const auto quest = Engine::Parse<std::int32_t>(Engine::FindHeader(form, "quest_id").value_or(""));
  if (helper == form.end() || helper->second.empty() || !quest) return form;
  const Engine::Bytes plain = Server::AsBadCall([&] { return Engine::FromBase64(helper->second); });
  helper->second = Engine::Base64(Protocol::Encrypt(plain, Protocol::ApplicationPad(), *quest));
  return form;
}

// What answers have said, as it would stand in a form.
class Remembered {
public:
  // A later answer overwrites what an earlier one left under the same name: after seeds 7 and 9,
  // "$seed" stands for "9". Fields of other kinds, such as lists, are passed over.
  void Note(const Endpoint& endpoint, Protocol::ResponseBase& response) {
    VisitFields(endpoint.Response, &response, [this](const Engine::Field& field, void* value) {
      const FieldKind kind = field.Type->Kind;
      if (kind != FieldKind::Integer && kind != FieldKind::Text && field.Type != &Engine::valueTypeOf<Engine::Bytes>) return;
      std::string& text = values['$' + Engine::WireName(field.Name)];
      text = kind == FieldKind::Integer ? std::to_string(Engine::IntegerOf(*field.Type, value))
             : kind == FieldKind::Text  ? *static_cast<std::string*>(value)
                                        : Engine::Base64(*static_cast<Engine::Bytes*>(value));
    });
  }
  // The code is read from the player's record after the call. An empty one does not wipe out a
  // code noted before.
  void Note(const Server::Call& call) {
    if (const std::string code = call.One<Protocol::UserTransfer>().Code; !code.empty()) values["$code"] = code;
  }
  // Only a value that is a name as a whole is replaced: "$seed" is, "1,$seed" is not. A name that
  // no answer has filled stays in the form as it is written.
  FormFields PutInto(FormFields form) const {
    for (auto& [name, value] : form)
      if (const auto found = values.find(value); found != values.end()) value = found->second;
    return form;
  }

private:
  std::map<std::string, std::string> values;
};

template <class List>
auto OneOf(const List& list, Luck& luck) {
  // The list must not be empty, or the remainder would be a division by zero.
  return std::data(list)[luck() % std::size(list)];
}

}  // namespace

Players& Players::Get() {
  // Built at the first use and kept until the process ends, because the preparation is long. Its
  // folder is therefore one of its own, outside the temporary folders that are renewed for each
  // input.
  static Players players;
  return players;
}

Players::Players() {
  masters.Load(PackedContent);
  {
    // The inner block closes this database before its file is copied below.
    Server::Database prepared(folder / "prepared");
    std::mt19937_64 luck(1);
    for (std::uint64_t& account : accounts) {
      Server::Call call(prepared, masters, SecondsNow(), luck);
      Perform(call, *Endpoint::Find("/users/create"), {{"name", "Alice"}});
      Perform(call, *Endpoint::Find("/quests/init"), {});
      account = call.Account;
      // In the first round the account has just been written to the front, so the two are equal
      // and this player is made rich. The second player has another id and stays new.
      if (account == accounts.front()) Prepare(call);
    }
  }
  std::filesystem::copy(folder / "prepared", folder / "played");
  database.emplace(folder / "played");
  // Comes last, since the ids of the players' tables are read from the database opened just above.
  NoteIds();
}

Players::~Players() {
  // The database is closed first, so that its file is not removed while still open.
  database.reset();
  std::filesystem::remove_all(folder);
}

// The order matters: items and money are paid in first, because the draws and enhancements further
// down use them up.
void Players::Prepare(Server::Call& call) {
  using Server::Reward;
  for (const Protocol::Item& item : masters.Rows<Protocol::Item>()) Server::Pay(call, Reward::Item(item.Id, 900));
  using enum Protocol::WalletType;
  for (const Protocol::WalletType wallet : {Gold, Mana, FriendPoint, AwakeSellPoint}) Server::Pay(call, Reward::Money(wallet, 5'000'000));
  Server::Pay(call, Reward::Jewels(50'000));
  Server::Pay(call, {Server::NumberOf(Protocol::PresentType::UserExp), 0, 5000});
  for (const Protocol::Quest& quest : masters.Rows<Protocol::Quest>())
    if (Server::IsOpen(call, quest)) Server::Clear(call, quest, 1);

  // Each attempt has a transaction of its own. A refusal leaves the block before Commit, so that a
  // half-finished call leaves nothing behind and the next attempt can go on.
  const auto attempt = [&](std::string_view path, const std::string& form) {
    try {
      Server::Database::Transaction transaction(call.database);
      Perform(call, *Endpoint::Find(path), Engine::FormDecode(form));
      transaction.Commit();
    } catch (const Server::Refusal&) {}  // not on offer today, or the wrong material
  };
  for (const Protocol::GachaPlan& plan : masters.Rows<Protocol::GachaPlan>())
    attempt("/gachas/lot", "amount=1&gacha_plan_id=" + std::to_string(plan.Id));
  // His first hero and his first weapon are ready to evolve.
  for (const Protocol::UserItem& stack : call.Load<Protocol::UserItem>()) {
    // Hero and weapon take at most 200 each from a stack, 400 of the 900 paid in, so that some is
    // left for the sessions.
    const std::string material = "&item_amounts=200&user_item_ids=" + std::to_string(stack.Id);
    attempt("/heroes/enhance", "user_hero_id=1" + material);
    attempt("/equips/enhance", "user_equip_id=1" + material);
  }
}

void Players::NoteIds() {
  // Player tables are read from the first account's records, the others from the packed content. A
  // table found in neither place gives no bytes and is skipped.
  for (const Protocol::TableInfo& table : Protocol::AllTables()) {
    const Engine::Field* id = table.Columns().Find("Id");
    const auto file = masters.Files().find(table.ShortName);
    const Engine::Bytes flat = table.Set == Protocol::DataSet::Player ? database->Load(accounts.front(), table.ShortName).Rows
                               : file != masters.Files().end()        ? Protocol::OpenTable(file->second.Body, table.Set)
                                                                      : Engine::Bytes();
    if (!id || flat.empty()) continue;
    const auto rows = table.MakeRows();
    Engine::UnpackRows(*table.Rows, rows.get(), flat);
    // The key is the record's name with "Id" behind it, as fields of requests name it: the Id
    // column of Quest is filed under "QuestId". A key comes into being only with its first row, so
    // no list in the map is empty, which OneOf relies on.
    for (std::size_t row = 0; row < table.Rows->Count(rows.get()); ++row)
      idsByField[std::string(Engine::Detail::WithoutNamespaces(table.Columns().Name)) + "Id"].push_back(
          Engine::IntegerOf(*id->Type, id->In(table.Rows->At(rows.get(), row))));
  }
}

std::vector<Players::Answer> Players::Play(std::string_view session, bool& isRefused) {
  // Undoes everything when Play is left, also when an exception passes through.
  const Server::Database::Transaction neverCommitted(*database);
  // Set back at each start, so that a session does not depend on those played before it.
  database->Strangers() = {};
  // The same seed each time, so that a session can be repeated with the same outcome.
  std::mt19937_64 luck(1);
  std::int64_t now = SecondsNow();
  Remembered remembered;
  std::vector<Answer> answers;
  isRefused = false;
  while (!session.empty() && !isRefused) {
    std::string_view line = TakeUntil(session, '\n');
    // At most seven digits are read, so one line moves the time by 9,999,999 seconds at the most;
    // what is no number adds nothing. Such a line names no endpoint and is passed over by the
    // check below.
    if (line.starts_with('+')) now += Engine::Parse<std::uint32_t>(line.substr(1, 7)).value_or(0);
    // The line is cut from the front: first the letter, then the path, and what remains is the
    // form.
    const std::string_view player = TakeUntil(line, ' ');
    const Endpoint* endpoint = Endpoint::Find(TakeUntil(line, ' '));
    if (player.empty() || !endpoint) continue;
    Server::Call call(*database, masters, now, luck);
    // Only endpoints signed with a player's key get an account here. The letter a means the first
    // player, any other letter the second.
    if (endpoint->Key == Protocol::KeyOwner::Player) call.Account = Account(player.front());
    try {
      // Names are replaced before the helper is sealed, because the sealing needs the real helper
      // and quest number and not "$helper" or "$quest_id".
      const auto response = Perform(call, *endpoint, WithSealedHelper(remembered.PutInto(Engine::FormDecode(line))));
      remembered.Note(*endpoint, *response);
      remembered.Note(call);
      answers.push_back({endpoint, Engine::Pack(endpoint->Response, response.get())});
    } catch (const Server::Refusal&) { isRefused = true; }
  }
  return answers;
}

std::string Players::GuessValue(const Engine::Field& field, Luck& luck) const {
  // The borders of 8, 16, 32 and 64 bits, signed and unsigned, and values just beside them.
  static constexpr std::uint64_t edges[] = {255,        256,        32'767,           65'535,     65'536,    INT32_MAX,  1ull << 31,
                                            UINT32_MAX, 1ull << 32, (1ull << 32) + 1, 1ull << 62, INT64_MAX, 1ull << 63, UINT64_MAX};
  // These stand in the line as they are, so they are percent-encoded already. "%E3%82" breaks off
  // within a UTF-8 character, and "%00" is a zero byte.
  static constexpr const char* texts[] = {"", "Alice", "%E3%82%A2%E3%83%AA%E3%82%B9", "%E3%82", "%00", "$token", "batch_download"};
  const Engine::ValueType& type = *field.Type;
  if (type.Kind == FieldKind::Bool) return luck() % 2 ? "True" : "False";
  // Half of the texts ask for what an earlier answer held in a field of the same name.
  if (type.Kind == FieldKind::Text) return luck() % 2 ? OneOf(texts, luck) : '$' + Engine::WireName(field.Name);
  if (&type == &Engine::valueTypeOf<Engine::Bytes>) {
    const std::string helper = Engine::Base64(Engine::Pack(Protocol::Battle::User{.AccountId = luck() % 8}));
    // Base64 may contain +, / and =, which mean something else in a form.
    return luck() % 2 ? "" : Engine::PercentEncode(helper);
  }

  const bool isList = type.Kind == FieldKind::List;
  // A list loses its last letter, so that QuestIds finds the ids filed under "QuestId".
  const auto ids = idsByField.find(std::string(field.Name.substr(0, field.Name.size() - isList)));
  // The largest unsigned number of the field's width: one byte gives a shift by 56 and thus 255,
  // eight bytes give no shift. An edge of 65,536 becomes 255 in a field of one byte.
  const std::uint64_t highest = UINT64_MAX >> (64 - 8 * (isList ? type.Element : &type)->Size);
  std::string text;
  for (int count = isList ? OneOf(std::array{0, 1, 1, 1, 2, 2, 3, 4, 4, 12}, luck) : 1; count > 0; --count) {
    // One number in sixteen is an edge. The others are known ids where the field has any, or else
    // lie below a limit that is drawn as well, which favours small ones.
    const std::uint64_t number = luck() % 16 == 0          ? std::min(OneOf(edges, luck), highest)
                                 : ids != idsByField.end() ? OneOf(ids->second, luck)
                                                           : luck() % OneOf(std::array{3, 8, 8, 20, 60, 900}, luck);
    text += std::to_string(number) + (count > 1 ? "," : "");
  }
  return text;
}

std::string Players::GuessCall(const Endpoint& endpoint, Luck& luck) const {
  std::string call = (luck() % 4 ? "a " : "b ") + std::string(endpoint.Path) + ' ';
  for (const Engine::Field& field : endpoint.Request.Fields) call += Engine::WireName(field.Name) + '=' + GuessValue(field, luck) + '&';
  // Replaces the last "&", or the space behind the path when the endpoint has no fields.
  call.back() = '\n';
  return call;
}

Inputs Players::Sessions() {
  const std::string a = std::to_string(Account('a')), b = std::to_string(Account('b'));
  const std::string alone = "a /quests/start quest_id=110110101&user_party_id=1&helper=&token=1\n+60\n";
  // Begins with a space, because the player's letter is put before it: both players send the same
  // order.
  const std::string order = " /pve/start quest_id=501001&master_account_id=" + a + "&account_ids=" + a + ',' + b +
                            "&user_party_ids=1,1&seed=$seed&bid=$bid&token=2\n";
  const std::string together = "a /pve/open_room\na" + order + 'b' + order + "+60\n";
  const std::map<std::string_view, std::string> leadUps{{"/quests/complete", alone},
                                                        {"/quests/continue", alone},
                                                        {"/quests/retire", alone},
                                                        {"/quests/retry", alone},
                                                        {"/pve/complete", together},
                                                        {"/pve/continue", together},
                                                        {"/pve/retire", together},
                                                        {"/users/dawn", "+86400\n"},
                                                        {"/users/create", "a /gachas/tutorial\n"},
                                                        {"/transfers/update", "a /transfers/create\n"},
                                                        {"/zadezede/gather", "a /town/init\n+9000\n"}};
  Inputs sessions;
  Luck luck(1);
  for (const Endpoint& endpoint : Endpoint::All()) {
    if (!Server::FindEndpoint(endpoint.Path)) continue;
    const auto leadUp = leadUps.find(endpoint.Path);
    std::string& session = sessions.emplace_back();
    bool isRefused = true;
    // Without fields only the letter can differ, so two guesses are enough. When all are refused,
    // the last guess stays as the seed.
    for (int guesses = endpoint.Request.Fields.empty() ? 2 : 25; guesses > 0 && isRefused; --guesses) {
      session = (leadUp == leadUps.end() ? "" : leadUp->second) + GuessCall(endpoint, luck);
      Play(session, isRefused);
    }
  }
  // Who is fed what is too rare a match to be guessed.
  for (const std::string call : {"/heroes/awake user_hero_id=1", "/equips/awake user_equip_id=1", "/equips/enhance user_equip_id=2"})
    for (const std::uint64_t stack : idsByField.at("UserItemId")) {
      const std::string session = "a " + call + "&item_amounts=1&user_item_ids=" + std::to_string(stack) + '\n';
      bool isRefused = false;
      if (Play(session, isRefused).empty()) continue;
      sessions.push_back(session);
      break;
    }
  // Builds on the enhancements made in Prepare, which is why both ids are 1.
  sessions.push_back("a /heroes/evolve user_hero_id=1\na /equips/evolve user_equip_id=1&material_user_equip_ids=\n");
  for (const std::uint64_t plot : idsByField.at("UserPlacementId"))
    sessions.push_back(Engine::Format("a /town/build user_placement_id={0}\n+86400\na /town/complete user_placement_id={0}\n", plot));
  return sessions;
}

void Players::WithServer(const std::function<void(Server::GameServer&)>& use) {
  const Engine::Path records = Engine::Folders::Data() / "players";
  // Copies the untouched database, not the one that Play holds open. The folders are those of the
  // current input, so what the server writes is gone with them.
  Engine::WriteFile(records, Engine::ReadFile(folder / "prepared"));
  const Engine::Path content = Engine::Folders::Cache() / "content";
  Engine::WriteFile(content / "webassets/picture.png", "public");
  // Lies beside the hosted folder, not in it; its text shows whether a request has reached
  // outside.
  Engine::WriteFile(content / "private.txt", "private");
  Server::GameServer server({.Database = records, .Content = content, .Seed = 1});
  server.Masters() = masters;
  use(server);
}

}  // namespace Radez::QV::Fuzz
