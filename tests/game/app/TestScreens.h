#pragma once
#include "engine/core/Single.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/Trace.h"

namespace Radez::QV::SceneManagements {

// Writes down what its changer and its scene do with it. A step takes a frame when it is slow, and fails when it is told to.
class TestScreen : public ScreenPresenterBase {
public:
  FIELDS(TestScreen, (std::string, failing), (bool, isSlow))

  static Trace& Log() { return Engine::Single<Trace>(); }

  void SetupScreen(bool isBack, const ScreenArgument& argument) override { Note(argument ? "Setup!" : "Setup", isBack); }
  void OnStartScreen() override { Note("Start", false); }
  Routine OnStartScene() override { return Step("Scene", false); }
  Routine OnStartMoveIn(bool isBack) override { return Step("In", isBack); }
  Routine OnEndMoveIn(bool isBack) override { return Step("/In", isBack); }
  Routine OnStartMoveOut(bool isBack) override { return Step("Out", isBack); }
  Routine OnEndMoveOut(bool isBack) override { return Step("/Out", isBack); }

private:
  Routine Step(std::string name, bool isBack) {
    if (isSlow) co_await Engine::NextFrame{};
    Note(name, isBack);
  }
  void Note(const std::string& step, bool isBack) const {
    Log().Add(Name() + "." + step + (isBack ? "<" : ""));
    if (step == failing) throw std::runtime_error(step + " failed");
  }
};

// A small game in a content folder of its own: TitleScene with the screens A, B and C, HomeScene with D and a light beside it, a scene that
// asks before it is left or seen, and the curtain over all of them.
class TestGame {
public:
  TestGame();
  // Loads the scene that the game begins with, and makes it the current one.
  void Start(const std::string& scene = "TitleScene");

  SceneRootManager& Manager() const { return SceneRootManager::Instance(); }
  ScreenChanger& Changer() const { return Manager().NowSceneRoot()->ScreenChanger(); }
  // What the screens did during some frames.
  static std::string After(int frames) {
    Engine::FrameLoop::Steps(frames);
    return TestScreen::Log().Take();
  }

private:
  Engine::ContentFolder content;
};

}  // namespace Radez::QV::SceneManagements
