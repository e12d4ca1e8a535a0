#include "server/Door.h"

#include <arpa/inet.h>
#include <openssl/bio.h>
#include <poll.h>

#include "server/Limits.h"

namespace Radez::QV::Server {
namespace {

using Clock = std::chrono::steady_clock;

// One who has a network of the newer kind has all addresses that begin alike.
std::string AddressOf(socket_t socket) {
  sockaddr_storage peer{};
  socklen_t size = sizeof peer;
  char text[INET6_ADDRSTRLEN] = "";
  if (getpeername(socket, reinterpret_cast<sockaddr*>(&peer), &size) != 0) return text;
  if (peer.ss_family == AF_INET) {
    inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in&>(peer).sin_addr, text, sizeof text);
    return text;
  }
  in6_addr address = reinterpret_cast<const sockaddr_in6&>(peer).sin6_addr;
  if (!IN6_IS_ADDR_V4MAPPED(&address)) std::fill(address.s6_addr + 8, address.s6_addr + 16, std::uint8_t{0});
  inet_ntop(AF_INET6, &address, text, sizeof text);
  return text;
}

// Each version of the web library asks in words of its own whether a connection still stands, so that none of these can say `override`.
struct Standing : httplib::Stream {
  virtual bool HasEnded() const = 0;
  bool is_readable() const { return !HasEnded(); }
  bool is_writable() const { return !HasEnded(); }
  bool wait_readable() const { return !HasEnded(); }
  bool wait_writable() const { return !HasEnded(); }
  time_t duration() const { return 0; }
};

}  // namespace

// One connection, as the web library reads and writes it. It ends where a limit does, and then stays ended.
class Door::Line final : public Standing {
public:
  Line(socket_t socket, SSL_CTX* tls, Guest& guest) : line(socket), guest(guest) {
    fcntl(line, F_SETFL, fcntl(line, F_GETFL) | O_NONBLOCK);
    // The system would take megabytes for one who takes nothing, and then not say for long whether he takes any.
    const int held = 4 * Limits::AnswerPiece;
    setsockopt(line, SOL_SOCKET, SO_SNDBUF, &held, sizeof held);
    bio = BIO_new_socket(line, BIO_NOCLOSE);
    if (tls) bio = BIO_push(BIO_new_ssl(tls, 0), bio);
  }
  ~Line() override { BIO_free_all(bio); }
  Line(const Line&) = delete;

  // Whether another request begins in time. It may then take so long, and no more bytes than a request has.
  bool AwaitRequest(Clock::duration patience) {
    since = Clock::now();
    end = since + patience;
    if (taken == held && !Fill()) return false;
    end = Clock::now() + Limits::RequestTime;
    allowed = Limits::RequestSize;
    return true;
  }
  bool HasEnded() const override { return hasEnded; }

  ssize_t read(char* to, std::size_t size) override {
    size = std::min(size, allowed);
    if (size == 0 || (taken == held && !Fill())) {
      hasEnded = true;
      return -1;
    }
    size = std::min(size, held - taken);
    std::copy_n(buffer + taken, size, to);
    taken += size;
    allowed -= size;
    return static_cast<ssize_t>(size);
  }
  // The library goes on with what is left.
  ssize_t write(const char* from, std::size_t size) override {
    size = std::min(size, Limits::AnswerPiece);
    since = Clock::now();
    end = since + Limits::AnswerTime;
    for (std::size_t sent = 0; sent < size;) {
      const int count = Try([&] { return BIO_write(bio, from + sent, static_cast<int>(size - sent)); });
      if (count <= 0) return -1;
      sent += static_cast<std::size_t>(count);
    }
    return static_cast<ssize_t>(size);
  }
  void get_remote_ip_and_port(std::string& ip, int& port) const override {
    ip = guest.Address;
    port = 0;
  }
  void get_local_ip_and_port(std::string&, int&) const override {}
  socket_t socket() const override { return line; }

private:
  bool Fill() {
    const int count = Try([this] { return BIO_read(bio, buffer, sizeof buffer); });
    taken = 0;
    held = static_cast<std::size_t>(std::max(count, 0));
    return held > 0;
  }
  // Until it gives something, the visitor hangs up, or the time is over.
  template <class Call>
  int Try(Call call) {
    while (!hasEnded) {
      if (const int count = call(); count > 0) return count;
      const auto left = std::chrono::ceil<std::chrono::milliseconds>(end - Clock::now()).count();
      pollfd wish{line, static_cast<short>(BIO_should_write(bio) ? POLLOUT : POLLIN), 0};
      guest.KeepsWaitingSince = since.time_since_epoch().count();
      if (!BIO_should_retry(bio) || left <= 0 || poll(&wish, 1, static_cast<int>(left)) <= 0) hasEnded = true;
      guest.KeepsWaitingSince = 0;
    }
    return -1;
  }

  socket_t line;
  Guest& guest;
  BIO* bio;
  Clock::time_point since, end;  // of what he is to do now: to ask, or to take the next piece
  std::size_t allowed = 0, taken = 0, held = 0;
  bool hasEnded = false;
  char buffer[4096];
};

