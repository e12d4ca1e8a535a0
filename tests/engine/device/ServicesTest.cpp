/*
 * Checks what the game asks of the device and of outside services: facts, addresses to open,
 * folder claims, social posting, link shortening, attribution and a web view. StandIn plays the
 * phone: it records calls, which TakeCalls hands over and clears, and gives the answers or errors
 * a test has set. Many answers arrive only with a later frame, so the tests check that nothing has
 * come, step, and check again. The web view tests replace the HTTP transport to supply page text
 * and see which addresses are asked for.
 */
#include <gmock/gmock.h>

#include "engine/data/Log.h"
#include "engine/device/Device.h"
#include "engine/device/FolderClaim.h"
#include "engine/device/StandIn.h"
#include "engine/device/WebView.h"
#include "engine/net/Http.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/controls/ScrollRect.h"
#include "tests/support/Stage.h"
#include "tests/support/Trace.h"

namespace Engine {
namespace {

using Calls = std::vector<std::string>;

TEST(Device, KnowsItself) {
  const DeviceFacts& facts = Device::Facts();
  EXPECT_GT(facts.Memory, 100);
  EXPECT_FALSE(facts.Model.empty());
  EXPECT_NE(facts.System, "");
  EXPECT_EQ(facts.Language.size(), 2u);
  Device::SetNetworkReachable(false);
  // The facts are held by reference, so the change shows without asking again.
  EXPECT_FALSE(facts.IsNetworkReachable);
  const auto id = Device::FindAdvertisingId();
  EXPECT_FALSE(id.IsDone());
  FrameLoop::Step();
  EXPECT_EQ(id.Result().Error, "not available");
}

TEST(PhoneServices, OnlyAddressesForOtherProgramsLeaveTheGame) {
  Log::Recording log;
  for (const char* url : {"https://example.com/a?b=c", "HTTP://example.com", "mailto:a@b.c?subject=x&body=secret"})
    EXPECT_TRUE(OpenUrl(url));
  // These lack an accepted scheme or contain a line break; the list of calls below shows that none
  // of them got through.
  for (const char* url : {"", "https", "file:///etc/passwd", "--help", "/bin/sh", "javascript:x", "https://a\nb"})
    EXPECT_FALSE(OpenUrl(url)) << url;
  // The mail address is recorded without its query, so the subject and body do not appear.
  EXPECT_EQ(StandIn::Get().TakeCalls(), (Calls{"OpenUrl https://example.com/a?b=c", "OpenUrl HTTP://example.com", "OpenUrl mailto:a@b.c"}));
}

TEST(FolderClaim, IsHeldByOneAndHearsOfTheNext) {
  const Path folder = std::filesystem::temp_directory_path() / RandomName();
  {
    // A claim covers just its own folder: one on a folder inside it can be held at the same time.
    const FolderClaim first(folder), another(folder / "deeper");
    EXPECT_FALSE(first.WasWanted());
    // The braces matter: with round brackets this statement would declare a variable named folder.
    EXPECT_THROW(FolderClaim{folder}, FolderTaken);
    // An empty text means that somebody came without a message, which differs from the empty
    // optional when nobody came.
    EXPECT_EQ(first.WasWanted(), "");
    EXPECT_THROW(FolderClaim(folder, "room 123456"), FolderTaken);
    // A later attempt without a message does not wipe out the earlier message.
    EXPECT_THROW(FolderClaim{folder}, FolderTaken);
    EXPECT_EQ(first.WasWanted(), "room 123456");
    // Asking also clears the answer, so the same attempt is reported once.
    EXPECT_FALSE(first.WasWanted() || another.WasWanted());
  }
  // Throws, and so fails the test, unless the end of the block has released the folder.
  const FolderClaim next(folder);
}

TEST(OutsideServices, AnswerALittleLater) {
  StandIn& phone = StandIn::Get();
  Trace trace;
  trace.Follow(SocialPosting::SignIn().AsObservable().Select([](const SocialAccount& account) { return account.Name; }));
  trace.Follow(SocialPosting::Compose("text", "", {"#a", "#b"}).AsObservable());
  // Affects the shortening only; the sign-in and the post before it still succeed.
  phone.LinkError = "offline";
  trace.Follow(Links::Shorten({.Link = "https://example.com/x"}).AsObservable());
  EXPECT_EQ(trace.Take(), "");
  FrameLoop::Step();
  // Follow writes an error with a leading exclamation mark, and the answers keep the order of the
  // requests.
  EXPECT_EQ(trace.Take(), "player | 1 | !offline");
  EXPECT_TRUE(SocialPosting::Account());
  phone.SocialProblem = SocialError(89, "expired");
  trace.Follow(SocialPosting::Compose("text", "", {}).AsObservable());
  FrameLoop::Step();
  EXPECT_EQ(trace.Take(), "!expired");
}

TEST(OutsideServices, AreOffWithoutAKeyAndShowNone) {
  // An empty key leaves the service off, so the Log that follows is dropped as well.
  Attribution::Start("", "app");
  Attribution::Log("af_login");
  EXPECT_EQ(StandIn::Get().TakeCalls(), Calls{});
  Attribution::Start("key", "app");
  Attribution::Log("join_group", {{"group_id", "0012"}});
  // The recorded call names the step but not the token.
  Attribution::SetUninstallToken("token");
  EXPECT_EQ(StandIn::Get().TakeCalls(),
            (Calls{"Attribution.Start app", "Attribution.Log join_group group_id=0012", "Attribution.SetUninstallToken"}));
}

TEST(WebView, ShowsItsPageBetweenTheMargins) {
  Stage stage;
  const Ref<WebView> view = stage.Spawn<WebView>();
  Trace trace;
  view->Start([&](const std::string& message) { trace.Add(message); }, [&] { trace.Add("loaded"); });
  view->SetMargins(20, 100, 20, 200);
  view->Load("https://example.com/help");
  EXPECT_EQ(trace.Take(), "");
  stage.Frames(1);
  EXPECT_EQ(trace.Take(), "loaded");
  view->SetVisible(true);
  const Rect area = RectTransform::Of(stage.Find("page"))->WorldArea();
  // The margins are left, top, right and bottom. In an area from (-360, -640) to (360, 640), y
  // runs from -640 + 200 = -440 to 640 - 100 = 540.
  EXPECT_EQ(ToText(area.min) + ToText(area.max), "(-340.0, -440.0)(340.0, 540.0)");
  view->Send("mailto:x");
  EXPECT_EQ(trace.Take(), "mailto:x");
}

TEST(WebView, APageHasHeadingsButNoMarkup) {
  Stage stage;
  Http::SetTransport([](const HttpRequest&) {
    const auto text = AsBytes("# Help\nNo. #1 is <b>");
    return Return(HttpResponse{.Status = 200, .Headers = {{"Content-Type", "text/plain"}}, .Body = {text.begin(), text.end()}});
  });
  const Ref<WebView> view = stage.Spawn<WebView>();
  view->Start({}, {});
  view->SetVisible(true);
  view->Load("https://example.com/help");
  stage.Frames(2);
  // Only a # at the start of a line makes a heading, and a < from the page is written as <lt> so
  // that the label does not read it as a tag.
  EXPECT_THAT(stage.Find("text")->GetComponent<Label>()->Text(), testing::EndsWith(">Help</color></size>\nNo. #1 is <lt>b>"));
}

TEST(WebView, ShowsPicturesOfItsOwnServer) {
  Stage stage;
  std::vector<std::string> asked;
  Http::SetTransport([&asked](const HttpRequest& request) {
    asked.push_back(request.Url);
    // The second path would turn into another host if it were simply appended to the server name,
    // since what stands before an @ is user information. It is not asked for.
    const auto text = AsBytes("![](/help/a.png)\n![](@elsewhere.example/b.png)\nwords");
    return Return(HttpResponse{.Status = 200, .Headers = {{"Content-Type", "text/plain"}}, .Body = {text.begin(), text.end()}});
  });
  const Ref<WebView> view = stage.Spawn<WebView>();
  view->Start({}, {});
  view->Load("https://example.com/help#x");
  stage.Frames(3);
  // The fragment #x is not sent, and the picture is looked up on the server of the page.
  EXPECT_EQ(asked, (std::vector<std::string>{"https://example.com/help", "https://example.com/help/a.png"}));
  // The transport answers the picture request with the same text, so there is no image to show.
  EXPECT_FALSE(stage.Find("picture")->GetComponent<RawImage>()->Texture()) << "it was none";
}

TEST(WebView, LeadsToTheHeadingThatTheAddressNames) {
  Stage stage;
  std::string asked;
  Http::SetTransport([&asked](const HttpRequest& request) {
    asked = request.Url;
    std::string text = "# One\n";
    // Puts the named heading about half-way down, far enough from the top for the scroll position
    // to tell.
    for (int line = 0; line < 100; ++line) text += line == 50 ? "# Two {#two}\n" : "line\n";
    return Return(
        HttpResponse{.Status = 200, .Headers = {{"Content-Type", "text/plain"}}, .Body = {AsBytes(text).begin(), AsBytes(text).end()}});
  });
  const Ref<WebView> view = stage.Spawn<WebView>();
  view->Start({}, {});
  view->SetMargins(0, 100, 0, 100);
  // Loads into the same view each time and returns its vertical scroll position, where 1 is the
  // top.
  const auto position = [&](const char* url) {
    view->Load(url);
    stage.Frames(2);
    EXPECT_EQ(asked, "https://example.com/help");
    return stage.Find("page")->GetComponent<ScrollRect>()->Position().y;
  };
  EXPECT_EQ(position("https://example.com/help"), 1);
  EXPECT_NEAR(position("https://example.com/help#two"), 0.3f, 0.15f);
  // A name that no heading has leads to the top, even though the view was scrolled down before.
  EXPECT_EQ(position("https://example.com/help#three"), 1);
  EXPECT_THAT(stage.Find("text")->GetComponent<Label>()->Text(), testing::Not(testing::HasSubstr("{#")));
}

}  // namespace
}  // namespace Engine
