/*
 * Runs web requests side by side on one thread of its own, through libcurl's multi interface. Add
 * puts a transfer into a list and wakes the thread; Work takes the list over, gives each transfer
 * a Run, drives the library and hands finished answers to onEnd. While a Run lives, libcurl calls
 * back into it for the request body, the headers, the answer's body and the progress. The mutex
 * guards just the list and the ending flag, while dropping and progress go through atomics in the
 * Transfer.
 */
#include "engine/net/Transfers.h"

#include <curl/curl.h>

namespace Engine::Detail {
namespace {

constexpr int longestPause = 60'000;  // ms; a call wakes the thread earlier
// What is kept in memory of an answer, with its head. Longer things go to a sink: a hostile server must not fill the player's disk either.
constexpr std::size_t longestAnswer = 32 << 20, longestFile = 64 << 20;

// The length 3 is given because a plain literal would end at its zero byte and leave that one out
// of the search.
bool HasLineBreak(std::string_view text) { return text.find_first_of(std::string_view("\r\n\0", 3)) != std::string_view::npos; }

}  // namespace

bool IsThisMachine(std::string_view host) { return host == "localhost" || host == "[::1]" || host.starts_with("127."); }

// A transfer as libcurl sees it.
class Transfers::Run {
public:
  // The library keeps `this` for its callbacks, so a Run must stay at its address; Work holds it
  // by unique_ptr. A constructor that throws gets no destructor call, hence the Free here.
  Run(CURLM* multi, TransferRef transfer) : multi(multi), transfer(std::move(transfer)), easy(curl_easy_init()) {
    try {
      Prepare();
      Check(curl_multi_add_handle(multi, easy) == CURLM_OK ? CURLE_OK : CURLE_FAILED_INIT);
    } catch (...) {
      Free();
      throw;
    }
  }
  ~Run() { Free(); }
  Run(const Run&) = delete;
  Run& operator=(const Run&) = delete;

  const Transfer& About() const { return *transfer; }
  bool Is(const CURL* handle) const { return easy == handle; }

  // Called once, as it moves the answer out. An error text set by a callback goes before the
  // library's, which would tell only that the callback failed. OnEnd goes through ToSink, so that
  // an empty file gets its OnStart too.
  HttpResponse End(CURLcode result) {
    if (result == CURLE_OPERATION_TIMEDOUT)
      response.Error = HttpResponse::Timeout;
    else if (result != CURLE_OK)
      response.Error = response.Error.empty() ? curl_easy_strerror(result) : response.Error;
    else if (IsForSink())
      ToSink([](DownloadSink& sink) {
        sink.OnEnd();
        return true;
      });
    response.Status = Status();
    long sentBytes = 0;
    curl_easy_getinfo(easy, CURLINFO_REQUEST_SIZE, &sentBytes);
    response.IsUnsent = sentBytes == 0;
    return std::move(response);
  }

private:
  template <class T>
  void Set(CURLoption option, T value) {
    // The option goes through variable arguments without conversion: numbers must be long or
    // curl_off_t already, as in 1L.
    Check(curl_easy_setopt(easy, option, value));
  }
  static void Check(CURLcode result) {
    if (result != CURLE_OK) throw std::runtime_error(curl_easy_strerror(result));
  }
  void AddHeader(const std::string& line) { headers = curl_slist_append(headers, line.c_str()); }

  void Prepare() {
    const HttpRequest& request = transfer->Request;
    Set(CURLOPT_URL, request.Url.c_str());
    Set(CURLOPT_PATH_AS_IS, 1L);
    Set(CURLOPT_PROTOCOLS_STR, transfer->IsPlain ? "http" : "https");
    if (!transfer->Trusted.empty()) Set(CURLOPT_CAINFO, transfer->Trusted.c_str());
    // An empty text switches off proxies, also those named by environment variables.
    if (IsThisMachine(transfer->Host)) Set(CURLOPT_PROXY, "");
    Set(CURLOPT_SUPPRESS_CONNECT_HEADERS, 1L);
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_TIMEOUT, long{request.TimeoutSeconds});
    Set(CURLOPT_BUFFERSIZE, 64L << 10);
    // Servers close a connection that rests for some seconds. Under TLS the library does not notice, and a POST would be lost on it.
    Set(CURLOPT_MAXAGE_CONN, 2L);
    PrepareBody();

    for (const auto& [name, value] : request.Headers) {
      if (HasLineBreak(name) || HasLineBreak(value)) throw std::runtime_error("A header with a line break.");
      // "Name:" would take the header out.
      AddHeader(value.empty() ? name + ';' : name + ": " + value);
    }
    // Uses the rule above to take out a header that the library may add itself; with it, a larger
    // body would wait for "100 Continue".
    AddHeader("Expect:");
    Set(CURLOPT_HTTPHEADER, headers);

