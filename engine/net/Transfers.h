#pragma once
// The thread on which all requests run.
#include <atomic>
#include <mutex>
#include <thread>

#include "engine/net/Http.h"

namespace Engine::Detail {

bool IsThisMachine(std::string_view host);

// One request under way. The main thread looks at nothing else of it than these.
struct Transfer {
  std::uint64_t Id = 0;
  HttpRequest Request;
  std::string Host;
  bool IsPlain = false;  // without encryption
  std::filesystem::path Trusted;

  std::atomic<bool> IsDropped = false;
  std::atomic<float> Progress = 0;
};
using TransferRef = std::shared_ptr<Transfer>;

class Transfers {
public:
  // `onEnd` is called on the thread, once for each transfer that was not dropped.
  explicit Transfers(void (*onEnd)(std::uint64_t id, HttpResponse response));
  ~Transfers();
  Transfers(const Transfers&) = delete;
  Transfers& operator=(const Transfers&) = delete;

  void Add(TransferRef transfer);
  // Somebody dropped one.
  void Wake();

private:
  class Run;
  void Work();

  void (*onEnd)(std::uint64_t id, HttpResponse response);
  void* multi;
  std::mutex mutex;
  std::vector<TransferRef> added;
  bool isEnding = false;
  std::thread thread;
};

}  // namespace Engine::Detail
