#pragma once
// Notices to the players, as the content server has them.
#include "protocol/api/Endpoint.h"

namespace Radez::QV::Protocol {

struct AnnounceElement {
  FIELDS(AnnounceElement, (std::uint8_t, Type), (std::uint32_t, Width), (std::uint32_t, Height), (std::uint32_t, Scale),
         (std::string, Body), (std::string, Link))
};
struct Announce {
  FIELDS(Announce, (std::uint32_t, AnnounceId), (std::uint8_t, Category), (std::string, CategoryName), (bool, ShowInHome),
         (bool, Important), (std::int32_t, ViewType), (Engine::DateTime, UpdatedAt), (Engine::DateTime, PublishedAt),
         (std::vector<AnnounceElement>, TitleElements), (std::vector<AnnounceElement>, ArticleElements))
};

// As the content server keeps it: it lists a notice from its publishing until this moment, or for ever without one.
struct ScheduledAnnounce : Announce {
  FIELDS(ScheduledAnnounce, (Engine::DateTime, WithdrawnAt))
};

}  // namespace Radez::QV::Protocol
