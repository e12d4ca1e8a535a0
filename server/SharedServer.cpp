#include "server/SharedServer.h"

#include "server/Door.h"
#include "server/Limits.h"

namespace Radez::QV::Server {
namespace {

// Piece by piece: hundreds may be taken at once, and slowly.
void SendFile(const Engine::Path& path, httplib::Response& response) {
  const auto file = std::make_shared<std::ifstream>(path, std::ios::binary);
  const std::streamoff size = file->seekg(0, std::ios::end).tellg();
  if (size <= 0) {
    response.status = size < 0 ? 404 : 200;
    return;
  }
  const auto send = [file](std::size_t offset, std::size_t left, httplib::DataSink& sink) {
    file->seekg(static_cast<std::streamoff>(offset));
    // All in one turn: when the server ends, the library asks for no other.
    for (char piece[Limits::AnswerPiece]; left > 0;) {
      const std::size_t count = std::min(left, sizeof piece);
      if (!file->read(piece, static_cast<std::streamsize>(count)) || !sink.write(piece, count)) return false;
      left -= count;
    }
    return true;
  };
  response.set_content_provider(static_cast<std::size_t>(size), "application/octet-stream", send);
}

void PassRequests(httplib::Server& http, GameServer& game) {
  http.set_tcp_nodelay(true);  // else each answer on a kept connection waits 40 ms
  const auto answer = [&game](const httplib::Request& request, httplib::Response& response, std::string_view form) {
    Engine::HttpRequest call{.Method = request.method, .Url = request.target};
    for (const auto& [name, value] : request.headers) call.Headers.emplace_back(name, value);
    const auto bytes = Engine::AsBytes(form);
    call.Body.assign(bytes.begin(), bytes.end());
    const Engine::HttpResponse result = game.Answer(call, request.remote_addr);
    response.status = result.Status;
    std::string type = "application/octet-stream";
    for (const auto& [name, value] : result.Headers) {
      if (name == "Content-Type")
        type = value;
      else
        response.set_header(name, value);
    }
    response.set_content(std::string(Engine::AsText(result.Body)), type);
  };
  // The library would keep any other body in memory, unpacked, and copy a file once for each range that is asked for.
  http.set_pre_routing_handler([](const httplib::Request& request, httplib::Response& response) {
    const bool isOfAGame = (request.method == "GET" || request.method == "POST") && !request.is_multipart_form_data();
    if (isOfAGame && request.ranges.size() <= 1) return httplib::Server::HandlerResponse::Unhandled;
    response.status = 400;
    return httplib::Server::HandlerResponse::Handled;
  });
  http.Get(".*", [answer, &content = game.Content()](const httplib::Request& request, httplib::Response& response) {
    if (const auto file = content.FileOf(request.target.substr(0, request.target.find('?')),
                                         GameServer::LanguageOf(request.get_header_value("Accept-Language"))))
      SendFile(*file, response);
    else
      answer(request, response, {});
  });
  // Read by hand: forms of more than 8 KB would be refused otherwise.
  http.Post(".*", [answer](const httplib::Request& request, httplib::Response& response, const httplib::ContentReader& read) {
    std::string form;
    const bool isWhole = read([&](const char* data, std::size_t size) {
      form.append(data, size);
      return form.size() <= Limits::FormSize;
    });
    if (isWhole)
      answer(request, response, form);
    else
      response.status = 413;
  });
}

}  // namespace

struct SharedServer::Web {
  Door Http;
  std::jthread Thread;
};

SharedServer::SharedServer(const Settings& settings)
    : broker({.Folder = settings.Folder / "broker",
              .Where = settings.Where,
              .Port = settings.BrokerPort,
              .LoginLifetime = settings.RoomLogins}),
      game({.Database = settings.Folder / "players.sqlite", .Content = settings.Content, .Broker = &broker}),
      web(new Web{.Http{settings.Where.Certificate, settings.Where.Key}, .Thread = {}}) {
  const Listening& where = settings.Where;
  httplib::Server& http = web->Http;
  PassRequests(http, game);
  // The library would let a second server have the same port, and half of the players.
  const auto door = std::make_shared<int>(-1);
  http.set_socket_options([door](int socket) {
    *door = socket;
    const int yes = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  });

  const int port = settings.Port == 0                                    ? http.bind_to_any_port(where.ListensOn())
                   : http.bind_to_port(where.ListensOn(), settings.Port) ? settings.Port
                                                                         : -1;
  if (port < 0)
    throw std::runtime_error("The game server cannot listen on " + where.ListensOn() + ", port " + std::to_string(settings.Port));
  // The library lets five connections wait. A game opens dozens at once for its downloads, and those that are dropped come back ever later.
  listen(*door, SOMAXCONN);
  url = UrlOf(where.IsSecure() ? "https" : "http", where.Address, port);
  web->Thread = std::jthread([&http] { http.listen_after_bind(); });
  while (!http.is_running()) std::this_thread::yield();  // before that it could not be stopped
}

SharedServer::~SharedServer() { web->Http.Close(); }

}  // namespace Radez::QV::Server
