/*
 * Checks the common popup from opening to answer: what it shows, how it scrolls and sounds, and
 * when it tells which button was pressed. Tests open one through the fixture, act on the stage,
 * let it settle and then read the trace of answers. An answer comes only once the popup has gone.
 */
#include "game/ui/popup/CommonPopup.h"

#include <gtest/gtest.h>

#include "engine/audio/Audio.h"
#include "engine/data/Log.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "tests/support/GameStage.h"
#include "tests/support/Trace.h"

namespace Radez::QV::UI::Popup {
namespace {

using Data = CommonPopupInitializeData;

class CommonPopups : public testing::Test {
protected:
  // The trace goes on across popups until it is taken, so two answered ones read "left | left |".
  // The bar stands for the end of an answer's stream.
  void Ask(const Data& data, CommonPopupUtility::OnClicked onClicked = {}) {
    trace.Follow(CommonPopupUtility::Open(data, std::move(onClicked)).Select([](CommonPopupButtonPosition position) {
      return position == CommonPopupButtonPosition::Left ? "left" : "right";
    }));
    stage.Settle();
  }
  // Names of what can be seen of a popup's rows.
  std::string Rows() {
    // Keeps the order of the panel's children, so a comparison also checks how the rows are
    // arranged.
    std::string rows;
    for (const Engine::Transform* row : stage.Find("panel")->Transform()->Children())
      if (row->Host()->ActiveSelf() && row->Name() != "frame") rows += row->Name() + ' ';
    return rows;
  }

  GameStage stage;
  Trace trace;
};

TEST_F(CommonPopups, AnswerWithTheFirstPressWhenTheyHaveGone) {
  const Data one = Data::SingleButtonPopup("", "m", "OK"), two = Data::DoubleButtonPopup("t", "m", "No", "Yes");
  const auto tap = [this](const char* name) {
    // Right after the press nothing may be told yet; the answer is due only when the stage has
    // settled.
    return [this, name] {
      stage.Click(name);
      EXPECT_EQ(trace.Take(), "");
    };
  };
  const auto both = [this] {
    // Going back is hung onto the button itself, so one press gives two answers. The popup
    // subscribed earlier and hears its own first, so "right" wins over the "left" of going back.
    stage.Find("button2")->GetComponent<Engine::Button>()->OnClick().Subscribe(&GameStage::PressBack);
    stage.Click("button2");
  };
  struct Case {
    Data Shown;
    std::function<void()> Answer;
    std::string Expected;
  };
  const Case cases[] = {{one, tap("button1"), "left |"},  {one, &GameStage::PressBack, "left |"}, {two, tap("button1"), "left |"},
                        {two, tap("button2"), "right |"}, {two, &GameStage::PressBack, "left |"}, {two, both, "right |"}};
  for (const Case& each : cases) {
    Ask(each.Shown);
    each.Answer();
    stage.Settle();
    EXPECT_EQ(trace.Take(), each.Expected) << &each - cases;
    EXPECT_FALSE(PopupManager::Instance().IsOpened());
  }
}

TEST_F(CommonPopups, ShowOnlyWhatTheyAreGiven) {
  // An empty title takes its whole row away, and an empty right caption hides that button but
  // keeps the row.
  Ask(Data::DoubleButtonPopup("", "message", "No", ""));
  EXPECT_EQ(Rows(), "messageArea buttons ");
  EXPECT_FALSE(stage.Find("button2")->ActiveSelf());
  stage.PressBack();
  stage.Settle();

  Data full = Data::NoButtonPopup("title", "message");
  full.ValueViewData.emplace(ValueView::ValueType::Jewel, "Jewels", 1200000);
  const auto assets = std::make_shared<Engine::AssetSet>();
  full.Texture = assets->Add(std::make_unique<Engine::Texture>());
  // The size is known before there are any pixels, and the picture must take it from there.
  full.Texture->SetPixelsLater(300, 90, [] { return Engine::Pixels(); });
  Ask(full);
  EXPECT_EQ(Rows(), "title pictureRow messageArea valueView ");
  EXPECT_EQ(Engine::RectTransform::Of(stage.Find("picture"))->Size(), vec2(300, 90));
  EXPECT_EQ(stage.Find("value")->GetComponent<Engine::Label>()->Text(), "1200000");
  stage.PressBack();
  stage.Settle();  // without a button it waits for who opened it
  EXPECT_TRUE(PopupManager::Instance().IsOpened("Common", "NoButton"));
}

TEST_F(CommonPopups, ScrollAMessageThatIsLongerThanTheScreen) {
  const auto placeOf = [this](const char* name) { return Engine::RectTransform::Of(stage.Find(name))->WorldArea(); };
  Ask(Data::SingleButtonPopup("", "short", "OK"));
  // A short message fills its area exactly, so there is nothing to scroll.
  EXPECT_EQ(placeOf("messageArea").Size(), placeOf("message").Size());
  stage.PressBack();
  stage.Settle();

  std::string message;
  for (int line = 0; line < 100; ++line) message += "The server has much to say.\n";
  Ask(Data::SingleButtonPopup("", message, "OK"));
  const float top = placeOf("message").max.y;
  stage.Drag("messageArea", {0, 300});
  // The text must move up with the finger, and the button below must still take a click
  // afterwards.
  EXPECT_GT(placeOf("message").max.y, top + 100);
  stage.Click("button1");
  stage.Settle();
  EXPECT_EQ(trace.Take(), "left | left |");
}

TEST_F(CommonPopups, SoundWhenTheyOpenUnlessTheyAreToldNotTo) {
  Media::PrepareSounds();
  Ask(Data::SingleButtonPopup("", "loud", "OK"));
  ASSERT_EQ(Engine::Audio::Log().size(), 1u);
  EXPECT_EQ(Engine::Audio::Log().back().Cue, "SE_0005");
  // Opens over the first popup, which nobody has closed. The last argument turns the sound off, so
  // the log still holds one entry.
  Ask(Data::SingleButtonPopup("", "quiet", "OK", false));
  EXPECT_EQ(Engine::Audio::Log().size(), 1u);
}

TEST_F(CommonPopups, WaitForWhatAPressHasStartedAndLetThePlayerTryAgain) {
  Subject<Unit> request;
  int pressed = 0;
  // The first press throws, which is logged once and leaves the popup open without an answer. The
  // second returns a request that has yet to speak.
  const auto ask = [&](CommonPopupButtonPosition) {
    if (++pressed == 1) throw std::runtime_error("no connection");
    return request;
  };
  Engine::Log::Recording log;
  Ask(Data::SingleButtonPopup("", "", "Buy"), ask);
  stage.Click("button1");
  stage.Settle();
  EXPECT_EQ(log.Take().size(), 1u);
  EXPECT_EQ(trace.Take(), "");

  stage.Click("button1");
  stage.PressBack();  // it is deaf while it waits
  EXPECT_EQ(pressed, 2);
  EXPECT_TRUE(PopupManager::Instance().IsOpened());
  // One value is enough to close the popup; the request need not complete.
  request.OnNext();
  stage.Settle();
  EXPECT_EQ(trace.Take(), "left |");
}

}  // namespace
}  // namespace Radez::QV::UI::Popup
