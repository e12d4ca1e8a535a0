#include "game/net/AnnounceAsset.h"

#include "engine/core/Single.h"
#include "engine/data/MessagePack.h"
#include "game/net/Hosts.h"
#include "game/net/ObservableWebRequest.h"

namespace Radez::QV::Networking {
namespace {

struct Downloads {
  int count = 0;
  ReactiveProperty<bool> isConnecting{false};
  void Add(int change) {
    count += change;
    isConnecting.Set(count > 0);
  }
};
Downloads& Running() { return Engine::Single<Downloads>(); }

template <class T>
Observable<T> Get(const std::string& file) {
  return Engine::Defer([file] {
    Running().Add(1);
    return ObservableWebRequest::Send({.Url = Hosts::Get().Content + "/announces/pro/" + file, .TimeoutSeconds = 10})
        .Select([](const Engine::HttpResponse& response) { return Engine::Unpack<T>(response.Body); })
        .Finally([] { Running().Add(-1); });
  });
}

}  // namespace

Observable<std::vector<Protocol::Announce>> AnnounceAsset::GetList() {
  return Get<std::vector<Protocol::Announce>>("list_android.msgpack");
}

Observable<Protocol::Announce> AnnounceAsset::GetDetail(std::uint32_t announceId) {
  return Get<Protocol::Announce>("detail/" + std::to_string(announceId) + ".msgpack");
}

ReactiveProperty<int>& AnnounceAsset::NewBadgeCount() {
  struct Unseen {
    ReactiveProperty<int> count{0};
  };
  return Engine::Single<Unseen>().count;
}

ReadOnlyProperty<bool> AnnounceAsset::IsConnecting() { return Running().isConnecting; }

}  // namespace Radez::QV::Networking
