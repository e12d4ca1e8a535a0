/*
 * Turns each request type into a plain Endpoint, so that the targets can make, take apart and send
 * for answers knowing only a path. EndpointOf puts what needs the types into small functions
 * without captures; All gathers the results once and Find searches them. A response is handed
 * about as a pointer to its base, and its fields are reached through the engine's descriptions of
 * types.
 */
#include "tests/fuzz/targets/Endpoints.h"

#include "AllRequests.inc"
#include "engine/data/Numbers.h"
#include "game/net/ApiRequest.h"

namespace Radez::QV::Fuzz {
namespace {

template <class Request>
Endpoint EndpointOf() {
  using Response = typename Request::Response;
  return {.Path = Request::Path,
          .Method = Request::Method,
          .Key = Request::Key,
          .Request = Engine::RecordTypeOf<Request>(),
          .Response = Engine::valueTypeOf<Response>,
          .MakeResponse = []() -> std::shared_ptr<Protocol::ResponseBase> { return std::make_shared<Response>(); },
          .SealedPart = []([[maybe_unused]] Protocol::ResponseBase& response) -> Engine::Bytes* {
            // The cast holds only for a response that MakeResponse of this same endpoint has made.
            if constexpr (requires(Response& r) { r.SealedPart(); }) return &static_cast<Response&>(response).SealedPart();
            return nullptr;
          },
          .UserKey = []([[maybe_unused]] Protocol::ResponseBase& response) -> Engine::Bytes* {
            if constexpr (requires(Response& r) { r.Payload.Key; }) return &static_cast<Response&>(response).Payload.Key;
            return nullptr;
          },
          .Send = [] { return Networking::Send(Request{}, {.DisableErrorAction = true}).AsUnit(); }};
}

}  // namespace

const std::vector<Endpoint>& Endpoint::All() {
#define REQUEST(Name) EndpointOf<Protocol::Name>(),
  static const std::vector<Endpoint> all{ALL_REQUESTS};
#undef REQUEST
  return all;
}

const Endpoint* Endpoint::Find(std::string_view path) {
  // Only the path is compared, and the first match wins. The pointer stays good, as All() keeps
  // one vector that does not change.
  const auto found = std::ranges::find(All(), path, &Endpoint::Path);
  return found == All().end() ? nullptr : &*found;
}

std::shared_ptr<Protocol::ResponseBase> Endpoint::Unpack(std::span<const std::byte> answer) const {
  const auto response = MakeResponse();
  Engine::Unpack(Response, response.get(), answer);
  return response;
}

void VisitFields(const Engine::ValueType& type, void* value, const FieldVisitor& visit) {
  if (type.Kind == Engine::FieldKind::Record) {
    for (const Engine::Field& field : type.Record().Fields) {
      // The visitor goes first, so a list that it resizes is counted and entered with its new
      // elements.
      visit(field, field.In(value));
      VisitFields(*field.Type, field.In(value), visit);
    }
  } else if (type.Element && !Engine::IsByte(*type.Element)) {
    for (std::size_t index = 0; index < type.Count(value); ++index) VisitFields(*type.Element, type.At(value, index), visit);
  }
}

}  // namespace Radez::QV::Fuzz
