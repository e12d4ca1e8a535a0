/*
 * Plays by chance for a span of time and throws a Mishap when the game gets stuck or shows
 * something that must not be. Roam alternates between Wander, which follows weighted whims, and
 * FindHome, which must reach the map and then home. Both call LookAround after their steps, where
 * the state of the game is checked and the logbook kept. Choices come from one seeded Dice, and
 * deeds are noted before they are done, so that a failure can tell what led to it.
 */
#include "driver/roaming/Roamer.h"

#include <iostream>

#include "driver/Fighter.h"
#include "driver/Proofreader.h"
#include "driver/Road.h"
#include "driver/roaming/StrayLinks.h"
#include "engine/audio/Audio.h"
#include "engine/core/Background.h"
#include "engine/device/App.h"
#include "engine/input/Input.h"
#include "engine/net/Rooms.h"
#include "engine/ui/Screen.h"
#include "game/data/account/Users.h"
#include "game/ui/popup/PopupManager.h"
#include "game/ui/popup/PopupShade.h"
#include "game/world/maps/MapStatus.h"

namespace Radez::QV::Roads {
namespace {

// As for a player. Unpacked sounds count for the memory too.
void GoLive() {
  Engine::Background::LetFramesGoOn();
  Engine::Audio::OpenDevice();
}

// "roam 10 7": ten minutes, with seed 7. "roam 10 7 live": drawn now and then, with sound, and frames go on while the game loads; then no
// two journeys are the same. "roam 10 7 links": with a flood of links, and a damaged one may be turned down in the log.
const Step roam("roam", [](Driver& driver, const Words& words) {
  // Both are asked of the same word, so a journey is either live or sent bad links.
  const Roamer::Temper temper{.IsDrawn = words.Says(2, "live"), .IsSentBadLinks = words.Says(2, "links")};
  if (temper.IsDrawn) GoLive();
  if (temper.IsSentBadLinks) driver.AllowInLog("LinkException");
  Roamer roamer(driver, static_cast<std::uint32_t>(words.Number(1, 1)), temper);
  roamer.Roam(Seconds(words.Number(0) * 60));
  std::cout << roamer.Journey().Text();
});

bool StandsFree() { return Sight::IsSettled() && Sight::FrontPopup().empty(); }
bool IsInRoom() { return Engine::RoomService::Get().InRoom() && !Engine::RoomService::Get().IsOffline(); }

}  // namespace

void Roamer::Roam(Seconds span) {
  start = driver.Played();
  try {
    while (driver.Played() - start < span) {
      // The last stretch is cut to what is left: with 600 s in all, 400 gone and 300 thrown, he
      // wanders for 200. The way home comes on top of the span.
      Wander(std::min(Seconds(dice.Between(60, 480)), span - (driver.Played() - start)));
      FindHome();
      logbook.NoteHomecoming(driver.Played() - start);
    }
  } catch (const std::exception& error) {
    // The deeds are added here, in one place, so that a failure from any depth brings its story
    // along.
    std::string story = std::string(error.what()) + "\n  after these:";
    for (const std::string& deed : lastDeeds) story += "\n    " + deed;
    throw Mishap(story);
  }
}

void Roamer::Wander(Seconds span) {
  // Has no step of its own: the time played moves on through the whim and the frames below.
  for (const Seconds end = driver.Played() + span; driver.Played() < end;) {
    FollowWhim();
    // Mostly he lets a screen come, often he does not.
    for (int frames = dice.OneIn(3) ? dice.Between(0, 4) : dice.Between(5, 25); frames > 0; --frames) driver.Frames();
    LookAround();
  }
}

// By touches alone, on a good line, and by way of the world map: a home that cannot be left is none.
void Roamer::FindHome() {
  // An earlier whim may have left a slow line or downloads that are to fail, and these would stay
  // in force on the way home.
  driver.SetLine({});
  MakeFor("QuestScene", "questIcon");
  MakeFor("HomeTopScreen", "homeIcon");
}

void Roamer::MakeFor(const std::string& place, const std::string& icon) {
  constexpr Seconds longestWay = 20min;  // enough for a new player's first steps, with their battles
  Note("makes for " + place);
  int vainSteps = 0;
  // Being on the right screen is not enough: it must also be settled and without a popup.
  for (const Seconds end = driver.Played() + longestWay; !StandsFree() || !Sight::Shows(place);) {
    if (driver.Played() > end) throw Mishap("there is no way to " + place + "; " + Sight::WhoTakesTouches());
    // What led into a dead end tells more than his beating against it.
    const auto before = lastDeeds;
    StepTowards(icon);
    // Counts the steps after which nothing can be touched. From the sixth on the notes of the step
    // are taken back, or they would soon push the telling ones out of the short list.
    if (Sight::Targets().empty() && ++vainSteps > 5) lastDeeds = before;
    driver.Pass(0.4s);
    LookAround();
  }
}

void Roamer::StepTowards(const std::string& icon) {
  // Fights three times out of four where there is a battle, and otherwise goes for the signposts
  // even then.
  if (!dice.OneIn(4) && Fight()) return;
  for (const std::string& signpost : {icon, std::string("backButton"), std::string("closeButton")}) {
    const std::optional<vec2> point = Sight::FindTouch(signpost).Point;
    // Each signpost is passed over now and then even if it can be touched, so that one which leads
    // nowhere does not hold him for good.
    if (!point || dice.OneIn(4)) continue;
    Note("taps " + signpost);
    return driver.Tap(*point);
  }
  dice.OneIn(4) ? TapBlindly() : TapSomething();
}

void Roamer::LookAround() {
  // His own back key can put the game into this state. It comes before the other checks, as they
  // need a running game.
  if (Engine::App::IsPaused()) {
    Note("has quit the game, and starts it again");
    driver.Restart();
    if (temper.IsDrawn) GoLive();
  }
  if (temper.IsDrawn && dice.OneIn(10)) {
    driver.Watch(Driver::Watching::FrameByFrame);
    driver.Watch(Driver::Watching::Not);
  }
  logbook.NotePlace();
  LookForLight();
  if (const std::string list = Proofreader::SplitPage(); !list.empty()) throw Mishap(list + " rests between two pages");
}

// A popup that has gone takes its shade with it.
void Roamer::LookForLight() {
  const auto isDark = [] {
    const Ref<UI::Popup::PopupShade>& shade = UI::Popup::PopupShade::Instance();
    return shade && shade->Darkness() > 0 && !UI::Popup::PopupManager::Instance().IsOpened();
  };
  constexpr int suspicious = 5, framesToBeSure = 30;
  // Counts dark looks in a row; one light look starts it anew.
  darkLooks = isDark() ? darkLooks + 1 : 0;
  if (darkLooks < suspicious) return;
  // A shade may still be fading, so he watches 30 more frames and is content if one of them is
  // light. The count is not reset then, so the next look, if dark, leads straight back here.
  for (int frames = 0; frames < framesToBeSure; ++frames, driver.Frames())
    if (!isDark()) return;
  throw Mishap("the shade of a popup that has gone lies over the screen");
}

void Roamer::Note(const std::string& deed) {
  constexpr std::size_t remembered = 30;
  // The oldest deed makes way, so the story holds the last 30.
  if (lastDeeds.size() == remembered) lastDeeds.pop_front();
  lastDeeds.push_back(Engine::Format("{0:F2} s, {1}: {2}", (driver.Played() - start).count(), Sight::Whereabouts(), deed));
}

// --- Whims ---

void Roamer::FollowWhim() {
  using Whim = std::pair<double, void (Roamer::*)()>;  // with its share
  // The shares need not make a round sum. Here they make 1040, so when a whim is drawn,
  // TapSomething comes in about 58 of 100 cases.
  static constexpr Whim whims[] = {
      {600, &Roamer::TapSomething}, {80, &Roamer::TapBlindly},    {60, &Roamer::TapTwice},    {30, &Roamer::Hold},
      {60, &Roamer::Swipe},         {25, &Roamer::Carry},         {40, &Roamer::PressBack},   {10, &Roamer::PressBackWhileHolding},
      {10, &Roamer::PutAway},       {15, &Roamer::BreakRequests}, {10, &Roamer::ChangeLine},  {10, &Roamer::Linger},
      {5, &Roamer::FollowLink},     {25, &Roamer::GoOnOuting},    {30, &Roamer::SwipeAndTap}, {30, &Roamer::TurnWheel}};
  // Fighting, company and typing go before the whims, but none of them every time, so that whims
  // also strike in the middle of a battle or a text. The first two return false where there is
  // nothing for them to do, and the turn goes on to the next.
  if (dice.OneIn(3) && Fight()) return;
  if (!dice.OneIn(3) && MeetOthers()) return;
  if (Engine::Input::TypingArea() && !dice.OneIn(3)) return Type();
  if (temper.IsSentBadLinks && dice.OneIn(4)) return FollowLink();
  std::vector<double> shares;
  std::ranges::transform(whims, std::back_inserter(shares), &Whim::first);
  (this->*whims[dice.Draw(shares)].second)();
}

void Roamer::TapSomething() {
  const Aim aim = Choose();
  Note("taps " + aim.Name);
  driver.Tap(aim.Point);
}

void Roamer::TapBlindly() {
  const vec2 point = AnyPoint();
  Note("taps at " + Sight::NameOf(point));
  driver.Tap(point);
}

// One thing twice, or two things: in one frame, as a phone that stutters delivers them, or a moment apart.
void Roamer::TapTwice() {
  // Both aims are chosen before the first tap, so the second may point at something that the first
  // has already taken away.
  const Aim first = Choose(), second = dice.OneIn(2) ? first : Choose();
  const int framesBetween = dice.Between(0, 3);
  Note(Engine::Format("taps {0} and, {1} frames later, {2}", first.Name, framesBetween, second.Name));
  driver.TapBoth(first.Point, second.Point, framesBetween);
}

void Roamer::Hold() {
  const Aim aim = Choose();
  Note("holds " + aim.Name);
  // A drag that ends where it starts: the finger only rests there, for 10 to 60 frames.
  driver.Drag(aim.Point, aim.Point, dice.Between(10, 60) * Driver::FrameLength);
}

void Roamer::Swipe() {
  const vec2 from = AnyPoint(), to = AnyPoint();
  Note("swipes from " + Sight::NameOf(from) + " to " + Sight::NameOf(to));
  driver.Drag(from, to, 0s, dice.OneIn(2) ? 0s : dice.Between(1, 60) * Driver::FrameLength);
}

// Along a list, and on before that has come to rest. Now and then the system takes the swipe away.
void Roamer::SwipeAndTap() {
  constexpr float shortSwipe = 120;
  const Aim from = Choose();
  // Along one axis only, 120 to either side.
  const vec2 way = (dice.OneIn(2) ? vec2(1, 0) : vec2(0, 1)) * (dice.OneIn(2) ? shortSwipe : -shortSwipe);
  const bool isLost = dice.OneIn(4);
  Note("swipes from " + from.Name + (isLost ? ", and loses the touch" : ""));
  isLost ? driver.DragAndLose(from.Point, from.Point + way) : driver.Drag(from.Point, from.Point + way);
  // With few frames or none, the next aim is chosen while the list may still be moving.
  driver.Frames(dice.Between(0, 10));
  TapSomething();
}

void Roamer::TurnWheel() {
  const Aim aim = Choose();
  // One to three notches either way, and never 0.
  const int notches = dice.Between(1, 3) * (dice.OneIn(2) ? 1 : -1);
  Note(Engine::Format("turns the wheel by {0} over {1}", notches, aim.Name));
  driver.TurnWheel(aim.Point, static_cast<float>(notches));
}

void Roamer::Carry() {
  const Aim from = Choose(), to = Choose();
  Note("drags " + from.Name + " to " + to.Name);
  driver.Drag(from.Point, to.Point, dice.Between(0, 20) * Driver::FrameLength, 0.1s);
}

void Roamer::PressBack() {
  Note("presses the back key");
  driver.StrikeBackKey();
}

void Roamer::PressBackWhileHolding() {
  const Aim aim = Choose();
  Note("presses the back key while he holds " + aim.Name);
  driver.Press(aim.Point);
  driver.Frames(dice.Between(0, 20));
  if (dice.OneIn(2)) driver.Move(AnyPoint());
  driver.StrikeBackKey();
  driver.Frames(dice.Between(0, 20));
  // The finger must come up again whatever the back key has closed beneath it, or the next whim
  // would begin with it still down.
  driver.Release();
  driver.Frames();
}

void Roamer::Type() {
  // Besides plain names: kana, digits alone, a lone space, marks of markup and formatting,
  // characters of several bytes, and a text too wide for most fields.
  static constexpr const char* texts[] = {"Aoi", "あおい",        "7",   "100000001",
                                          " ",   "<b>{0}%s'\"\\", "😀é", "WWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWW"};
  const std::string text = dice.OneOf(texts);
  Note("types " + text);
  // Half the time he types behind what is there. Otherwise he first erases up to 20 characters,
  // which may be more than the field holds.
  for (int erased = dice.OneIn(2) ? 0 : dice.Between(1, 20); erased > 0; --erased)
    Engine::Input::Put({.kind = Engine::WindowEvent::Kind::KeyDown, .key = Engine::Key::Backspace});
  driver.Type(text);
}

void Roamer::PutAway() {
  static constexpr Seconds absences[] = {1s, 5s, 30s, 3min, 20min, 2h, 9h, 30h};
  const Seconds absence = dice.OneOf(absences);
  Note(Engine::Format("is away for {0} s", absence.count()));
  // Without a release, so in one case out of three he leaves with the finger still down.
  if (dice.OneIn(3)) driver.Press(Choose().Point);
  driver.Frames();
  if (dice.OneIn(4)) Engine::App::TellLowMemory();
  driver.StayAway(absence);
}

void Roamer::BreakRequests() {
  const std::string timeout(Engine::HttpResponse::Timeout);
  // In the last of these the server does the work and only the answer is lost, so a second try
  // meets a state that has already changed.
  const Server::GameServer::Fault faults[] = {{.Status = 500},
                                              {.Status = 503},
                                              {.Error = "The connection was reset."},
                                              {.Error = timeout},
                                              {.Error = timeout, .DoesTheWork = true}};
  for (int count = dice.Between(1, 2); count > 0; --count) {
    const Server::GameServer::Fault fault = dice.OneOf(faults);
    // The lost answer is named first, because that fault carries an error text as well; a status
    // of 0 means that there is none.
    Note("a request will fail: " + (fault.DoesTheWork ? "its answer is lost" : fault.Status ? std::to_string(fault.Status) : fault.Error));
    driver.LocalServer().Break(fault);
  }
}

void Roamer::ChangeLine() {
  // The 0 is there twice, so one draw in three brings no delay. The line stays as it is set until
  // the next change or the way home.
  static constexpr int delays[] = {0, 0, 2, 5, 15, 60};
  const Driver::Line line{.FramesOfDelay = dice.OneOf(delays), .DownloadsToLose = dice.OneIn(4) ? dice.Between(1, 8) : 0};
  Note(Engine::Format("answers take {0} frames, and {1} downloads will fail", line.FramesOfDelay, line.DownloadsToLose));
  driver.SetLine(line);
}

void Roamer::Linger() {
  Note("lingers");
  driver.Pass(Seconds(dice.Between(2, 12)));
}

void Roamer::FollowLink() {
  std::string link = StrayLinks::MakeUp(dice);
  if (temper.IsSentBadLinks && dice.OneIn(3)) link = StrayLinks::Damage(link, dice);
  // Only the start of the link goes into the notes, as a long one would swamp them.
  Note("follows the link " + link.substr(0, 120));
  StrayLinks::Deliver(link, dice);
}

// Ways of many taps, which chance alone would hardly go; each begins in the footer. He may lose interest at any step, and then follows his
// whims from there.
void Roamer::GoOnOuting() {
  static const std::vector<std::string_view> outings[] = {
      {"heroIcon", "equipButton", "equipDismantleButton", "goldButton", "equip", "equip", "decideButton", "decideButton"},
      {"heroIcon", "equipButton", "equipDismantleButton", "awakenMaterialButton", "equip", "equip", "decideButton", "decideButton"},
      {"heroIcon", "equipButton", "weaponGrowupButton", "equip", "decideButton", "addButton", "enhanceTab/button", "decideButton"},
      {"questIcon", "eventButton", "picture", "battleQuest", "battleStartButton"},
      {"arenaIcon", "searchQuestButton", "eventQuestScrollerController/cellViewPrefab", "cellViewPrefab", "createRoomButton"}};
  constexpr int longestWayBack = 4;
  // The way back to the footer would lead out of a room or a battle, and during the tutorial these
  // ways are not for him.
  if (IsInRoom() || Sight::Shows("BattleScene") || !Models::Users::IsTutorialCompleted()) return;
  const std::vector<std::string_view>& outing = dice.OneOf(outings);
  // Goes back at most four times until the first button of the outing can be touched. If it still
  // cannot, the waiting below finds that out and ends the outing.
  for (int steps = 0; steps < longestWayBack && !Sight::FindTouch(outing.front()).Point; ++steps) {
    PressBack();
    driver.Pass(0.8s);
  }
  // At a chance of 1 in 15 to stop after each tap, an outing of eight steps is gone to its end in
  // about 58 of 100 cases, provided that all its buttons come.
  for (const std::string_view name : outing)
    if (!TapWhenItComes(name) || dice.OneIn(15)) return;
  // Who has opened a room waits a little for company.
  driver.Pass(1s);
  // Each turn is a second and one chance for the others to do something. It ends early when the
  // room is left or the battle has begun.
  for (int turns = dice.Between(0, 12); turns > 0 && IsInRoom() && !Sight::Shows("BattleScene"); --turns) {
    driver.Pass(1s);
    MeetOthers();
  }
}

// Any of that name. False when he has waited in vain.
bool Roamer::TapWhenItComes(std::string_view name) {
  // Looks every 0.3 s for up to 5 s. A look at an unsettled screen is skipped but uses up its
  // time.
  for (const Seconds end = driver.Played() + 5s; driver.Played() < end;) {
    driver.Pass(0.3s);
    if (!Sight::IsSettled()) continue;
    logbook.NotePlace();
    std::vector<vec2> points;
    // All objects of that name which can be touched are gathered, so that chance picks among the
    // entries of a list and does not always take the first.
    for (const Ref<SceneObject>& object : Sight::Find(name))
      if (const std::optional<vec2> point = Sight::TouchOn(*object).Point) points.push_back(*point);
    if (points.empty()) continue;
    const vec2 point = dice.OneOf(points);
    Note(Engine::Format("taps {0} at {1}", name, Sight::NameOf(point)));
    driver.Tap(point);
    return true;
  }
  return false;
}

bool Roamer::Fight() {
  if (!Maps::MapStatus::IsPlaying() || !StandsFree()) return false;
  Note("fights");
  const Seconds span = dice.OneIn(4) ? 3min : Seconds(dice.Between(2, 25));  // now and then to the end
  // Ends before its time when the map is no longer played or a popup comes up, since such a screen
  // wants other touches.
  Fighter(driver).Play(span, [] { return !Maps::MapStatus::IsPlaying() || !Sight::FrontPopup().empty(); });
  return true;
}

// --- In a room ---

// Residents come into his room and get ready, and now and then one of them goes, or the line breaks.
bool Roamer::MeetOthers() {
  constexpr int firstGuest = 15, lastGuest = 20;  // the roads play with the others
  const Engine::RoomService& room = Engine::RoomService::Get();
  if (!IsInRoom()) {
    // The list is emptied as it is handed over, so guests of a room that is gone are sent away
    // once only.
    for (const int guest : std::exchange(guests, {})) TellGuest(guest, "leaves");
    return false;
  }
  const bool isWaiting = StandsFree() && Sight::Shows("PvERoomScreen") && room.Options().IsOpen;
  // The order sets the chances. The line may break on any screen while he is in a room, and a
  // guest may leave likewise; all that follows needs the open room's screen. False leaves the turn
  // to another whim.
  if (dice.OneIn(150)) {
    Tell("hang-up");
  } else if (!guests.empty() && dice.OneIn(60)) {
    TellGuest(guests.back(), "leaves");
    guests.pop_back();
  } else if (!isWaiting) {
    return false;
  } else if (std::ssize(room.Members()) < room.Options().MaxMembers && (guests.empty() || dice.OneIn(3))) {
    // Only the last guest ever leaves, so the numbers stay without gaps and the one after the last
    // is free. With 15, 16 and 17 there, 17 goes, and the next to come is 17 again.
    const int guest = guests.empty() ? firstGuest : guests.back() + 1;
    if (guest > lastGuest) return false;
    guests.push_back(guest);
    TellGuest(guest, "comes");
  } else if (dice.OneIn(2)) {
    SetOutTogether();
  } else if (!guests.empty()) {
    TellGuest(dice.OneOf(guests), dice.OneIn(3) ? "returns" : "ready");
  }
  return true;
}

void Roamer::SetOutTogether() {
  // Every guest returns and gets ready before the start is tapped. If the button does not come in
  // time, nothing more happens and they stay as they are.
  for (const int guest : guests)
    for (const std::string_view deed : {"returns", "ready"}) TellGuest(guest, deed);
  TapWhenItComes("startButton");
}

void Roamer::Tell(const std::string& step) {
  // Noted first, so that the deed is in the story even if the step throws.
  Note(step);
  Go(driver, step);
}

void Roamer::TellGuest(int guest, std::string_view deed) { Tell(Engine::Format("member {0} {1}", guest, deed)); }

// --- Chance ---

Roamer::Aim Roamer::Choose() {
  const std::vector<Sight::Target> targets = Sight::Targets();
  // With nothing to touch he still gets an aim, so the whims need not ask whether there is one.
  if (targets.empty()) {
    const vec2 point = AnyPoint();
    return {point, Sight::NameOf(point)};
  }
  // A popup is one place wherever it opens.
  const std::string place = Sight::FrontPopup().empty() ? Sight::Whereabouts() : Sight::FrontPopup();
  // The wayfinder is asked on a settled screen only. While things move, the targets may belong to
  // a screen that is just going, and plain chance decides.
  const Sight::Target& chosen = Sight::IsSettled() ? wayfinder.Choose(place, targets, dice) : dice.OneOf(targets);
  return {chosen.Point, chosen.Name + " at " + Sight::NameOf(chosen.Point)};
}

// Both ends of a throw are included, hence the 1 less: a width of 720 gives 0 to 719. The braces
// fix that x is thrown before y, so the same seed gives the same point.
vec2 Roamer::AnyPoint() { return {dice.Between(0, Engine::Screen::Width() - 1), dice.Between(0, Engine::Screen::Height() - 1)}; }

}  // namespace Radez::QV::Roads
