// The short way into a story, and through it.
#include "driver/StorySteps.h"

#include "driver/Road.h"
#include "engine/ui/Screen.h"
#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/SceneNames.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/talk/dialogue/TalkWidgets.h"

namespace Radez::QV::Roads {

namespace {

bool IsPageComplete() {
  const auto box = Engine::FindObject<Talk::TextBoxPresenter>();
  return box && box->Visibility().Value() && box->TextArea().IsDone().Value();
}

}  // namespace

void OpenStory(Driver& driver, std::uint32_t code, std::function<void()> onFinished) {
  using namespace SceneManagements;
  driver.TakeShortcut();
  driver.WaitUntil("a screen that stands", Sight::IsSettled);
  SceneRootManager::Instance().LoadNextScene(SceneNames::Talk, std::make_shared<PlayTalkArgument>(code, std::move(onFinished)));
  driver.Frames();
  driver.WaitFor("PlayTalkScreen");
}

void ReadOn(Driver& driver, const std::function<bool()>& isThere, int answer, const std::function<void()>& look) {
  const auto lookWell = [&] {
    driver.Pass(0.5s);
    look();
  };
  driver.WaitUntil(
      "that place of the story",
      [&] {
        driver.Linger();
        if (isThere()) return true;
        const auto choice = Engine::FindObject<Talk::ChoicePresenter>();
        if (choice && choice->Visibility().Value()) {
          if (look) lookWell();
          const auto offered = static_cast<int>(Sight::Find("choose").size());
          driver.Tap("choose#" + std::to_string(std::min(answer, offered)));
        } else if (choice && Sight::FrontPopup().empty()) {
          if (look && !IsPageComplete()) return false;
          if (look) lookWell();
          driver.Press(vec2(Engine::Screen::Width(), Engine::Screen::Height()) / 2.0f);
          driver.Release();
          if (look) driver.Frames(3);
        }
        return false;
      },
      look ? 600s : 120s);
}

namespace {

// "story 1001": afterwards the game goes home.
const Step story("story", [](Driver& driver, const Words& words) {
  OpenStory(driver, static_cast<std::uint32_t>(words.Number(0)),
            [] { SceneManagements::SceneRootManager::Instance().LoadNextScene(SceneManagements::SceneNames::Home); });
});

// "read until NAME", "read until NAME 2": taps through the story, and gives the first answer or that one. "read until NAME 1 PICTURE" takes
// its time, and a picture of each page.
const Step readUntil("read", [](Driver& driver, const Words& words) {
  int page = 100;  // so that the names of their files are in order
  const auto shoot = [&] { driver.Shoot(Engine::Format("{0}-{1}", words[3], ++page)); };
  ReadOn(
      driver, [&] { return Sight::Shows(words[1]); }, static_cast<int>(words.Number(2, 1)),
      words.Count() > 3 ? std::function<void()>(shoot) : nullptr);
});

}  // namespace
}  // namespace Radez::QV::Roads
