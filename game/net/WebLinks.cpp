/*
 * Builds each address at the moment of the call by joining a base from Hosts to a fixed path.
 */
#include "game/net/WebLinks.h"

#include "engine/data/Text.h"
#include "game/net/Hosts.h"

namespace Radez::QV::Networking {

std::string WebLinks::TermsOfService() { return Hosts::Get().WebSite + "/terms_of_service"; }
std::string WebLinks::Help() { return Hosts::Get().WebSite + "/help"; }
std::string WebLinks::ContuctUs() { return Hosts::Get().WebSite + "/inapp_contact"; }
std::string WebLinks::CommunityPage() { return Hosts::Get().Community + "/game/gravelhorn"; }

// Percent-encoding turns a "?" in the id into "%3F", so it cannot start a query of its own.
std::string WebLinks::GenerateYouTubeURL(std::string_view id) {
  // The id may come with a link from outside.
  return Hosts::Get().Videos + "/embed/" + Engine::PercentEncode(id) + "?autoplay=1&modestbranding=1&playsinline=0&rel=0&showinfo=0";
}

}  // namespace Radez::QV::Networking
