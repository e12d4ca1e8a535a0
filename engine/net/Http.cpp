/*
 * Sends requests and brings their ends back to the main thread. Each subscription to Send runs
 * Start, which keeps an Exchange under a new id and gives the request to the transport, if one is
 * set, or to the transfers, unless plain http is refused for its host. Answers find their way back
 * by that id alone. Finish, Fail and Drop first take the exchange out of the map, so whichever
 * comes first settles it and the others find nothing.
 */
#include "engine/net/Http.h"

#include <map>

#include "engine/core/FrameLoop.h"
#include "engine/core/Single.h"
#include "engine/data/Localization.h"
#include "engine/data/Log.h"
#include "engine/data/Text.h"
#include "engine/device/App.h"
#include "engine/device/Device.h"
#include "engine/net/Transfers.h"

namespace Engine {
namespace {

using Detail::Transfer;
using Detail::TransferRef;
using Detail::Transfers;

// What the main thread keeps of a request until it has ended.
struct Exchange {
  Observer<HttpResponse> observer;
  ProgressReporter progress;
  TransferRef transfer;
  Stopwatch time;
  Subscription answer;  // of a transport
};

struct HttpState {
  // Members are destroyed in reverse order, so the transfers go first, and by then each one is
  // marked as dropped.
  ~HttpState() {
    for (auto& [id, exchange] : exchanges) exchange.transfer->IsDropped = true;
  }

