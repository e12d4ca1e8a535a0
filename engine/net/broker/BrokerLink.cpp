#include "engine/net/broker/BrokerLink.h"

#include <deque>

#include "engine/core/ErrorHook.h"
#include "engine/data/Crypto.h"
#include "engine/data/Log.h"
#include "engine/device/App.h"
#include "engine/net/RoomWire.h"
#include "engine/net/broker/BrokerLine.h"
#include "engine/net/broker/RoomSubjects.h"

namespace Engine {
namespace {

constexpr Seconds signOfLifePause = 1s, loginRetryPause = 20s;
// For as long as a place in a room may be kept.
constexpr Seconds mendingPause = 1s, longestMending = 60s;
constexpr Seconds wishPause = 2s;
constexpr Seconds wordsPause = 50ms;

// A line that breaks outside a room has failed. Inside, it is mended: a new one goes on in the room's log where the old one has ended.
class BrokerLink final : public RoomLink {
public:
  explicit BrokerLink(BrokerLinkSettings given) : settings(std::move(given)) { OpenLine(); }
  ~BrokerLink() override {
    login.Dispose();
    SendWords();
  }

  void Poll() override {
    if (line->Failure()) Mend();
    if (!words.empty() && Now() >= nextWords) SendWords();
    if (renewalDue && Now() > *renewalDue) AskForLogin();
    for (const auto& [subscription, message] : line->TakeArrivals()) {
      const std::vector<std::string> parts = RoomSubjects::Words(message.Subject);
      if (parts.size() < 3) continue;
      if (subscription == logReader.Inbox && IsNextInLog(message)) HearEvent(parts[2], message);
      for (Reader* reader : {&cardReader, &seeker})
        if (subscription == reader->Inbox && parts.size() == 4 && IsNext(*reader, message)) HearCard(parts[2], parts[3], message.Body);
      if (subscription == RoomSubjects::Live(room, "*")) HearLive(parts[2], message.Body);
    }
    const auto isStale = [](const auto& entry) { return BrokerLine::Now() - entry.second.HeardAt > RoomSubjects::CardLifetime; };
    if (std::erase_if(cards, isStale) > 0) haveCardsChanged = true;
    // This was the last frame for a while. The others would take him for present, and wait for him, or for the enemies that he leads.
    if (App::IsPaused()) {
      SendWords();
      line->Rest();
    }
  }
  bool IsOpen() override { return line->IsOpen(); }
  std::optional<RoomFailure> Failure() override {
    if (IsThrough()) return std::nullopt;  // it is mended before anybody hears of it
    if (!brokenAt) return line->Failure();
    return Now() - *brokenAt < longestMending ? std::nullopt : std::optional(RoomFailure::LostLine);
  }
  Seconds Now() override { return BrokerLine::Now(); }

  void WatchCards(bool isWatching) override {
    StopReading(cardReader);
    StopReading(seeker);
    sought.clear();
    cards.clear();
    if (!isWatching) return;
    cardReader = StartReading(std::string(RoomSubjects::AllCards));
    areCardsComplete = false;
  }
  void Seek(const std::string& name) override {
    StopReading(seeker);
    sought = Hex(AsBytes(name));
    seeker = StartReading(std::string(RoomSubjects::AllCards), sought);
  }
  bool IsSeeking() override { return !sought.empty(); }
  std::optional<std::vector<RoomCard>> NewCards() override {
    if (!areCardsComplete || !std::exchange(haveCardsChanged, false)) return std::nullopt;
    std::vector<RoomCard> all;
    for (const auto& [name, shown] : cards) all.push_back(shown.Content);
    return all;
  }

