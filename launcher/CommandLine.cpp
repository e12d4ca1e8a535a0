#include "launcher/CommandLine.h"

#include <charconv>
#include <iostream>

#include "driver/Road.h"
#include "engine/core/ErrorHook.h"
#include "engine/data/Text.h"
#include "engine/device/App.h"
#include "engine/device/Device.h"
#include "engine/device/PhoneServices.h"
#include "engine/input/Input.h"
#include "engine/net/Http.h"
#include "engine/ui/Screen.h"
#include "game/app/links/SchemaController.h"
#include "game/app/scenes/SceneNames.h"
#include "game/coop/RoomLine.h"

namespace Radez::QV::Launcher {

using namespace Engine;

const char* const Options::Usage = R"(Night of Gold

  --server URL      plays on that server, in place of the one inside the game
  --trust FILE      trusts this certificate of the server, which the system does not know
  --delay MS        holds back all that is said in its rooms, to try a slow net
  --profile NAME    plays as a second player on the same machine
  --road NAME       plays tests/roads/NAME.road and ends; with --shots FOLDER its pictures are written there,
                    with --keep FOLDER it plays in the profile there, and leaves it; the NAME - takes the steps from the input,
                    and one that ends in .road is a path
  --scene NAME      begins with another scene than the title

These happen in order; after pictures the game ends by itself:
  --frames N        waits
  --until NAME      waits until that screen, popup or object is seen, and says so
  --tap X,Y         touches a point, in pixels from the top left of the picture
  --hold X,Y        puts the finger there and leaves it; again, it moves it there
  --lift X,Y        moves it there and lets go
  --link LINK       follows an invitation, or one of the game's own (scene?name=HomeScene&type=Top), or returns to it by one from outside
  --shot FILE       writes what is seen then, as PNG; without anything to wait for it waits until the first screen stands
)";

namespace {

constexpr int framesToFirstScreen = 90;

int Number(std::string_view text) {
  int number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) throw WrongOption(std::string(text) + " is no number");
  return number;
}

vec2 Place(const std::string& text) {
  const std::size_t comma = std::min(text.find(','), text.size() - 1);
  return {Number(text.substr(0, comma)), Number(text.substr(comma + 1))};
}

void Touch(const Display& display, WindowEvent::Kind kind, vec2 place) {
  const double now = std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
  Input::Put({.kind = kind, .position = {place.x, display.Size().y - place.y}, .time = now});
}

void FollowLink(const std::string& link) {
  if (UriSchema::FollowSharedLink(link)) return;
  if (!ParseUrl(link)) return UriSchema::SchemaController::Instance().Execute(link);
  App::SetPaused(true);
  LaunchIntent::SetLink(Device::Facts().AppId + "://link?deep_link_id=" + link);
  App::SetPaused(false);
}

}  // namespace

Options Options::Read(std::span<char*> arguments) {
  Options options{.scene = std::string(SceneManagements::SceneNames::Title)};
  int frames = 0;
  bool isHeld = false;
  const auto add = [&](std::function<void(Display&)> run) { options.tasks.push_back({std::exchange(frames, 0), std::move(run)}); };
  for (std::size_t i = 0; i < arguments.size(); i += 2) {
    const std::string_view name = arguments[i];
    if (i + 1 == arguments.size()) throw WrongOption(std::string(name) + " needs a value, or is unknown");
    const std::string value = arguments[i + 1];
    if (name == "--scene") {
      options.scene = value;
    } else if (name == "--profile") {
      options.profile = value;
    } else if (name == "--server") {
      if (!value.starts_with("http://") && !value.starts_with("https://")) throw WrongOption(value + " is no address of a server");
      options.server = value.substr(0, value.find_last_not_of('/') + 1);
    } else if (name == "--trust") {
      if (!std::filesystem::is_regular_file(value)) throw WrongOption(value + " is no file");
      Http::Trust(value);
    } else if (name == "--delay") {
      Coop::RoomLine::SetDelay(std::chrono::milliseconds(Number(value)));
    } else if (name == "--road") {
      options.road = value;
    } else if (name == "--keep") {
      options.keep = value;
    } else if (name == "--shots") {
      options.shots = value;
    } else if (name == "--frames") {
      frames += Number(value);
    } else if (name == "--until") {
      add([value](Display&) { std::cout << value << std::endl; });
      options.tasks.back().awaited = value;
    } else if (name == "--tap") {
      const vec2 place = Place(value);
      add([place](Display& display) { Touch(display, WindowEvent::Kind::FingerDown, place); });
      frames = 1;
      add([place](Display& display) { Touch(display, WindowEvent::Kind::FingerUp, place); });
    } else if (name == "--hold" || name == "--lift") {
      const vec2 place = Place(value);
      const auto kind = std::exchange(isHeld, name == "--hold") ? WindowEvent::Kind::FingerMoved : WindowEvent::Kind::FingerDown;
      add([place, kind](Display& display) { Touch(display, kind, place); });
      frames = 1;
      if (!isHeld) add([place](Display& display) { Touch(display, WindowEvent::Kind::FingerUp, place); });
    } else if (name == "--link") {
      options.AddLink(value);
      options.tasks.back().frames = std::exchange(frames, 0);
      options.link = value;
    } else if (name == "--shot") {
      if (options.tasks.empty() && frames == 0) frames = framesToFirstScreen;
      add([value](Display&) { Screen::Capture(value); });
      options.isForPictures = true;
    } else {
      throw WrongOption("there is no option " + std::string(name));
    }
  }
  return options;
}

void Options::AddLink(const std::string& value) {
  tasks.push_back({.run = [value](Display&) { Guarded([&] { FollowLink(value); }); }});
}

void Options::RunTasks(Display& display) {
  while (!tasks.empty() && tasks.front().frames-- <= 0) {
    const Task& task = tasks.front();
    if (!task.awaited.empty() && !Roads::Sight::Shows(task.awaited)) return;
    task.run(display);
    tasks.pop_front();
  }
}

}  // namespace Radez::QV::Launcher
