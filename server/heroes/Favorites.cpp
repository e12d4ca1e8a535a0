// The heart on a hero.
#include "protocol/api/Heroes.h"
#include "protocol/records/Heroes.h"
#include "protocol/tables/Heroes.h"
#include "server/Call.h"

namespace Radez::QV::Server {
namespace {

template <class Request, bool isFavorite>
Protocol::ResponseBase MarkHero(Call& call, const Request& request) {
  std::vector<Protocol::UserHero> heroes = call.Load<Protocol::UserHero>();
  Owned(heroes, request.UserHeroId).Favorited = isFavorite;
  call.Save(heroes);
  return {};
}
const Answers<Protocol::HeroesFavoriteRequest> favorite(&MarkHero<Protocol::HeroesFavoriteRequest, true>);
const Answers<Protocol::HeroesUnfavoriteRequest> unfavorite(&MarkHero<Protocol::HeroesUnfavoriteRequest, false>);

}  // namespace
}  // namespace Radez::QV::Server
