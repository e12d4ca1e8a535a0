/*
 * Gives an AI controller small rule lists written as YAML, ticks it and reads the order of events
 * from a trace. The task Noted serves both ways: it writes down its updates and early stops, and
 * through a shared set of words a test can make it invalid, unready or ready to abort. Most tests
 * tick by hand, so no time needs to pass; the last one lets the scheduler do it, to check clock,
 * pause, room and the end of the battle.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/data/content/BuiltIn.h"
#include "engine/net/Rooms.h"
#include "engine/physics/Collider.h"
#include "game/foundation/objects/Layers.h"
#include "game/foundation/time/TimeScale.h"
#include "game/world/ai/AIController.h"
#include "game/world/maps/MapMessages.h"
#include "tests/game/world/Dummy.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/Trace.h"

namespace Radez::QV::AI {

// Writes down its ticks, and when it is stopped before its end.
class Noted : public GambitTask {
  // The text in "as" is both what is noted and the key for hindrances, as in "unready bite". With
  // namesTarget the target's name is noted instead.
  FIELDS(Noted, (std::string, as), (int, ticks, 1), (bool, namesTarget))

public:
  static Trace& Notes() { return Engine::Single<Trace>(); }
  // Static because the tasks are made from files, where the test cannot reach the single object.
  static std::set<std::string>& Hindered() { return Engine::Single<std::set<std::string>>(); }

  bool IsValid() override { return !Hindered().contains("invalid " + as); }
  bool CanStart() override { return !Hindered().contains("unready " + as); }
  bool CanAbort() override { return Hindered().contains("abort " + as); }
  void OnStart() override { left = ticks; }
  Status OnUpdate() override {
    Notes().Add(namesTarget ? NameOf(TargetHolder().GetTarget(false)) : as);
    // With ticks at 3 the count goes 2, 1, 0: two updates end as running and the third as success,
    // so the name is noted three times.
    return --left > 0 ? Status::Running : Status::Success;
  }
  void OnEnd() override {
    // Failure here means that the task was cut short; one that ran to its end leaves no such note.
    if (CurrentStatus() == Status::Failure) Notes().Add("stop-" + as);
  }

private:
  int left = 0;
};
REGISTER(Noted)

namespace {

class Minds : public testing::Test {
protected:
  // Minds tick only on the master of a room, and an offline room makes this process the master
  // without a network.
  Minds() {
    Engine::RoomService::Get().SetOffline(true);
    Engine::RoomService::Get().CreateRoom("room");
  }

  // Each rule list becomes an archive in its own file, and its place in the argument is the index
  // that SwitchGambits takes. The half-second interval matters only where the scheduler ticks;
  // UpdateController is called regardless of it.
  Ref<AIController> Think(const std::vector<std::string>& archives) {
    std::vector<Ref<AIArchive>> loaded;
    for (const std::string& rules : archives) {
      const std::string name = "mind" + std::to_string(++files);
      content.Write("resources/" + name + ".yaml", "type: AIArchive\n" + rules);
      loaded.push_back(Engine::BuiltIn::Load<AIArchive>(name));
    }
    // The thinker stands at the origin without a tag, so distances can be read off the positions,
    // and a filter for "prey" does not pick the thinker itself.
    const auto mind = Dummy::At("self", vec3(0), "")->AddComponent<AIController>();
    mind->SetUpdateInterval({.Mode = IntervalMode::SpecifiedSeconds, .Seconds = 0.5f});
    mind->SetArchives(loaded);
    mind->Initialize();
    return mind;
  }
  static std::string Tick(const Ref<AIController>& mind, int ticks = 1) {
    for (int i = 0; i < ticks; ++i) mind->UpdateController(0);
    return Noted::Notes().Take();
  }

  Engine::ContentFolder content;
  int files = 0;
};

TEST_F(Minds, ARunningGambitHoldsOnUntilItEndsOrGivesWay) {
  const auto mind = Think({"gambits: [{task: {type: Noted, as: bite}}, {task: {type: Noted, as: chase, ticks: 3}}]"});
  std::set<std::string>& hindered = Noted::Hindered();
  EXPECT_EQ(Tick(mind, 2), "bite bite");
  for (const char* hindrance : {"invalid bite", "unready bite"}) {
    hindered = {hindrance};
    EXPECT_EQ(Tick(mind), "chase");
    hindered = {};
    // The chase had its first tick while bite was hindered. It takes the two that remain, and only
    // then is the list read from the top again.
    EXPECT_EQ(Tick(mind, 3), "chase chase bite") << "a more urgent gambit does not push it aside";
  }
  for (const char* hindrance : {"invalid chase", "abort chase"}) {
    // Bite is held back just long enough for the chase to start. The next assignment replaces the
    // whole set and so frees it again.
    hindered = {"invalid bite"};
    Tick(mind);
    hindered = {hindrance};
    EXPECT_EQ(Tick(mind), "stop-chase bite") << "the list is gone through in the same tick";
  }
}

TEST_F(Minds, LeavingAnArchiveRunsItsLastWordsAtOnceAndTheNextOnesFirstAtTheTick) {
  // A Not without an inner condition does not hold, so "never" must stay out of the notes.
  const auto mind = Think({R"(
preProcesses: [{task: {type: Noted, as: yawn}}, {condition: {type: Not}, task: {type: Noted, as: never}}]
gambits: [{task: {type: Noted, as: stroll, ticks: 9}}]
postProcesses: [{task: {type: Noted, as: start}}])",
                           R"(
preProcesses: [{task: {type: Noted, as: roar}}]
gambits: [{task: {type: SwitchGambits, index: 2}}, {task: {type: SwitchGambits, index: 1}}, {task: {type: SwitchGambits, index: 0}}])"});
  EXPECT_EQ(Tick(mind, 2), "yawn stroll stroll");
  mind->SwitchGambits(2);
  // The running stroll is aborted and then starts afresh in the same archive, without "start" or
  // "yawn", since no archive was left or entered.
  EXPECT_EQ(Tick(mind), "stop-stroll stroll") << "no such archive: only the abort";
  mind->SwitchGambits(1);
  // Read before any tick: the stop and the parting words come with the call itself.
  EXPECT_EQ(Noted::Notes().Take(), "stop-stroll start");
  // The first tick roars and goes through the switches: 2 does not exist and 1 is the current
  // archive, so 0 is taken. The second tick then opens the first archive again with a yawn.
  EXPECT_EQ(Tick(mind, 2), "roar yawn stroll");
}

TEST_F(Minds, ConditionsNarrowTheSetAndTheChoicePicksFromIt) {
  // Seen from the origin looking along z, "near" is 2 to the side, "hurt" 5 ahead and "giant" 15
  // behind. "dead" is the closest of all, so it would show up in many cases if the dead were not
  // left out.
  Dummy::At("near", {2, 0, 0}, "prey");
  Dummy::At("hurt", {0, 0, 5}, "prey")->Life = 0.3f;
  Dummy::At("giant", {0, 0, -15}, "prey")->Size = vec3(12);
  Dummy::At("dead", {1, 0, 0}, "prey")->Life = 0;
  const auto wall = Engine::NewObject("wall");
  // The layer makes the box an obstacle to sight; at z = 3 it hides "hurt" and nobody else.
  wall->SetLayer(Layers::MapCliff);
  wall->Transform()->SetPosition({0, 0, 3});
  wall->AddComponent<Engine::BoxCollider>();

  const std::string isHurt = "{type: HPRate, mode: Less, value: 0.5}", isClose = "{type: WithinDistance, distance: 2}";
  // Asks whether anyone is hurt without narrowing the set, so the choice may still fall on someone
  // unhurt.
  const std::string someoneIsHurt = "{type: HPRate, mode: Less, value: 0.5, keepTargetsUnchanged: true}";
  const auto join = [](const std::string& type, const std::string& left, const std::string& right) {
    return "{type: " + type + ", leftSide: " + left + ", rightSide: " + right + "}";
  };
  // Each case is a choice, a condition and the expected name, empty if the gambit must not run.
  // The giant's centre is 15 away and half its size is 6, so its skin is at 9: inside a distance
  // of 9 but outside 8. An angle spans both sides: 170 reaches 85 degrees to each, which misses
  // "near" at 90, while 190 reaches 95 and includes it.
  const std::tuple<const char*, std::string, const char*> cases[] = {
      {"Closest", "{type: AnyTarget}", "near"},
      {"Farthest", "{type: Random, rate: 1.1}", "giant"},
      {"Forward", "{type: AlwaysTrue}", "hurt"},
      {"Closest", "{type: Random}", ""},
      {"Closest", "{type: Not, condition: {type: Random}}", "near"},
      {"Closest", isHurt, "hurt"},
      {"Closest", someoneIsHurt, "near"},
      {"Closest", "{type: Not, condition: " + isClose + "}", "hurt"},
      {"Farthest", "{type: WithinDistance, distance: 9}", "giant"},  // to its skin
      {"Farthest", "{type: WithinDistance, distance: 8}", "hurt"},
      {"Farthest", "{type: WithinDistance, distance: 8, checkObstacle: true}", "near"},
      {"Closest", "{type: WithinDirection, angle: 170}", "hurt"},
      {"Closest", "{type: WithinDirection, angle: 190}", "near"},
      {"Closest", "{type: WithinDirection, checkObstacle: true}", ""},
      {"Closest", join("And", isHurt, isClose), ""},
      {"Closest", join("And", someoneIsHurt, isClose), ""},  // it looks at the narrowed set
      {"Farthest", join("Or", isHurt, isClose), "hurt"},
      {"Farthest", join("Or", someoneIsHurt, isClose), "near"},
      {"Closest", join("And", isHurt, "{type: Random}"), ""},
      {"Closest", "{type: HasBuff, isNot: true}", ""},  // they are no actors
  };
  for (const auto& [choice, condition, target] : cases) {
    const std::string filter = std::string("{type: Tag, tag: prey, targetChoice: ") + choice + "}";
    const auto mind = Think({"gambits: [{filter: " + filter + ", condition: " + condition + ", task: {type: Noted, namesTarget: true}}]"});
    EXPECT_EQ(Tick(mind), target) << choice << ' ' << condition;
  }
}

TEST_F(Minds, ATargetThatDiesIsNotReplacedWhileTheTaskRuns) {
  const auto first = Dummy::At("first", {1, 0, 0}, "prey");
  Dummy::At("second", {2, 0, 0}, "prey");
  const auto mind =
      Think({"gambits: [{filter: {type: Tag, tag: prey, targetChoice: Closest}, task: {type: Noted, ticks: 2, namesTarget: true}}]"});
  EXPECT_EQ(Tick(mind), "first");
  first->Life = 0;
  // The running task finds its target gone in its second update and ends with it. Only the tick
  // after that chooses anew and finds "second".
  EXPECT_EQ(Tick(mind, 2), "nobody second");
}

TEST_F(Minds, TickInTheEnemiesTimeOnTheMasterUntilTheBattleIsOver) {
  Think({"gambits: [{task: {type: Noted, as: x}}]"});
  const auto ticksInTenSeconds = [] {
    // Eighty steps of 125 ms are ten seconds, which at one tick every half second gives 20.
    Engine::FrameLoop::Steps(80, 125ms);
    return std::ranges::count(Noted::Notes().Take(), 'x');
  };
  // The result is dropped: this run takes up whatever the start-up shifts, so that the next one
  // counts whole intervals.
  ticksInTenSeconds();
  EXPECT_EQ(ticksInTenSeconds(), 20);
  // At half speed the enemies' clock covers five seconds in ten, hence 10 ticks.
  TimeManagements::TimeScales::Enemy()->SetRawValue(0.5f);
  EXPECT_EQ(ticksInTenSeconds(), 10);

  AIScheduler::FindScheduler()->SetPaused(true);
  EXPECT_EQ(ticksInTenSeconds(), 0);
  AIScheduler::FindScheduler()->SetPaused(false);
  Engine::RoomService::Get().LeaveRoom();
  EXPECT_EQ(ticksInTenSeconds(), 0);
  Engine::RoomService::Get().CreateRoom("another");
  // Ticking resumes with the new room, still at half speed.
  EXPECT_EQ(ticksInTenSeconds(), 10);

  // The end of the battle stops the ticks by itself: the room is still there and the scheduler is
  // not paused.
  Events::Maps::MapFinish::Get(Maps::MapResult::Win, false, {}, "").PublishScene();
  EXPECT_EQ(ticksInTenSeconds(), 0);
}

}  // namespace
}  // namespace Radez::QV::AI
