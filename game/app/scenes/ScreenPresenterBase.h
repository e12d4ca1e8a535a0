#pragma once
#include "engine/ui/controls/Button.h"
#include "game/app/scenes/IScreenArgument.h"
#include "game/foundation/tweening/TweenGroup.h"

namespace Radez::QV::SceneManagements {

// One screen of a scene. Its object stays active and bears the screen's name; what the player sees lies below `screenUIRoot`, which is
// active only while the screen is shown.
//
// On entering: SetupScreen, OnStartScene (the scene's first screen only), OnStartMoveIn, the inward tweens, OnEndMoveIn, OnStartScreen.
// On leaving: OnStartMoveOut, the outward tweens (or the inward ones backwards), OnEndMoveOut. What a screen leaves out ends at once. One
// that only leads on needs no class of its own: its buttons call `HeroScreen.Open` and `ThisScreen.OnClickedBackButton`.
class ScreenPresenterBase : public Engine::Component {
  FIELDS(ScreenPresenterBase, (Ref<SceneObject>, screenUIRoot), (Ref<TweenGroup>, tweenGroup),
         (Ref<ScreenPresenterBase>, defaultPreviousScreen))

public:
  using ScreenArgument = std::shared_ptr<Screens::IScreenArgument>;

  virtual void SetupScreen(bool /*isBack*/, const ScreenArgument& /*argument*/) {}
  virtual void OnStartScreen() {}  // touches count from here on, and the next change may begin
  virtual Routine OnStartScene() { return {}; }
  virtual Routine OnStartMoveIn(bool /*isBack*/) { return {}; }
  virtual Routine OnEndMoveIn(bool /*isBack*/) { return {}; }
  virtual Routine OnStartMoveOut(bool /*isBack*/) { return {}; }
  virtual Routine OnEndMoveOut(bool /*isBack*/) { return {}; }
  virtual void OnClickedBackButton();  // goes back, if there is anywhere to go

  // Changes to this screen, from which the way leads back to the present one.
  void Open();

  // For the changer, around each time that the screen is shown.
  void Initialize();
  void Dispose();

  // What hangs here ends when the screen has moved out.
  Subscriptions& Disposable() { return disposable; }
  ReadOnlyProperty<bool> IsView() const { return isView; }

  const Ref<SceneObject>& UIRoot() const { return screenUIRoot; }
  const Ref<TweenGroup>& UITweenGroup() const { return tweenGroup; }
  const Ref<ScreenPresenterBase>& DefaultPreviousScreen() const { return defaultPreviousScreen; }
  const Ref<ScreenPresenterBase>& PreviousScreen() const { return previousScreen ? previousScreen : defaultPreviousScreen; }
  void SetPreviousScreen(const Ref<ScreenPresenterBase>& value) { previousScreen = value; }

protected:
  // Until the screen is left, a click does this.
  template <class Action>
  void WhenClicked(const Ref<Engine::Button>& button, Action action) {
    button->OnClick().Subscribe(std::move(action)).AddTo(disposable);
  }
  // To another screen of this scene.
  void ChangeScreen(std::string_view screenName, bool isRegisterPreviousScreen, ScreenArgument argument = {});

private:
  Ref<ScreenPresenterBase> previousScreen;
  ReactiveProperty<bool> isView{false};
  Subscriptions disposable;
};

}  // namespace Radez::QV::SceneManagements
