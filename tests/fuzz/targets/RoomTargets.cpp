// What other players send: one message, and whole evenings in a room in which two members say whatever they like.
#include "engine/data/content/Content.h"
#include "engine/net/RoomHub.h"
#include "engine/net/RoomWire.h"
#include "tests/fuzz/targets/Target.h"

namespace Radez::QV::Fuzz {
namespace {

using Engine::RoomEvent;
using Engine::RoomMessage;
using Engine::RoomService;
using Engine::RpcTarget;

// --- One message ---

constexpr int hostilePawn = 300'001;  // the first object of the third member

// One message of each sort, as seeds. The creation of a room must stay first, because Evenings
// leaves out the front one when it strings the messages together.
std::vector<RoomMessage> MessagesOfAllKinds() {
  using enum RoomEvent::Kind;
  const Engine::PropertyTable properties{
      {"C1", std::uint8_t{0}}, {"C2", std::int64_t{501}}, {"ai", std::string("8")}, {"b", Engine::Bytes(2)}};
  std::vector<RoomMessage> messages{
      RoomEvent{.What = Created, .Options = {.Properties = properties, .LobbyProperties = {"C1"}}, .Method = "1/"},
      RoomEvent{.What = Made, .View = hostilePawn, .Method = "Pawn", .Arguments = {vec3(1), 1.0f, vec3(0)}},
      RoomEvent{.What = Call, .View = hostilePawn, .Method = "PushRPC", .Arguments = {vec3(1), std::vector{1, 2}, std::monostate()}},
      Engine::RoomSnapshot{.Number = 1, .Views = {{hostilePawn, {vec3(2), true}}}},
      RoomEvent{.What = Destroyed, .View = hostilePawn},
      Engine::RoomEvents{{.What = Call, .Number = 1, .View = hostilePawn, .Method = "PushRPC", .Arguments = {vec3(1)}}, {.What = Here}},
      Engine::RoomCard{.Name = "r", .Lobby = "1/", .MemberCount = 3, .MaxMembers = 4, .Properties = properties}};
  for (const RoomEvent::Kind kind : {Joined, RoomProperties, MemberProperties})
    messages.push_back(RoomEvent{.What = kind, .Properties = properties});
  for (const RoomEvent::Kind kind : {Flags, Master, Doubted, Gone, Here, Left}) messages.push_back(RoomEvent{.What = kind, .Member = 1});
  return messages;
}

std::string Written(const RoomMessage& message) { return std::string(Engine::AsText(Engine::WriteRoomMessage(message))); }

Inputs WrittenMessages() {
  Inputs written;
  for (const RoomMessage& message : MessagesOfAllKinds()) written.push_back(Written(message));
  return written;
}

// Only a format error counts as turned down. Any other exception leaves the function and becomes a
// finding.
std::optional<RoomMessage> Admitted(std::string_view bytes) try {
  return Engine::ReadRoomMessage(Engine::AsBytes(bytes));
} catch (const Engine::FormatError&) { return std::nullopt; }

bool ReadMessage(std::string_view bytes) {
  const std::optional<RoomMessage> message = Admitted(bytes);
  // The first writing is compared with a second one and not with the input, since the same message
  // might be written in more than one way. If the first cannot be read back, value() throws, which
  // is a finding as well.
  if (message) Insist(Written(Admitted(Written(*message)).value()) == Written(*message), "a message changes when it is passed on");
  return message.has_value();
}

const Target roomMessages({.Name = "room-messages", .Seeds = WrittenMessages, .Read = ReadMessage});

// --- An evening ---

class Pawn : public Engine::Component, public Engine::RoomStreamer {
public:
  // The order, place before isAwake, is the one in which the seed snapshot carries its two values.
  void OnRoomSerializeView(Engine::RoomStream& stream) override {
    stream.Pass(place);
    stream.Pass(isAwake);
  }
  // Callers pass the first three arguments only; the member is not among them. The seed message
  // has an empty value in place of the string.
  void PushRPC(vec3 by, const std::vector<std::int32_t>&, const std::string&, const Engine::RoomMember&) { place += by; }

private:
  vec3 place{0};
  bool isAwake = false;
};
REGISTER(Pawn)
REMOTE_CALLS(Pawn, PushRPC)

// Steps, with a byte between them that begins no value of a message. A step is a letter and what follows it:
//   x, y      one of the two hostile players sends the message
//   1, 2, 3   one of the honest players does what the next letter says
//   t         time passes, an eighth of a second for each unit of the next byte
//   m         the first of the hostile players falls silent
constexpr char betweenSteps = '\xC1';

// Three honest players run the full room service, while the two hostile ones hold bare links and
// can send whatever can be read as a message. All five meet in one hub, in memory. Step carries
// out one step and End checks that the honest players still agree.
class Evening {
public:
  Evening() {
    // The template must be on disk before the content is opened, so that players can create a Pawn
    // by name.
    Engine::WriteFile(Engine::Folders::Cache() / "templates/Pawn.yaml", "{name: Pawn, components: [NetworkView, Pawn]}");
    Engine::Content::Open({Engine::Folders::Cache()});
    // Lobby "1/" and room "r", the room that the honest players create and join.
    for (const auto& link : hostile) link->Follow("1/r");
  }

