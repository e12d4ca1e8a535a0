// Opens the window and runs the game in it, as the command line asks (launcher/CommandLine.h).
#include <unistd.h>

#include <csignal>
#include <iostream>

#include "driver/Road.h"
#include "engine/audio/Audio.h"
#include "engine/core/Background.h"
#include "engine/core/ErrorHook.h"
#include "engine/data/Crypto.h"
#include "engine/data/Files.h"
#include "engine/data/Localization.h"
#include "engine/data/Log.h"
#include "engine/data/Preferences.h"
#include "engine/data/content/Content.h"
#include "engine/device/App.h"
#include "engine/device/Device.h"
#include "engine/device/FolderClaim.h"
#include "engine/device/PhoneServices.h"
#include "engine/input/Input.h"
#include "engine/net/Rooms.h"
#include "engine/render/Display.h"
#include "engine/ui/Screen.h"
#include "game/app/boot/BootLoader.h"
#include "game/net/Hosts.h"
#include "launcher/CommandLine.h"
#include "launcher/FramePace.h"
#include "launcher/LocalServer.h"

namespace {

using namespace Engine;
using Radez::QV::Booting::BootLoader;
using Radez::QV::Launcher::Options;
using Radez::QV::Launcher::WrongOption;

constexpr const char* title = "Night of Gold";

constexpr Seconds frameLength(1.0 / BootLoader::TargetFrameRate);
constexpr Seconds restBetweenBootSteps(0.001);

void FitScreen(const Display& display) { Screen::Set(display.Size().x, display.Size().y, display.DotsPerInch()); }

void Tell(const WindowEvent& event, const Display& display) {
  switch (event.kind) {
    case WindowEvent::Kind::Resized: FitScreen(display); break;
    case WindowEvent::Kind::Left:
    case WindowEvent::Kind::Returned: App::SetLeft(event.kind == WindowEvent::Kind::Left); break;
    case WindowEvent::Kind::Hidden:
    case WindowEvent::Kind::Shown: App::SetHidden(event.kind == WindowEvent::Kind::Hidden); break;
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

// Where content/ lies: the program itself lies in build/<preset>.
Path House() { return std::filesystem::canonical("/proc/self/exe").parent_path().parent_path().parent_path(); }

// Each server has its own accounts.
std::string ProfileOf(const Options& options) {
  if (options.server.empty()) return options.profile;
  return options.profile + "at-" + Hex(Sha256(AsBytes(options.server))).substr(0, 12);
}

// What the player himself can set right, in his language.
struct Advice : std::runtime_error {
  using std::runtime_error::runtime_error;
};

void CheckFolders() {
  for (const Path& folder : {Folders::Data(), Folders::Cache()}) {
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    if (error || access(folder.c_str(), W_OK | X_OK) != 0) throw Advice(Localize("Messages/Start_FolderIsLocked", folder.native()));
  }
}

void Play(Options options) {
  Device::Facts().AppId = "qv.local";
  const Path here = House();
  std::vector<Path> content{here / "content", here / "build/content"};  // what designers wrote, and what the packer made
#ifdef OWN_CONTENT
  content.push_back(here / OWN_CONTENT);
#endif
  Content::Open(content);
  Localization::Use(Device::Facts().Language);
  Folders::UseApplication("qv", ProfileOf(options));
  CheckFolders();
  const FolderClaim claim(Folders::Data(), options.link);
  Log::UseFile(Folders::Cache() / "log.txt");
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
    if (const auto link = claim.WasWanted()) {
      display->BringForward();
      if (!link->empty()) options.AddLink(*link);
    }
    if (!App::IsPaused()) {
      options.RunTasks(*display);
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
  for (const int ending : {SIGINT, SIGTERM}) std::signal(ending, std::_Exit);  // nobody here hears that the window is to close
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
    std::cout << Options::Usage;
    return 0;
  }
  bool hasPlayer = false;
  try {
    Options options = Options::Read(std::span(arguments, static_cast<std::size_t>(count)).subspan(1));
    hasPlayer = options.road.empty() && !options.isForPictures;
    options.road.empty() ? Play(std::move(options)) : GoRoad(options);
    return 0;
  } catch (const WrongOption& error) {
    std::cerr << error.what() << "; --help lists what there is\n";
    return 2;
  } catch (const FolderTaken&) {
    std::cerr << "This game is running already, and comes forward. A second player on this machine starts with --profile NAME.\n";
    return 1;
  } catch (const Advice& advice) {
    std::cerr << advice.what() << '\n';
    if (hasPlayer) ShowErrorBox(title, advice.what());
    return 1;
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    if (hasPlayer) ShowErrorBox(title, Localize("Messages/Start_Failed", error.what()));
    return 1;
  }
}
