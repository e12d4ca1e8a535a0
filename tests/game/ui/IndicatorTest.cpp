/*
 * Tests the sign that tells the player to wait and the filter that blocks touches meanwhile. Parts
 * of the game switch it on and off by their UseType, and it stays for as long as one of them needs
 * it. The tests begin with these bare calls, go on to real touches, and end with error popups and
 * a whole request over a transport whose answers the test sends itself. Shown reads the state from
 * the scene, and a Trace notes what the caller of a popup or request is told.
 */
#include "game/ui/IndicatorUI.h"

#include <gtest/gtest.h>

#include "engine/net/Http.h"
#include "engine/ui/Label.h"
#include "game/app/boot/BackButton.h"
#include "game/net/ApiQueue.h"
#include "game/net/ApiRequest.h"
#include "game/ui/popup/ApiPopupUtility.h"
#include "protocol/api/Syncs.h"
#include "tests/support/GameStage.h"
#include "tests/support/TemporaryFolders.h"
#include "tests/support/Trace.h"

namespace Radez::QV::UI {
namespace {

using Use = IndicatorUI::UseType;

class Indicator : public testing::Test {
protected:
  // "sign filter": what is there, and how much of the sign is seen.
  std::string Shown() const {
    // The parts are looked up below this object only, so like-named objects elsewhere on the stage
    // don't matter.
    const auto part = [this](const char* name) { return object->FindBelow(name); };
    const bool isFiltered = part("inputFilter")->GetComponent<Engine::RaycastArea>()->Enabled();
    return std::to_string(std::lround(part("canvasGroup")->GetComponent<Engine::CanvasGroup>()->Alpha() * 100)) +
           (isFiltered ? " filter" : "");
  }