  void Follow(const std::string& name) override {
    SendWords();
    if (!logReader.Inbox.empty()) {
      StopReading(logReader);
      line->StopRepeating(RoomSubjects::Say(RoomSubjects::Live(room, settings.Account)));
      line->Unsubscribe(RoomSubjects::Live(room, "*"));
    }
    events.clear();
    snapshots.clear();
    refusal.reset();
    brokenAt.reset();
    place = 0;
    token.reset();
    isInside = false;
    room = Hex(AsBytes(name));
    if (!room.empty()) AskForLogin();
  }
  std::optional<RoomFailure> Refusal() override { return refusal; }
  // The doorkeeper has said something in the log before it is read.
  bool IsThrough() override { return logReader.LastNumber > 0; }
  void Append(const RoomEvent& event) override {
    constexpr std::size_t most = 100;
    if (!IsThrough()) return;
    token = event.Token;
    words.push_back(event);
    if (words.size() == most) SendWords();
  }
  std::optional<RoomEvent> Next() override {
    if (events.empty()) return std::nullopt;
    RoomEvent event = std::move(events.front());
    events.pop_front();
    return event;
  }
  void Stream(const RoomSnapshot& snapshot) override {
    SendWords();
    if (IsThrough()) Publish(RoomSubjects::Say(RoomSubjects::Live(room, settings.Account)), snapshot);
  }
  // Not before he sees the room's present: until then a slow line is there for what he has missed.
  std::vector<RoomSnapshot> NewSnapshots() override {
    if (!std::exchange(isListening, true)) {
      line->Subscribe(RoomSubjects::Live(room, "*"));
      heardAt.clear();
      enteredAt = Now();
    }
    std::vector<RoomSnapshot> arrived;
    for (const auto& [sender, body] : std::exchange(snapshots, {}))
      if (auto snapshot = AdmitRoomMessage<RoomSnapshot>(body, sender)) arrived.push_back(std::move(*snapshot));
    return arrived;
  }
  Seconds Silence(const std::string& account) override {
    const auto heard = heardAt.find(account);
    return Now() - (heard == heardAt.end() ? enteredAt : heard->second);
  }

private:
  struct Reader {
    std::string Inbox, Wish;  // subjects
    std::uint64_t LastNumber = 0;
  };
  struct Card {
    RoomCard Content;
    Seconds HeardAt;
  };

  void OpenLine() {
    line = std::make_unique<BrokerLine>(settings.Authority, settings.Delay);
    AskForLogin();
  }
  // A login is good for one room, or for the lobby alone.
  void AskForLogin() {
    login.Dispose();
    renewalDue.reset();
    login = settings.AskForLogin(room).Subscribe(
        [this](const BrokerLogin& given) {
          if (given.Token.empty()) {
            if (room.empty()) line->Fail(RoomFailure::Refused, "the server does not let this player near the rooms");
            refusal = RoomFailure::Closed;
            return;
          }
          line->Open(given, logReader.Inbox.empty() ? BrokerLine::For::NewRights : BrokerLine::For::Renewal);
          renewalDue = Now() + given.Lifetime / 2;
          if (!room.empty() && logReader.Inbox.empty()) Enter();
        },
        [this](const std::exception_ptr& error) {
          if (!line->IsOpen()) line->Fail(RoomFailure::Unreachable, MessageOf(error));
          renewalDue = Now() + (room.empty() || IsThrough() ? loginRetryPause : mendingPause);
        });
  }
  void Enter() {
    logReader = StartReading(room, std::to_string(place) + (isInside ? "" : RoomSubjects::Newcomer), wishPause);
    isListening = false;
    line->Repeat(RoomSubjects::Say(RoomSubjects::Live(room, settings.Account)), {}, signOfLifePause);
    heardAt.clear();
    enteredAt = Now();
  }
  void Mend() {
    if (IsThrough()) brokenAt = nextTry = Now();
    words.clear();  // they will be said again
    if (!brokenAt || Now() < nextTry) return;
    logReader = {};
    nextTry = Now() + mendingPause;
    OpenLine();
  }

  // What is said within a moment goes as one message: around each there is more than in it.
  void SendWords() {
    if (words.empty()) return;
    nextWords = Now() + wordsPause;
    RoomEvents said = std::exchange(words, {});
    const std::string log = RoomSubjects::Say(RoomSubjects::Log(room, settings.Account));
    if (WriteRoomMessage(said).size() <= LongestRoomMessage) return Publish(log, said);
    for (const RoomEvent& event : said) Publish(log, event);
  }
  // The broker would end the connection for one that is too long.
  void Publish(std::string subject, const RoomMessage& message) {
    Bytes body = WriteRoomMessage(message);
    if (body.size() <= LongestRoomMessage) return line->Publish(std::move(subject), std::move(body));
    Log::Error("A message of {} bytes is too long for a room", body.size());
  }

