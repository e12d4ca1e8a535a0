#pragma once
// The window: shows pictures, and tells what the player's finger and keyboard do. WithoutWindow does neither.
#include <cstdint>
#include <filesystem>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/core/Time.h"
#include "engine/maths/Rect.h"
#include "engine/render/DrawResources.h"

namespace Engine {

struct Picture;

enum class Key : std::uint8_t { Other, Back, Enter, Backspace, Delete, Left, Right, Home, End, Tab, SelectAll, Copy, Cut };

// What happened at the window. A mouse is finger 0 while its left button is down.
struct WindowEvent {
  enum class Kind : std::uint8_t {
    FingerDown,
    FingerMoved,
    FingerUp,
    FingerLost,  // the system took the touch away: no click comes of it
    Wheel,       // turned with the mouse at the position
    KeyDown,     // again and again while the key is held
    KeyUp,
    Typed,      // text that is finished, also pasted
    Composing,  // text that the player still converts; empty when done with it
    Resized,
    Left,  // another window has the focus
    Returned,
    Hidden,  // minimised
    Shown,
    Quit,
  };
  Kind kind;
  Key key = Key::Other;
  bool isShifted = false;
  std::int64_t finger = 0;
  vec2 position{0};   // pixels from the bottom left of the window, y up
  double time = 0;    // when it really happened, in seconds of std::chrono::steady_clock: flick speeds come from it
  std::string text;   // UTF-8
  float notches = 0;  // of the wheel, away from the player
};

struct DisplaySettings {
  std::string title;
  std::filesystem::path icon;  // a picture file, or none
  // The shape of the window, which takes what it can of the desktop. One that is pulled wider shows that shape between black bars. Where it
  // is hidden, also its size.
  int width = 720;
  int height = 1280;
  int samples = 4;      // for smooth edges; 0 is none
  bool hidden = false;  // for a picture only: on a screen that the program starts for itself
};

class Display {
public:
  virtual ~Display() = default;

  void Open(const DisplaySettings& settings) {
    BeginOpening(settings);
    FinishOpening();
  }
  // Loading the graphics driver takes long, and the program can go on meanwhile. Between these two, which throw DisplayError, it may ask
  // for the size and for the driver, or close.
  virtual void BeginOpening(const DisplaySettings& settings) = 0;
  virtual bool AwaitDriver(Seconds patience) = 0;  // whether it has come
  virtual void FinishOpening() = 0;
  virtual void Close() = 0;
  virtual bool IsOpen() const = 0;

  // What happened since the last call, in order, is added to the list.
  virtual void TakeEvents(std::vector<WindowEvent>& events) = 0;
  virtual void Draw(const Picture& picture) = 0;
  // The next Draw also writes what it shows, canvases included, as PNG. Throws DisplayError without a window.
  virtual void Capture(const std::filesystem::path& file) = 0;
  // What was drawn last, canvases included, is drawn into this texture too, now. False when there is nothing.
  virtual bool Keep(TextureId target) = 0;

  virtual void BringForward() = 0;  // before the other windows, also from the background

  virtual glm::ivec2 Size() const = 0;    // pixels
  virtual float DotsPerInch() const = 0;  // 0 when unknown

  // While a text field is edited: typed text comes as events, and the list of a Japanese input method opens beside the field
  // (in window pixels).
  virtual void StartTyping(const Rect& field) = 0;
  virtual void StopTyping() = 0;
  virtual void CopyText(const std::string& text) = 0;  // to the clipboard
};

struct DisplayError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// For what ends the program before it has a window. Nothing happens without a screen.
void ShowErrorBox(const std::string& title, const std::string& message);

std::unique_ptr<Display> MakeWindow();
std::unique_ptr<Display> WithoutWindow();

}  // namespace Engine
