/*
 * Puts the C interface of NATS behind C++ types: what the library hands out belongs to an owner
 * that frees it, and an unexpected status becomes a BrokerError. The constructor gathers the
 * options and connects; publishing, inboxes and the care of streams then share that one
 * connection. An inbox gives out messages when it is read, and at its end leaves its subscription
 * in a list that it shares with the connection. Calls for streams make a short-lived context for
 * themselves.
 */
#include "engine/net/broker/BrokerConnection.h"

#include <nats/nats.h>

#include <mutex>

namespace Engine {
namespace {

// Silence is noticed after pingPause times one more than the pings allowed: 1 s * (6 + 1) = 7 s,
// or 1 s * (15 + 1) = 16 s for the own process. The times in the header follow from these numbers.
constexpr Seconds connectPatience = 10s, writePatience = 5s, pingPause = 1s;
constexpr int mostPingsUnanswered = 6, mostOfOwnProcess = 15;  // whoever runs the broker would end all its lines
// Who comes back is sent all that he has missed at once.
constexpr int mostWaitingMessages = 1'000'000, mostWaitingBytes = 128 << 20;

template <class T, void (*destroy)(T*)>
struct Destroyer {
  void operator()(T* owned) const { destroy(owned); }
};
template <class T, void (*destroy)(T*)>
using Owned = std::unique_ptr<T, Destroyer<T, destroy>>;

// Rounds to the nearest: 0.0006 s becomes 1 ms, but 0.0004 s becomes 0, which is no wait at all.
std::int64_t InMilliseconds(Seconds time) { return std::chrono::round<std::chrono::milliseconds>(time).count(); }
std::int64_t InNanoseconds(Seconds time) { return std::chrono::round<std::chrono::nanoseconds>(time).count(); }

void Succeed(natsStatus status) {
  if (status != NATS_OK) throw BrokerError(natsStatus_GetText(status), status == NATS_CONNECTION_AUTH_FAILED);
}

// For the library's calls that make something: its place is their first parameter.
template <class Owner, class Make, class... Arguments>
Owner Made(Make make, Arguments... arguments) {
  // Made<NatsSubscription>(natsConnection_SubscribeSync, connection, subject) calls
  // natsConnection_SubscribeSync(&made, connection, subject). If that fails, Succeed throws before
  // there is an owner.
  typename Owner::pointer made = nullptr;
  Succeed(make(&made, arguments...));
  return Owner(made);
}

using NatsSubscription = Owned<natsSubscription, natsSubscription_Destroy>;

// The library's reader may still be at a message for an inbox that goes, so what is left of it stays until the connection has ended.
struct LeftInboxes {
  std::mutex Mutex;
  std::vector<NatsSubscription> Subscriptions;
};

class NatsInbox final : public BrokerInbox {
public:
  NatsInbox(natsConnection* connection, const std::string& subject, std::shared_ptr<LeftInboxes> left)
      : subscription(Made<NatsSubscription>(natsConnection_SubscribeSync, connection, subject.c_str())), left(std::move(left)) {
    // The limits hold for each inbox by itself; beyond either, the library drops what comes.
    Succeed(natsSubscription_SetPendingLimits(subscription.get(), mostWaitingMessages, mostWaitingBytes));
  }
  ~NatsInbox() override {
    // The result is passed over, since a destructor must not throw and a connection that has ended
    // has nothing left to unsubscribe.
    natsSubscription_Unsubscribe(subscription.get());
    const std::lock_guard lock(left->Mutex);
    left->Subscriptions.push_back(std::move(subscription));
  }

