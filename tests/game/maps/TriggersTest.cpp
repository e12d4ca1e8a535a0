/*
 * Checks the triggers of maps: which condition starts which task, how often, and with what words.
 * Small helpers put together the YAML of triggers and gimmicks, Playground loads it, and a table
 * of cases pairs lines of steps with the notes expected after each. Separate tests look at what
 * that table does not cover: the countdown's value, the side of a collision, the events of a quest
 * with two users, and the text of a banner. Steps depend on their order, since used-up repeats and
 * fallen enemies carry over within a map.
 */
#include "game/battle/skills/ActiveSkill.h"
#include "game/data/account/Users.h"
#include "game/foundation/events/Battle.h"
#include "game/world/gimmicks/GimmickArchive.h"
#include "game/world/maps/MapMessages.h"
#include "game/world/triggers/ShowTasks.h"
#include "tests/game/maps/Playground.h"

namespace Radez::QV::Maps {
namespace {

// A trigger: the types of its condition and its task, each with its fields behind it.
std::string On(const std::string& condition, const std::string& task, const std::string& more = "") {
  // The type comes first and its fields follow within the same braces: the condition "Bell,
  // number: 2" becomes {type: Bell, number: 2}. The comma at the end lets several triggers be
  // joined by +.
  return "{condition: {type: " + condition + "}, task: {type: " + task + "}, " + more + "}, ";
}
// The text is not quoted, so it must hold no comma or closing brace.
std::string Notes(const std::string& condition, const std::string& text) { return On(condition, "Note, text: " + text); }
std::string List(const std::string& triggers) { return "triggerSettings: [" + triggers + "]"; }
std::string Holder(int id, const std::string& kind, const std::string& triggers, const std::string& fields = "") {
  return Gimmick(id, "GimmickBehavior" + kind + ": {" + List(triggers) + ", " + fields + "}");
}
// The group is number 10 and names the spawners 11 and 12, so the cases that use it define both
// under these numbers.
std::string Group(const std::string& triggers) { return Holder(10, "EnemyGroup", triggers, "spawnerIDs: [11, 12]"); }

// always and byHeroes begin with a comma because they are added behind a condition, while waiting
// is a spawner's whole data. A repeat count of 0 means without end; without a count a trigger
// fires once.
const std::string waiting = "InactiveOnAwake: true", always = ", repeatCount: 0", byHeroes = ", tags: [Actor/Ally]";
const std::string nothing = Gimmick(99, "GimmickBehaviorTarget");

struct Case {
  std::string name, gimmicks, mapWide;
  // The pairs are played in turn on the same map, and the second string holds what was noted since
  // the line before.
  std::vector<std::pair<std::string, std::string>> stepsAndNotes;
};

// In RepeatsAreCounted the ring before start is not heard. The next fires all three, the one after
// it uses up the second repeat of twice, and sending start again resets nothing. A disabled
// trigger spends its repeats in silence: of two, the first ring takes one and leaves one to be
// heard. In AFlurryCountsOnceAgainstABreakable the hits at 0, 0 and about 0.4 seconds cost one of
// two health points together, and the hit at about 0.6 takes the last.
const Case cases[] = {
    {"TheSmallestMapIsWon",
     Group(On("EnemiesCleared", "FinishMap, result: Win")) + Spawner(11, waiting) + Spawner(12, waiting),
     On("Timer, duration: 1", "SetGroupActive, groupIDs: [10]") + Notes("AnyEnemyGroupTriggered", "come") +
         Notes("AnyEnemyGroupCleared", "gone"),
     {{"start wait 0.9", ""}, {"wait 0.3", "come::<Monsters>"}, {"kill 11", ""}, {"kill 12 wait 1", "won"}}},
    {"RepeatsAreCounted",
     nothing,
     Notes("Bell", "once") + Notes("Bell, repeatCount: 2", "twice") + Notes("Bell" + always, "ever"),
     {{"ring 1 start", ""}, {"ring 1", "once twice ever"}, {"start ring 1", "twice ever"}, {"ring 1", "ever"}}},
    {"DisabledOnesUseUpTheirRepeats",
     Holder(20, "Timer", On("Bell, repeatCount: 2", "Note, text: heard", "disabled: true")),
     On("Bell, number: 2", "SetTriggerActive, triggerID: 20"),
     {{"start ring 1 ring 2", ""}, {"ring 1 ring 1", "heard"}}},
    {"ATimerRepeatsAndBeginsAnew",
     Holder(20, "Timer", Notes("Timer, duration: 1, repeatCount: 2", "tick"), "inactiveOnAwake: true"),
     On("Bell" + always, "SetTimerActive, timerIDs: [20]") + On("Bell, number: 2", "SetTimerActive, timerIDs: [20], isActive: false"),
     {{"start wait 2", ""}, {"ring 1 wait 1.9", "tick"}, {"ring 2 wait 2 ring 1 wait 0.9", ""}, {"wait 4", "tick tick"}}},
    {"WallsTellWhenTheyRiseAndFall",
     Holder(30, "Wall", Notes("Activated" + always, "up"), "isDynamic: true, inactiveOnAwake: true") +
         Holder(31, "Wall", Notes("Activated", "fixed") + Notes("Activated, isActive: false", "never")),
     On("Bell", "SetWallActive, wallIDs: [30]") + On("Bell, number: 2" + always, "SetWallActive, wallIDs: [30, 31], isActive: false") +
         Notes("AnyWallInactivated" + always, "open"),
     {{"start", "fixed"}, {"ring 2", ""}, {"ring 1", "up"}, {"ring 2 ring 2", "open"}}},
    {"ASwitchAnswersItsTagsOnly",
     Holder(40, "Switch", Notes("AttackedBy" + byHeroes + always, "click") + Notes("AttackedBy", "nobody")),
     "",
     {{"hit 40 start bite 40", ""}, {"hit 40 hit 40", "click click"}}},
    {"AFlurryCountsOnceAgainstABreakable",
     Holder(41, "Breakable", On("AttackedBy" + byHeroes + always, "BreakGimmick") + Notes("IsBroken", "broken"), "healthPoint: 2"),
     "",
     {{"start hit 41 hit 41 wait 0.4 hit 41", ""}, {"wait 0.2 hit 41", "broken"}}},
    {"OneBreakableBreaksAnother",
     Holder(41, "Breakable",
            On("AttackedBy" + byHeroes, "BreakGimmick") + On("IsBroken", "BreakGimmick, breakSelf: false, gimmickIDs: [42]")) +
         Holder(42, "Breakable", Notes("IsBroken", "too")),
     "",
     {{"start hit 41", "too"}}},
    {"AVolumeHearsHeroes", Holder(50, "Trigger", Notes("CharacterEnter" + byHeroes, "in")), "", {{"start enter 50 enter 50", "in"}}},
    {"TheAliveCountMustHaveFailedFirst",
     Group(Notes("EnemiesAliveCount, mode: LessEqual, count: 2", "few")) + Spawner(11) + Spawner(12),
     On("Bell", "SpawnEnemy, spawnerIDs: [11, 12]"),
     {{"start wait 0.2 ring 1 wait 0.2 kill 11", ""}, {"kill 12", "few"}}},
    {"KillsAreCounted",
     Group(Notes("EnemiesKilledCount, count: 2" + always, "kill")) + Spawner(11) + Spawner(12),
     On("Bell", "SpawnEnemy, spawnerIDs: [11]"),
     {{"start ring 1 wait 0.2 kill 11", ""}, {"leave 11 kill 12", "kill kill"}}},
    {"ASpawnerWatchesItsSecondEnemy",
     Spawner(11, "",
             List(Notes("EnemyKilled, spawnOrder: 2" + always, "second") + Notes("EnemyAttacked, spawnOrder: 2", "ouch") +
                  Notes("EnemyKilled, triggerOnExit: true", "left"))),
     On("Bell" + always, "SpawnEnemy, spawnerIDs: [11]"),
     {{"start wait 0.2 ring 1 ring 1 wait 0.2 strike 11 kill 11", ""}, {"strike 11 kill 11", "ouch second"}, {"leave 11", "left"}}},
    {"ABossIsAnnouncedAndHisEndToo",
     Group("") + Spawner(11, waiting, "", 2) + Spawner(12, waiting, "", 3),
     On("Bell", "SetGroupActive, groupIDs: [10]") + Notes("AnyBossSpawned", "boss") + Notes("AnyEnemyGroupTriggered", "group") +
         Notes("AnyEnemyGroupCleared" + always, "gone"),
     {{"start ring 1", "boss:Warden:<AndMinions>"}, {"wait 0.2 kill 12 kill 11 wait 0.2", "gone:Warden:<AndMinions>"}}},
    {"WhoHasNoPartInTheDifficultyIsNotWaitedFor",
     Group(Notes("EnemiesCleared", "clear")) + Spawner(11, waiting, "", 2) + Spawner(12, "InactiveOnDifficulty: true", "", 3),
     On("Bell", "SetGroupActive, groupIDs: [10]") + Notes("AnyEnemyGroupTriggered", "group"),
     {{"start ring 1 wait 0.2 kill 11", "group:Wolf: clear"}}},
    {"WhatNamesNothingIsSkipped",
     Group(Notes("EnemiesCleared", "clear") + Notes("IsBroken", "never")) + Spawner(11) + Spawner(12, "", "", 77),
     On("Bell", "SetGroupActive, groupIDs: [0, 11, 404]") + On("Bell", "SetTriggerActive, triggerID: 10, triggerIndex: 9") +
         On("Bell", "SetDefaultCameraman, playerID: 10") + On("Bell", "PlaySound, cueSheetName: no, cueName: no") +
         "{condition: {type: Bell}}, " + Notes("Bell", "on"),
     {{"start wait 0.2 ring 1", "on"}, {"kill 11", "clear"}}},
};

class TriggerLists : public testing::TestWithParam<Case> {};

TEST_P(TriggerLists, Run) {
  Playground map;
  map.Load(GetParam().gimmicks, "adjusters: {" + List(GetParam().mapWide) + "}");
  for (const auto& [steps, notes] : GetParam().stepsAndNotes) EXPECT_EQ(map.Play(steps), notes) << steps;
}
// The case's name becomes the test's name, so it must be unique and made of letters, digits or
// underscores.
INSTANTIATE_TEST_SUITE_P(, TriggerLists, testing::ValuesIn(cases), [](const auto& each) { return each.param.name; });

TEST(Triggers, TheCountdownThatEndsTheMapIsShownAndGoesByTheQuestsTime) {
  Playground map;
  map.Load(Holder(20, "Timer", Notes("Timer, duration: 1", "early") + On("Timer, duration: 2", "FinishMap, result: Lose")));
  std::optional<ReadOnlyProperty<float>> shown;
  // Subscribed before start, so that the request is not missed. What is kept is the property and
  // not a number, so later reads follow the countdown.
  Postman::SceneBroker().Receive<Events::Battle::ShowRequestTimerUI>().Subscribe([&](const auto& wish) { shown = wish.Time(); });
  TimeManagements::TimeScales::Quest()->SetRawValue(0.5f);
  // At half speed 3 seconds are 1.5 of the quest's: the first timer is through and the second has
  // 0.5 left. The 1.2 seconds below add 0.6 and end the map.
  EXPECT_EQ(map.Play("start wait 3"), "early");
  EXPECT_NEAR(shown.value().Value(), 0.5f, 0.04f);
  EXPECT_TRUE(MapStatus::IsPlaying());
  EXPECT_EQ(map.Play("wait 1.2"), "lost");
  EXPECT_EQ(shown->Value(), 0);
  EXPECT_FALSE(MapStatus::IsStarted());
}

TEST(Triggers, ARockTellsFromWhichSideItCame) {
  const std::string rock = "{SphereCollider: {radius: 0.5}}, Body, GimmickBehaviorRock: {applyForce: true, force: [0, 0, 9]}";
  const std::string side = "CollidedBy, tags: [Rock], mode: LessEqual, degree: 30, direction: ";
  Playground map;
  // The rock starts at z = -3.1 and is pushed along +z, so it meets the block's face at z = -0.5
  // from straight behind. That lies within the 30 degrees around Back, and the trigger for Left
  // must stay silent.
  map.Load(Gimmick(1, rock, "position: [0, 0.5, -3.1], layer: Gimmick, tag: Rock") +
           Gimmick(2,
                   "{BoxCollider: {size: [2, 2, 1]}}, GimmickBehaviorBreakable: {" +
                       List(Notes(side + "Back", "back") + Notes(side + "Left", "left")) + "}",
                   "position: [0, 1, 0], layer: Gimmick"));
  EXPECT_EQ(map.Play("start wait 2"), "back");
}

class CoopTriggers : public testing::Test {
protected:
  // The table gets the quest before RunQuest needs it, and the triggers are loaded once the quest
  // runs. What start itself notes is taken by Play and dropped.
  void Begin(Protocol::QuestType type) {
    map.tables.Give<Protocol::Quest>({{.Id = 7, .QuestType = static_cast<std::uint8_t>(type)}});
    Models::Battle::Quest quest;
    quest.QuestId = 7;
    quest.Users.resize(2);
    quest.Users[0].AccountId = 1;
    quest.Users[1].AccountId = 2;
    quest.Users[1].Name = "Aoi";
    map.RunQuest(quest);
    map.Load(nothing, "adjusters: {" +
                          List(Notes("AnySkillUsed" + always, "used") + Notes("AnySkillInterrupted" + always, "stopped") +
                               Notes("AnyUserPartyAllDead" + always, "down")) +
                          "}");
    map.Play("start");
  }
  // The events carry a pointer to a user, so it has to come from the running quest and not from
  // the local one in Begin, which is gone by then.
  static const Models::Battle::User& User(std::size_t index) { return Battle::BattleManager::QuestData()->Users[index]; }

