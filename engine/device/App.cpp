#include "engine/device/App.h"

#include "engine/core/ErrorHook.h"
#include "engine/core/Single.h"
#include "engine/core/World.h"
#include "engine/data/Preferences.h"
#include "engine/reactive/Subject.h"

namespace Engine {
namespace {

constexpr Seconds longestFarewell = 2s;

struct AppState {
  Subject<bool> paused;
  Subject<Unit> lowMemory;
  bool isPaused = false;
  std::optional<Stopwatch> sinceQuit;
};

std::vector<bool (*)()>& LastWorks() {
  static auto* works = new std::vector<bool (*)()>();
  return *works;
}

}  // namespace

Observable<bool> App::Paused() { return Single<AppState>().paused; }
bool App::IsPaused() { return Single<AppState>().isPaused; }
Observable<Unit> App::LowMemory() { return Single<AppState>().lowMemory; }

void App::SetPaused(bool isPaused) {
  AppState& state = Single<AppState>();
  if (state.isPaused == isPaused || state.sinceQuit) return;
  state.isPaused = isPaused;
  state.paused.OnNext(isPaused);
  World::Get().TellPaused(isPaused);
  // Leave times are written by those who have just been told, and the process may end right here.
  if (isPaused) Guarded([] { Preferences::Flush(); });
}

void App::TellLowMemory() { Single<AppState>().lowMemory.OnNext(); }

void App::Quit() {
  SetPaused(true);
  AppState& state = Single<AppState>();
  if (!state.sinceQuit) state.sinceQuit.emplace();
}

bool App::IsOver() {
  const auto& sinceQuit = Single<AppState>().sinceQuit;
  if (!sinceQuit) return false;
  const auto isRunning = [](bool (*work)()) { return work(); };
  return sinceQuit->Elapsed() > longestFarewell || !std::ranges::any_of(LastWorks(), isRunning);
}

App::LastWork::LastWork(bool (*isRunning)()) { LastWorks().push_back(isRunning); }

}  // namespace Engine