  void Step(std::string_view step) {
    // Each step needs a second byte, as step[1] is read below. That is why silence is written
    // "m!", with a filler.
    if (step.size() < 2) return;
    switch (step[0]) {
      case 'x':
      case 'y': Send(*hostile[step[0] - 'x'], step.substr(1)); break;
      case '1':
      case '2':
      case '3': Act(*honest[step[0] - '1'], step[1]); break;
      case 't':
        Engine::FrameLoop::Step(100ms);
        // The byte is taken modulo 100, so one step passes 12.375 seconds at the most. "t\1" is an
        // eighth of a second, and "t\140", octal for 96, is 12 seconds.
        hub.Pass(static_cast<unsigned char>(step[1]) % 100 * 0.125s);
        break;
      case 'm': hub.Mute("8"); break;
    }
    // Runs after every step that is long enough, and lets no further time pass.
    hub.Step(0s);
  }

  // Whether anybody is still in the room.
  bool End() {
    // What is still under way has to arrive first, or the players would be compared while one of
    // them knows less.
    hub.Deliver();
    const RoomService* witness = nullptr;
    for (const auto& player : honest) {
      Insist(player->IsReady(), "an honest player has lost his line");
      // Players who are elsewhere, or in no room, have nothing to compare.
      if (player->RoomName() != "r") continue;
      Insist(std::ranges::count_if(player->Members(), &Engine::RoomMember::IsMaster) == 1, "a room has not one master");
      // Comparing each player with the one before is enough, since equality carries over to the
      // third.
      if (witness) Insist(Describe(*player) == Describe(*witness), "two members see different rooms");
      witness = player.get();
    }
    return witness;
  }

private:
  // A bundle is taken apart and its events are appended one by one, while a snapshot goes by the
  // stream. A room card can be read but is sent nowhere.
  static void Send(Engine::RoomLink& link, std::string_view bytes) {
    const std::optional<RoomMessage> message = Admitted(bytes);
    if (!message) return;
    if (const auto* event = std::get_if<RoomEvent>(&*message)) link.Append(*event);
    if (const auto* events = std::get_if<Engine::RoomEvents>(&*message))
      for (const RoomEvent& event : *events) link.Append(event);
    if (const auto* snapshot = std::get_if<Engine::RoomSnapshot>(&*message)) link.Stream(*snapshot);
  }

  static void Act(RoomService& player, char deed) {
    // Taken before the deed, so that destroying and calling work on the last view the player has
    // now, or do nothing when there is none. A letter without a case does nothing.
    const auto views = player.Views();
    switch (deed) {
      case 'c': return player.CreateRoom("r", {.Properties = {{"C1", 0}}, .LobbyProperties = {"C1", "C2"}});
      case 'j': return player.JoinRoom("r");
      // Fits the room made by 'c', where C1 is 0 and is shown in the lobby.
      case 'q': return player.JoinRandomRoom(4, "", "C1 <= 0");
      case 'b': return player.JoinLobby();
      case 'l': return player.LeaveRoom();
      case 'p': return player.SetRoom({{"C2", player.LocalMember()->Id()}});
      case 'w': return player.SetLocal({{"ai", std::int32_t(player.Members().size())}});
      case 'o': return player.SetOpen(!player.Options().IsOpen);
      // Outside a room there may be no member to take the last of, so null is passed instead.
      case 'k': return player.SetMaster(player.InRoom() ? player.Members().back() : nullptr);
      case 'n': return void(player.Create("Pawn", vec3(0)));
      case 'r': return void(player.CreateRoomObject("Pawn", vec3(0)));
      case 'd': return views.empty() ? void() : player.Destroy(Ref<SceneObject>(views.back()->Host()));
      case 'a':
        if (!views.empty()) views.back()->Call("PushRPC", RpcTarget::AllInOrder, vec3(1), std::vector{1}, std::string());
    }
  }