  Engine::TemporaryFolders folders;
  GameStage stage;
  Ref<SceneObject> object = GameStage::Add("ui/IndicatorUI");
  Trace trace;
};

TEST_F(Indicator, IsThereWhileSomebodyNeedsItAndOutlastsHimALittle) {
  // The second argument asks for the filter. The first user wants only the sign, the second the
  // filter as well, and the stronger wish wins.
  IndicatorUI::Enable(Use::WebAssetsLoading, false);
  IndicatorUI::Enable(Use::Town, true);
  stage.Frames(2);
  EXPECT_EQ(Shown(), "100 filter");
  IndicatorUI::Disable(Use::Town);
  // The filter leaves with the user that asked for it, while the sign stays for the other.
  stage.Frames(12);
  EXPECT_EQ(Shown(), "100");
  IndicatorUI::Disable(Use::WebAssetsLoading);
  // Nobody needs it now, but the sign lingers.
  stage.Frames(4);
  EXPECT_EQ(Shown(), "100");
  IndicatorUI::Enable(Use::Connection, true);  // within that time: it never went
  IndicatorUI::Disable(Use::Connection);
  // The short use in between started the wait afresh: 9 frames after the first release the sign
  // still stands, and it is gone only 9 frames after the second.
  stage.Frames(5);
  EXPECT_EQ(Shown(), "100");
  stage.Frames(4);
  EXPECT_EQ(Shown(), "0");
}

TEST_F(Indicator, ItsFilterTakesEveryTouch) {
  int clicks = 0;
  const auto button = stage.Place("button", {0, -200}, {200, 100})->AddComponent<Engine::Button>();
  button->AddComponent<Engine::RaycastArea>();
  button->OnClick().Subscribe([&] { ++clicks; }).AddTo(button);
  // This first click shows that the button works, so that the press under the filter fails because
  // of the filter and for no other reason.
  stage.Click("button");
  IndicatorUI::Enable(Use::Town, true);
  stage.Press(Engine::Finger::Target("button"));
  stage.Release();
  EXPECT_EQ(clicks, 1);
  IndicatorUI::Disable(Use::Town);
  stage.Click("button");
  EXPECT_EQ(clicks, 2);
}

TEST_F(Indicator, MakesWayForTheErrorOfARequestAndComesBackForTheNextTry) {
  const auto tap = [this] { stage.Click("button1"); };
  // Opens the error popup while a request is waiting, presses something, and returns the popup's
  // answer, "1" for another try and "0" for none, with the state of the filter. The ticket lives
  // to the end of the function, and is why the indicator returns after the popup.
  const auto answer = [this](Protocol::ErrorAction action, const std::function<void()>& press) {
    const Networking::ApiTicket waiting(false);  // the same request again, or the next
    trace.Follow(ApiPopupUtility::OpenErrorPopup("Title", {.Code = "E1", .Action = action, .Message = "Later"}));
    // The indicator gives way as soon as the popup is asked for, before it has finished opening.
    EXPECT_FALSE(IndicatorUI::IsEnabledUI(Use::Connection));
    stage.Settle();
    EXPECT_EQ(stage.Find("message")->GetComponent<Engine::Label>()->Text(), "E1\n\nLater");
    press();
    stage.Settle();
    return trace.Take() + (IndicatorUI::IsEnabledFilter(Use::Connection) ? " on" : " off");
  };
  EXPECT_EQ(answer(Protocol::ErrorAction::Busy, tap), "1 | on");
  EXPECT_EQ(answer(Protocol::ErrorAction::Popup, tap), "0 | on");
  // The back button counts as a press of the popup's button and so asks for another try as well.
  EXPECT_EQ(answer(Protocol::ErrorAction::Busy, &Android::BackButtonController::OnClickedBackButton), "1 | on");
  // An action that isn't known is answered with "0" at once, with nobody pressing anything.
  EXPECT_EQ(Trace::Of(ApiPopupUtility::OpenErrorPopup("", {.Action = Protocol::ErrorAction(9)})), "0 |");
  // Swept away, it asks for no new try.
  trace.Follow(ApiPopupUtility::OpenErrorPopup("", {.Action = Protocol::ErrorAction::Busy}));
  stage.Settle();
  Popup::PopupManager::Instance().CloseAll();
  EXPECT_EQ(trace.Take(), "0 |");
}

TEST_F(Indicator, CoversTheScreenWhileARequestRuns) {
  Subject<Engine::HttpResponse> answer;
  // Each request waits for the next answer only. The test thus decides when a request ends, and
  // the second try doesn't see the first one's error.
  Engine::Http::SetTransport([&](const Engine::HttpRequest&) { return answer.First(); });
  trace.Follow(Networking::Send(Protocol::SyncsMasterRequest()).AsUnit());
  stage.Frames(3);
  EXPECT_EQ(Shown(), "100 filter");
  answer.OnNext({.Error = "Request timeout"});
  stage.Settle();
  // The failed request has made room for the popup, whose button starts the next try.
  EXPECT_EQ(Shown(), "0");
  stage.Click("button1");
  stage.Settle();
  EXPECT_EQ(Shown(), "100 filter") << "it is asked again";
  Protocol::ResponseBase good;
  good.Meta.emplace();
  answer.OnNext({.Status = 200, .Body = Engine::Pack(good)});
  // The caller gets one result and the end; the timeout before it was settled by the popup and
  // never reached him.
  EXPECT_EQ(trace.Take(), ". |");
  stage.Settle();
  EXPECT_EQ(Shown(), "0");
}

TEST_F(Indicator, AnOldGameLeadsToTheStoreAndGoesNoFurther) {
  trace.Follow(ApiPopupUtility::OpenForceUpdatePopup("Update"));
  stage.Settle();
  stage.Click("button1");
  stage.Settle();
  // The press neither ends the wait nor closes the popup, so whatever comes after the update
  // notice is held back.
  EXPECT_EQ(trace.Take(), "");
  EXPECT_TRUE(Popup::PopupManager::Instance().IsOpened());
  stage.Click("button1");
}

}  // namespace
}  // namespace Radez::QV::UI
