#include "engine/device/FolderClaim.h"

#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "engine/data/Crypto.h"

namespace Engine {

// The system knows the name of a socket only as long as its program lives, so there is no file that could be left behind.
FolderClaim::FolderClaim(const Path& folder, std::string_view words)
    : place(socket(AF_UNIX, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)) {
  const std::string name = '\0' + ("folder-" + Hex(Sha256(AsBytes(std::filesystem::weakly_canonical(folder).native()))));
  sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
  std::memcpy(address.sun_path, name.data(), name.size());
  const auto* where = reinterpret_cast<const sockaddr*>(&address);
  const auto size = static_cast<socklen_t>(offsetof(sockaddr_un, sun_path) + name.size());
  const int yes = 1;
  setsockopt(place, SOL_SOCKET, SO_PASSCRED, &yes, sizeof yes);
  if (bind(place, where, size) == 0 || errno != EADDRINUSE) return;
  sendto(place, words.data(), words.size(), 0, where, size);
  close(place);
  throw FolderTaken(folder.native() + " is in use by another program");
}

FolderClaim::~FolderClaim() { close(place); }

// Everybody on the machine can write to the socket, so each message bears its sender.
std::optional<std::string> FolderClaim::WasWanted() const {
  std::optional<std::string> said;
  for (;;) {
    char words[4096];
    alignas(cmsghdr) char head[CMSG_SPACE(sizeof(ucred))];
    iovec body{words, sizeof words};
    msghdr message{};
    message.msg_iov = &body;
    message.msg_iovlen = 1;
    message.msg_control = head;
    message.msg_controllen = sizeof head;
    const ssize_t size = recvmsg(place, &message, 0);
    if (size < 0) return said;
    const cmsghdr* sender = CMSG_FIRSTHDR(&message);
    ucred who{};
    if (sender && sender->cmsg_type == SCM_CREDENTIALS) std::memcpy(&who, CMSG_DATA(sender), sizeof who);
    if (who.pid == 0 || who.uid != getuid() || (message.msg_flags & MSG_TRUNC)) continue;
    if (!said || size > 0) said = std::string(words, static_cast<std::size_t>(size));
  }
}

}  // namespace Engine
