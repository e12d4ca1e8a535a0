#include "engine/net/Http.h"

#include <gmock/gmock.h>
#include <httplib.h>

#include "engine/core/FrameLoop.h"
#include "engine/core/Single.h"
#include "tests/support/TemporaryFolders.h"

namespace Engine {
namespace {

using testing::HasSubstr;

// Writes down what it is sent to the letter, and answers what the test wants.
class PlainServer {
public:
  using Answer = std::function<std::string(const std::string& request)>;  // empty: the connection is cut

  explicit PlainServer(Answer answer) : answer(std::move(answer)), listener(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof(address);
    if (bind(listener, reinterpret_cast<sockaddr*>(&address), size) < 0 || listen(listener, 8) < 0 ||
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size) < 0)
      throw std::runtime_error("no port");
    Url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    thread = std::thread([this] { Work(); });
  }
  ~PlainServer() {
    shutdown(listener, SHUT_RDWR);
    thread.join();
    close(listener);
    for (const auto& [connection, talk] : talks) shutdown(connection, SHUT_RDWR);
    for (auto& [connection, talk] : talks) {
      talk.join();
      close(connection);
    }
  }

  std::string Url;
  std::atomic<int> Requests = 0;

private:
  void Work() {
    for (int connection; (connection = accept(listener, nullptr, nullptr)) >= 0;)
      talks.emplace_back(connection, [this, connection] {
        Talk(connection);
        shutdown(connection, SHUT_RDWR);
      });
  }

  void Talk(int connection) {
    std::string text;
    char buffer[4096];
    for (ssize_t count; (count = recv(connection, buffer, sizeof(buffer), 0)) > 0;) {
      text.append(buffer, static_cast<std::size_t>(count));
      const std::size_t end = text.find("\r\n\r\n");
      const std::size_t length = text.find("Content-Length: ");
      const std::size_t body = length < end ? std::stoul(text.substr(length + 16)) : 0;
      if (end == std::string::npos || text.size() < end + 4 + body) continue;
      ++Requests;
      const std::string reply = answer(std::exchange(text, ""));
      if (reply.empty() || send(connection, reply.data(), reply.size(), MSG_NOSIGNAL) < 0) return;
    }
  }

