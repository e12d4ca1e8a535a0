#pragma once
// Requests to the game's server. They run one after the other, in the order in which they were subscribed to:
//
//   const auto answer = co_await Networking::Ask(Protocol::TownBuildRequest{.UserPlacementId = placement->Id});
//   if (!answer) co_return;  // the player has been told
//
// When the answer comes, the clock is set and the tables that it brought are in place. A failure opens a popup, from which the player may
// send the same request again; only when he does not, the request has failed. After the popup of a forced update nothing comes any more.
#include "game/foundation/EngineNames.h"
#include "protocol/api/Endpoint.h"

namespace Radez::QV::Networking {

struct ApiRequestOption {
  int Timeout = 30;                     // seconds, for each try
  bool IsBackgroundConnection = false;  // without the busy sign, and touches go on
  bool DisableErrorAction = false;      // fails without a popup
  int QuietTries = 1;                   // before it fails so: on a bad line, or with a server that is busy
};

// For screens: the answer, or an end without one. It never fails.
template <class Request>
Observable<typename Request::Response> Ask(const Request& request, ApiRequestOption option = {});
// For those who need to know why: it fails with a QVResponseException.
template <class Request>
Observable<typename Request::Response> Send(const Request& request, ApiRequestOption option = {});

// Ends when the player has been told of a failure of Send; at once for a QVResponseException, which he has seen.
Observable<Unit> TellUnexpected(const std::exception_ptr& error);

struct ApiRequestCounter {
  // While a request waits or runs that the player waits for.
  static ReadOnlyProperty<bool> IsConnecting();
};

// Such a request, or the notices.
bool IsConnecting();

namespace Detail {

using ResponsePtr = std::shared_ptr<Protocol::ResponseBase>;

// A request without its types.
struct ApiCall {
  Protocol::Verb Method;
  std::string_view Path;
  Protocol::KeyOwner Key;
  bool IsUrgent;  // does not wait for its turn
  Protocol::FormFields Fields;
  ApiRequestOption Option;
  ResponsePtr (*Read)(std::span<const std::byte> body);
  // Opens what is secret, and raises when something is missing without which nobody can go on.
  void (*Finish)(Protocol::ResponseBase& response, Protocol::KeyOwner key);
};
Observable<ResponsePtr> Send(ApiCall call);
void KeepKey(const Protocol::ResponseBase& response, std::span<const std::byte> key);

const Protocol::SecureSessionPad& PadOf(Protocol::KeyOwner owner);

template <class Request>
concept Urgent = Request::IsUrgent;

}  // namespace Detail

template <class Request>
Observable<typename Request::Response> Send(const Request& request, ApiRequestOption option) {
  using Response = typename Request::Response;
  return Detail::Send({.Method = Request::Method,
                       .Path = Request::Path,
                       .Key = Request::Key,
                       .IsUrgent = Detail::Urgent<Request>,
                       .Fields = Protocol::WriteForm(request),
                       .Option = option,
                       .Read = [](std::span<const std::byte> body) -> Detail::ResponsePtr {
                         return std::make_shared<Response>(Engine::Unpack<Response>(body));
                       },
                       .Finish =
                           []([[maybe_unused]] Protocol::ResponseBase& response, [[maybe_unused]] Protocol::KeyOwner key) {
                             if constexpr (requires(Response& r) { r.SealedPart(); })
                               Protocol::Unseal(static_cast<Response&>(response), Detail::PadOf(key));
                             if constexpr (requires(const Response& r) { r.Check(); }) static_cast<const Response&>(response).Check();
                             if constexpr (requires(const Response& r) { r.Payload.Key; })
                               Detail::KeepKey(response, static_cast<const Response&>(response).Payload.Key);
                           }})
      .Select([](const Detail::ResponsePtr& response) { return std::move(static_cast<Response&>(*response)); });
}

template <class Request>
Observable<typename Request::Response> Ask(const Request& request, ApiRequestOption option) {
  return Send(request, option).Catch([] {
    return TellUnexpected(std::current_exception()).SelectMany([] { return Engine::Empty<typename Request::Response>(); });
  });
}

}  // namespace Radez::QV::Networking
