#pragma once
// Plays the real game in place of a player: the real boot, the real content, a local server, and a finger that goes through the real hit
// test. It has a profile of its own that goes with it, and a clock that moves only with its frames, so that every run is the same.
//
//   Driver driver(house);
//   driver.Start();
//   driver.Tap("startButton");
//   driver.WaitFor("HomeTopScreen");
//
// What does not come about raises a Mishap that says what stood there instead; so does every error in the log, and a missing text.
#include "driver/Leisure.h"
#include "driver/Sight.h"
#include "engine/data/Log.h"
#include "engine/render/Display.h"
#include "game/net/ApiRequest.h"
#include "launcher/FramePace.h"
#include "server/GameServer.h"

namespace Radez::QV::Roads {

class Driver {
public:
  static constexpr Seconds FrameLength{1.0 / 30};
  static constexpr Seconds Patience{20};  // of the game's time

  // The house is where content/ lies. Pictures are taken only when they have a folder; a profile that is named stays.
  explicit Driver(Engine::Path house, Engine::Path pictures = {}, const Engine::Path& keptProfile = {});
  ~Driver();
  Driver(const Driver&) = delete;

  // --- The device; these hold from the next start on ---
  void SetLanguage(std::string value) { language = std::move(value); }
  void SetScreenSize(glm::ivec2 value) { screenSize = value; }
  void PullScreenTo(glm::ivec2 value);  // at once, as a window is pulled to another size
  void SetLuck(std::uint32_t seed) { luck = seed; }
  void SetZone(std::string name);  // at once, as when he travels; like "Europe/Berlin"

  // In place of the server inside its game: one that several devices share, which run one after the other.
  void SetServer(std::shared_ptr<Server::GameServer> value) { sharedServer = std::move(value); }
  // A server that is a program of its own, where other games are met. They all go by the wall's clock then, and each has its own luck. The
  // player is still prepared behind its back, in the records of that folder.
  void PlayOn(std::string url, const Engine::Path& folder) { farServer = {std::move(url), folder / "players.sqlite"}; }
  void SetSpeed(double value) { speed = value; }  // there the game's time runs at most so many times as fast as the wall's

  // The way to the server; it holds at once.
  struct Line {
    int FramesOfDelay = 0;
    int DownloadsToLose = 0;
  };
  void SetLine(Line value) { line = value; }

  // --- The program ---
  const Engine::Path& House() const { return house; }
  bool IsRunning() const { return server != nullptr; }
  void Start(std::string_view firstScene = "TitleScene");
  // All that is in memory goes. A kill also loses the settings that were not written yet.
  enum class Ending { Quit, Kill };
  void End(Ending ending = Ending::Quit);
  void Restart(Ending ending = Ending::Quit);

  // --- Time ---
  void Frames(int count = 1);
  void Pass(Seconds time) { Frames(static_cast<int>(std::ceil(time / FrameLength))); }
  void MoveClock(Seconds time);  // at once, on the device and the server
  void MoveClockTo(Engine::DateTime local);
  void StayAway(Seconds time);  // the same, with the game in the background
  void Hide(bool isHidden);     // as a window is minimised; while others play with him, the game goes on
  Seconds Played() const { return frameCount * FrameLength; }
  // What has passed since the last call.
  struct Lap {
    Seconds Time{0};
    int Taps = 0;  // the back key is one too
  };
  Lap NextLap();
  // From now on he lingers as long as a human would before each gesture that names its target, and before the back key.
  void TakeHisTime() { leisure.emplace(); }
  void Linger();  // takes no time otherwise
  void WaitUntil(const std::string& what, const std::function<bool()>& hasHappened, Seconds patience = Patience);
  void WaitFor(std::string_view name, Seconds patience = Patience);  // a scene, screen or popup that stands, or anything that is seen