  Answer answer;
  int listener;
  std::vector<std::pair<int, std::thread>> talks;
  std::thread thread;
};

const std::string ok = "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok";

// Runs frames until the condition holds.
void WaitUntil(const std::function<bool()>& condition) {
  for (int frame = 0; frame < 60000 && !condition(); ++frame) {
    FrameLoop::Step();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  ASSERT_TRUE(condition()) << "it did not happen in time";
}

HttpResponse Answered(HttpRequest request, ProgressReporter progress = {}) {
  std::optional<HttpResponse> answer;
  Http::Send(std::move(request), std::move(progress)).Subscribe([&](const HttpResponse& response) { answer = response; });
  EXPECT_FALSE(answer) << "inside the call";
  WaitUntil([&] { return answer.has_value(); });
  return answer.value_or(HttpResponse());
}

TEST(Http, SendsWhatItIsGivenToTheLetter) {
  std::string seen;
  PlainServer server([&](const std::string& request) {
    seen = request;
    return "HTTP/1.1 100 Continue\r\nX-Early: 1\r\n\r\nHTTP/1.1 404 Not Found\r\nX-Runtime: 0.25 \r\nContent-Length: 4\r\n\r\nnone";
  });
  const std::string form = FormEncode({{"name", "a b&ä"}, {"empty", ""}});
  const auto bytes = AsBytes(form);
  const HttpResponse answer = Answered({.Method = "POST",
                                        .Url = server.Url + "/a/../%2F?b",
                                        .Headers = {{"Accept", "application/msgpack"}, {"AccountId", ""}, {"TT", "1"}},
                                        .Body = {bytes.begin(), bytes.end()}});
  EXPECT_THAT(seen, testing::StartsWith("POST /a/../%2F?b HTTP/1.1\r\n"));
  EXPECT_THAT(seen, HasSubstr("\r\nAccept: application/msgpack\r\nAccountId:\r\nTT: 1\r\n"));
  EXPECT_THAT(seen, HasSubstr("\r\nContent-Type: application/x-www-form-urlencoded\r\n"));
  EXPECT_THAT(seen, testing::Not(HasSubstr("Expect")));
  EXPECT_THAT(seen, testing::EndsWith("\r\n\r\nname=a%20b%26%C3%A4&empty="));

  EXPECT_EQ(answer.Error, "");
  EXPECT_EQ(answer.Status, 404);
  EXPECT_EQ(AsText(answer.Body), "none");
  EXPECT_EQ(FindHeader(answer.Headers, "x-runtime"), "0.25");
  EXPECT_EQ(FindHeader(answer.Headers, "X-Early"), std::nullopt);

  EXPECT_THAT(Answered({.Url = server.Url, .Headers = {{"A", "1\r\nB: 2"}}}).Error, HasSubstr("line break"));
}

TEST(Http, TroubleOnTheWayIsTold) {
  PlainServer server([&](const std::string& request) -> std::string {
    if (request.starts_with("GET /half")) return "HTTP/1.1 200 OK\r\nContent-Length: 10\r\nConnection: close\r\n\r\nhalf";
    if (request.starts_with("GET /slow")) std::this_thread::sleep_for(std::chrono::milliseconds(1500));
    return "";
  });
  EXPECT_EQ(Answered({.Url = server.Url + "/slow", .TimeoutSeconds = 1}).Error, "Request timeout");
  const HttpResponse cut = Answered({.Url = server.Url + "/none"});
  EXPECT_NE(cut.Error, "");
  EXPECT_FALSE(cut.IsUnsent) << "the server may have done what it was asked for";
  const HttpResponse refused = Answered({.Url = "http://127.0.0.1:1/"});
  EXPECT_NE(refused.Error, "");
  EXPECT_EQ(refused.Status, 0);
  EXPECT_TRUE(refused.IsUnsent);
  // Without encryption only to hosts that were named; and never into files.
  EXPECT_THAT(Answered({.Url = "http://game.example/"}).Error, HasSubstr("https"));
  EXPECT_NE(Answered({.Url = "file:///etc/hostname"}).Error, "");
  EXPECT_NE(Answered({.Url = "nonsense"}).Error, "");
}

TEST(Http, AnAnswerWithoutAnEndIsCutOff) {
  PlainServer server([](const std::string&) { return "HTTP/1.1 200 OK\r\n\r\n" + std::string(72 << 20, 'x'); });
  const HttpResponse answer = Answered({.Url = server.Url});
  EXPECT_EQ(answer.Error, "The answer is too long.");
  EXPECT_LE(answer.Body.size(), 32u << 20);
  const TemporaryFolders folders;
  EXPECT_EQ(Answered({.Url = server.Url, .Sink = std::make_shared<FileSink>(Folders::Data() / "file")}).Error, "The answer is too long.");
  EXPECT_FALSE(std::filesystem::exists(Folders::Data() / "file"));
}

// The first answer keeps the connection, the second request finds it cut: the server may have done its work already.
TEST(Http, WhatIsNoGetIsSentOnce) {
  for (const char* body : {"id=1", ""}) {
    PlainServer server([&](const std::string& request) { return request.starts_with("GET") ? ok : ""; });
    EXPECT_EQ(Answered({.Url = server.Url}).Error, "");
    const auto bytes = AsBytes(body);
    EXPECT_NE(Answered({.Method = "POST", .Url = server.Url, .Body = {bytes.begin(), bytes.end()}}).Error, "");
    EXPECT_EQ(server.Requests, 2) << body;
  }
}

TEST(Http, ADroppedRequestEndsWithoutAWord) {
  std::atomic<bool> isAsked = false;
  PlainServer server([&](const std::string&) {
    isAsked = true;
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    return ok;
  });
  bool wasTold = false;
  const auto tell = [&] { wasTold = true; };
  const Subscription subscription = Http::Send({.Url = server.Url}).Subscribe([&](const HttpResponse&) { tell(); }, tell, tell);
  EXPECT_TRUE(Http::IsBusy());
  WaitUntil([&] { return isAsked.load(); });
  subscription.Dispose();
  EXPECT_FALSE(Http::IsBusy());
  std::this_thread::sleep_for(std::chrono::milliseconds(80));
  FrameLoop::Steps(3);
  EXPECT_FALSE(wasTold);

  // Nor does it trouble those who come after a reset.
  Http::Send({.Url = server.Url}).Subscribe(tell);
  ResetSingles();
  EXPECT_EQ(Answered({.Url = server.Url}).Status, 200);
  EXPECT_FALSE(wasTold);
}

TEST(Http, ManyFilesComeAtOnce) {
  const TemporaryFolders folders;
  httplib::Server server;
  server.Get("/file/(\\d+)", [](const httplib::Request& request, httplib::Response& response) {
    const int number = std::stoi(request.matches[1]);
    if (number == 13) response.status = 404;
    response.set_content(std::string(static_cast<std::size_t>(number) * 10'000, static_cast<char>('a' + number % 26)), "text/plain");
  });
  // One that waits for a further request keeps its thread.
  server.new_task_queue = [] { return new httplib::ThreadPool(64); };
  const int port = server.bind_to_any_port("127.0.0.1");
  std::thread thread([&] { server.listen_after_bind(); });

  int ended = 0;
  std::vector<std::shared_ptr<FileSink>> sinks;
  float progress = 0;
  for (int number = 0; number < 60; ++number) {
    sinks.push_back(std::make_shared<FileSink>(Folders::Cache() / "files" / std::to_string(number)));
    Http::Send({.Url = "http://127.0.0.1:" + std::to_string(port) + "/file/" + std::to_string(number), .Sink = sinks.back()},
               [&progress](float value) { progress = std::max(progress, value); })
        .Subscribe([&, number](const HttpResponse& response) {
          EXPECT_EQ(response.Status, number == 13 ? 404 : 200) << response.Error;
          EXPECT_EQ(response.Body.size(), number == 13 ? 130'000u : 0u) << "an error is no file";
          ++ended;
        });
  }
  WaitUntil([&] { return ended == 60; });
  EXPECT_EQ(progress, 1.0f);
  EXPECT_EQ(FilesIn(Folders::Cache() / "files").size(), 59u);
  EXPECT_EQ(ReadText(sinks[59]->File()), std::string(590'000, 'h'));
  EXPECT_EQ(ReadText(sinks[0]->File()), "");

  // A folder cannot be made where a file is.
  const auto stuck = std::make_shared<FileSink>(sinks[1]->File() / "below");
  EXPECT_NE(Answered({.Url = "http://127.0.0.1:" + std::to_string(port) + "/file/2", .Sink = stuck}).Error, "");
  EXPECT_NE(stuck->Problem(), "");
  ResetSingles();  // the server waits for those who may ask again
  server.stop();
  thread.join();
}

TEST(Http, AHandlerMayStandInForTheNet) {
  const TemporaryFolders folders;
  Subject<HttpResponse> later;
  Http::SetTransport([&](const HttpRequest& request) -> Observable<HttpResponse> {
    if (request.Url == "later") return later;
    return Return(HttpResponse{.Status = 200, .Body = request.Body});
  });
  EXPECT_EQ(Answered({.Url = "http://game.example/", .Body = Bytes(3)}).Body, Bytes(3));

  const auto sink = std::make_shared<FileSink>(Folders::Cache() / "file");
  EXPECT_TRUE(Answered({.Url = "x", .Body = Bytes(3), .Sink = sink}).Body.empty());
  EXPECT_EQ(ReadFile(sink->File()), Bytes(3));

  std::string error;
  Http::Send({.Url = "later"}, [](float) {
    throw std::runtime_error("no more");
  }).Subscribe([](const HttpResponse&) { FAIL(); }, [&](const std::exception_ptr& failure) { error = MessageOf(failure); });
  FrameLoop::Step();
  EXPECT_EQ(error, "no more") << "a reporter's own trouble ends the request";
  EXPECT_FALSE(later.HasObservers());
}

TEST(Http, FormsComeApartAgain) {
  const TextPairs fields{{"name", "é & =+%"}, {"ids", "3,17,25"}, {"empty", ""}};
  EXPECT_EQ(FormDecode(FormEncode(fields)), fields);
  EXPECT_EQ(FormDecode("a=1+2&&b&c=%zz%4"), (TextPairs{{"a", "1 2"}, {"b", ""}, {"c", "%zz%4"}}));
}

}  // namespace
}  // namespace Engine
