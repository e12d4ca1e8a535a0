// The game server as a program of its own, for engineers who want to look at its traffic:
//
//   server PORT [DATA FOLDER] [CONTENT FOLDER] [LANGUAGE]
#include <httplib.h>

#include <cstdio>

#include "engine/data/Content.h"
#include "engine/data/Localization.h"
#include "engine/data/Text.h"
#include "server/GameServer.h"

int main(int count, char** arguments) {
  using namespace Radez::QV;
  const int port = count > 1 ? Engine::Parse<int>(arguments[1]).value_or(0) : 0;
  if (port <= 0 || port > 65535) {
    std::fprintf(stderr, "usage: gameserver PORT [DATA FOLDER] [CONTENT FOLDER] [LANGUAGE]\n");
    return 2;
  }
  Engine::Content::Open({"content"});
  Engine::Localization::Use(count > 4 ? arguments[4] : "en");
  Server::GameServer game({.Database = Engine::Path(count > 2 ? arguments[2] : "local") / "players.sqlite",
                           .Content = count > 3 ? arguments[3] : "build/content", .Language = Engine::Localization::Language()});
  httplib::Server http;
  http.set_tcp_nodelay(true);                                        // else each answer on a kept connection waits 40 ms
  http.new_task_queue = [] { return new httplib::ThreadPool(64); };  // a kept connection keeps its thread
  const auto answer = [&](const httplib::Request& request, httplib::Response& response, std::string body) {
    Engine::HttpRequest call{.Method = request.method, .Url = request.target};
    for (const auto& [name, value] : request.headers) call.Headers.emplace_back(name, value);
    const auto bytes = Engine::AsBytes(body);
    call.Body.assign(bytes.begin(), bytes.end());
    const Engine::HttpResponse result = game.Answer(call);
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
  http.Get(".*", [&](const httplib::Request& request, httplib::Response& response) { answer(request, response, {}); });
  // Read by hand: forms of more than 8 KB would be refused otherwise.
  http.Post(".*", [&](const httplib::Request& request, httplib::Response& response, const httplib::ContentReader& read) {
    std::string body;
    read([&](const char* data, std::size_t size) {
      body.append(data, size);
      return body.size() < (4u << 20);
    });
    answer(request, response, std::move(body));
  });
  std::printf("The game server listens at http://127.0.0.1:%d\n", port);
  return http.listen("127.0.0.1", port) ? 0 : 1;
}
