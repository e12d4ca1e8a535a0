#include "engine/net/broker/BrokerLink.h"

#include <deque>

#include "engine/core/ErrorHook.h"
#include "engine/data/Crypto.h"
#include "engine/data/Log.h"
#include "engine/net/RoomWire.h"
#include "engine/net/broker/BrokerLine.h"
#include "engine/net/broker/RoomSubjects.h"

namespace Engine {
namespace {

constexpr Seconds signOfLifePause = 1s, loginRetryPause = 20s;

class BrokerLink final : public RoomLink {
public:
  explicit BrokerLink(BrokerLinkSettings given) : settings(std::move(given)), line(settings.Authority, settings.Delay) { AskForLogin(); }
  ~BrokerLink() override {
    login.Dispose();
    Show(std::nullopt);
  }

  void Poll() override {
    if (renewalDue && Now() > *renewalDue) AskForLogin();
    for (const auto& [subscription, message] : line.TakeArrivals()) {
      const std::vector<std::string> words = RoomSubjects::Words(message.Subject);
      if (words.size() != 3) continue;
      if (subscription == logReader.Inbox && IsNext(logReader, message)) HearEvent(words[2], message);
      if (subscription == cardReader.Inbox && IsNext(cardReader, message)) HearCard(words[1], words[2], message.Body);
      if (subscription == RoomSubjects::Live(room, "*")) HearLive(words[2], message.Body);
    }
    const auto isStale = [](const auto& entry) { return BrokerLine::Now() - entry.second.HeardAt > RoomSubjects::CardLifetime; };
    if (std::erase_if(cards, isStale) > 0) haveCardsChanged = true;
  }
  bool IsOpen() override { return line.IsOpen(); }
  std::optional<RoomFailure> Failure() override { return line.Failure(); }
  Seconds Now() override { return BrokerLine::Now(); }

  void WatchCards(bool isWatching) override {
    StopReading(cardReader);
    cards.clear();
    if (!isWatching) return;
    cardReader = StartReading(std::string(RoomSubjects::AllCards));
    // When this empty card comes back, all that stood before it have come.
    endOfCards = RandomName();
    line.Publish(RoomSubjects::Card(endOfCards, settings.Account));
  }
  std::optional<std::vector<RoomCard>> NewCards() override {
    if (!endOfCards.empty() || !std::exchange(haveCardsChanged, false)) return std::nullopt;
    std::vector<RoomCard> all;
    for (const auto& [name, card] : cards) all.push_back(card.Content);
    return all;
  }

  void Follow(const std::string& name) override {
    if (!room.empty()) {
      Show(std::nullopt);
      StopReading(logReader);
      line.StopRepeating(RoomSubjects::Live(room, settings.Account));
      line.Unsubscribe(RoomSubjects::Live(room, "*"));
    }
    events.clear();
    snapshots.clear();
    heardAt.clear();
    room = Hex(AsBytes(name));
    if (room.empty()) return;
    followedAt = Now();
    logReader = StartReading(room);
    line.Subscribe(RoomSubjects::Live(room, "*"));
    line.Repeat(RoomSubjects::Live(room, settings.Account), {}, signOfLifePause);
  }
  void Append(const RoomEvent& event) override { Publish(RoomSubjects::Log(room, settings.Account), event); }
  std::optional<RoomEvent> Next() override {
    if (events.empty()) return std::nullopt;
    RoomEvent event = std::move(events.front());
    events.pop_front();
    return event;
  }
  void Show(const std::optional<RoomCard>& card) override {
    const std::string subject = RoomSubjects::Card(room, settings.Account);
    const std::optional<Bytes> body = card ? BodyOf(*card) : std::nullopt;  // any member can make it too long
    const bool wasShowing = std::exchange(isShowing, body.has_value());
    if (body) return line.Repeat(subject, *body, RoomSubjects::CardLifetime / 3);
    if (!wasShowing) return;
    line.StopRepeating(subject);
    line.Publish(subject);
  }
  void Stream(const RoomSnapshot& snapshot) override { Publish(RoomSubjects::Live(room, settings.Account), snapshot); }
  std::vector<RoomSnapshot> NewSnapshots() override {
    std::vector<RoomSnapshot> newest;
    for (const auto& [sender, body] : std::exchange(snapshots, {}))
      if (auto snapshot = AdmitRoomMessage<RoomSnapshot>(body, sender)) newest.push_back(std::move(*snapshot));
    return newest;
  }
  Seconds Silence(const std::string& account) override {
    const auto heard = heardAt.find(account);
    return Now() - (heard == heardAt.end() ? followedAt : heard->second);
  }

private:
  struct Reader {
    std::string Inbox;
    std::uint64_t LastNumber = 0;
  };
  struct Card {
    RoomCard Content;
    Seconds HeardAt;
  };

