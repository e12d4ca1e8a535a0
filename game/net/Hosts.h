#pragma once
#include <string>

namespace Radez::QV::Networking {

// Where the game's servers and pages are, without a final "/". Settings of the build; whoever starts the game beside a server of its own
// writes them over. What this build has no service for is empty or off, and its buttons are not shown.
struct Hosts {
  static Hosts& Get();
  void UseSharedServer(const std::string& address);

  std::string Api = "https://api.qv.example";
  std::string Content = "https://content.qv.example";  // notices, pictures and asset bundles
  std::string WebSite = "https://www.qv.example";
  std::string Community;
  std::string Videos = "https://videos.example";
  std::string Share = "https://share.qv.example";  // stands in the links that players send each other
  std::string ShortLinks = "https://link.qv.example";
  std::string Messenger;
  bool HasPosts = false;  // to a social network, where players link their accounts
  bool IsShared = false;  // other players are on the same server, and it has a broker for their rooms
};

}  // namespace Radez::QV::Networking