  // --- The finger. Names are those of Sight; each gesture first waits until its target stands still and can be touched ---
  vec2 Reach(std::string_view name);
  void Tap(std::string_view name) { Tap(Reach(name)); }
  void Tap(vec2 screenPoint);
  void TapBoth(vec2 first, vec2 second, int framesBetween);
  void Drag(vec2 from, vec2 to, Seconds restBefore = Seconds(0), Seconds restAfter = Seconds(0));
  // The same, but for a moment something else has the focus before the finger is lifted. What it does afterwards belongs to no touch.
  void DragAndLose(vec2 from, vec2 to, Seconds restAfter = Seconds(0));
  void TurnWheel(vec2 screenPoint, float notches);  // the mouse's, away from the player
  void Type(const std::string& text);
  void PressBack();
  void StrikeBackKey();  // now, whether it counts or not
  // These take no frame.
  void Press(vec2 screenPoint) { Touch(Engine::WindowEvent::Kind::FingerDown, screenPoint); }
  void Move(vec2 screenPoint) { Touch(Engine::WindowEvent::Kind::FingerMoved, screenPoint); }
  void Release() { Touch(Engine::WindowEvent::Kind::FingerUp, finger); }

  // Takes one frame, with or without a folder for pictures. What the Proofreader finds then is an error in the log.
  void Shoot(const std::string& name);
  // From now on each frame whose number that divides is a picture too, in a folder of that name; 0 ends it.
  void Film(const std::string& name, int every);
  // Until the game ends every frame is drawn, as for a player without a graphics card. In real time they also come as his do, and no two
  // runs are the same.
  enum class Watching { Not, FrameByFrame, InRealTime };
  void Watch(Watching how);
  int CountRequests(std::string_view path) const;
  // From now on a line of the log that holds this text is no mishap.
  void AllowInLog(std::string text) { allowed.push_back(std::move(text)); }

  // --- Behind the scenes ---
  // From now on whatever a player could not do himself is a Mishap: all below, the clock's jumps, and each step that calls TakeShortcut.
  void ForbidShortcuts() { isUnaided = true; }
  void TakeShortcut() const;
  Server::GameServer& LocalServer();
  // Changes the player's records on the server, and has the game fetch them.
  void ChangePlayer(const std::function<void(Server::Call&)>& change);
  // As the game would, and waits for the answer.
  template <class Request>
  typename Request::Response Ask(const Request& request) {
    TakeShortcut();
    const auto answer = std::make_shared<std::optional<typename Request::Response>>();
    Networking::Ask(request).Subscribe([answer](const auto& response) { *answer = response; });
    WaitUntil("the answer to " + std::string(Request::Path), [answer] { return answer->has_value(); });
    return **answer;
  }

private:
  struct FarServer {
    std::string Url;
    Engine::Path Records;
  };

  void RequireGame() const;  // raises a Mishap before the start
  void Step();
  void StepInto(const Engine::Path& picture);
  void OpenWindow(int samples);
  bool HasRunOut(Seconds patience, Seconds waited, const Engine::Stopwatch& wall) const;
  void Touch(Engine::WindowEvent::Kind kind, vec2 screenPoint);
  void PullFinger(vec2 from, vec2 to);
  void LookFurtherDown(const std::string& name);
  vec2 WaitForStillTarget(std::string_view name);
  Observable<Engine::HttpResponse> Carry(const Engine::HttpRequest& request);
  void CheckLog();
  void TimeDarkness();

  const Engine::Path house, pictures, profile;
  const bool keepsProfile;
  std::string language = "en", zone = "UTC";
  glm::ivec2 screenSize{720, 1280};
  std::uint32_t luck = 7;
  Engine::DateTime now;
  std::int64_t frameCount = 0;
  int taps = 0;
  Lap lapBegan;
  Seconds darkness{0};  // how long the screen has been black
  Engine::Path film;
  int filmedEvery = 0;
  std::optional<Leisure> leisure;
  bool isUnaided = false;
  vec2 finger{0};
  Line line;
  std::shared_ptr<Server::GameServer> server, sharedServer;
  std::optional<FarServer> farServer;
  double speed = 1;
  Engine::Stopwatch sinceLastFrame;
  std::unique_ptr<Engine::Display> display;
  Watching watching = Watching::Not;
  Launcher::FramePace pace;
  std::map<std::string, int> requests;  // how often each address was asked
  std::vector<std::string> allowed;
  Engine::Log::Recording log{Engine::Log::Recording::Writing::GoesOn};
};

}  // namespace Radez::QV::Roads
