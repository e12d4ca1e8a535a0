// What strangers try on a shared server, on the real program. The whole of 127.0.0.0/8 is this machine, so each attacker has an address of
// his own; after each attack, and while its lines are still open, an honest player must be served as ever.
#include <arpa/inet.h>
#include <openssl/pem.h>
#include <openssl/x509.h>

#include <csignal>
#include <future>
#include <regex>

#include <gmock/gmock.h>

#include "engine/data/Text.h"
#include "protocol/api/Quests.h"
#include "protocol/api/Rooms.h"
#include "protocol/api/Syncs.h"
#include "server/Limits.h"
#include "server/rooms/ChildProcess.h"
#include "tests/server/ServerTest.h"

namespace Radez::QV::Server {
namespace {

using namespace std::chrono_literals;
using testing::AllOf;
using testing::HasSubstr;
using testing::Not;
using Clock = std::chrono::steady_clock;

// A connection from one of this machine's addresses.
class RawLine {
public:
  RawLine(const std::string& from, int port) : line(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {inet_addr(from.c_str())}};
    EXPECT_EQ(bind(line, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    address = {.sin_family = AF_INET, .sin_port = htons(static_cast<std::uint16_t>(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    EXPECT_EQ(connect(line, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
  }
  ~RawLine() { close(line); }
  RawLine(const RawLine&) = delete;

  // False once the other side has hung up.
  bool Say(std::string_view text) {
    while (!text.empty()) {
      const ssize_t sent = send(line, text.data(), text.size(), MSG_NOSIGNAL);
      if (sent <= 0) return false;
      text.remove_prefix(static_cast<std::size_t>(sent));
    }
    return true;
  }
  // All until the other side hangs up.
  std::string Hear() {
    std::string heard;
    char part[65536];
    for (ssize_t size; (size = recv(line, part, sizeof part, 0)) > 0;) heard.append(part, static_cast<std::size_t>(size));
    return heard;
  }

private:
  int line;
};

class AttacksTest : public ServerTest {
protected:
  void Start() {
    Engine::AllowManyFiles();
    Engine::WriteFile(Output(), "");
    setenv("ASAN_OPTIONS", "quarantine_size_mb=8", true);  // or the memory that is measured would be that of what is freed
    program.emplace(Beside(), std::vector<std::string>{"--port", "0", "--data", Engine::Folders::Data() / "shared"}, Output());
    const std::regex invitation("--server http://127.0.0.1:(\\d+)");
    std::smatch found;
    std::string text;
    while (!std::regex_search(text, found, invitation)) {
      std::this_thread::sleep_for(20ms);
      text = Engine::ReadText(Output());
      if (program->ExitCode()) throw std::runtime_error("The server did not start: " + text);
    }
    port = std::stoi(found[1]);
  }
  static Engine::Path Beside() { return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "gameserver"; }
  // Nothing when it does not end.
  static std::optional<int> EndOf(ChildProcess& program) {
    for (const auto end = Clock::now() + 20s; !program.ExitCode() && Clock::now() < end;) std::this_thread::sleep_for(20ms);
    return program.ExitCode();
  }
  static Engine::Path Output() { return Engine::Folders::Data() / "output"; }

  Engine::HttpResponse Deliver(const Engine::HttpRequest& call) override {
    RawLine line(address, port);
    std::string text = call.Method + ' ' + call.Url.substr(call.Url.find('/', 8)) + " HTTP/1.1\r\nConnection: close\r\n";
    for (const auto& [name, value] : call.Headers) text += name + ": " + value + "\r\n";
    line.Say(text + "Content-Length: " + std::to_string(call.Body.size()) + "\r\n\r\n" + std::string(Engine::AsText(call.Body)));
    const std::string heard = line.Hear();
    const auto body = Engine::AsBytes(heard).subspan(std::min(heard.find("\r\n\r\n") + 4, heard.size()));
    return {.Status = std::stoi("0" + heard.substr(std::min<std::size_t>(9, heard.size()), 3)), .Body = {body.begin(), body.end()}};
  }
  // By the real clock, which the real server has.
  template <class Request>
  typename Request::Response Ask(const Request& request) {
    Engine::WallClock::SetForTests(Engine::DateTime::FromUnixSeconds(static_cast<double>(time(nullptr))));
    return Send(request);
  }
  void Register() {
    Engine::WallClock::SetForTests(Engine::DateTime::FromUnixSeconds(static_cast<double>(time(nullptr))));
    Create();
  }
  // What the server says, in English; nothing where it has done what was asked.
  template <class Request>
  std::string Complaint(const Request& request) {
    const auto response = Ask(request);
    return response.Error ? response.Error->Message : "";
  }
  // Of those that a game downloads, as it asks for it.
  static std::string LargestFile() {
    static const std::string path = [] {
      const Engine::Path content = Engine::Path(HOUSE_ROOT) / "build/content";
      std::pair<std::uintmax_t, std::string> largest;
      for (const auto& file : std::filesystem::recursive_directory_iterator(content / "assetbundles"))
        if (file.is_regular_file()) largest = std::max(largest, {file.file_size(), '/' + file.path().lexically_relative(content).string()});
      return largest.second;
    }();
    return path;
  }
  std::size_t PeakMemory() const {
    const std::string status = Engine::ReadText("/proc/" + std::to_string(program->Id()) + "/status");
    return std::stoul(status.substr(status.find("VmHWM:") + 6)) << 10;
  }

  std::optional<ChildProcess> program;
  int port = 0;
  std::string address = "127.0.0.1";  // from which the calls come
};

TEST_F(AttacksTest, AreRefusedAndHonestPlayersNoticeNothing) {
  Start();
  Register();
  std::vector<std::unique_ptr<RawLine>> lines;
  const auto open = [&]() -> RawLine& { return *lines.emplace_back(std::make_unique<RawLine>(address, port)); };
  const std::string post = "POST /users/login HTTP/1.1\r\nAccept: application/msgpack\r\nContent-Length: ";
  const std::pair<const char*, std::function<void()>> attacks[] = {
      {"hundreds of lines that send a letter now and then",
       [&] {
         for (int count = 0; count < 300; ++count) open().Say("GET / HT");
       }},
      {"a head without an end",
       [&] {
         RawLine& line = open();
         line.Say("GET / HTTP/1.1\r\nA: ");
         int megabytes = 0;
         while (megabytes < 64 && line.Say(std::string(1 << 20, 'a'))) ++megabytes;
         EXPECT_LT(megabytes, 64);
       }},
      {"a body that is no form of a game's",
       [&] {
         RawLine& line = open();
         line.Say(post + "4000000\r\n\r\n" + std::string(4'000'000, '&'));
         EXPECT_EQ(line.Hear().find(" 200 "), std::string::npos);
       }},
      {"a piecewise body without an end",
       [&] {
         RawLine& line = open();
         line.Say("POST /users/login HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n");
         int megabytes = 0;
         while (megabytes < 64 && line.Say("100000\r\n" + std::string(1 << 20, 'a') + "\r\n")) ++megabytes;
         EXPECT_LT(megabytes, 64);
       }},
      {"forms of nothing but empty fields",
       [&] {
         for (int count = 0; count < 60; ++count) {
           std::string form;
           for (int field = 0; form.size() < 60'000; ++field) form += std::to_string(field) + "=&";
           open().Say(post + std::to_string(form.size()) + "\r\n\r\n" + form);
         }
       }},
      {"from twenty addresses, more lines than the server has threads",
       [&] {
         for (std::size_t count = 0; count < 20 * Limits::Connections; ++count) {
           address = "127.0.2." + std::to_string(1 + count / Limits::Connections);
           open().Say("GET / HT");
         }
       }},
      {"downloads that nobody takes",
       [&] {
         for (int count = 0; count < 300; ++count) open().Say("GET " + LargestFile() + " HTTP/1.1\r\n\r\n");
       }},
      {"a text that is longer than its field",
       [&] { EXPECT_THAT(Complaint(UsersCreateRequest{.Name = "a", .GachaToken = std::string(1000, 'a')}), HasSubstr("could not read")); }},
      {"accounts without end",
       [&] {
         for (int count = 0; count < Limits::NewAccounts.Most; ++count)
           ASSERT_EQ(Complaint(UsersCreateRequest{.Name = "a", .GachaToken = ""}), "");
         EXPECT_THAT(Complaint(UsersCreateRequest{.Name = "a", .GachaToken = ""}), HasSubstr("Too many new games"));
       }},
      {"rooms without end",
       [&] {
         int opened = 0;
         for (int count = 0; count < 2 * Limits::NewRooms.Most; ++count) {
           if (count % 30 == 0) Register();
           opened += !Opened(Ask(RoomsLoginRequest{std::to_string(count)})).Token.empty();
         }
         EXPECT_EQ(opened, Limits::NewRooms.Most);
         int entered = 0;
         for (int count = 0; count < 2 * Limits::RoomLogins.Most; ++count) entered += !Opened(Ask(RoomsLoginRequest{"1"})).Token.empty();
         EXPECT_LT(entered, 2 * Limits::RoomLogins.Most) << "each is told to all in the room";
       }},
      {"orders to the rooms' broker: of a stranger, and forbidden ones of a player",
       [&] {
         const RoomsLogin login = Opened(Ask(RoomsLoginRequest{}));
         const int brokerPort = std::stoi(login.Address.substr(login.Address.rfind(':') + 1));
         for (const char* greeting : {"", "CONNECT {}\r\n", "CONNECT {\"jwt\":\"\",\"user\":\"$G\"}\r\n"}) {
           RawLine stranger(address, brokerPort);
           stranger.Say(greeting + std::string("SUB > 1\r\nPING\r\n"));
           EXPECT_THAT(stranger.Hear(), AllOf(HasSubstr("-ERR"), Not(HasSubstr("PONG")))) << greeting;
         }
         RawLine player(address, brokerPort);
         std::string orders = "CONNECT {\"jwt\":\"" + login.Token + "\"}\r\n";
         for (int count = 0; count < 100'000; ++count) orders += "PUB $JS.API.STREAM.DELETE.cards 0\r\n\r\n";
         player.Say(orders);
         player.Hear();  // he is put out
         const Engine::Path log = Engine::Folders::Data() / "shared/broker/broker.log";
         const auto end = Clock::now() + 10s;
         while (std::filesystem::file_size(log) > Limits::BrokerLogSize && Clock::now() < end) std::this_thread::sleep_for(50ms);
         EXPECT_LE(std::filesystem::file_size(log), Limits::BrokerLogSize);
       }},
      {"guessed transfer codes",
       [&] {
         const std::vector<UserTransfer> codes = Table<UserTransfer>(Ask(TransfersCreateRequest{}));
         ASSERT_EQ(codes.size(), 1u);
         const TransfersUpdateRequest right{std::stoull(account), codes[0].Code};
         for (int count = 0; count < Limits::WrongTransferCodes.Most; ++count)
           EXPECT_THAT(Complaint(TransfersUpdateRequest{right.AccountId, "aaaaaaaa"}), HasSubstr("is wrong"));
         EXPECT_THAT(Complaint(right), HasSubstr("Too many wrong codes"));
         address = "127.0.0.1";
         const TransfersUpdateResponse moved = Ask(right);
         ASSERT_FALSE(moved.Error) << "the owner is locked out";
         own.emplace(UnpackUserKey(moved.Payload.Key));
       }},
      {"a battle that is won as soon as it has begun",
       [&] {
         const std::uint32_t quest = 110110101;
         ASSERT_EQ(Complaint(QuestsStartRequest{.QuestId = quest, .UserPartyId = 1}), "");
         EXPECT_THAT(Complaint(QuestsCompleteRequest{.ClearTime = 60}), HasSubstr("that quickly"));
       }},
  };
  const std::size_t memory = PeakMemory();
  int attacker = 1;
  for (const auto& [name, attack] : attacks) {
    SCOPED_TRACE(name);
    address = "127.0.1." + std::to_string(++attacker);
    attack();
    address = "127.0.0.1";
    const auto since = Clock::now();
    EXPECT_EQ(Complaint(SyncsAllRequest{}), "");
    EXPECT_LT(Clock::now() - since, 2s);
    lines.clear();
  }
  EXPECT_LT(PeakMemory() - memory, std::size_t{600} << 20);  // with sanitizers, which take several times what it needs
}

TEST_F(AttacksTest, AHouseFullOfGamesIsServedBehindOneAddress) {
  Start();
  Register();
  std::list<RawLine> lines;
  for (int count = 0; count < 600; ++count) lines.emplace_back(address, port).Say("GET /assetbundles/key HTTP/1.1\r\n\r\n");
  auto playing = std::async(std::launch::async, [this] { return Complaint(SyncsAllRequest{}); });
  for (RawLine& line : lines) ASSERT_THAT(line.Hear().substr(0, 15), HasSubstr(" 200 "));
  EXPECT_EQ(playing.get(), "");
}

TEST_F(AttacksTest, AServerEndsThoughSomebodyHoldsTheLine) {
  Start();
  std::list<RawLine> lines;
  for (int count = 0; count < 100; ++count) lines.emplace_back("127.0.1.1", port).Say("GET / HT");
  const auto since = Clock::now();
  program->Signal(SIGTERM);
  while (!program->ExitCode() && Clock::now() - since < 20s) std::this_thread::sleep_for(20ms);
  EXPECT_EQ(program->ExitCode(), 0);
  EXPECT_LT(Clock::now() - since, 10s);
}

TEST_F(AttacksTest, NoOtherServerTakesTheSameRecords) {
  Start();
  const Engine::Path said = Engine::Folders::Data() / "second";
  ChildProcess second(Beside(), {"--port", "0", "--data", Engine::Folders::Data() / "shared"}, said);
  EXPECT_EQ(EndOf(second), 1);
  EXPECT_THAT(Engine::ReadText(said), HasSubstr("Another server"));
}

TEST_F(AttacksTest, AServerWhoseCertificateHasExpiredSaysSo) {
  const Engine::Path certificate = Engine::Folders::Data() / "old.crt", key = Engine::Folders::Data() / "old.key", said = Output();
  {
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> pair(EVP_EC_gen("P-256"), EVP_PKEY_free);
    const std::unique_ptr<X509, decltype(&X509_free)> old(X509_new(), X509_free);
    X509_gmtime_adj(X509_getm_notBefore(old.get()), -3600);
    X509_gmtime_adj(X509_getm_notAfter(old.get()), -60);
    X509_set_pubkey(old.get(), pair.get());
    ASSERT_GT(X509_sign(old.get(), pair.get(), EVP_sha256()), 0);
    const auto open = [](const Engine::Path& file) {
      return std::unique_ptr<BIO, decltype(&BIO_free)>(BIO_new_file(file.c_str(), "w"), BIO_free);
    };
    PEM_write_bio_X509(open(certificate).get(), old.get());
    PEM_write_bio_PrivateKey(open(key).get(), pair.get(), nullptr, nullptr, 0, nullptr, nullptr);
  }
  ChildProcess server(Beside(), {"--port", "0", "--data", Engine::Folders::Data() / "old", "--certificate", certificate, "--key", key},
                      said);
  EXPECT_EQ(EndOf(server), 1);
  EXPECT_THAT(Engine::ReadText(said), HasSubstr("expired"));
}

TEST_F(AttacksTest, AServerSpeaksToOtherMachinesOnlyOverTls) {
  for (const char* option : {"--listen", "--address"}) {
    ChildProcess open(Beside(), {option, "0.0.0.0", "--port", "0", "--data", Engine::Folders::Data() / "open"}, "/dev/null");
    EXPECT_EQ(EndOf(open), 2) << option;
  }
}

}  // namespace
}  // namespace Radez::QV::Server