  std::optional<BrokerMessage> Next(Seconds wait) override {
    natsMsg* received = nullptr;
    const natsStatus status = natsSubscription_NextMsg(&received, subscription.get(), InMilliseconds(wait));
    // An empty inbox is no error. Other failures throw, so a loop over Next ends with nullopt or
    // with a BrokerError.
    if (status == NATS_TIMEOUT) return std::nullopt;
    Succeed(status);
    const Owned<natsMsg, natsMsg_Destroy> owner(received);
    // This still points into the library's message, which goes with its owner on return; hence the
    // copy into Body.
    const auto body = AsBytes({natsMsg_GetData(received), static_cast<std::size_t>(natsMsg_GetDataLength(received))});
    BrokerMessage message{.Subject = natsMsg_GetSubject(received), .Body = {body.begin(), body.end()}};
    // The library reads these data from the reply subject of what a stream's reader sends. Other
    // messages keep Number and Place at 0, by which BrokerLink knows that they are no events of a
    // log.
    if (jsMsgMetaData* stored = nullptr; natsMsg_GetReply(received) && natsMsg_GetMetaData(&stored, received) == NATS_OK) {
      message.Number = stored->Sequence.Consumer;
      message.Place = stored->Sequence.Stream;
      message.Time = std::chrono::nanoseconds(stored->Timestamp);
      jsMsgMetaData_Destroy(stored);
    }
    return message;
  }

private:
  NatsSubscription subscription;
  std::shared_ptr<LeftInboxes> left;
};

// The library frees what these two hand it.
natsStatus GiveToken(char** token, char**, void* text) {
  *token = strdup(static_cast<const char*>(text));
  return NATS_OK;
}
// It insists on a signature, which the broker does not look at for a token that stands for itself.
natsStatus GiveNoSignature(char**, unsigned char** signature, int* length, const char*, void*) {
  *length = 1;
  *signature = static_cast<unsigned char*>(calloc(1, 1));
  return NATS_OK;
}

}  // namespace

// The members end in reverse order: first Connection, then Left, then Token, to which the library
// has a bare pointer. In another order they could go while the connection still uses them.
struct BrokerConnection::Handles {
  std::string Token;
  // Shared, because an inbox may go after its connection, as the old ones do when BrokerLine moves
  // over, and needs the list even then.
  std::shared_ptr<LeftInboxes> Left = std::make_shared<LeftInboxes>();
  Owned<natsConnection, natsConnection_Destroy> Connection;

