#pragma once
#include <string>
#include <string_view>

namespace Radez::QV::Networking {

// Pages of the game on the web.
struct WebLinks {
  static std::string TermsOfService();
  static std::string Help();  // "#" and the name of a page lead to that page
  static std::string ContuctUs();
  static std::string CommunityPage();
  // The video alone, playing at once.
  static std::string GenerateYouTubeURL(std::string_view id);
};

}  // namespace Radez::QV::Networking
