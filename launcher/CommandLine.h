#pragma once
#include <deque>
#include <functional>
#include <span>
#include <stdexcept>
#include <string>

#include "engine/data/Files.h"
#include "engine/render/Display.h"

namespace Radez::QV::Launcher {

struct WrongOption : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// What the command line asks of the game.
struct Options {
  static const char* const Usage;

  // Raises a WrongOption.
  static Options Read(std::span<char*> arguments);
  // It is followed in its turn.
  void AddLink(const std::string& value);
  // Does what is due in this frame.
  void RunTasks(Engine::Display& display);

  struct Task {
    int frames = 0;  // to wait before it
    std::function<void(Engine::Display&)> run;
    std::string awaited;  // must be seen before it
  };

  std::string scene;
  std::string profile;
  std::string link;  // the last, for the game that runs already
  std::string server;
  std::string road;
  Engine::Path shots, keep;
  std::deque<Task> tasks;
  bool isForPictures = false;
};

}  // namespace Radez::QV::Launcher
