#include "engine/device/App.h"

#include <gtest/gtest.h>

#include "engine/core/Background.h"
#include "engine/core/Component.h"
#include "engine/core/Single.h"
#include "engine/data/Preferences.h"
#include "tests/support/TemporaryFolders.h"
#include "tests/support/Trace.h"

namespace Engine {
namespace {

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
  App::SetPaused(true);
  EXPECT_EQ(journal.Take(), "paused sleeps");
  const Path data = Folders::Data(), cache = Folders::Cache();
  ResetSingles();
  Folders::Use(data, cache);
  EXPECT_EQ(Preferences::GetInt("LeaveTime"), 1);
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
  App::SetPaused(false);
  EXPECT_EQ(trace.Take(), "1");
  EXPECT_FALSE(App::IsOver());
  // No frame runs any more, and yet what comes from outside is told.
  InBackground<bool>([] { return false; }).AsObservable().Subscribe([](bool goesOn) { isBusy = goesOn; });
  Background::DeliverFinished();
  EXPECT_TRUE(App::IsOver());
}

}  // namespace
}  // namespace Engine