  auto Streams() const { return Made<Owned<jsCtx, jsCtx_Destroy>>(natsConnection_JetStream, Connection.get(), nullptr); }
};

BrokerConnection::BrokerConnection(const BrokerLogin& login, const Trust& trust) : handles(std::make_unique<Handles>()) {
  handles->Token = login.Token;
  const auto owner = Made<Owned<natsOptions, natsOptions_Destroy>>(natsOptions_Create);
  natsOptions* options = owner.get();
  Succeed(natsOptions_SetURL(options, login.Address.c_str()));
  Succeed(natsOptions_SetUserCredentialsCallbacks(options, GiveToken, handles->Token.data(), GiveNoSignature, nullptr));
  // If the library reconnected by itself, what was sent meanwhile would be missing without a word.
  // So a break is final, and going on takes a new BrokerConnection.
  Succeed(natsOptions_SetAllowReconnect(options, false));
  Succeed(natsOptions_SetTimeout(options, InMilliseconds(connectPatience)));
  Succeed(natsOptions_SetWriteDeadline(options, InMilliseconds(writePatience)));
  Succeed(natsOptions_SetPingInterval(options, InMilliseconds(pingPause)));
  Succeed(natsOptions_SetMaxPingsOut(options, trust.IsOwnProcess ? mostOfOwnProcess : mostPingsUnanswered));
  Succeed(natsOptions_SetSendAsap(options, true));
  Succeed(natsOptions_SetNoEcho(options, true));
  // Else it prints them; those that matter show where an inbox is read.
  Succeed(natsOptions_SetErrorHandler(
      options, [](natsConnection*, natsSubscription*, natsStatus, void*) {}, nullptr));
  if (login.Address.starts_with("tls://")) {
    Succeed(natsOptions_SetSecure(options, true));
    if (trust.IsOwnProcess) Succeed(natsOptions_SkipServerVerification(options, true));
    if (!trust.Authority.empty()) Succeed(natsOptions_LoadCATrustedCertificates(options, trust.Authority.c_str()));
  }
  handles->Connection = Made<decltype(handles->Connection)>(natsConnection_Connect, options);
}

BrokerConnection::~BrokerConnection() = default;

bool BrokerConnection::IsBroken() const { return natsConnection_Status(handles->Connection.get()) != NATS_CONN_STATUS_CONNECTED; }

// Success means that the connection has taken the message, not that the broker has it; Flush waits
// for that.
void BrokerConnection::Publish(const std::string& subject, std::span<const std::byte> body, const std::string& answerTo) {
  natsConnection* connection = handles->Connection.get();
  const int size = static_cast<int>(body.size());
  Succeed(answerTo.empty() ? natsConnection_Publish(connection, subject.c_str(), body.data(), size)
                           : natsConnection_PublishRequest(connection, subject.c_str(), answerTo.c_str(), body.data(), size));
}

std::unique_ptr<BrokerInbox> BrokerConnection::Subscribe(const std::string& subject) {
  return std::make_unique<NatsInbox>(handles->Connection.get(), subject, handles->Left);
}

// Sends a ping and waits for the answer. As both directions keep their order, the broker has then
// handled what was sent before, and what it sent ahead of the answer has come in. BrokerLine needs
// both to move over.
void BrokerConnection::Flush(Seconds patience) {
  Succeed(natsConnection_FlushTimeout(handles->Connection.get(), InMilliseconds(patience)));
}

void BrokerConnection::AddStream(const BrokerStream& stream) {
  const char* subjects = stream.Subjects.c_str();
  jsStreamConfig config;
  // Has to come first, as it overwrites the whole struct with defaults. The config only borrows
  // its strings, which must last until js_AddStream returns.
  jsStreamConfig_Init(&config);
  config.Name = stream.Name.c_str();
  config.Subjects = &subjects;
  config.SubjectsLen = 1;
  config.Storage = stream.OutlivesBroker ? js_FileStorage : js_MemoryStorage;
  config.MaxAge = InNanoseconds(stream.KeptFor);
  config.MaxBytes = stream.MostBytes;
  config.MaxMsgsPerSubject = stream.MostOfASubject;
  // A receipt goes to whatever subject the sender names, with the broker's own rights.
  config.NoAck = true;
  config.DenyDelete = config.DenyPurge = true;
  Succeed(js_AddStream(nullptr, handles->Streams().get(), &config, nullptr, nullptr));
}

void BrokerConnection::RemoveStream(const std::string& name) {
  Succeed(js_DeleteStream(handles->Streams().get(), name.c_str(), nullptr, nullptr));
}

std::map<std::string, BrokerConnection::StreamContent> BrokerConnection::Streams() {
  const auto context = handles->Streams();
  std::map<std::string, StreamContent> streams;
  jsStreamNamesList* names = nullptr;
  const natsStatus status = js_StreamNames(&names, context.get(), nullptr, nullptr);
  if (status == NATS_NOT_FOUND) return streams;
  Succeed(status);
  const Owned<jsStreamNamesList, jsStreamNamesList_Destroy> owner(names);
  // Each name costs another request, so the numbers are not of one moment, and a stream removed in
  // between makes the whole call throw.
  for (const char* name : std::span(names->List, static_cast<std::size_t>(names->Count))) streams[name] = ContentOf(name);
  return streams;
}

BrokerConnection::StreamContent BrokerConnection::ContentOf(const std::string& stream) {
  const auto context = handles->Streams();
  const auto info = Made<Owned<jsStreamInfo, jsStreamInfo_Destroy>>(js_GetStreamInfo, context.get(), stream.c_str(), nullptr, nullptr);
  // Filled by position, so the order of the fields in StreamContent counts. After 100 messages of
  // which the oldest 90 were dropped, Messages is 10 and End still 100.
  return {info->State.Msgs, info->State.Bytes, info->Config->MaxBytes, info->State.LastSeq};
}

void BrokerConnection::AddReader(const std::string& stream, const std::string& subjects, const std::string& inbox, std::uint64_t after) {
  jsConsumerConfig config;
  jsConsumerConfig_Init(&config);
  config.FilterSubject = subjects.c_str();
  config.DeliverSubject = inbox.c_str();
  // Places count from 1, which leaves 0 free to mean everything. After 40 the reader starts at 41.
  config.DeliverPolicy = after == 0 ? js_DeliverAll : js_DeliverByStartSequence;
  if (after != 0) config.OptStartSeq = after + 1;
  config.AckPolicy = js_AckNone;
  config.MemoryStorage = true;  // a new start of the broker ends its lines, and would take longer with each reader that there was
  Succeed(js_AddConsumer(nullptr, handles->Streams().get(), stream.c_str(), &config, nullptr, nullptr));
}

}  // namespace Engine
