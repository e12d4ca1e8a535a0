/*
 * Runs the real game inside the calling program and plays it with queued input events, in frames
 * of a fixed length. Start opens the content, picks a server and boots; afterwards time passes
 * through Frames, which steps the clock and the engine together and then reads the log. The waits
 * and gestures are built on Frames, so a bad log entry can raise its Mishap from whichever call
 * happened to take that frame. A non-null `server` is what counts as a running game, and End
 * clears it. The date, the profile and the counts of frames, taps and requests live in the driver
 * and outlast a restart.
 */
#include "driver/Driver.h"

#include <thread>

#include "driver/Ear.h"
#include "driver/Proofreader.h"
#include "driver/Witness.h"
#include "driver/roaming/Logbook.h"
#include "engine/audio/Audio.h"
#include "engine/core/Background.h"
#include "engine/data/Preferences.h"
#include "engine/data/WallClock.h"
#include "engine/data/content/Content.h"
#include "engine/device/App.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/maths/Random.h"
#include "engine/ui/Screen.h"
#include "game/app/boot/BootLoader.h"
#include "game/data/account/Users.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/PrefsKeys.h"
#include "game/menus/notices/Announces.h"
#include "game/net/ApiRequest.h"
#include "game/net/Hosts.h"
#include "launcher/LocalServer.h"
#include "protocol/api/Syncs.h"

