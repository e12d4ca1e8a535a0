#pragma once
// What happens to the app as a whole.
#include "engine/reactive/Observable.h"

namespace Engine::App {

// True into the background, false on return. No frame runs in between, but requests go on. The window tells it; losing the focus is no
// pause.
Observable<bool> Paused();
bool IsPaused();
Observable<Unit> LowMemory();

// Ends the app as the closing of its window does: with a pause, so that all is saved, and a moment for requests that still run.
void Quit();

// --- For the main loop, the window and tests ---
// Between two frames, or before the frame's timers.
void SetPaused(bool isPaused);
void TellLowMemory();
// Quit was asked, and nothing is worth waiting for any more.
bool IsOver();
// Work that the end waits for: `const App::LastWork transfers([] { return Http::IsBusy(); });`
struct LastWork {
  explicit LastWork(bool (*isRunning)());
};

}  // namespace Engine::App
