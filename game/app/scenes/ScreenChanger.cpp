/*
 * Carries out screen changes as a coroutine. The public calls wrap their wishes in a Change and
 * hand it to Start, which turns it down while another runs or when it has no target. Run then
 * moves the present screen out, makes the next one present, prepares it and moves it in, with each
 * hook and tween going through Step. Busy marks the changer and the touch filter for exactly that
 * span.
 */
#include "game/app/scenes/ScreenChanger.h"

#include "engine/core/ErrorHook.h"
#include "engine/data/Log.h"
#include "game/app/scenes/Afterimage.h"
#include "game/app/scenes/ScreenInputFilter.h"
#include "game/foundation/Exceptions.h"

namespace Radez::QV::SceneManagements {
namespace {

using Exceptions::ScreenException;

void Refuse(const char* reason) { Engine::ReportError(std::make_exception_ptr(ScreenException(reason))); }

// One step of a change. What goes wrong in it is reported, and the change goes on: the player is never left with touches off. When the
// screen has gone with its scene meanwhile, the change stands still until the scene's cleanup ends it.
template <class Start>
Routine Step(Ref<ScreenPresenterBase> screen, Start start) {
  try {
    co_await start();
  } catch (...) { Engine::ReportError(std::current_exception()); }
  // Once this wait is over the caller may use `screen` again unchecked, as MoveOut does for
  // UITweenGroup and SwitchUI.
  co_await Engine::Until{[screen] { return static_cast<bool>(screen); }};
}

void SwitchUI(const ScreenPresenterBase& screen, bool isShown) {
  if (screen.UIRoot()) screen.UIRoot()->SetActive(isShown);
}

Routine MoveOut(Ref<ScreenPresenterBase> screen, bool isBack) {
  co_await Step(screen, [=] { return screen->OnStartMoveOut(isBack); });
  // A group without outward tweens leaves by its inward ones, run backwards; a screen without a
  // group goes straight on to OnEndMoveOut.
  if (const Ref<TweenGroup> tweens = screen->UITweenGroup())
    co_await Step(screen, [=] { return tweens->IsEmptyOutwardTween() ? tweens->PlayInwardTweens(true) : tweens->PlayOutwardTweens(); });
  co_await Step(screen, [=] { return screen->OnEndMoveOut(isBack); });
  SwitchUI(*screen, false);
}

Routine MoveIn(Ref<ScreenPresenterBase> screen, bool isBack) {
  SwitchUI(*screen, true);
  co_await Step(screen, [=] { return screen->OnStartMoveIn(isBack); });
  // Ends the wait that Run began, once OnStartMoveIn is through and before the inward tweens
  // start. Step catches a failing hook, so this is reached even then.
  Afterimage::AwaitScreen(false);
  if (const Ref<TweenGroup> tweens = screen->UITweenGroup()) co_await Step(screen, [=] { return tweens->PlayInwardTweens(); });
  co_await Step(screen, [=] { return screen->OnEndMoveIn(isBack); });
}

}  // namespace

// Touches are off as long as one of these lives, however the change ends.
struct ScreenChanger::Busy {
  explicit Busy(ScreenChanger& changer) : changer(changer), filter(ScreenInputFilter::Instance()) { Switch(true); }
  // A change cut short inside MoveOut never gets to the SwitchMenu(false) in Run, so the menu is
  // given back here too.
  ~Busy() {
    Switch(false);
    SwitchMenu(false);
  }
  void Switch(bool isChanging) const {
    changer.isChanging = isChanging;
    if (filter) filter->ChangeFilter(isChanging);
  }

  void SwitchMenu(bool isOff) const {
    if (filter) filter->ChangeMenuFilter(isOff);
  }

