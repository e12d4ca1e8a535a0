#include "engine/device/FolderClaim.h"

#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "engine/data/Crypto.h"

namespace Engine {

// The system knows the name of a socket only as long as its program lives, so there is no file that could be left behind.
FolderClaim::FolderClaim(const Path& folder) : place(socket(AF_UNIX, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)) {
  const std::string name = '\0' + ("folder-" + Hex(Sha256(AsBytes(std::filesystem::weakly_canonical(folder).native()))));
  sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
  std::memcpy(address.sun_path, name.data(), name.size());
  const auto* where = reinterpret_cast<const sockaddr*>(&address);
  const auto size = static_cast<socklen_t>(offsetof(sockaddr_un, sun_path) + name.size());
  if (bind(place, where, size) == 0 || errno != EADDRINUSE) return;
  sendto(place, "", 1, 0, where, size);
  close(place);
  throw FolderTaken(folder.native() + " is in use by another program");
}

FolderClaim::~FolderClaim() { close(place); }

bool FolderClaim::WasWanted() const {
  bool was = false;
  for (char letter; recv(place, &letter, 1, 0) > 0;) was = true;
  return was;
}

}  // namespace Engine