  // After a broker's new start players may be there before the game server, which then has not heard them: with a pause the wish is
  // repeated until it is granted. What comes twice for it counts once.
  Reader StartReading(const std::string& what, const std::string& which = "", std::optional<Seconds> pause = {}) {
    const std::string name = RandomName();
    const Reader reader{RoomSubjects::Inbox(name, settings.Account), RoomSubjects::Read(what, name, settings.Account)};
    line->Subscribe(reader.Inbox);
    const auto text = AsBytes(which);
    Bytes body(text.begin(), text.end());
    pause ? line->Repeat(reader.Wish, std::move(body), *pause) : line->Publish(reader.Wish, std::move(body));
    return reader;
  }
  void StopReading(Reader& reader) {
    if (reader.Inbox.empty()) return;
    line->StopRepeating(reader.Wish);
    line->Unsubscribe(std::exchange(reader, {}).Inbox);
  }
  // Who has missed an event no longer sees the room that the others see.
  bool IsNext(Reader& reader, const BrokerMessage& message) {
    if (message.Number > reader.LastNumber + 1) line->Fail(RoomFailure::LostLine, "a message was lost");
    if (message.Number != reader.LastNumber + 1) return false;
    ++reader.LastNumber;
    return true;
  }

  // The places in a log follow each other. Two wishes for it may have been granted, and begin at different records.
  bool IsNextInLog(const BrokerMessage& message) {
    if (message.Place == 0) refusal = RoomFailure::LostLine;  // no event: what he would go on in is no longer his room
    if (place != 0 && message.Place > place + 1) line->Fail(RoomFailure::LostLine, "a message was lost");
    if (message.Place == 0 || (place != 0 && message.Place != place + 1)) return false;
    ++logReader.LastNumber;
    return true;
  }

  void HearEvent(const std::string& sender, const BrokerMessage& message) {
    heardAt[sender] = Now();
    if (logReader.LastNumber == 1) line->StopRepeating(logReader.Wish);
    brokenAt.reset();
    place = message.Place;
    for (RoomEvent& event : AdmitRoomEvents(message.Body, sender)) {
      isInside |= sender == settings.Account && event.Token == token;
      events.emplace_back(std::move(event)).Time = message.Time;
    }
  }
  void HearLive(const std::string& sender, const Bytes& body) {
    if (sender == RoomDoorkeeper) {
      for (const auto& [member, said] : AdmitRoomSheaf(body))
        if (member != settings.Account && member != RoomDoorkeeper) HearLive(member, said);
      return;
    }
    heardAt[sender] = Now();
    constexpr std::size_t most = 1000;  // for a game that has slept
    if (body.empty()) return;
    snapshots.emplace_back(sender, body);
    if (snapshots.size() > most) snapshots.pop_front();
  }
  void HearCard(const std::string& ofRoom, const std::string& sender, const Bytes& body) {
    if (sender != RoomDoorkeeper) {  // a player who now has all that he has asked for
      if (sender != settings.Account) return;
      if (ofRoom == sought) sought.clear();
      if (ofRoom == RoomSubjects::EndOfCards && AsText(body) == cardReader.Inbox) haveCardsChanged = areCardsComplete = true;
      return;
    }
    const auto known = cards.find(ofRoom);
    if (body.empty()) {
      if (known == cards.end()) return;
      cards.erase(known);
      haveCardsChanged = true;
    } else if (const auto shown = AdmitRoomMessage<RoomCard>(body, sender)) {
      haveCardsChanged |= known == cards.end() || known->second.Content != *shown;
      cards[ofRoom] = {*shown, Now()};
    }
  }

  const BrokerLinkSettings settings;
  std::unique_ptr<BrokerLine> line;
  Subscription login;
  std::optional<Seconds> renewalDue;

  Reader cardReader, seeker;
  std::string sought;                 // while it may still come
  std::map<std::string, Card> cards;  // by room
  bool areCardsComplete = false, haveCardsChanged = false;

  std::string room;  // as it stands in subjects
  std::optional<RoomFailure> refusal;
  std::optional<Seconds> brokenAt;  // while the line is mended
  Seconds nextTry{};
  Reader logReader;
  std::uint64_t place = 0;            // in its log
  std::optional<std::int32_t> token;  // of what he says there
  bool isInside = false;              // or has at least read there that he would be
  std::deque<RoomEvent> events;
  std::deque<std::pair<std::string, Bytes>> snapshots;  // with their senders
  std::map<std::string, Seconds> heardAt;
  bool isListening = false;  // to what the others show
  RoomEvents words;          // that are not sent yet
  Seconds nextWords{};
  Seconds enteredAt{};
};

}  // namespace

std::shared_ptr<RoomLink> MakeBrokerLink(BrokerLinkSettings settings) { return std::make_shared<BrokerLink>(std::move(settings)); }

}  // namespace Engine