    Set(CURLOPT_HEADERFUNCTION, &OnHeader);
    Set(CURLOPT_HEADERDATA, this);
    Set(CURLOPT_WRITEFUNCTION, &OnBody);
    Set(CURLOPT_WRITEDATA, this);
    Set(CURLOPT_XFERINFOFUNCTION, &OnProgress);
    Set(CURLOPT_XFERINFODATA, this);
    Set(CURLOPT_NOPROGRESS, 0L);
  }

  void PrepareBody() {
    const HttpRequest& request = transfer->Request;
    if (request.Method == "GET") return;
    if (request.Method == "HEAD") {
      Set(CURLOPT_NOBODY, 1L);
      return;
    }
    // Changes only the verb. Whether a body is sent is decided by CURLOPT_POST below, so PUT goes
    // the way of POST under its own name.
    Set(CURLOPT_CUSTOMREQUEST, request.Method.c_str());
    // When a kept connection turns out to be closed, the library sends anew, although the server may have done already what it was asked
    // for. It cannot where there is a body that it has to ask for piece by piece; without one the request gets a connection of its own.
    if (request.Body.empty()) {
      Set(CURLOPT_FRESH_CONNECT, 1L);
      Set(CURLOPT_FORBID_REUSE, 1L);
    }
    // A DELETE without a body ends here, while an empty POST or PUT goes on and states a length of
    // 0.
    if (request.Method == "DELETE" && request.Body.empty()) return;
    Set(CURLOPT_POST, 1L);
    Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.Body.size()));
    Set(CURLOPT_READFUNCTION, &OnRead);
    Set(CURLOPT_READDATA, this);
  }

  int Status() const {
    long status = 0;
    curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
    return static_cast<int>(status);
  }
  // The text of an error is no part of the file.
  bool IsForSink() const { return transfer->Request.Sink && Status() < 400; }

  // Whether it wants more.
  template <class Call>
  bool ToSink(Call call) {
    // Exceptions of the sink are caught here because they must not pass through the C library; the
    // text is kept for End. An unknown length is reported as -1 and reaches OnStart as 0.
    DownloadSink& sink = *transfer->Request.Sink;
    try {
      if (!std::exchange(hasStarted, true)) {
        curl_off_t length = 0;
        curl_easy_getinfo(easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
        sink.OnStart(length > 0 ? static_cast<std::uint64_t>(length) : 0);
      }
      return call(sink);
    } catch (const std::exception& error) {
      response.Error = error.what();
      return false;
    }
  }

  bool Take(std::span<const std::byte> chunk) {
    if (!HasRoomFor(chunk.size())) return false;
    if (IsForSink()) return ToSink([&](DownloadSink& sink) { return sink.OnChunk(chunk); });
    response.Body.insert(response.Body.end(), chunk.begin(), chunk.end());
    return true;
  }
  // Headers and body count together, the refused piece included. With 33,554,000 bytes kept and no
  // sink, 1,000 more make 33,555,000, above the 33,554,432 of longestAnswer, and the transfer is
  // broken off.
  bool HasRoomFor(std::size_t size) {
    const bool hasRoom = (kept += size) <= (IsForSink() ? longestFile : longestAnswer);
    if (!hasRoom) response.Error = "The answer is too long.";
    return hasRoom;
  }

  // Hands out the body piece by piece; 0 tells the library that it is complete. With 100,000 bytes
  // and room for 65,536 the calls give 65,536, then 34,464, then 0.
  static std::size_t OnRead(char* to, std::size_t, std::size_t room, void* self) {
    Run& run = *static_cast<Run*>(self);
    const Bytes& body = run.transfer->Request.Body;
    const std::size_t count = std::min(room, body.size() - run.sent);
    std::memcpy(to, body.data() + run.sent, count);
    run.sent += count;
    return count;
  }

  static std::size_t OnHeader(const char* text, std::size_t, std::size_t size, void* self) {
    if (!static_cast<Run*>(self)->HasRoomFor(size)) return 0;
    TextPairs& headers = static_cast<Run*>(self)->response.Headers;
    std::string_view line(text, size);
    while (!line.empty() && std::isspace(static_cast<unsigned char>(line.back()))) line.remove_suffix(1);
    const std::size_t colon = line.find(':');
    // Before the real answer there may have been another: "100 Continue".
    if (line.starts_with("HTTP/")) {
      headers.clear();
    } else if (colon != std::string_view::npos) {
      const std::size_t start = line.find_first_not_of(" \t", colon + 1);
      // For a header without a value, `start` is npos; the minimum turns it into the end of the
      // line and the value becomes empty.
      headers.emplace_back(line.substr(0, colon), line.substr(std::min(start, line.size())));
    }
    return size;
  }

  static std::size_t OnBody(const char* text, std::size_t, std::size_t size, void* self) {
    return static_cast<Run*>(self)->Take(AsBytes({text, size})) ? size : CURL_WRITEFUNC_ERROR;
  }

  static int OnProgress(void* self, curl_off_t toGet, curl_off_t got, curl_off_t toSend, curl_off_t sent) {
    Transfer& transfer = *static_cast<Run*>(self)->transfer;
    const bool isGet = transfer.Request.Method == "GET";
    const bool hasBody = transfer.Request.Method == "POST" || transfer.Request.Method == "PUT";
    const curl_off_t all = isGet ? toGet : hasBody ? toSend : 0;
    if (all > 0) transfer.Progress = static_cast<float>(static_cast<double>(isGet ? got : sent) / static_cast<double>(all));
    // Anything but 0 makes the library abort, which ends a transfer dropped while
    // curl_multi_perform is running.
    return transfer.IsDropped;
  }

  // The handle leaves the multi handle before it is cleaned up, and the header list goes last
  // because the library uses it without a copy.
  void Free() {
    curl_multi_remove_handle(multi, easy);
    curl_easy_cleanup(easy);
    curl_slist_free_all(headers);
  }

  CURLM* multi;
  TransferRef transfer;
  CURL* easy;
  curl_slist* headers = nullptr;
  HttpResponse response;
  std::size_t sent = 0, kept = 0;
  bool hasStarted = false;
};