  std::map<std::uint64_t, Exchange> exchanges;
  std::vector<std::string> plainHosts{"127.0.0.1", "localhost", "[::1]"};
  Http::Transport transport;
  std::unique_ptr<Transfers> transfers;
};
HttpState& State() { return Single<HttpState>(); }

// Kept outside HttpState, so it does not go with that state. A transfer is given the value at its
// start; a later change concerns later requests only.
std::filesystem::path trusted;

std::uint64_t NextId() {
  // Never used twice, not even after a reset: a late answer must not meet another request.
  static std::uint64_t last = 0;
  return ++last;
}

// What comes for it later meets nobody.
std::optional<Exchange> TakeOut(std::uint64_t id) {
  auto exchange = State().exchanges.extract(id);
  if (exchange.empty()) return std::nullopt;
  return std::move(exchange.mapped());
}

// The exchange is out of the map before anybody is told, so an observer that asks IsBusy no longer
// counts this one. Progress is told once more, as the request may have ended between two frames;
// if the reporter throws, the observer gets that error in place of the response.
void Finish(std::uint64_t id, const HttpResponse& response) {
  const auto exchange = TakeOut(id);
  if (!exchange) return;
  const HttpRequest& request = exchange->transfer->Request;
  const auto url = ParseUrl(request.Url);
  // Queries, headers and bodies hold signatures and keys: they stay out.
  Log::Info("{} {} {} {} in {} ms", request.Method, url ? url->Path : "", response.Status, response.Error,
            std::llround(exchange->time.Elapsed().count() * 1000));
  try {
    if (exchange->progress) exchange->progress(exchange->transfer->Progress);
  } catch (...) { return exchange->observer.OnError(std::current_exception()); }
  exchange->observer.OnNext(response);
  exchange->observer.OnCompleted();
}

// The flag is set before the wake, so that whoever wakes finds it.
void Stop(const Exchange& exchange) {
  exchange.answer.Dispose();
  exchange.transfer->IsDropped = true;
  if (State().transfers) State().transfers->Wake();
}

void Fail(std::uint64_t id, const std::exception_ptr& error) {
  const auto exchange = TakeOut(id);
  if (!exchange) return;
  Stop(*exchange);
  exchange->observer.OnError(error);
}

// Tells the observer nothing. After the end it finds no exchange, so a late Dispose has no effect.
void Drop(std::uint64_t id) {
  if (const auto exchange = TakeOut(id)) Stop(*exchange);
}

void Deliver(std::uint64_t id, HttpResponse response) {
  // The shared pointer lets the callback be copied without copying the body.
  DeliverOnMain([id, response = std::make_shared<const HttpResponse>(std::move(response))] { Finish(id, *response); });
}

// A sink gets its body whoever answers.
HttpResponse Sunk(const HttpResponse& response, DownloadSink& sink) {
  HttpResponse rest{.Status = response.Status, .Headers = response.Headers};
  sink.OnStart(response.Body.size());
  // An empty body makes no chunk, but the sink still hears its start and end.
  if (!response.Body.empty() && !sink.OnChunk(response.Body))
    rest.Error = "The body was not wanted.";
  else
    sink.OnEnd();
  return rest;
}

void Ask(std::uint64_t id) {
  HttpState& state = State();
  const auto found = state.exchanges.find(id);
  if (found == state.exchanges.end()) return;
  // A reference of its own: an answer inside the call takes the exchange out of the map while the
  // request is still in use.
  const TransferRef transfer = found->second.transfer;
  const Subscription answer = State()
                                  .transport(transfer->Request)
                                  .Subscribe(
                                      [id, sink = transfer->Request.Sink](const HttpResponse& response) {
                                        // From status 400 on the sink is left alone and the body
                                        // stays in the response, where the observer can read what
                                        // the server said.
                                        if (sink && response.Error.empty() && response.Status < 400)
                                          Finish(id, Sunk(response, *sink));
                                        else
                                          Finish(id, response);
                                      },
                                      [id](const std::exception_ptr& error) { Fail(id, error); });
  // The answer may have come inside the call.
  if (const auto still = state.exchanges.find(id); still != state.exchanges.end()) still->second.answer = answer;
}

Subscription Start(const Observer<HttpResponse>& observer, HttpRequest request, const ProgressReporter& progress) {
  HttpState& state = State();
  const auto transfer = std::make_shared<Transfer>();
  const std::uint64_t id = transfer->Id = NextId();
  // Parsed before the request is moved away below.
  const auto url = ParseUrl(request.Url);
  if (url) transfer->Host = url->Host;
  transfer->IsPlain = url && url->Scheme == "http";
  transfer->Trusted = trusted;
  transfer->Request = std::move(request);
  // Must be in the map before anything is sent, since an answer is matched by id.
  state.exchanges.emplace(id, Exchange{observer, progress, transfer, {}, {}});

  if (state.transport)
    DeliverOnMain([id] { Ask(id); });
  else if (transfer->IsPlain && std::ranges::find(state.plainHosts, transfer->Host) == state.plainHosts.end())
    Deliver(id, {.Error = "This host is asked only by https.", .IsUnsent = true});
  else {
    if (!state.transfers) state.transfers = std::make_unique<Transfers>(&Deliver);
    state.transfers->Add(transfer);
  }
  return Subscription::Of([id] { Drop(id); });
}

// A reporter may start or drop requests and so change the map. Hence the ids are gathered first,
// each is looked up again, and the exchange is copied to outlive its own removal during the call.
void TellProgress() {
  std::vector<std::uint64_t> ids;
  for (const auto& [id, exchange] : State().exchanges)
    if (exchange.progress) ids.push_back(id);
  for (const std::uint64_t id : ids) {
    const auto found = State().exchanges.find(id);
    if (found == State().exchanges.end()) continue;
    const Exchange exchange = found->second;
    try {
      exchange.progress(exchange.transfer->Progress);
    } catch (...) { Fail(id, std::current_exception()); }
  }
}

const FrameLoop::Hook progressHook(Phase::OutsideWork, TellProgress);
const App::LastWork lastWork(&Http::IsBusy);

}  // namespace

Observable<HttpResponse> Http::Send(HttpRequest request, ProgressReporter progress) {
  // The language is that of the call to Send, not of the later subscription.
  if (const std::string& language = Localization::Language(); !language.empty()) request.Headers.emplace_back("Accept-Language", language);
  return Create<HttpResponse>([request = std::move(request), progress = std::move(progress)](const Observer<HttpResponse>& observer) {
    return Start(observer, request, progress);
  });
}

bool Http::HasWayTo(const std::string& url) {
  // Without a reachable network the answer is no, even for this machine or with a transport.
  if (!Device::Facts().IsNetworkReachable) return false;
  const auto parts = ParseUrl(url);
  return State().transport || (parts && Detail::IsThisMachine(parts->Host)) || Device::HasNetwork();
}
bool Http::IsBusy() { return !State().exchanges.empty(); }
void Http::AllowPlain(std::string host) { State().plainHosts.push_back(std::move(host)); }
void Http::Trust(std::filesystem::path certificate) { trusted = std::move(certificate); }
const std::filesystem::path& Http::Trusted() { return trusted; }
void Http::SetTransport(Transport transport) { State().transport = std::move(transport); }

}  // namespace Engine
