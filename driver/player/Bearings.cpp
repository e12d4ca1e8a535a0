/*
 * Steers from screen to screen by touch: looks at a settled screen, makes a move and looks again
 * until the goal is in sight. Muddle is the loop beneath it and throws a Mishap when its looks run
 * out. MuddleOnScreens lets a move happen only with no popup in front, so that Muddle closes
 * popups in between. TapOnTo, ReturnTo and Visit build on that, each with its own move, and the
 * steps visit and tab make it available to a road.
 */
#include "driver/player/Bearings.h"

#include "driver/Road.h"

namespace Radez::QV::Roads {
namespace {

struct Door {
  std::string_view Name, Icon, Screen;
};
// In the order of Room, since Visit uses a Room as an index here and the visit step makes one from
// a place: "draw" is found at 3, which is Room::Draw.
constexpr Door doors[] = {{"home", "homeIcon", "HomeTopScreen"},
                          {"heroes", "heroIcon", "HeroTopScreen"},
                          {"quests", "questIcon", "AreaScreen"},
                          {"draw", "gachaIcon", "GachaTopScreen"},
                          {"events", "questIcon", "EventTopScreen"}};

const Step visit("visit", [](Driver& driver, const Words& words) {
  const Door* door = std::ranges::find(doors, words[0], &Door::Name);
  if (door == std::end(doors)) throw Mishap("there is no such room");
  Visit(driver, static_cast<Room>(door - doors));
});

// The tab that is open takes no touch.
const Step tab("tab", [](Driver& driver, const Words& words) {
  driver.WaitFor(words[0]);
  TapAny(driver, {words[0]});
});

// A book is read to its end.
void ClosePopup(Driver& driver) {
  if (!TapAny(driver, {"@Words/Confirmed_MiniTutorial", "@Words/GoToNext", "@Words/OK", "@Words/Close"})) driver.StrikeBackKey();
}

}  // namespace

void Muddle(Driver& driver, const std::string& goal, const std::function<bool()>& isThere, const std::function<bool()>& move) {
  constexpr int mostLooks = 100;
  for (int looks = 0; looks < mostLooks; ++looks) {
    driver.Pass(0.3s);  // what his last touch has begun is under way
    driver.WaitUntil("a screen that stands", Sight::IsSettled);
    driver.Linger();
    // Lingering takes time in which the screen may move again, so it is asked once more; goal and
    // move are judged on a settled screen alone.
    if (!Sight::IsSettled()) continue;
    if (isThere()) return;
    if (!move() && !Sight::FrontPopup().empty()) ClosePopup(driver);
  }
  throw Mishap("he does not find his way to " + goal);
}

void MuddleOnScreens(Driver& driver, const std::string& goal, const std::function<bool()>& isThere, const std::function<void()>& move) {
  Muddle(driver, goal, isThere, [&move] {
    const bool isFree = Sight::FrontPopup().empty();
    if (isFree) move();
    return isFree;
  });
}

bool Stands(std::string_view screen) { return Sight::FrontPopup().empty() && Sight::Shows(screen); }

bool TapAny(Driver& driver, std::initializer_list<std::string_view> names) {
  // Stops at the first name that has a point, so one call taps at most once, and the order of the
  // names is their rank.
  return std::ranges::any_of(names, [&driver](std::string_view name) {
    const std::optional<vec2> point = Sight::FindTouch(name).Point;
    if (point) driver.Tap(*point);
    return point.has_value();
  });
}

void TapOnTo(Driver& driver, std::string_view screen) {
  MuddleOnScreens(
      driver, std::string(screen), [screen] { return Stands(screen); }, [&driver] { TapAny(driver, {"360,300"}); });
}

void ReturnTo(Driver& driver, std::string_view screen) {
  MuddleOnScreens(
      driver, std::string(screen), [screen] { return Stands(screen); }, [&driver] { driver.StrikeBackKey(); });
}

void Visit(Driver& driver, Room room) {
  const Door& door = doors[static_cast<std::size_t>(room)];
  MuddleOnScreens(
      driver, std::string(door.Screen), [&door] { return Stands(door.Screen); },
      [&] {
        // Two doors share questIcon. Once the QuestScene shows, the icon is not tapped again; an
        // areaCell is tried, and then an eventButton.
        const bool isOnTheMap = door.Icon == "questIcon" && Sight::Shows("QuestScene");
        const bool hasTapped = isOnTheMap ? TapAny(driver, {"areaCell", "eventButton"}) : TapAny(driver, {door.Icon});
        if (!hasTapped) driver.StrikeBackKey();
      });
}

}  // namespace Radez::QV::Roads
