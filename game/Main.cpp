// Opens the window and runs the game in it; `usage` says what the command line may ask for.
#include <charconv>
#include <deque>
#include <iostream>

#include "driver/Road.h"
#include "engine/audio/Audio.h"
#include "engine/core/Background.h"
#include "engine/core/ErrorHook.h"
#include "engine/data/Crypto.h"
#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "engine/data/Preferences.h"
#include "engine/data/Text.h"
#include "engine/data/content/Content.h"
#include "engine/device/App.h"
#include "engine/device/Device.h"
#include "engine/device/FolderClaim.h"
#include "engine/device/PhoneServices.h"
#include "engine/input/Input.h"
#include "engine/net/Http.h"
#include "engine/net/Rooms.h"
#include "engine/render/Display.h"
#include "engine/ui/Screen.h"
#include "game/app/boot/BootLoader.h"
#include "game/app/links/SchemaController.h"
#include "game/app/scenes/SceneNames.h"
#include "game/coop/RoomLine.h"
#include "game/net/Hosts.h"
#include "launcher/FramePace.h"
#include "launcher/LocalServer.h"

namespace {

using namespace Engine;
using Radez::QV::Booting::BootLoader;

constexpr const char* title = "Night of Gold";
constexpr const char* usage = R"(Night of Gold

  --server URL      plays on that server, in place of the one inside the game
  --trust FILE      believes this certificate of the server, which the system does not know
  --delay MS        holds back all that is said in its rooms, to try a slow net
  --profile NAME    plays as a second player on the same machine
  --road NAME       plays tests/roads/NAME.road and ends; with --shots FOLDER its pictures are written there,
                    with --keep FOLDER it plays in the profile there, and leaves it; the NAME - takes the steps from the input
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

constexpr Seconds frameLength(1.0 / BootLoader::TargetFrameRate);
constexpr Seconds restBetweenBootSteps(0.001);
constexpr int framesToFirstScreen = 90;

struct WrongOption : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// One thing that the command line asks for while the game runs.
struct Task {
  int frames = 0;  // to wait before it
  std::function<void(Display&)> run;
  std::string awaited;  // must be seen before it
};

struct Options {
  std::string scene{Radez::QV::SceneManagements::SceneNames::Title};
  std::string profile;
  std::string server;
  std::string road;
  Path shots, keep;
  std::deque<Task> tasks;
  bool isForPictures = false;
};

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
  if (Radez::QV::UriSchema::FollowSharedLink(link)) return;
  if (!ParseUrl(link)) return Radez::QV::UriSchema::SchemaController::Instance().Execute(link);
  App::SetPaused(true);
  LaunchIntent::SetLink(Device::Facts().AppId + "://link?deep_link_id=" + link);
  App::SetPaused(false);
}