Door::Door(const Engine::Path& certificate, const Engine::Path& key) {
  new_task_queue = [] { return new httplib::ThreadPool(Limits::Threads + Limits::SpareThreads); };  // a connection keeps its thread
  if (certificate.empty()) return;
  tls.reset(SSL_CTX_new(TLS_server_method()));
  SSL_CTX_set_min_proto_version(tls.get(), TLS1_2_VERSION);
  SSL_CTX_set_options(tls.get(), SSL_OP_NO_RENEGOTIATION);
  SSL_CTX_set_mode(tls.get(), SSL_MODE_ENABLE_PARTIAL_WRITE | SSL_MODE_ACCEPT_MOVING_WRITE_BUFFER | SSL_MODE_RELEASE_BUFFERS);
  if (SSL_CTX_use_certificate_chain_file(tls.get(), certificate.c_str()) != 1 ||
      SSL_CTX_use_PrivateKey_file(tls.get(), key.c_str(), SSL_FILETYPE_PEM) != 1 || SSL_CTX_check_private_key(tls.get()) != 1)
    throw std::runtime_error("The certificate or its key cannot be used");
  if (X509_cmp_current_time(X509_get0_notAfter(SSL_CTX_get0_certificate(tls.get()))) < 0)
    throw std::runtime_error("The certificate has expired, and no game would come in; --help shows how to make another");
}

void Door::Close() {
  std::unique_lock lock(mutex);
  isClosing = true;
  stop();
  for (const auto& [socket, guest] : open) shutdown(socket, SHUT_RD);
  hasLeft.wait_for(lock, Limits::FarewellTime, [this] { return open.empty(); });
  for (const auto& [socket, guest] : open) shutdown(socket, SHUT_RDWR);
}

bool Door::process_and_close_socket(socket_t socket) {
  const std::string address = AddressOf(socket);
  Guest* guest = Enter(address, socket);
  if (!guest) return false;
  for (; guest; guest = Next(address, socket)) Serve(socket, *guest);
  return true;
}

// Whether this thread is to serve him; else he is sent away, or waits for one of his own address to be done.
Door::Guest* Door::Enter(const std::string& address, socket_t socket) {
  const std::lock_guard lock(mutex);
  Party& party = parties[address];
  if (isClosing || party.Waiting.size() >= Limits::WaitingConnections) {
    close(socket);
    return nullptr;
  }
  if (party.Served >= Limits::Connections) {
    party.Waiting.push_back(socket);
    return nullptr;
  }
  if (open.size() >= Limits::Threads) MakeRoom();
  ++party.Served;
  return &open.try_emplace(socket, address).first->second;
}

// Whoever comes finds a thread. Of the address that has the most of them, the line gives way that has kept the server waiting longest.
void Door::MakeRoom() {
  const auto rank = [this](const auto& line) { return std::pair(parties[line.second.Address].Served, -line.second.KeepsWaitingSince); };
  auto longest = open.end();
  for (auto line = open.begin(); line != open.end(); ++line)
    if (line->second.KeepsWaitingSince != 0 && (longest == open.end() || rank(*line) > rank(*longest))) longest = line;
  if (longest == open.end()) return;
  shutdown(longest->first, SHUT_RDWR);
  longest->second.KeepsWaitingSince = 0;  // the next one who comes takes the place of another
}

void Door::Serve(socket_t socket, Guest& guest) {
  Line line(socket, tls.get(), guest);
  // The first one has a handshake before it.
  std::chrono::seconds patience = Limits::RequestTime;
  for (bool isLast = false; !isLast && line.AwaitRequest(patience); patience = Limits::IdleTime) {
    // One who downloads must not keep the others of his house waiting until he has all.
    const bool makesRoom = IsAwaited(guest.Address);
    const auto answer = [&](auto& self) {
      if constexpr (requires { self.process_request(line, makesRoom, isLast, nullptr); })
        return self.process_request(line, makesRoom, isLast, nullptr);
      else  // newer versions of the library
        return self.process_request(line, guest.Address, 0, "", 0, makesRoom, isLast, nullptr);
    };
    if (!answer(*this) || line.HasEnded()) return;
    isLast |= makesRoom;
  }
}

bool Door::IsAwaited(const std::string& address) {
  const std::lock_guard lock(mutex);
  return !parties[address].Waiting.empty();
}

Door::Guest* Door::Next(const std::string& address, socket_t& socket) {
  const std::lock_guard lock(mutex);
  open.erase(socket);
  close(socket);
  Party& party = parties[address];
  if (!party.Waiting.empty() && !isClosing) {
    socket = party.Waiting.front();
    party.Waiting.pop_front();
    return &open.try_emplace(socket, address).first->second;
  }
  for (const socket_t waiting : party.Waiting) close(waiting);
  party.Waiting.clear();
  if (--party.Served == 0) parties.erase(address);
  hasLeft.notify_all();
  return nullptr;
}

}  // namespace Radez::QV::Server
