/*
 * Calls the methods of a movie's animation clips by their Japanese names and checks what comes of
 * them: a subtitle for a given time, a sound event and the event for the movie's end. The bridge
 * and the presenter are spawned apart and meet only through what the scene carries between them.
 */
#include <gtest/gtest.h>

#include "engine/core/Methods.h"
#include "game/foundation/events/Media.h"
#include "game/ui/media/RealtimeMovieAnimationEventBridge.h"
#include "game/ui/media/SubtitlePresenter.h"
#include "tests/support/Stage.h"
#include "tests/support/Trace.h"

namespace Radez::QV::Media {
namespace {

TEST(Subtitles, AMoviesClipsShowThemForTheirTime) {
  Engine::Stage stage;
  const Ref<SubtitlePresenter> presenter = stage.Spawn<SubtitlePresenter>();
  const Ref<SceneObject> movie = stage.Spawn<RealtimeMovieAnimationEventBridge>()->Host();
  const auto shown = [&] { return stage.Find("textRenderer")->GetComponent<Engine::Label>()->Text(); };
  const auto show = [&](const std::string& text, float seconds) {
    EXPECT_TRUE(Engine::Methods::Call(*movie, "字幕を表示する", {.real = seconds, .text = text}));
  };
  // The clip's text holds a backslash and an "n" as two characters, which must be shown as a line
  // break.
  show("a\\nb", 1);
  EXPECT_EQ(shown(), "a\nb");
  stage.Frames(20);
  show("c", 1);
  // Forty frames after "a" began its second is over, but that must not wipe "c", which has had 20
  // of its 30.
  stage.Frames(20);
  EXPECT_EQ(shown(), "c");  // its own whole time
  presenter->SetEnabled(false);
  show("d", 1);
  EXPECT_EQ(shown(), "c");
  // The presenter takes no new text while disabled, yet the old one still runs out: 20 + 12 = 32
  // frames.
  stage.Frames(12);
  EXPECT_EQ(shown(), "");

  Trace trace;
  trace.Follow(Postman::SceneBroker().Receive<Events::Media::PlaySound>().Select([](const auto& sound) { return sound.CueName(); }));
  trace.Follow(Postman::SceneBroker().Receive<Events::Media::MoviePlaybackFinished>().AsUnit());
  Engine::Methods::Call(*movie, "音声を再生する", {.text = "bell"});
  Engine::Methods::Call(*movie, "ムービーの終了");
  EXPECT_EQ(trace.Take(), "bell .");
}

}  // namespace
}  // namespace Radez::QV::Media
