#pragma once
// Requests to servers. Any number run side by side behind the frames, also while the app is paused; their ends are told on the main
// thread, in the next frame at the earliest.
#include <filesystem>
#include <functional>
#include <memory>

#include "engine/data/Bytes.h"
#include "engine/net/DownloadSink.h"
#include "engine/net/Form.h"
#include "engine/reactive/Observable.h"

namespace Engine {

struct HttpRequest {
  std::string Method = "GET";
  std::string Url;
  TextPairs Headers;  // sent in this order, also those without a value
  Bytes Body;
  int TimeoutSeconds = 0;              // for the whole exchange; 0: as long as it takes
  std::shared_ptr<DownloadSink> Sink;  // takes the body of a success in place of HttpResponse::Body
};

struct HttpResponse {
  int Status = 0;
  TextPairs Headers;
  Bytes Body;
  std::string Error;      // why there was no exchange; empty: there was one, whatever its status
  bool IsUnsent = false;  // nothing of the request has left this machine

  static constexpr std::string_view Timeout = "Request timeout";
};

using ProgressReporter = std::function<void(float)>;  // 0 to 1, each frame

namespace Http {

// Each subscriber sends the request anew and gets one response, then the completion. Leaving earlier stops it without a word. Redirects are
// not followed. What is no GET is never sent a second time by itself.
Observable<HttpResponse> Send(HttpRequest request, ProgressReporter progress = {});
bool IsBusy();
// Whether a network is up. This machine is reached without one.
bool HasWayTo(const std::string& url);

// http without encryption is for this machine only, and for hosts that are named here.
void AllowPlain(std::string host);
// A server's own certificate, or its authority's, to be believed beside those that the system knows; for the whole run of the program.
void Trust(std::filesystem::path certificate);
const std::filesystem::path& Trusted();

// Answers in place of the net: a server's handler, or a test. Its answer may come later, or never.
using Transport = std::function<Observable<HttpResponse>(const HttpRequest&)>;
void SetTransport(Transport transport);

}  // namespace Http

}  // namespace Engine