Transfers::Transfers(void (*onEnd)(std::uint64_t, HttpResponse)) : onEnd(onEnd) {
  static const CURLcode isReady = curl_global_init(CURL_GLOBAL_DEFAULT);
  multi = isReady == CURLE_OK ? curl_multi_init() : nullptr;
  if (!multi) throw std::runtime_error("The library for web requests does not start.");
  // Started last, since Work uses `multi` at once.
  thread = std::thread([this] { Work(); });
}

// Joining comes before the cleanup: the runs are local to Work, and their destructors still need
// `multi`. What is under way then ends without onEnd.
Transfers::~Transfers() {
  {
    const std::lock_guard lock(mutex);
    isEnding = true;
  }
  Wake();
  thread.join();
  curl_multi_cleanup(multi);
}

void Transfers::Add(TransferRef transfer) {
  {
    const std::lock_guard lock(mutex);
    added.push_back(std::move(transfer));
  }
  Wake();
}

// May be called from any thread. A wake-up that comes before the poll is not lost: the next poll
// returns at once.
void Transfers::Wake() { curl_multi_wakeup(multi); }

void Transfers::Work() {
  std::vector<std::unique_ptr<Run>> runs;
  while (true) {
    std::vector<TransferRef> next;
    {
      const std::lock_guard lock(mutex);
      if (isEnding) return;
      next.swap(added);
    }
    // Destroying the Run breaks its request off, and onEnd is not called for it.
    std::erase_if(runs, [](const auto& run) { return run->About().IsDropped.load(); });
    for (TransferRef& transfer : next) {
      if (transfer->IsDropped) continue;
      // Copied first, because the transfer is moved away before the catch needs its id.
      const std::uint64_t id = transfer->Id;
      try {
        runs.push_back(std::make_unique<Run>(multi, std::move(transfer)));
      } catch (const std::exception& error) { onEnd(id, {.Error = error.what(), .IsUnsent = true}); }
    }

    int count = 0;
    curl_multi_perform(multi, &count);
    while (const CURLMsg* message = curl_multi_info_read(multi, &count)) {
      if (message->msg != CURLMSG_DONE) continue;
      const auto run = std::ranges::find_if(runs, [&](const auto& one) { return one->Is(message->easy_handle); });
      // `ended` keeps the handle alive to the end of this round; `message` is read once more below
      // and would be invalid after the handle's cleanup.
      const std::unique_ptr<Run> ended = std::move(*run);
      runs.erase(run);
      HttpResponse response = ended->End(message->data.result);
      // Asked again, since the main thread may have dropped it after the sweep above.
      if (!ended->About().IsDropped) onEnd(ended->About().Id, std::move(response));
    }
    // Sleeps until a socket is ready, a timer of the library is due or Wake is called. No lock is
    // held meanwhile, so Add does not wait for the network.
    curl_multi_poll(multi, nullptr, 0, longestPause, nullptr);
  }
}

}  // namespace Engine::Detail
