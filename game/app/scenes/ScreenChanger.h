#pragma once
#include "game/app/scenes/ScreenPresenterBase.h"

namespace Radez::QV::SceneManagements {

// Leads from screen to screen inside one scene, one change at a time: a change that is asked for during another is refused. Touches are
// off until the new screen stands.
class ScreenChanger : public std::enable_shared_from_this<ScreenChanger> {
public:
  using ScreenArgument = ScreenPresenterBase::ScreenArgument;

  explicit ScreenChanger(std::vector<Ref<ScreenPresenterBase>> screens) : screens(std::move(screens)) {}

  // Shows the scene's first screen, once: that of the name, or the first of the list when there is none.
  void Initialize(std::string_view screenName);

  // With isRegisterPreviousScreen the new screen remembers from where it was entered, and goes back there.
  void ChangeScreen(std::string_view screenName, bool isRegisterPreviousScreen, ScreenArgument argument = {});
  void ChangeScreen(const Ref<ScreenPresenterBase>& screen, bool isRegisterPreviousScreen, ScreenArgument argument = {});
  void BackScreen();

  bool IsChanging() const { return isChanging; }
  const Ref<ScreenPresenterBase>& NowScreen() const { return nowScreen; }

  void Dispose();     // the present screen
  void DisposeAll();  // with the scene: also ends a change that still runs

  // Names that several of the screens bear; only the first of them can be reached.
  static std::vector<std::string> FindDuplicateScreenName(const std::vector<Ref<ScreenPresenterBase>>& screens);

private:
  struct Change {
    Ref<ScreenPresenterBase> Next;
    bool IsBack = false;
    bool IsSceneStart = false;
    bool IsRegisterPreviousScreen = false;
    ScreenArgument Argument = {};
  };

  struct Busy;

  Ref<ScreenPresenterBase> FindScreen(std::string_view name) const;
  void Start(Change change);
  Routine Run(Change change);

  std::vector<Ref<ScreenPresenterBase>> screens;
  Ref<ScreenPresenterBase> nowScreen;
  Subscription running;
  std::uint32_t changeCount = 0;
  bool isInitialized = false;
  bool isChanging = false;
};

}  // namespace Radez::QV::SceneManagements
