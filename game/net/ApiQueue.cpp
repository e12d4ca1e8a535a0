#include "game/net/ApiQueue.h"

#include "engine/core/Single.h"
#include "game/net/AnnounceAsset.h"
#include "game/net/ApiRequest.h"

namespace Radez::QV::Networking {
namespace {

struct ApiQueue {
  std::list<const ApiTicket*> tickets;  // the first one runs
  int foreground = 0;
  ReactiveProperty<bool> isConnecting{false};
};
ApiQueue& Queue() { return Engine::Single<ApiQueue>(); }

}  // namespace

bool IsConnecting() { return ApiRequestCounter::IsConnecting().Value() || AnnounceAsset::IsConnecting().Value(); }

ReadOnlyProperty<bool> ApiRequestCounter::IsConnecting() { return Queue().isConnecting; }

ApiTicket::ApiTicket(bool isBackground) : isBackground(isBackground) {
  Queue().tickets.push_back(this);
  if (isBackground) return;
  ++Queue().foreground;
  Queue().isConnecting.Set(true);
}

void ApiTicket::Leave() {
  ApiQueue& queue = Queue();
  const auto place = std::ranges::find(queue.tickets, this);
  if (place == queue.tickets.end()) return;
  const bool wasFirst = place == queue.tickets.begin();
  queue.tickets.erase(place);
  if (wasFirst && !queue.tickets.empty()) queue.tickets.front()->turn.OnNext();
  if (!isBackground && --queue.foreground == 0) queue.isConnecting.Set(false);
}

Observable<Unit> ApiTicket::Turn() const { return Queue().tickets.front() == this ? Engine::ReturnUnit() : turn.First(); }

}  // namespace Radez::QV::Networking
