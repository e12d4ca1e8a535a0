// What a player does, sees and hears.
#include <iostream>

#include "driver/Ear.h"
#include "driver/Road.h"
#include "game/app/links/SchemaController.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/net/Hosts.h"

namespace Radez::QV::Roads {
namespace {

// The optional second word is the limit in seconds; without it Driver::Patience holds. Both wait
// and gone read their limit here.
Seconds PatienceOf(const Words& words) { return Seconds(words.Number(1, Driver::Patience.count())); }

// --- The device and the program ---

const Step follow("follow", [](Driver& driver, const Words& words) { Follow(driver, words[0], words.From(1)); });
const Step language("language", [](Driver& driver, const Words& words) { driver.SetLanguage(words[0]); });
const Step screen("screen", [](Driver& driver, const Words& words) { driver.SetScreenSize({words.Number(0), words.Number(1)}); });
const Step pull("pull", [](Driver& driver, const Words& words) { driver.PullScreenTo({words.Number(0), words.Number(1)}); });
const Step luck("luck", [](Driver& driver, const Words& words) { driver.SetLuck(static_cast<std::uint32_t>(words.Number(0))); });
const Step start("start", [](Driver& driver, const Words& words) { words.Count() > 0 ? driver.Start(words[0]) : driver.Start(); });
const Step restart("restart", [](Driver& driver, const Words&) { driver.Restart(); });
const Step kill("kill", [](Driver& driver, const Words&) { driver.Restart(Driver::Ending::Kill); });
const Step services("services", [](Driver&, const Words&) {
  Networking::Hosts& hosts = Networking::Hosts::Get();
  hosts.Community = "https://community.example";
  hosts.Messenger = "https://messages.example";
  hosts.HasPosts = true;
});
const Step unaided("unaided", [](Driver& driver, const Words&) { driver.ForbidShortcuts(); });
// A fraction of a frame is cut off. Whatever else the line can have is left at its default.
const Step lag("lag", [](Driver& driver, const Words& words) { driver.SetLine({.FramesOfDelay = static_cast<int>(words.Number(0))}); });

// The shortcut is declared before the link is executed, the same order that setting and OpenStory
// keep.
const Step link("link", [](Driver& driver, const Words& words) {
  driver.TakeShortcut();
  UriSchema::SchemaController::Instance().Execute(words[0]);
});

const Step setting("setting", [](Driver& driver, const Words& words) {
  driver.TakeShortcut();
  // What parses as a 32-bit integer is stored through SetInt, so 30 becomes a number; a word such
  // as dark goes through SetString.
  if (const auto number = Engine::Parse<std::int32_t>(words[1]))
    Serialization::PlayerPrefsSerializer::SetInt(words[0], *number);
  else
    Serialization::PlayerPrefsSerializer::SetString(words[0], words.Text(1));
});

// --- Time ---

Seconds SpanOf(const Words& words) {
  // Only the beginning of the word is compared, so "hour" and "hours" both match: "2 hours" gives
  // 2 * 3600 = 7200 seconds.
  static constexpr std::pair<std::string_view, double> units[] = {{"second", 1}, {"minute", 60}, {"hour", 3600}, {"day", 86400}};
  for (const auto& [unit, length] : units)
    if (words[1].starts_with(unit)) return Seconds(words.Number(0) * length);
  // Short forms such as "min" or "h" end here too, since the word must begin with the whole name
  // of the unit.
  throw Mishap("time counts in seconds, minutes, hours or days");
}

const Step frames("frames", [](Driver& driver, const Words& words) { driver.Frames(static_cast<int>(words.Number(0))); });
const Step seconds("seconds", [](Driver& driver, const Words& words) { driver.Pass(Seconds(words.Number(0))); });
const Step unhurried("unhurried", [](Driver& driver, const Words&) { driver.TakeHisTime(); });
const Step clock("clock", [](Driver& driver, const Words& words) {
  int year, month, day, hour, minute;
  // All five numbers must be read for this to count as a point in local time. "3 days" yields only
  // the 3, as no hyphen follows it, and so becomes a span of 259200 seconds by which the clock is
  // moved.
  if (std::sscanf((words[0] + ' ' + words[1]).c_str(), "%d-%d-%d %d:%d", &year, &month, &day, &hour, &minute) == 5)
    driver.MoveClockTo(Engine::DateTime::Of(year, month, day, hour, minute, 0, Engine::ClockKind::Local));
  else
    driver.MoveClock(SpanOf(words));
});
const Step zone("zone", [](Driver& driver, const Words& words) { driver.SetZone(words[0]); });
const Step away("away", [](Driver& driver, const Words& words) { driver.StayAway(SpanOf(words)); });

// --- The finger ---

// Does it again and again, with a few frames between, until the name is seen.
void RepeatUntil(Driver& driver, std::string_view name, const std::function<void()>& gesture) {
  // The limit keeps a script from hanging when the gesture leads nowhere: after 400 rounds without
  // the name, the next check throws.
  constexpr int framesBetween = 8, mostTimes = 400;
  for (int times = 0; !Sight::Shows(name); ++times) {
    if (times == mostTimes) throw Mishap("tried in vain");
    driver.Linger();
    // The name may have come into sight during Linger. Without this second look the gesture would
    // go one step too far, such as closing the very screen that was sought.
    if (!Sight::Shows(name)) gesture();
    // Waiting ends early once the name is seen; otherwise the gesture has 8 frames to take effect
    // before the next one.
    for (int frame = 0; frame < framesBetween && !Sight::Shows(name); ++frame) driver.Frames();
  }
}

// "back" alone goes through PressBack, "back at-once" strikes the key directly, and "back until
// NAME" strikes it again and again until the name is seen.
const Step back("back", [](Driver& driver, const Words& words) {
  if (words.Says(0, "at-once")) return driver.StrikeBackKey();
  if (!words.Says(0, "until")) return driver.PressBack();
  RepeatUntil(driver, words[1], [&] { driver.StrikeBackKey(); });
});
const Step type("type", [](Driver& driver, const Words& words) { driver.Type(words.Text(0)); });

// Where it is drawn, whoever takes the touch there.
vec2 SeenAt(std::string_view name) {
  // A point that a finger gets at is preferred. Only when there is none does the place where the
  // first match is drawn stand in, and a name of which nothing is seen fails.
  if (const Sight::Touch touch = Sight::FindTouch(name); touch.Point) return *touch.Point;
  const std::vector<Ref<SceneObject>> seen = Sight::Find(name);
  if (seen.empty()) throw Mishap(Engine::Format("{0} is not seen", name));
  return Sight::ScreenPointOf(*seen.front());
}

// "tap X" leaves the finding to the driver, while "tap X at-once" strikes where X is drawn even if
// it is covered. In "tap X until Y", a round in which X cannot be touched passes without a tap but
// still counts towards the limit.
const Step tap("tap", [](Driver& driver, const Words& words) {
  if (words.Says(1, "at-once")) return driver.Tap(SeenAt(words[0]));
  if (!words.Says(1, "until")) return driver.Tap(words[0]);
  RepeatUntil(driver, words[2], [&] {
    if (const Sight::Touch touch = Sight::FindTouch(words[0]); touch.Point) driver.Tap(*touch.Point);
  });
});

// "taps okButton cancelButton 2": the second so many frames after the first, whether it is still there or not.
const Step taps("taps", [](Driver& driver, const Words& words) {
  // Both points are fixed before the first tap, because that tap may take the second target away.
  // Without a third word the gap is 0 frames.
  const vec2 first = driver.Reach(words[0]), second = driver.Reach(words[1]);
  driver.TapBoth(first, second, static_cast<int>(words.Number(2, 0)));
});

// A hold is a drag that ends where it began, one second long unless told otherwise. "lost" counts
// only as the third word, so the length has to stand before it: "hold X 1 lost".
const Step hold("hold", [](Driver& driver, const Words& words) {
  const vec2 point = driver.Reach(words[0]);
  const Seconds span(words.Number(1, 1));
  words.Says(2, "lost") ? driver.DragAndLose(point, point, span) : driver.Drag(point, point, span);
});

// Scripts count distances downwards while screen points grow upwards, so the second number is
// negated: "swipe X 0 200" ends at from + (0, -200), lower on the screen.
const Step swipe("swipe", [](Driver& driver, const Words& words) {
  const vec2 from = driver.Reach(words[0]), to = from + vec2(words.Number(1), -words.Number(2));
  words.Says(3, "lost") ? driver.DragAndLose(from, to) : driver.Drag(from, to);
});

const Step wheel("wheel",
                 [](Driver& driver, const Words& words) { driver.TurnWheel(driver.Reach(words[0]), static_cast<float>(words.Number(1))); });

// Starts from one fixed point, and turns the vertical distance round as swipe does. The time goes
// into the last argument of Drag, whereas hold and drag put theirs into the one before it.
const Step steer("steer", [](Driver& driver, const Words& words) {
  const vec2 from = driver.Reach("360,800");
  driver.Drag(from, from + vec2(words.Number(0), -words.Number(1)), 0s, Seconds(words.Number(2)));
});

const Step drag("drag", [](Driver& driver, const Words& words) {
  if (!words.Says(1, "to")) throw Mishap("drag what to where?");
  const vec2 from = driver.Reach(words[0]);
  const std::vector<Ref<SceneObject>> goals = Sight::Find(words[2]);
  // The goal need not take touches itself, so the place where it is drawn comes first. Reach is
  // asked only when Find sees nothing of that name.
  driver.Drag(from, goals.empty() ? driver.Reach(words[2]) : Sight::ScreenPointOf(*goals.front()), Seconds(words.Number(3, 0)), 0.2s);
});

// --- The eye ---

const Step wait("wait", [](Driver& driver, const Words& words) { driver.WaitFor(words[0], PatienceOf(words)); });
// Asks once, without waiting, and "no" is an answer rather than a failure.
const Step seen("seen", [](Driver&, const Words& words) { std::cout << (Sight::Shows(words[0]) ? "yes" : "no") << '\n'; });
const Step shot("shot", [](Driver& driver, const Words& words) { driver.Shoot(words[0]); });
const Step film("film", [](Driver& driver, const Words& words) {
  // A name alone gives the number 2; without a name the number is 0.
  driver.Film(words.Count() == 0 ? "" : words[0], words.Count() == 0 ? 0 : static_cast<int>(words.Number(1, 2)));
});
const Step look("look", [](Driver&, const Words&) { std::cout << Sight::Describe() << '\n'; });
const Step allow("allow", [](Driver& driver, const Words& words) { driver.AllowInLog(words.Text(0)); });

// "heard" tells what has sounded since the last time, and how often a minute; "heard 300" fails above that.
const Step heard("heard", [](Driver&, const Words& words) {
  const Ear::Record record = Ear::TakeRecord();
  std::vector<std::pair<int, std::string>> sounds;
  for (const auto& [name, count] : record.Counts) sounds.emplace_back(count, name);
  // The count stands first in each pair, so the most frequent sound leads; equal counts are
  // ordered by name, backwards.
  std::ranges::sort(sounds, std::greater());
  // The floor keeps the division away from zero when hardly any time has passed: 3 sounds in no
  // time count as 3 / 0.01 = 300 a minute.
  const double minutes = std::max(record.Time / 1min, 0.01);
  int all = 0;
  std::string report;
  for (const auto& [count, name] : sounds) {
    all += count;
    report += Engine::Format("\n  {0:F1} {1}", count / minutes, name);
  }
  report = Engine::Format("{0:F0} sounds a minute, in {1:F1} minutes:", all / minutes, minutes) + report;
  // Without a number the limit is so high that the step only reports. With "heard 80", 45 sounds
  // in half a minute make 90 and fail, and the failure carries the whole list.
  if (all / minutes > words.Number(0, 1e9)) throw Mishap(report);
  std::cout << report << '\n';
});

const Step locked("locked", [](Driver& driver, const Words& words) {
  // Only this one hindrance ends the wait; a button that cannot be touched for another reason does
  // not count as locked.
  driver.WaitUntil("its being switched off", [&] { return Sight::FindTouch(words[0]).Hindrance == Sight::SwitchedOff; });
});

const Step apart("apart", [](Driver& driver, const Words& words) {
  const auto areaOf = [&](const std::string& name) {
    driver.WaitFor(name);
    const std::vector<Ref<SceneObject>> found = Sight::Find(name);
    if (found.empty()) throw Mishap("nothing is seen of " + name);
    return Engine::RectTransform::Of(found.front()->Transform())->WorldArea();
  };
  const Engine::Rect first = areaOf(words[0]), second = areaOf(words[1]);
  // Two areas overlap only if they do so on both axes, and touching edges do not count: widths 0
  // to 100 and 100 to 200 are apart, since 100 is not less than 100.
  if (glm::all(glm::lessThan(first.min, second.max)) && glm::all(glm::lessThan(second.min, first.max)))
    throw Mishap(words[0] + " and " + words[1] + " lie upon each other");
});

const Step gone("gone", [](Driver& driver, const Words& words) {
  // Being out of sight is not enough while a scene, screen or popup is still changing, as the name
  // could come back with what follows.
  driver.WaitUntil(
      "its going", [&] { return Sight::IsSettled() && !Sight::Shows(words[0]); }, PatienceOf(words));
});

}  // namespace
}  // namespace Radez::QV::Roads