  std::string HearAll() {
    for (const int toastType : {0, 1, 1, 2, 2}) {
      const auto skill = std::make_shared<Battle::ActiveSkill>();
      skill->SkillId = skill->ToastType = toastType;
      skill->SkillName = std::to_string(toastType);
      Events::Maps::AnySkillUsedEvent::Get(skill).PublishScene();
      Events::Maps::AnySkillInterruptedEvent::Get(skill).PublishScene();
    }
    for (const std::size_t user : {0u, 1u}) Events::Maps::AnyUserPartyAllDeadEvent::Get(&User(user)).PublishScene();
    return Playground::Notes().Take();
  }

  Playground map;
};

TEST_F(CoopTriggers, TellOfSkillsAndOfTheOthers) {
  Begin(Protocol::QuestType::Pve);
  // Each skill sends both events, but type 1 is told on use, type 2 on interruption and type 0 at
  // neither. The second use of type 1 is not told again, though it is a new object, while both
  // interruptions are. Of the two fallen parties, the first user's own is left out.
  EXPECT_EQ(HearAll(), "used:1 stopped:2 stopped:2 down:Aoi");
}

TEST_F(CoopTriggers, AreSilentInASoloQuest) {
  Begin(Protocol::QuestType::Battle);
  EXPECT_EQ(HearAll(), "");
}

TEST_F(CoopTriggers, TheMapEndsOnlyWithAWinOrOnesOwnLastLoss) {
  Begin(Protocol::QuestType::Pve);
  const auto goesOn = [](MapResult result, bool canContinue, std::size_t user) {
    Events::Maps::MapFinish::Get(result, canContinue, User(user).AccoutIDBytes(), "").PublishScene();
    return MapStatus::IsStarted();
  };
  // A loss or retreat of the other user ends nothing, nor does one's own loss that can be
  // continued, while a win ends the map even when the other reports it. The win comes last because
  // the calls before it need a running map.
  EXPECT_TRUE(goesOn(MapResult::Lose, false, 1));
  EXPECT_TRUE(goesOn(MapResult::Retire, false, 1));
  EXPECT_TRUE(goesOn(MapResult::Lose, true, 0));
  EXPECT_TRUE(Playground::Find<Gimmicks::GimmickBehavior>(99)->IsGimmickActive());
  EXPECT_FALSE(goesOn(MapResult::Win, true, 1));
  EXPECT_FALSE(Playground::Find<Gimmicks::GimmickBehavior>(99)->IsGimmickActive());
  // These are not published, as the map has ended. Lose is built with canContinue false and Retire
  // with true, and neither may go on.
  for (const MapResult own : {MapResult::Lose, MapResult::Retire})
    EXPECT_FALSE(Events::Maps::MapFinish::Get(own, own == MapResult::Retire, User(0).AccoutIDBytes(), "").CanBattleContinue());
}

TEST(Triggers, ABannerTakesWhatItsConditionHeard) {
  // The format is quoted because a bare opening brace would start a YAML map. The new text
  // contains the one it replaces, so the replacement must not be applied to its own result.
  const std::string banner = R"(ShowEffectToast, messageFormat: "{0}{1}!", replacements: [{From: <AndMinions>, To: " and <AndMinions>"}])";
  Playground map;
  map.Load(nothing, "adjusters: {" + List(On("AnyBossSpawned", banner) + On("Bell", banner)) + "}");
  map.Play("start");
  Events::Maps::AnyBossSpawnedEvent::Get("Warden", "<AndMinions>").PublishScene();
  const auto textOf = [](std::size_t index) {
    const auto& trigger = MapStatus::Archive()->Adjusters()->TriggerSettingList().Triggers()[index];
    return trigger.Task().As<Gimmicks::Triggers::ShowEffectToast>()->TextFor(*trigger.Condition());
  };
  EXPECT_EQ(textOf(0), "Warden and <AndMinions>!");
  // This bell was never rung and has no words to give, so the placeholders stay as they are.
  EXPECT_EQ(textOf(1), "{0}{1}!");
}

}  // namespace
}  // namespace Radez::QV::Maps