  using Seat = std::tuple<int, std::string, bool, Engine::PropertyTable>;
  // Values only, without pointers, so that the views of two players can be compared with ==. The
  // order of the seats counts too.
  static std::tuple<std::vector<Seat>, Engine::PropertyTable, bool, bool> Describe(const RoomService& room) {
    std::vector<Seat> seats;
    for (const auto& member : room.Members())
      seats.emplace_back(member->Id(), member->AccountId(), member->IsMaster(), member->Properties());
    return {seats, room.RoomProperties(), room.Options().IsOpen, room.Options().IsVisible};
  }

  // Must stand before the players and links: their initializers use it, and it is destroyed after
  // them.
  Engine::RoomHub hub;
  std::array<std::shared_ptr<RoomService>, 3> honest{hub.AddPeer("1"), hub.AddPeer("2"), hub.AddPeer("3")};
  std::array<std::shared_ptr<Engine::RoomLink>, 2> hostile{hub.Link("8"), hub.Link("9")};
};

Inputs Evenings() {
  // Puts the mark behind every step, also the last, so that steps can be cut out and inserted
  // whole.
  const auto evening = [](const Inputs& steps) {
    std::string text;
    for (const std::string& step : steps) text += step + betweenSteps;
    return text;
  };
  const std::string joining = 'x' + Written(RoomEvent{.What = RoomEvent::Kind::Joined});
  // The first player makes the room, the second joins it, and then a hostile one does, with a
  // little time between them. All seeds start from here.
  const std::string meeting = evening({"1c", "t\1", "2j", "t\1", joining});
  // The first evening goes through the deeds of honest players. In the second the hostile player
  // falls silent and 12 seconds pass before the third player joins.
  Inputs evenings{meeting + evening({"1n", "1r", "2n", "1a", "t\2", "1d", "2p", "2w", "3b", "t\1", "3q", "t\1", "1k", "1o", "1l"}),
                  meeting + evening({"m!", "t\140", "3j"})};
  std::string everything = meeting;
  for (const std::string& message : WrittenMessages()) {
    evenings.push_back(meeting + evening({'x' + message, "t\1", 'y' + message, "3j"}));
    // The creation of a room is left out here, and the other messages follow each other in one
    // evening.
    if (message != WrittenMessages().front()) everything += evening({'x' + message, "t\1"});
  }
  evenings.push_back(everything);
  return evenings;
}

bool SpendEvening(std::string_view steps) {
  Evening evening;
  // Steps after the hundredth are ignored, which bounds the time that one input takes.
  for (int count = 0; count < 100 && !steps.empty(); ++count) evening.Step(TakeUntil(steps, betweenSteps));
  return evening.End();
}

// A step of some seed comes in, or one goes.
void ChangeEvening(std::string& steps, Luck& luck) {
  // Looks backwards from a random place for a mark and starts behind it. In "1c|2j|", with | for
  // the mark, place 4 finds the mark at 2 and gives 3. When none is found, npos + 1 wraps round to
  // 0, the start of the text.
  const auto startOfAStep = [&](const std::string& text) { return text.rfind(betweenSteps, luck() % (text.size() + 1)) + 1; };
  const auto lengthAt = [](const std::string& text, std::size_t start) {
    // Counts the mark as well: from 3 in "1c|2j|" the length is 3. Without a mark it is one too
    // many, which erase and substr cut down to the end of the text.
    return std::min(text.find(betweenSteps, start), text.size()) - start + 1;
  };
  const std::size_t place = startOfAStep(steps);
  if (luck() % 4 == 0) return void(steps.erase(place, lengthAt(steps, place)));
  static const Inputs seeds = Evenings();
  // Half of the draws take the first seed, which is rich in honest deeds; the other half take any.
  const std::string& seed = seeds[luck() % 2 ? 0 : luck() % seeds.size()];
  const std::size_t start = startOfAStep(seed);
  std::string step = seed.substr(start, lengthAt(seed, start));
  // A deed may go to another honest player than the one who did it in the seed.
  if (!step.empty() && std::isdigit(step[0])) step[0] = static_cast<char>('1' + luck() % 3);
  steps.insert(place, step);
}

const Target rooms({.Name = "rooms", .Seeds = Evenings, .Read = SpendEvening, .Mutate = ChangeEvening});

}  // namespace
}  // namespace Radez::QV::Fuzz
