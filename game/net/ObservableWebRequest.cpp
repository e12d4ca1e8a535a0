#include "game/net/ObservableWebRequest.h"

namespace Radez::QV::Networking {

using Engine::HttpRequest;
using Engine::HttpResponse;

namespace {

std::string MessageOf(const HttpRequest& request, const HttpResponse& response) {
  std::string text = response.Error.empty() ? "" : "RawErrorMessage: " + response.Error + '\n';
  text += "Method: " + request.Method + "\nStatusCode: " + std::to_string(response.Status) + "\nURL: ";
  return text + request.Url.substr(0, request.Url.find('?')) + '\n';
}

const HttpResponse& Checked(const HttpRequest& request, const HttpResponse& response) {
  if (response.Error == HttpResponse::Timeout) throw WebRequestTimeoutException(request, response);
  if (!response.Error.empty()) throw WebRequestSystemErrorException(request, response);
  if (response.Status >= 400 && response.Status < 500) throw WebRequestClientErrorException(request, response);
  if (response.Status >= 500 && response.Status < 600) throw WebRequestServerErrorException(request, response);
  return response;
}

}  // namespace

WebRequestErrorException::WebRequestErrorException(const HttpRequest& request, HttpResponse response)
    : runtime_error(MessageOf(request, response)), Response(std::move(response)) {}

Observable<HttpResponse> ObservableWebRequest::Send(HttpRequest request, Engine::ProgressReporter progress) {
  return Engine::Http::Send(request, std::move(progress)).Select([request](const HttpResponse& response) {
    return Checked(request, response);
  });
}

Observable<Engine::Path> ObservableWebRequest::GetFile(const std::string& url, const Engine::Path& path, int timeoutSeconds,
                                                       Engine::ProgressReporter progress) {
  return Engine::Defer([=] {
    const auto sink = std::make_shared<Engine::FileSink>(path);
    const HttpRequest request{.Url = url, .TimeoutSeconds = timeoutSeconds, .Sink = sink};
    return Engine::Http::Send(request, progress).Select([request, sink](const HttpResponse& response) {
      if (!sink->Problem().empty()) throw Engine::FileError(sink->File().native(), sink->Problem());
      Checked(request, response);
      return sink->File();
    });
  });
}

}  // namespace Radez::QV::Networking