  void AskForLogin() {
    renewalDue.reset();
    login = settings.AskForLogin().Subscribe(
        [this](const BrokerLogin& given) {
          line.Open(given);
          renewalDue = Now() + given.Lifetime / 2;
        },
        [this](const std::exception_ptr& error) {
          if (!line.IsOpen()) line.Fail(RoomFailure::Unreachable, MessageOf(error));
          renewalDue = Now() + loginRetryPause;
        });
  }

  // The broker would end the connection for one that is too long.
  static std::optional<Bytes> BodyOf(const RoomMessage& message) {
    Bytes body = WriteRoomMessage(message);
    if (body.size() <= LongestRoomMessage) return body;
    Log::Error("A message of {} bytes is too long for a room", body.size());
    return std::nullopt;
  }
  void Publish(std::string subject, const RoomMessage& message) {
    if (std::optional<Bytes> body = BodyOf(message)) line.Publish(std::move(subject), std::move(*body));
  }

  Reader StartReading(const std::string& what) {
    const std::string name = RandomName();
    line.Subscribe(RoomSubjects::Inbox(name, settings.Account));
    line.Publish(RoomSubjects::Read(what, name, settings.Account));
    return {RoomSubjects::Inbox(name, settings.Account)};
  }
  void StopReading(Reader& reader) {
    if (!reader.Inbox.empty()) line.Unsubscribe(std::exchange(reader, {}).Inbox);
  }
  // Who has missed an event no longer sees the room that the others see.
  bool IsNext(Reader& reader, const BrokerMessage& message) {
    if (message.Number > reader.LastNumber + 1) line.Fail(RoomFailure::LostLine, "a message was lost");
    if (message.Number != reader.LastNumber + 1) return false;
    ++reader.LastNumber;
    return true;
  }

  void HearEvent(const std::string& sender, const BrokerMessage& message) {
    heardAt[sender] = Now();
    if (auto event = AdmitRoomMessage<RoomEvent>(message.Body, sender)) events.emplace_back(std::move(*event)).Time = message.Time;
  }
  void HearLive(const std::string& sender, const Bytes& body) {
    heardAt[sender] = Now();
    if (!body.empty()) snapshots[sender] = body;
  }
  void HearCard(const std::string& ofRoom, const std::string& sender, const Bytes& body) {
    const auto known = cards.find({ofRoom, sender});
    if (ofRoom == endOfCards) {
      endOfCards.clear();
      haveCardsChanged = true;
    } else if (body.empty()) {
      if (known == cards.end()) return;
      cards.erase(known);
      haveCardsChanged = true;
    } else if (const auto card = AdmitRoomMessage<RoomCard>(body, sender)) {
      haveCardsChanged |= known == cards.end() || known->second.Content != *card;
      cards[{ofRoom, sender}] = {*card, Now()};
    }
  }

  const BrokerLinkSettings settings;
  BrokerLine line;
  Subscription login;
  std::optional<Seconds> renewalDue;

  Reader cardReader;
  // By room and sender: from outside nobody can tell who is a room's master, so one player's card never displaces another's.
  std::map<std::pair<std::string, std::string>, Card> cards;
  std::string endOfCards;  // while they are not complete
  bool haveCardsChanged = false;

  std::string room;  // as it stands in subjects
  Reader logReader;
  std::deque<RoomEvent> events;
  std::map<std::string, Bytes> snapshots;  // these two by sender
  std::map<std::string, Seconds> heardAt;
  Seconds followedAt{};
  bool isShowing = false;
};

}  // namespace

std::shared_ptr<RoomLink> MakeBrokerLink(BrokerLinkSettings settings) { return std::make_shared<BrokerLink>(std::move(settings)); }

}  // namespace Engine