  ScreenChanger& changer;
  Ref<ScreenInputFilter> filter;
};

void ScreenChanger::Initialize(std::string_view screenName) {
  if (isInitialized || screens.empty()) return;
  isInitialized = true;
  for (const Ref<ScreenPresenterBase>& screen : screens) SwitchUI(*screen, false);
  Start({.Next = screenName.empty() ? screens.front() : FindScreen(screenName), .IsSceneStart = true, .IsRegisterPreviousScreen = true});
}

void ScreenChanger::ChangeScreen(std::string_view screenName, bool isRegisterPreviousScreen, ScreenArgument argument) {
  ChangeScreen(FindScreen(screenName), isRegisterPreviousScreen, std::move(argument));
}

void ScreenChanger::ChangeScreen(const Ref<ScreenPresenterBase>& screen, bool isRegisterPreviousScreen, ScreenArgument argument) {
  Start({.Next = screen, .IsRegisterPreviousScreen = isRegisterPreviousScreen, .Argument = std::move(argument)});
}

// Going back does not touch the target's own previous screen: after A, B, C, a step back to B
// still leaves A behind it. Without a previous or default screen, Start refuses.
void ScreenChanger::BackScreen() { Start({.Next = nowScreen ? nowScreen->PreviousScreen() : nullptr, .IsBack = true}); }

Ref<ScreenPresenterBase> ScreenChanger::FindScreen(std::string_view name) const {
  const auto found = std::ranges::find(screens, name, [](const auto& screen) -> std::string_view { return screen->Name(); });
  if (found != screens.end()) return *found;
  std::string known;
  for (const auto& screen : screens) known += ' ' + screen->Name();
  Engine::Log::Warn("There is no screen {} in this scene, whose SceneRoot has these `screens`:{}", name, known);
  return nullptr;
}

void ScreenChanger::Start(Change change) {
  if (isChanging) return Refuse("現在遷移中のため、遷移できません");
  if (!change.Next) return Refuse("遷移先のスクリーンデータが存在しないため遷移できません");
  // One that ends within the call may have begun the next already.
  const std::uint32_t number = ++changeCount;
  const Subscription run = Run(std::move(change)).AsSubscription();
  // Say change 1 ends within Run and its OnStartScreen begins change 2: changeCount is then 2, and
  // `running` must keep change 2 instead of the finished one.
  if (number == changeCount) running = run;
}

Routine ScreenChanger::Run(Change change) {
  const Ref<ScreenPresenterBase>& next = change.Next;
  {
    const Busy busy(*this);
    Afterimage::AwaitScreen(true);
    const Ref<ScreenPresenterBase> last = nowScreen;
    if (last) {
      busy.SwitchMenu(true);
      co_await MoveOut(last, change.IsBack);
      busy.SwitchMenu(false);
      last->Dispose();
    }
    // Registering on the way back would tie two screens into a loop: B, entered from C by going
    // back, would lead to C again.
    if (!change.IsBack && change.IsRegisterPreviousScreen) next->SetPreviousScreen(last);
    nowScreen = next;
    // Initialize clears the screen's subscriptions, so it has to precede SetupScreen, or what
    // SetupScreen hangs there would end at once.
    Engine::Guarded([&] {
      next->Initialize();
      next->SetupScreen(change.IsBack, change.Argument);
    });
    if (change.IsSceneStart) {
      co_await Step(next, [=] { return next->OnStartScene(); });
      co_await Engine::NextFrame{};  // everybody has heard that the scene is loaded before its first screen leads on
    }
    co_await MoveIn(next, change.IsBack);
  }
  // Called after Busy has gone, since a screen that leads straight on from here would otherwise be
  // refused.
  next->OnStartScreen();
}

void ScreenChanger::Dispose() {
  if (nowScreen) nowScreen->Dispose();
}

void ScreenChanger::DisposeAll() {
  // The change is ended first, so that it cannot resume on screens that are disposed below.
  running.Dispose();
  // Their scene may be gone already.
  for (const Ref<ScreenPresenterBase>& screen : screens)
    if (screen.AsObject()) screen.EvenDestroyed()->Dispose();
}

std::vector<std::string> ScreenChanger::FindDuplicateScreenName(const std::vector<Ref<ScreenPresenterBase>>& screens) {
  std::vector<std::string> names, duplicates;
  for (const Ref<ScreenPresenterBase>& screen : screens) {
    // A first occurrence goes to `names`, a later one to `duplicates`, and the count below keeps
    // each entry single: A, B, A, A gives just A.
    auto& list = std::ranges::count(names, screen->Name()) ? duplicates : names;
    if (!std::ranges::count(list, screen->Name())) list.push_back(screen->Name());
  }
  return duplicates;
}

}  // namespace Radez::QV::SceneManagements