Options Read(std::span<char*> arguments) {
  Options options;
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
      Radez::QV::Coop::RoomLine::SetDelay(std::chrono::milliseconds(Number(value)));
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
      add([value](Display&) { Guarded([&] { FollowLink(value); }); });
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

void FitScreen(const Display& display) { Screen::Set(display.Size().x, display.Size().y, display.DotsPerInch()); }

void Tell(const WindowEvent& event, const Display& display) {
  switch (event.kind) {
    case WindowEvent::Kind::Resized: FitScreen(display); break;
    case WindowEvent::Kind::Paused: App::SetPaused(true); break;
    case WindowEvent::Kind::Resumed: App::SetPaused(false); break;
    case WindowEvent::Kind::Quit: App::Quit(); break;
    default: break;
  }
  Input::Put(event);
}

// The keyboard's own list of words opens beside the field that is being edited.
void FollowTyping(Display& display) {
  static std::optional<Rect> shown;
  if (shown == Input::TypingArea()) return;
  shown = Input::TypingArea();
  if (shown)
    display.StartTyping(*shown);
  else
    display.StopTyping();
}

void RunTasks(Options& options, Display& display) {
  while (!options.tasks.empty() && options.tasks.front().frames-- <= 0) {
    const Task& task = options.tasks.front();
    if (!task.awaited.empty() && !Radez::QV::Roads::Sight::Shows(task.awaited)) return;
    task.run(display);
    options.tasks.pop_front();
  }
}

// Where content/ lies: the program itself lies in build/<preset>.
Path House() { return std::filesystem::canonical("/proc/self/exe").parent_path().parent_path().parent_path(); }

// Each server has its own accounts.
std::string ProfileOf(const Options& options) {
  if (options.server.empty()) return options.profile;
  return options.profile + "at-" + Hex(Sha256(AsBytes(options.server))).substr(0, 12);
}

void Play(Options options) {
  Device::Facts().AppId = "qv.local";
  Folders::UseApplication("qv", ProfileOf(options));
  const FolderClaim claim(Folders::Data());
  Log::UseFile(Folders::Cache() / "log.txt");
  const Path here = House();
  std::vector<Path> content{here / "content", here / "build/content"};  // what designers wrote, and what the packer made
#ifdef OWN_CONTENT
  content.push_back(here / OWN_CONTENT);
#endif
  Content::Open(content);
  if (!options.isForPictures) {
    ReachTheDesktop(title, here / "build/content/icon.png");
    Background::LetFramesGoOn();
    Audio::OpenDevice();
  }

  // The game boots while the graphics driver is loaded. Its time stands still meanwhile, so the player misses nothing.
  const std::unique_ptr<Display> display = MakeWindow();
  display->BeginOpening({.title = title, .icon = here / "build/content/icon.png", .hidden = options.isForPictures});
  Screen::Set(display->Size().x, display->Size().y);
  const auto localServer = options.server.empty() ? Radez::QV::Launcher::StartLocalServer(here / "build/content") : nullptr;
  if (!localServer) Radez::QV::Networking::Hosts::Get().UseSharedServer(options.server);
  BootLoader::Start(options.scene);
  while (!options.isForPictures && !display->AwaitDriver(restBetweenBootSteps)) FrameLoop::Step(Seconds(0));
  BootLoader::ThrowFailure();

  display->FinishOpening();
  FitScreen(*display);
  Screen::ShowOn(display.get());
  Clipboard::SetOutlet([&display](const std::string& text) { display->CopyText(text); });
  Radez::QV::Launcher::FramePace pace;
  FrameLoop::Step(Seconds(0));  // the first picture

  std::vector<WindowEvent> events;
  while (!App::IsOver()) {
    const Seconds elapsed = pace.AwaitFrame();  // also while it is paused: the pause is no part of the next frame
    events.clear();
    display->TakeEvents(events);
    for (const WindowEvent& event : events) Tell(event, *display);
    if (claim.WasWanted()) display->BringForward();
    if (!App::IsPaused()) {
      RunTasks(options, *display);
      FrameLoop::Step(options.isForPictures ? frameLength : elapsed);
      BootLoader::ThrowFailure();
      FollowTyping(*display);
      if (options.isForPictures && options.tasks.empty()) App::Quit();
    } else {
      Background::DeliverFinished();
      LocalNotifications::ShowDue();
    }
  }
  RoomService::Get().Disconnect();  // else the others in a room would wait for him
  Preferences::Flush();
  Clipboard::SetOutlet({});
  Screen::ShowOn(nullptr);
}

void GoRoad(const Options& options) {
  namespace Roads = Radez::QV::Roads;
  Roads::Driver driver(House(), options.shots, options.keep);
  try {
    options.road == "-" ? Roads::Obey(driver) : Roads::Follow(driver, options.road);
  } catch (const Roads::Mishap&) {
    driver.AllowInLog("");
    if (driver.IsRunning()) driver.Shoot("mishap");
    throw;
  }
}

}  // namespace

int main(int count, char** arguments) {
  if (count > 1 && (arguments[1] == std::string_view("--help") || arguments[1] == std::string_view("-h"))) {
    std::cout << usage;
    return 0;
  }
  bool hasPlayer = false;
  try {
    Options options = Read(std::span(arguments, static_cast<std::size_t>(count)).subspan(1));
    hasPlayer = options.road.empty() && !options.isForPictures;
    options.road.empty() ? Play(std::move(options)) : GoRoad(options);
    return 0;
  } catch (const WrongOption& error) {
    std::cerr << error.what() << "; --help lists what there is\n";
    return 2;
  } catch (const FolderTaken&) {
    std::cerr << "This game is running already, and comes forward. A second player on this machine starts with --profile NAME.\n";
    return 1;
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    if (hasPlayer)
      ShowErrorBox(title, std::string("The game cannot go on:\n") + error.what() +
                              "\n\nSee that its folders can be written to, and that the disk has room.");
    return 1;
  }
}
