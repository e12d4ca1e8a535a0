#pragma once
// Requests to the web, with what went wrong sorted by its kind.
#include "engine/net/Http.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Networking {

// Its text may reach the log, and so leaves out queries, headers and bodies.
class WebRequestErrorException : public std::runtime_error {
public:
  WebRequestErrorException(const Engine::HttpRequest& request, Engine::HttpResponse response);
  Engine::HttpResponse Response;  // with the body, if any came
};
class WebRequestClientErrorException : public WebRequestErrorException {  // status 400 to 499
  using WebRequestErrorException::WebRequestErrorException;
};
class WebRequestServerErrorException : public WebRequestErrorException {  // 500 to 599
  using WebRequestErrorException::WebRequestErrorException;
};
class WebRequestTimeoutException : public WebRequestErrorException {
  using WebRequestErrorException::WebRequestErrorException;
};
class WebRequestSystemErrorException : public WebRequestErrorException {  // no exchange took place
  using WebRequestErrorException::WebRequestErrorException;
};

struct ObservableWebRequest {
  // Any other status is a success, also a redirection.
  static Observable<Engine::HttpResponse> Send(Engine::HttpRequest request, Engine::ProgressReporter progress = {});
  // The body as a file, which replaces an older one when all of it has come. What the disk refuses is a FileError.
  static Observable<Engine::Path> GetFile(const std::string& url, const Engine::Path& path, int timeoutSeconds,
                                          Engine::ProgressReporter progress = {});
};

}  // namespace Radez::QV::Networking
