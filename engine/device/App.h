#pragma once
// What happens to the app as a whole.
#include "engine/reactive/Observable.h"

namespace Engine::App {

// True into the background, false on return. No frame runs in between, but requests go on. Losing the focus is no pause.
Observable<bool> Paused();
bool IsPaused();
// Whether the player has turned to another window, with this one perhaps still in his sight.
Observable<bool> Left();
bool IsLeft();
// Whether the window is minimised. That is a pause too, but while others play with him only after half a minute: until then the game goes
// on for them, silent and undrawn.
Observable<bool> Hidden();
bool IsHidden();
Observable<Unit> LowMemory();

// Ends the app as the closing of its window does: with a pause, so that all is saved, and a moment for requests that still run.
void Quit();

// --- For the main loop, the window and tests ---
// Between two frames, or before the frame's timers.
void SetPaused(bool isPaused);
void SetLeft(bool isLeft);
void SetHidden(bool isHidden);
void TellLowMemory();
// Quit was asked, and nothing is worth waiting for any more.
bool IsOver();
// Work that the end waits for: `const App::LastWork transfers([] { return Http::IsBusy(); });`
struct LastWork {
  explicit LastWork(bool (*isRunning)());
};

// Others who would have to wait for a game that stands still: `const App::Company room([] { return ...; });`
struct Company {
  explicit Company(bool (*isThere)());
};

}  // namespace Engine::App
