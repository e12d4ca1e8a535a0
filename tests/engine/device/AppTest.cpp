/*
 * Checks the life of the app as a whole: pausing, being hidden, and quitting. Observers of
 * App::Paused and components hear of a pause, and preferences are saved after that. Two callbacks
 * registered at namespace scope let the tests say whether others are playing and whether work is
 * still running; they answer through plain globals that each test sets itself.
 */
#include "engine/device/App.h"

#include <gtest/gtest.h>

#include "engine/core/Background.h"
#include "engine/core/Component.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Single.h"
#include "engine/data/Preferences.h"
#include "tests/support/TemporaryFolders.h"
#include "tests/support/Trace.h"

namespace Engine {
namespace {

// Global, because AddComponent creates the Sleeper and gives it no way to a local trace.
Trace journal;

class Sleeper : public Component {
public:
  void OnAppPaused(bool isPaused) override { journal.Add(isPaused ? "sleeps" : "wakes"); }
};

TEST(App, WhatIsWrittenAtThePauseIsSaved) {
  TemporaryFolders folders;
  journal.Take();
  NewObject("sleeper")->AddComponent<Sleeper>();
  App::Paused().Subscribe([](bool isPaused) {
    journal.Add(isPaused ? "paused" : "back");
    Preferences::Set("LeaveTime", isPaused ? 1 : 2);
  });
  App::SetPaused(true);
  // A repeated pause is not told again.
  App::SetPaused(true);
  EXPECT_EQ(journal.Take(), "paused sleeps");
  const Path data = Folders::Data(), cache = Folders::Cache();
  // There was no Flush and no frame, so the value can only have been saved by the pause itself,
  // after the observer had set it.
  ResetSingles();
  Folders::Use(data, cache);
  EXPECT_EQ(Preferences::GetInt("LeaveTime"), 1);
}

bool isInCompany = false;
const App::Company company([] { return isInCompany; });

TEST(App, StandsStillWhenItIsHiddenUnlessOthersPlayWithHim) {
  TemporaryFolders folders;
  Trace trace;
  App::Paused().Subscribe([&](bool isPaused) { trace.Add(isPaused ? "paused" : "back"); });
  App::SetHidden(true);
  App::SetHidden(false);
  EXPECT_EQ(trace.Take(), "paused back");

  isInCompany = true;
  App::SetHidden(true);
  FrameLoop::Step(29s);
  // Coming back starts the wait anew: 29 s and 29 s bring no pause, but 29 s and three more in one
  // stretch do.
  App::SetHidden(false);
  App::SetHidden(true);
  FrameLoop::Step(29s);
  EXPECT_EQ(trace.Take(), "");
  FrameLoop::Steps(3, 1s);
  EXPECT_EQ(trace.Take(), "paused") << "nobody waits for ever";
  App::SetHidden(false);

  App::SetHidden(true);
  isInCompany = false;
  // Hidden in company causes no pause at first; the next frame notices that the company has gone.
  FrameLoop::Step();
  EXPECT_EQ(trace.Take(), "back paused") << "the others have gone";
}

bool isBusy = false;
const App::LastWork work([] { return isBusy; });

TEST(App, EndsWithAPauseAndAMomentForWhatStillRuns) {
  TemporaryFolders folders;
  Trace trace;
  trace.Follow(App::Paused());
  isBusy = true;
  EXPECT_FALSE(App::IsOver());
  App::Quit();
  // After Quit there is no way back: the trace holds only the 1 of the pause.
  App::SetPaused(false);
  EXPECT_EQ(trace.Take(), "1");
  EXPECT_FALSE(App::IsOver());
  // No frame runs any more, and yet what comes from outside is told.
  InBackground<bool>([] { return false; }).AsObservable().Subscribe([](bool goesOn) { isBusy = goesOn; });
  // Hands the result to the subscriber without a frame, which clears isBusy and lets IsOver turn
  // true.
  Background::DeliverFinished();
  EXPECT_TRUE(App::IsOver());
}

}  // namespace
}  // namespace Engine