namespace Radez::QV::Roads {
namespace {

using Engine::WallClock;
using Engine::WindowEvent;

constexpr double firstEvening = 1799258400;  // Wednesday, 6 January 2027, 18:00
constexpr int framesOfADrag = 8;
constexpr int framesForPictures = 30;
// Compared as text with the stored setting, so it must be spelt exactly as it is stored.
constexpr std::string_view lastOfAllDays = "3000000000000000000";

// Where it names a file, that tells afterwards which screens and popups the drivers of this program have seen. tests/places.py reads it.
const char* const placesFile = std::getenv("ROADS_PLACES");
Logbook placesSeen;

}  // namespace

Driver::Driver(Engine::Path house, Engine::Path pictures, const Engine::Path& keptProfile)
    : house(std::move(house)),
      pictures(std::move(pictures)),
      profile(keptProfile.empty() ? std::filesystem::temp_directory_path() / Engine::RandomName() : keptProfile),
      keepsProfile(!keptProfile.empty()),
      now(Engine::DateTime::FromUnixSeconds(firstEvening)) {
  Engine::Folders::Use(profile / "data", profile / "cache");
}

Driver::~Driver() {
  // This comes before End, since IsRunning looks at the server that End lets go. A driver whose
  // game has already ended writes nothing here.
  if (placesFile && IsRunning()) Engine::WriteFile(placesFile, placesSeen.Text());
  // Ending stops the watching without taking a frame, so no Mishap from the log can rise out of
  // the destructor here.
  End(Ending::Kill);
  Engine::Folders::Use({}, {});
  if (!keepsProfile) Engine::DeleteTree(profile);
}

// --- The program ---

void Driver::Start(std::string_view firstScene) {
  const Engine::Path packed = house / "build" / "content";
  // The folders belong to the whole process, and another driver may have pointed them elsewhere,
  // or cleared them in its destructor, since this one was made.
  Engine::Folders::Use(profile / "data", profile / "cache");
  Engine::Content::Open({house / "content", packed});
  Engine::Device::Facts().Language = language;
  // With a far server neither the test clock nor Carry is set up: the game keeps the wall's time
  // and its requests go out by the usual way. The server made here is not asked by the game; it
  // opens the same records so that LocalServer can change them.
  if (farServer) {
    Engine::Random::Seed(std::random_device()());
    Networking::Hosts::Get().UseSharedServer(farServer->Url);
    server = std::make_shared<Server::GameServer>(Server::GameServer::Settings{.Database = farServer->Records, .Content = packed});
  } else {
    // Each start seeds anew, so a restarted game draws the same luck from the beginning again,
    // while its date goes on from where End left it.
    Engine::Random::Seed(luck);
    WallClock::SetForTests(now, zone);
    server = sharedServer ? sharedServer : Launcher::StartLocalServer(packed, luck);
    Engine::Http::SetTransport([this](const Engine::HttpRequest& request) { return Carry(request); });
  }
  Engine::Screen::Set(screenSize.x, screenSize.y);
  Engine::Audio::PlayOn(std::make_unique<Ear>(speed));
  Booting::BootLoader::Start(firstScene);
  // A player who has read the notices of all days to come is spared the important ones too.
  if (Serialization::PlayerPrefsSerializer::GetString(Serialization::PrefsKeys::NextShowAnnounceTime) == lastOfAllDays)
    UI::AnnounceViewStatus::IsRegistered().Set(true);
}

Observable<Engine::HttpResponse> Driver::Carry(const Engine::HttpRequest& request) {
  // Counted without the query: "a/b?c=1" and "a/b?c=2" both add to "a/b". An address with no
  // question mark is kept whole.
  ++requests[request.Url.substr(0, request.Url.find('?'))];
  // An objection does not stop the request. It is logged, and CheckLog turns it into a Mishap once
  // the frame is over, not in the middle of the engine's step.
  if (const std::string objection = Witness::ObjectionTo(request); !objection.empty())
    Engine::Log::Error("flaw in a request: {}", objection);
  // A request that accepts msgpack is never lost and uses up nothing. With DownloadsToLose at 2,
  // the next two others fail without reaching the server, and the third is answered.
  const bool isLost = line.DownloadsToLose > 0 && Engine::FindHeader(request.Headers, "Accept") != "application/msgpack";
  if (isLost) --line.DownloadsToLose;
  // The server answers at once and only the delivery waits, so its records may have changed some
  // frames before the game hears of it.
  const auto answer = Engine::Return(isLost ? Engine::HttpResponse{.Error = "The connection was reset."} : server->Answer(request));
  return line.FramesOfDelay > 0 ? answer.DelayFrames(line.FramesOfDelay) : answer;
}

void Driver::End(Ending ending) {
  // Makes a second End harmless, such as the destructor's after an explicit one.
  if (!server) return;
  if (ending == Ending::Quit) Engine::Preferences::Flush();
  // Read while the game's clock is still in use; the next Start sets the clock from it.
  now = WallClock::Now();
  // Takes the screen off the window before the next line destroys that window.
  Watch(Watching::Not);
  display = nullptr;
  Engine::ResetSingles();
  server = nullptr;
  Engine::Folders::Use(profile / "data", profile / "cache");
}

void Driver::Restart(Ending ending) {
  End(ending);
  Start();
}

// --- Time ---

void Driver::Frames(int count) {
  RequireGame();
  for (int frame = 0; frame < count; ++frame) {
    ++frameCount;
    // With filmedEvery at 3, frames 3, 6 and 9 become 100003.png, 100006.png and 100009.png. As
    // frameCount goes on across restarts, a restarted game does not write over the earlier
    // pictures.
    if (filmedEvery > 0 && frameCount % filmedEvery == 0)
      StepInto(film / (std::to_string(100000 + frameCount) + ".png"));  // so that names and frames go in the same order
    else
      Step();
    if (!pictures.empty()) TimeDarkness();
    if (placesFile) placesSeen.NotePlace();
    CheckLog();
  }
}

void Driver::RequireGame() const {
  if (!server) throw Mishap("the game has not begun: `start` it first, or follow a road that does");
}

void Driver::Linger() {
  if (!leisure) return;
  Pass(Leisure::Moment);
  Pass(leisure->Read());
}

// A game that cannot keep up does not catch up: to the others it is a slow device.
void Driver::Step() {
  const Seconds length = watching == Watching::InRealTime ? pace.AwaitFrame() : FrameLength;
  // At speed 2 a frame is due every 16.7 ms of the wall's time, though the game still steps by its
  // full length. What the last frame has already used is taken off, and a negative rest means no
  // sleep.
  if (farServer)
    std::this_thread::sleep_for(FrameLength / speed - sinceLastFrame.Elapsed());
  else
    WallClock::Advance(length);
  sinceLastFrame.Restart();
  // While the app is paused the clock has still moved on, so waits run out as usual although the
  // game stands still.
  if (!Engine::App::IsPaused()) Engine::FrameLoop::Step(length);
}

// Other programs take the wall's time, and on a busy machine much of it.
bool Driver::HasRunOut(Seconds patience, Seconds waited, const Engine::Stopwatch& wall) const {
  // With a patience of 20 s, a local game gives up after about 600 frames, however long they took.
  // With a far server, 80 s must have passed on the wall as well.
  return waited > patience && (!farServer || wall.Elapsed() > 4 * patience);
}

void Driver::CheckLog() {
  std::string warnings;  // they often say more than the error that follows
  for (const Engine::Log::Recording::Entry& entry : log.Take()) {
    const auto says = [&](const std::string& text) { return entry.Text.find(text) != std::string::npos; };
    // A missing text counts as bad whatever its severity. An entry is let through if any allowed
    // text occurs somewhere in it.
    const bool isBad = entry.IsException || entry.Severity == Engine::Log::Level::Error || says("There is no text for");
    if (isBad && std::ranges::none_of(allowed, says)) throw Mishap("the log says: " + warnings + entry.Text);
    if (entry.Severity == Engine::Log::Level::Warn) warnings += entry.Text + "\n  ";
  }
}

void Driver::MoveClock(Seconds time) {
  TakeShortcut();
  if (farServer) throw Mishap("the wall's clock cannot be moved");
  // Before the start there is no running clock to move, so the saved date moves instead and Start
  // takes it over.
  if (server)
    WallClock::Advance(time);
  else
    now = Engine::DateTime::FromUnixSeconds(now.ToUnixSeconds() + time.count());
}

void Driver::Hide(bool isHidden) {
  if (isHidden) Engine::Input::Put({.kind = WindowEvent::Kind::Hidden});
  Engine::App::SetHidden(isHidden);
  Engine::App::SetLeft(isHidden);
}

void Driver::MoveClockTo(Engine::DateTime local) {
  if (!server) WallClock::SetForTests(now, zone);  // by which it is local
  // The difference may be negative, which moves the clock back. From 18:00 to 20:00 it is 7200
  // seconds.
  MoveClock(Seconds(local.ToUnixSeconds() - (server ? WallClock::Now() : now).ToUnixSeconds()));
}

void Driver::SetZone(std::string name) {
  zone = std::move(name);
  if (server) WallClock::SetForTests(WallClock::Now(), zone);
}

void Driver::StayAway(Seconds time) {
  Hide(true);
  MoveClock(time);
  Hide(false);
  Frames();
}

void Driver::WaitUntil(const std::string& what, const std::function<bool()>& hasHappened, Seconds patience) {
  RequireGame();
  const Engine::Stopwatch wall;
  // The condition is tried before the first frame, so what has already happened costs no time.
  for (Seconds waited(0); !hasHappened(); waited += FrameLength) {
    if (HasRunOut(patience, waited, wall)) throw Mishap("waited in vain for " + what);
    Frames();
  }
}

void Driver::WaitFor(std::string_view name, Seconds patience) {
  WaitUntil(
      std::string(name), [name] { return Sight::Shows(name); }, patience);
}

// --- The finger ---

vec2 Driver::Reach(std::string_view name) {
  const vec2 point = WaitForStillTarget(name);
  if (!leisure) return point;
  // The game goes on while he lingers, so the target may have moved or been covered; its place is
  // looked up again afterwards.
  Linger();
  return WaitForStillTarget(name);
}

vec2 Driver::WaitForStillTarget(std::string_view name) {
  RequireGame();
  constexpr float stillness = 1.5f;  // pixels a frame
  std::optional<vec2> before;
  const Engine::Stopwatch wall;
  for (Seconds waited(0);; waited += FrameLength) {
    const Sight::Touch touch = Sight::FindTouch(name);
    // Needs two looks in a row, so at least one frame passes. At 30 frames a second the limit is
    // 45 pixels a second, and a slower drift counts as still. A look that finds no point starts
    // the comparison over.
    if (touch.Point && before && glm::distance(*touch.Point, *before) < stillness) return *touch.Point;
    if (HasRunOut(Patience, waited, wall))
      throw Mishap("cannot touch " + std::string(name) + ": " + (touch.Point ? "it never stands still" : touch.Hindrance));
    before = touch.Point;
    // Seen but not touchable means that something lies in front. PressBack takes frames of its
    // own, of which only one is counted against the patience.
    const bool isCovered = !touch.Point && Sight::Shows(name);
    if (isCovered && Sight::FrontPopup() == "Tutorial/MiniTutorial" && Sight::IsSettled())
      PressBack();  // a book that has opened meanwhile is put away
    else
      Frames();
  }
}

Driver::Lap Driver::NextLap() {
  // The local `now` hides the date of that name. After laps taken at 10 s with 4 taps and at 25 s
  // with 9, the second gives 15 s and 5 taps; the first counts from the driver's beginning.
  const Lap now{.Time = Played(), .Taps = taps}, before = std::exchange(lapBegan, now);
  return {.Time = now.Time - before.Time, .Taps = now.Taps - before.Taps};
}

void Driver::Touch(WindowEvent::Kind kind, vec2 screenPoint) {
  // Kept so that Release can lift the finger where it last was.
  finger = screenPoint;
  taps += kind == WindowEvent::Kind::FingerDown;
  Engine::Input::Put({.kind = kind, .position = finger, .time = Engine::Clock::RealTime()});
}

void Driver::Tap(vec2 screenPoint) {
  Press(screenPoint);
  Frames();
  Release();
  Frames(2);
}

// Each press and release falls between the same two frames, unlike Tap, which holds the finger for
// one. With framesBetween at 0 both taps reach the game in a single frame.
void Driver::TapBoth(vec2 first, vec2 second, int framesBetween) {
  Press(first);
  Release();
  Frames(framesBetween);
  Press(second);
  Release();
  Frames();
}

void Driver::PullFinger(vec2 from, vec2 to) {
  // The starting point is left out, since Press has already been there. From 0 to 80 the finger
  // goes to 10, 20 and so on, ending exactly on 80. Equal points take no frame at all.
  for (int step = 1; step <= framesOfADrag && from != to; ++step) {
    Move(glm::mix(from, to, static_cast<float>(step) / framesOfADrag));
    Frames();
  }
}

void Driver::Drag(vec2 from, vec2 to, Seconds restBefore, Seconds restAfter) {
  Press(from);
  Frames();
  Pass(restBefore);
  PullFinger(from, to);
  Pass(restAfter);
  Release();
  Frames(2);
}

void Driver::DragAndLose(vec2 from, vec2 to, Seconds restAfter) {
  Press(from);
  Frames();
  PullFinger(from, to);
  Pass(restAfter);
  // Moves the clock by nothing but still goes through MoveClock, so this gesture counts as a
  // shortcut and needs a local server.
  StayAway(0s);
  Move(from);
  Release();
  Frames(2);
}

void Driver::TurnWheel(vec2 screenPoint, float notches) {
  Engine::Input::Put({.kind = WindowEvent::Kind::Wheel, .position = screenPoint, .notches = notches});
  Frames();
}

void Driver::Type(const std::string& text) {
  Engine::Input::Put({.kind = WindowEvent::Kind::Typed, .text = text});
  Frames();
}

void Driver::PressBack() {
  // The pause comes before the key, so that two calls in a row are far enough apart.
  Pass(0.5s);  // the key counts no oftener
  Linger();
  WaitUntil("a screen that stands", Sight::IsSettled);
  StrikeBackKey();
}

void Driver::StrikeBackKey() {
  ++taps;
  for (const WindowEvent::Kind kind : {WindowEvent::Kind::KeyDown, WindowEvent::Kind::KeyUp}) {
    Engine::Input::Put({.kind = kind, .key = Engine::Key::Back});
    Frames(2);
  }
}

void Driver::Shoot(const std::string& name) {
  // Gives pictures that are still loading up to one second of the game's time.
  for (int frame = 0; frame < framesForPictures && Proofreader::IsPictureMissing(); ++frame) Frames();
  if (pictures.empty())
    Frames();
  else
    StepInto(pictures / (name + ".png"));
  for (const std::string& flaw : Proofreader::Flaws()) Engine::Log::Error("flaw in {}: {}", name, flaw);
  LookFurtherDown(name);
  // The frame taken through StepInto has not had its log read yet. If a list was turned over, its
  // frames may already have raised the Mishap for the flaws above.
  CheckLog();
}

// The rows of each list that lie below, view by view; it stands as before afterwards.
void Driver::LookFurtherDown(const std::string& name) {
  constexpr int mostViews = 12;
  for (const Ref<Engine::ScrollRect>& list : Proofreader::ListsWithMore()) {
    const vec2 start = list->Position();
    for (int view = 0; view < mostViews && Proofreader::TurnOver(*list); ++view) {
      // The first frame is taken in any case, so that the flaws are looked for in the turned view
      // and not in the one before.
      for (int frame = 0; frame < framesForPictures && (frame == 0 || Proofreader::IsPictureMissing()); ++frame) Frames();
      for (const std::string& flaw : Proofreader::Flaws()) Engine::Log::Error("flaw in {}, further down: {}", name, flaw);
    }
    list->SetPosition(start);
    Frames();
  }
}

void Driver::StepInto(const Engine::Path& picture) {
  std::filesystem::create_directories(picture.parent_path());
  // The samples matter only if no window is open yet; one that Watch has opened keeps its own.
  OpenWindow(4);
  Engine::Screen::Capture(picture);
  Step();
  // Later frames are then not drawn for nothing, while the window itself is kept for the next
  // picture.
  if (watching == Watching::Not) Engine::Screen::ShowOn(nullptr);
}

void Driver::Film(const std::string& name, int every) {
  film = pictures / name;
  filmedEvery = pictures.empty() ? 0 : every;
}

void Driver::PullScreenTo(glm::ivec2 value) {
  screenSize = value;
  Engine::Screen::Set(value.x, value.y);
  // The screen lets go of the old window before it is destroyed. Watch opens one of the new size,
  // or, if nobody watches, the next picture does.
  Engine::Screen::ShowOn(nullptr);
  display = nullptr;
  Watch(watching);
}

void Driver::TimeDarkness() {
  constexpr Seconds longestFade(1.5);
  if (Proofreader::IsAllBlack())
    darkness += FrameLength;
  else if (const Seconds length = std::exchange(darkness, Seconds(0)); length > longestFade)
    Engine::Log::Warn("flaw in between: black for {} frames before {}", std::lround(length / FrameLength), Sight::Whereabouts());
}

void Driver::Watch(Watching how) {
  constexpr int framesToSettle = 3;  // they bring the meshes and pictures to the window
  // Set before the frames below, because Step chooses its pace by it.
  watching = how;
  if (how == Watching::Not) return Engine::Screen::ShowOn(nullptr);
  OpenWindow(0);
  if (how == Watching::InRealTime) Engine::Background::LetFramesGoOn();
  pace = {};
  Frames(framesToSettle);
}

void Driver::OpenWindow(int samples) {
  if (!display) {
    display = Engine::MakeWindow();
    display->Open({.width = screenSize.x, .height = screenSize.y, .samples = samples, .hidden = true});
  }
  Engine::Screen::ShowOn(display.get());
}

// --- Behind the scenes ---

void Driver::TakeShortcut() const {
  if (isUnaided) throw Mishap("a player could not do that himself");
}

Server::GameServer& Driver::LocalServer() {
  TakeShortcut();
  RequireGame();
  return *server;
}

void Driver::ChangePlayer(const std::function<void(Server::Call&)>& change) {
  if (!Models::Users::IsLogin()) throw Mishap("there is no account yet");
  LocalServer().AsPlayer(Models::Users::My()->AccountId, change);
  // Until this answer has come, the game still shows its old copy of the records.
  Ask(Protocol::SyncsAllRequest{});
}

int Driver::CountRequests(std::string_view path) const {
  int count = 0;
  // Compares only the end of the address, so the host does not matter, but a longer path with the
  // same ending is counted too. The counts run from the driver's first start.
  for (const auto& [address, times] : requests) count += address.ends_with(path) ? times : 0;
  return count;
}

}  // namespace Radez::QV::Roads
