/*
 * Keeps the state of the app as a whole and tells subscribers when it changes: paused, left,
 * hidden, low on memory. The setters change the plain flag before they publish, so a subscriber
 * who asks IsPaused or its like gets the new value. Hiding leads to a pause at once or, with
 * company, later through a hook in the frame loop. After Quit, IsOver decides when the end has
 * come.
 */
#include "engine/device/App.h"

#include "engine/core/ErrorHook.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Single.h"
#include "engine/core/World.h"
#include "engine/data/Preferences.h"
#include "engine/reactive/Subject.h"

namespace Engine {
namespace {

constexpr Seconds longestFarewell = 2s, patienceOfCompany = 30s;

struct AppState {
  Subject<bool> paused, left, hidden;
  Subject<Unit> lowMemory;
  bool isPaused = false, isLeft = false, isHidden = false;
  double hiddenSince = 0;
  std::optional<Stopwatch> sinceQuit;
};

using Questions = std::vector<bool (*)()>;
bool IsAnyTrue(const Questions& questions) {
  return std::ranges::any_of(questions, [](bool (*question)()) { return question(); });
}
// Built on first use, as static LastWork objects elsewhere may register before this file's own
// statics are ready; never deleted, so it stays valid during exit.
Questions& LastWorks() {
  static auto* works = new Questions();
  return *works;
}
Questions& Companies() {
  static auto* companies = new Questions();
  return *companies;
}

// Runs from the frame hook and from SetHidden. A repeat changes nothing, as SetPaused returns on
// an unchanged value.
void PauseWhatIsHidden() {
  const AppState& state = Single<AppState>();
  if (state.isHidden && (!IsAnyTrue(Companies()) || Clock::RealTime() - state.hiddenSince > patienceOfCompany.count()))
    App::SetPaused(true);
}
const FrameLoop::Hook hiddenHook(Phase::AppEvents, PauseWhatIsHidden);

}  // namespace

Observable<bool> App::Paused() { return Single<AppState>().paused; }
bool App::IsPaused() { return Single<AppState>().isPaused; }
Observable<bool> App::Left() { return Single<AppState>().left; }
bool App::IsLeft() { return Single<AppState>().isLeft; }
Observable<bool> App::Hidden() { return Single<AppState>().hidden; }
bool App::IsHidden() { return Single<AppState>().isHidden; }
Observable<Unit> App::LowMemory() { return Single<AppState>().lowMemory; }

void App::SetPaused(bool isPaused) {
  AppState& state = Single<AppState>();
  // Once Quit was asked the pause is final: a window that is shown again does not wake the game.
  if (state.isPaused == isPaused || state.sinceQuit) return;
  state.isPaused = isPaused;
  state.paused.OnNext(isPaused);
  World::Get().TellPaused(isPaused);
  // Leave times are written by those who have just been told, and the process may end right here.
  if (isPaused) Guarded([] { Preferences::Flush(); });
}

void App::SetLeft(bool isLeft) {
  AppState& state = Single<AppState>();
  if (std::exchange(state.isLeft, isLeft) != isLeft) state.left.OnNext(isLeft);
}

void App::SetHidden(bool isHidden) {
  AppState& state = Single<AppState>();
  if (std::exchange(state.isHidden, isHidden) == isHidden) return;
  state.hiddenSince = Clock::RealTime();
  state.hidden.OnNext(isHidden);
  isHidden ? PauseWhatIsHidden() : SetPaused(false);
}

void App::TellLowMemory() { Single<AppState>().lowMemory.OnNext(); }

void App::Quit() {
  // Has to come before the stopwatch starts, or SetPaused would return early and nothing would be
  // flushed.
  SetPaused(true);
  AppState& state = Single<AppState>();
  if (!state.sinceQuit) state.sinceQuit.emplace();
}

bool App::IsOver() {
  const auto& sinceQuit = Single<AppState>().sinceQuit;
  if (!sinceQuit) return false;
  return sinceQuit->Elapsed() > longestFarewell || !IsAnyTrue(LastWorks());
}

App::LastWork::LastWork(bool (*isRunning)()) { LastWorks().push_back(isRunning); }
App::Company::Company(bool (*isThere)()) { Companies().push_back(isThere); }

}  // namespace Engine
