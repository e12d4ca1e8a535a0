#pragma once
// The server that a player without the studio's servers plays against: the game's API, and the host of its content. The game calls it
// directly, or over loopback; tests call it as they like.
#include <atomic>
#include <mutex>
#include <thread>

#include "engine/net/Http.h"
#include "server/Call.h"
#include "server/ContentHost.h"
#include "server/DailyCopy.h"

namespace Radez::QV::Server {

class GameServer {
public:
  struct Settings {
    Engine::Path Database;               // the players' records
    Engine::Path Content;                // what the content build wrote
    std::optional<std::uint32_t> Seed;   // of its luck, for runs that must come out the same
    const RoomBroker* Broker = nullptr;  // for the rooms of those who share it
  };
  explicit GameServer(const Settings& settings);

  // The language of the texts that the caller reads.
  static std::string_view LanguageOf(std::string_view acceptLanguage);
  // From any thread; players' records are changed by one call at a time. The address is a stranger's: what he may do is counted by it.
  Engine::HttpResponse Answer(const Engine::HttpRequest& request, const std::string& address = "");

  const ContentHost& Content() const { return content; }

  // --- For tests ---
  MasterData& Masters() { return masters.at("en"); }
  Database& Records() { return database; }
  void AsPlayer(std::uint64_t account, const std::function<void(Call&)>& work);
  // What the next calls of the API get in place of an answer, in order: a status without a body, or no exchange at all.
  struct Fault {
    int Status = 0;
    std::string Error;
    bool DoesTheWork = false;  // the call is answered, and the answer is lost on its way
  };
  void Break(Fault fault) { faults.push_back(std::move(fault)); }
  std::size_t CallCount() const { return calls; }

private:
  GameServer(const Settings& settings, DailyCopy::Opened records);
  void CopyDaily();

  using Versions = std::unordered_map<std::string_view, std::string_view>;  // by table
  struct Received {
    std::string_view Path;
    const EndpointInfo& Endpoint;
    const Engine::HttpRequest& Request;
    const Protocol::FormFields& Form;
    std::string_view Language;
    Versions Masters, Records;  // that the device holds
  };
  struct Reply {
    Engine::Bytes Body;
    std::chrono::seconds Age{0};  // of one that was kept, and is given again
  };
  // By what a second try of a call is known; what is empty says nothing.
  struct TryName {
    std::string Token;
    std::uint64_t Caller = 0;
    std::string Call;
  };

  Engine::HttpResponse AnswerCall(const Engine::HttpRequest& request, const std::string& address, std::string_view path,
                                  std::string_view query);
  Reply Work(const Received& received, const std::string& address);
  std::optional<Protocol::SecureSessionPad> FindCaller(Call& call, const Received& received) const;
  void CheckSignature(const Call& call, const Received& received);
  static TryName NameOf(const Call& call, const Received& received);
  std::optional<Reply> FindEarlierReply(const Call& call, const TryName& name) const;
  Reply AskToUpdate(std::string_view language) const;
  Reply AnswerAnew(Call& call, const Received& received, const TryName& name);
  static Versions ReadVersions(std::string_view header);
  void Envelop(const Call& call, const Received& received, Protocol::ResponseBase& response) const;
  bool IsReplay(std::string_view path, const std::string& signature, const std::string& callSignature, std::int64_t signedAt);
  std::int64_t Now() const;

  std::mutex mutex;
  Database database;
  std::map<std::string_view, MasterData> masters;  // by language
  ContentHost content;
  std::mt19937_64 luck;
  const RoomBroker* broker;
  struct Seen {
    std::int64_t CameAt;
    bool IsBound;  // to its call, by a signature of its own
  };
  std::map<std::pair<std::int64_t, std::string>, Seen> signatures;  // that would still be accepted, by the time that they are for
  std::vector<Fault> faults;
  std::string assetBundleKey;
  std::atomic<std::size_t> calls = 0;
  const Engine::Path recordsFile;
  std::chrono::steady_clock::time_point nextCopy{};
  std::jthread copying;
};

}  // namespace Radez::QV::Server
