/*
 * Checks plain downloads on three levels: single web requests and files, the lists of notices, and
 * pictures with a cache in memory and on disk. A fake transport notes each address and returns the
 * one answer set at that moment, so the number of addresses tells whether something came from the
 * network or from a cache. Time is set by hand, which lets a test age a cached picture or sit
 * through long waits between tries. Results arrive only as frames are stepped.
 */
#include <gmock/gmock.h>

#include "engine/data/WallClock.h"
#include "engine/net/Http.h"
#include "game/app/boot/AppInfo.h"
#include "game/foundation/time/Times.h"
#include "game/net/AnnounceAsset.h"
#include "game/net/Hosts.h"
#include "game/net/ObservableWebRequest.h"
#include "game/net/WebAsset.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::Networking {
namespace {

using Engine::FrameLoop;
using Engine::HttpRequest;
using Engine::HttpResponse;
using testing::ElementsAre;

// The answer is copied when a request goes out, so changing it affects only later requests.
class WebTest : public testing::Test {
protected:
  WebTest() {
    Engine::WallClock::SetForTests(Engine::DateTime::FromUnixSeconds(1'700'000'000));
    Hosts::Get().Content = "https://c";
    Engine::Http::SetTransport([this](const HttpRequest& request) {
      urls.push_back(request.Url);
      return Engine::Return(answer);
    });
  }

  Engine::TemporaryFolders folders;
  std::vector<std::string> urls;
  // A picture two pixels wide and one high with four bytes a pixel, hence the 8 bytes; the picture
  // tests recognise it by its width of 2.
  HttpResponse answer{.Status = 200, .Body = Engine::EncodePng({2, 1, std::vector<std::uint8_t>(8, 255)})};
};

TEST_F(WebTest, FailuresAreSortedByTheirKind) {
  // Sends one request with the given answer and names the callback or exception type it ended in.
  const auto kindOf = [&](HttpResponse response) -> std::string {
    answer = std::move(response);
    std::string kind;
    ObservableWebRequest::Send({.Url = "https://c/a?secret=1"})
        .Subscribe([&](const HttpResponse&) { kind = "good"; },
                   [&](const std::exception_ptr& error) {
                     try {
                       std::rethrow_exception(error);
                     } catch (const WebRequestClientErrorException& failure) {
                       kind = "client " + std::string(Engine::AsText(failure.Response.Body));
                     } catch (const WebRequestServerErrorException&) { kind = "server"; } catch (const WebRequestTimeoutException&) {
                       kind = "timeout";
                     } catch (const WebRequestSystemErrorException& failure) { kind = failure.what(); }
                   });
    FrameLoop::Steps(2);
    return kind;
  };
  // Only 400 to 599 count as failures: 404 is the client's, 599 the server's, while 399 and 600
  // pass as good.
  for (const int status : {200, 304, 399, 600}) EXPECT_EQ(kindOf({.Status = status}), "good");
  EXPECT_EQ(kindOf({.Status = 404, .Body = Engine::Bytes(1, std::byte{'x'})}), "client x");
  EXPECT_EQ(kindOf({.Status = 599}), "server");
  EXPECT_EQ(kindOf({.Error = "Request timeout"}), "timeout");
  // The address in the message has lost its query, so the secret sent above does not reach a log
  // or a popup.
  EXPECT_EQ(kindOf({.Error = "no route"}), "RawErrorMessage: no route\nMethod: GET\nStatusCode: 0\nURL: https://c/a\n");
}

TEST_F(WebTest, FilesAreWhollyThereOrNotAtAll) {
  const auto outcome = [](const Engine::Path& path) {
    std::string text;
    ObservableWebRequest::GetFile("https://c/a", path, 30)
        .Subscribe([&](const Engine::Path& file) { text = file.native(); },
                   [&](const std::exception_ptr& error) { text = Engine::MessageOf(error); });
    FrameLoop::Steps(2);
    return text;
  };
  const Engine::Path file = Engine::Folders::Cache() / "folder" / "file";
  EXPECT_EQ(outcome(file), file.native());
  EXPECT_EQ(Engine::ReadFile(file), answer.Body);
  // The path lies below a regular file, where no folder can be made, so writing fails and the
  // error names the path.
  EXPECT_THAT(outcome(file / "below"), testing::HasSubstr("below"));
  answer.Status = 404;
  EXPECT_THAT(outcome(Engine::Folders::Cache() / "none"), testing::HasSubstr("404"));
  // A failed download must not leave an empty or partial file that could later be taken for a good
  // one.
  EXPECT_FALSE(std::filesystem::exists(Engine::Folders::Cache() / "none"));
}

TEST_F(WebTest, NoticesAreReadAnewEachTime) {
  answer.Body = Engine::Pack(std::vector{Protocol::Announce{.AnnounceId = 7}});
  std::size_t count = 0;
  const auto load = [&] {
    AnnounceAsset::GetList().Subscribe([&](const std::vector<Protocol::Announce>& list) { count += list.size(); }, Engine::IgnoreErrors);
    // Connecting is true as soon as somebody subscribes and false again after the answer, also
    // when that is a 500.
    EXPECT_TRUE(AnnounceAsset::IsConnecting().Value());
    FrameLoop::Steps(2);
    EXPECT_FALSE(AnnounceAsset::IsConnecting().Value());
  };
  load();
  load();
  // Each of the two loads brings one notice, and the addresses below show that each made its own
  // request.
  EXPECT_EQ(count, 2u);
  answer.Status = 500;
  load();
  AnnounceAsset::GetDetail(7).Subscribe([](const Protocol::Announce&) {}, Engine::IgnoreErrors);
  FrameLoop::Steps(2);
  const std::string list = "https://c/announces/pro/list_android.msgpack";
  EXPECT_THAT(urls, ElementsAre(list, list, list, "https://c/announces/pro/detail/7.msgpack"));
}

class WebAssetTest : public WebTest {
protected:
  // Waits for the picture's width.
  int WidthOf(const std::string& path) {
    int width = 0;
    WebAsset::LoadTextureFromCacheOrDownload(path).Subscribe([&](const Ref<Engine::Texture>& texture) { width = texture->Width(); });
    FrameLoop::Steps(6);
    return width;
  }
};

TEST_F(WebAssetTest, APictureIsDownloadedOnceAndKept) {
  std::vector<Ref<Engine::Texture>> shown;
  const auto show = [&](const Ref<Engine::Texture>& texture) { shown.push_back(texture); };
  std::vector<bool> loading;
  WebAsset::IsLoading().Subscribe([&](bool isLoading) { loading.push_back(isLoading); });
  WebAsset::LoadTextureFromCacheOrDownload("/b/a.png").Subscribe(show);
  // Asked for again while the first request is under way, the picture is not downloaded twice:
  // both subscribers get the same texture, and loading goes on and off once.
  WebAsset::LoadTextureFromCacheOrDownload("/b/a.png").Subscribe(show);
  FrameLoop::Steps(6);
  ASSERT_EQ(shown.size(), 2u);
  EXPECT_EQ(shown[0], shown[1]);
  const Engine::Bytes atFirst = shown[0]->EncodePng();
  EXPECT_FALSE(atFirst.empty());
  EXPECT_EQ(shown[0]->EncodePng(), atFirst) << "its pixels can be had again";
  EXPECT_THAT(loading, ElementsAre(false, true, false));
  EXPECT_EQ(WidthOf("/b/a.png"), 2);
  // Without the leading slash the path is another key for the cache, so it is fetched again
  // although the address is the same.
  EXPECT_EQ(WidthOf("b/a.png"), 2);
  EXPECT_THAT(urls, ElementsAre("https://c/webassets/b/a.png", "https://c/webassets/b/a.png")) << "two spellings are two files";

  // First the picture leaves the memory, then its file.
  Engine::WallClock::Advance(301s);
  WebAsset::DeleteCache(false);
  // The reference turns empty although the test still holds it: clearing the cache destroys the
  // texture itself, so a holder has to check before use.
  EXPECT_FALSE(shown[0]);
  EXPECT_EQ(WidthOf("/b/a.png"), 2);
  // The picture came back from its file, without a third request.
  EXPECT_EQ(urls.size(), 2u);
  // After another 3601 seconds the file is too old as well, and the third request follows.
  Engine::WallClock::Advance(3601s);
  WebAsset::DeleteCache(false);
  EXPECT_EQ(WidthOf("/b/a.png"), 2);
  EXPECT_EQ(urls.size(), 3u);
  // With true the whole folder goes at once, whatever the age of its files, but a picture just
  // used stays in memory.
  WebAsset::DeleteCache(true);
  EXPECT_FALSE(std::filesystem::exists(AppInfo::TemporaryWebAssetsPath()));
  EXPECT_EQ(WidthOf("/b/a.png"), 2) << "it is still in memory";
  EXPECT_EQ(urls.size(), 3u);
}

TEST_F(WebAssetTest, ABrokenFileIsFetchedAgain) {
  const Engine::Path file = AppInfo::TemporaryWebAssetsPath() / "a.png";
  // A cached file that cannot be decoded is not an error for the caller: it is downloaded again
  // and overwritten.
  Engine::WriteFile(file, "no picture");
  EXPECT_EQ(WidthOf("/a.png"), 2);
  EXPECT_EQ(Engine::ReadFile(file), answer.Body);
}

TEST_F(WebAssetTest, WhatIsMissingIsAskedForLessAndLessOften) {
  answer.Status = 404;
  int width = 0;
  const Subscription waiting =
      WebAsset::LoadTextureFromCacheOrDownload("/a.png").Subscribe([&](const Ref<Engine::Texture>& texture) { width = texture->Width(); });
  // A hundred seconds bring only five to eight tries, since the pauses grow; a fixed pause of one
  // second would give about a hundred.
  for (int second = 0; second < 100; ++second) FrameLoop::Step(1s);
  EXPECT_THAT(urls.size(), testing::AllOf(testing::Ge(5u), testing::Le(8u)));
  EXPECT_FALSE(WebAsset::IsLoading().Value()) << "between two tries";
  answer.Status = 200;
  // The next try can be most of a minute away, so the test waits 70 seconds for the picture.
  for (int second = 0; second < 70; ++second) FrameLoop::Step(1s);
  EXPECT_EQ(width, 2);

  // A status of 200 is not enough: five bytes that are no picture must not reach the subscriber.
  answer = {.Status = 200, .Body = Engine::Bytes(5)};
  const Subscription other = WebAsset::LoadTextureFromCacheOrDownload("/b.png").Subscribe([](const Ref<Engine::Texture>&) { FAIL(); });
  FrameLoop::Steps(5);
  // Disposing the last subscriber also ends the tries, so the count of addresses stands still from
  // here on.
  other.Dispose();
  const std::size_t count = urls.size();
  for (int second = 0; second < 100; ++second) FrameLoop::Step(1s);
  EXPECT_EQ(urls.size(), count) << "nobody waits any more";
}

TEST_F(WebAssetTest, PathsStayBelowTheirFolder) {
  std::string error;
  // The path climbs out of the cache folder and is refused before a request is made, so the error
  // comes without any address being noted.
  WebAsset::LoadTextureFromCacheOrDownload("/../../x.png")
      .Subscribe([](const Ref<Engine::Texture>&) { FAIL(); },
                 [&](const std::exception_ptr& failure) { error = Engine::MessageOf(failure); });
  FrameLoop::Steps(5);
  EXPECT_THAT(error, testing::HasSubstr("leads elsewhere"));
  EXPECT_TRUE(urls.empty());
}

}  // namespace
}  // namespace Radez::QV::Networking
