/*
 * Builds small maps from lines of text, plays them with short strings of steps and checks how
 * spawners, chests, walls, rocks, belts and starting places behave. Load sets up the map, Play
 * runs steps such as "start", "wait" or "kill" and returns what was noted meanwhile, and Find
 * fetches a gimmick by its id. The enemies that spawners ask for gather in one shared list, which
 * the tests read by number or by size. Where a quest matters, RunQuestWith puts its tables in
 * place and makes it the running one. The counting of spawns and the drawn polygons are tested by
 * themselves, without a map.
 */
#include "engine/navigation/NavObstacle.h"
#include "engine/net/Rooms.h"
#include "engine/render/Renderer.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/runtime/BattleDrops.h"
#include "game/battle/runtime/Environment.h"
#include "game/foundation/objects/Layers.h"
#include "game/world/gimmicks/Enemies.h"
#include "game/world/gimmicks/Rock.h"
#include "game/world/gimmicks/Targets.h"
#include "game/world/gimmicks/Walls.h"
#include "game/world/maps/MapCheck.h"
#include "game/world/maps/MapGeometry.h"
#include "game/world/maps/MapMessages.h"
#include "tests/game/maps/Playground.h"

namespace Radez::QV::Maps::Gimmicks {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class OnAMap : public testing::Test, public Playground {
protected:
  std::vector<int> Numbers() const {
    // Keeps the order in which the enemies were asked for, so a test can see gaps, repeats and
    // wrong order at once.
    std::vector<int> numbers;
    for (const auto& wish : spawned) numbers.push_back(wish.InternalId);
    return numbers;
  }
  void RunQuestWith(std::vector<Protocol::QuestEnemy> enemies) {
    // The tables must be filled before the quest runs. Enemies handed in need QuestId 7 to belong
    // to it, and its MinionLevel of 9 is the base for the levels of common enemies.
    tables.Give<Protocol::Quest>({{.Id = 7, .QuestType = static_cast<std::uint8_t>(Protocol::QuestType::Battle), .MinionLevel = 9}});
    tables.Give(enemies);
    Models::Battle::Quest quest = Models::Battle::Quest::Dummy(0);
    quest.QuestId = 7;
    RunQuest(quest);
  }
  static vec3 PlaceOf(int id) { return Find<GimmickBehavior>(id)->Position(); }
};

// --- Spawners and groups ---

TEST_F(OnAMap, ASpawnerKeepsItsLimits) {
  Load(Spawner(11, "Interval: 1, ConcurrentCount: 2, TotalCount: 3"));
  const auto spawner = Find<GimmickBehaviorEnemySpawner>(11);
  Play("start wait 6");
  // Six seconds would be enough for three enemies, but the third has to wait until one of the two
  // places is free.
  EXPECT_EQ(spawner->AliveEnemyCount(), 2);
  Events::Maps::MapPause::Get().PublishScene();
  Play("kill 11 kill 11 wait 3");
  // While the map is paused, free places are not filled. One of the three enemies is still to
  // come, so the spawner is not finished although nobody is alive.
  EXPECT_EQ(spawner->TotalSpawnedCount(), 2);
  EXPECT_FALSE(spawner->IsAllKilled());

  // However long the queue takes, nobody is asked for twice.
  Events::Maps::MapResume::Get().PublishScene();
  // Requests are made but no enemy arrives for four seconds, which is several intervals. The third
  // enemy must be asked for once in that time, not at each interval.
  areEnemiesHeldUp = true;
  Play("wait 4");
  areEnemiesHeldUp = false;
  Play("wait 4 kill 11");
  EXPECT_THAT(Numbers(), ElementsAre(1, 2, 3));
  EXPECT_TRUE(spawner->IsAllKilled());
}

TEST_F(OnAMap, EnemiesOnTheirWayHaveNumbersOfTheirOwn) {
  Load(Spawner(11));
  const auto spawner = Find<GimmickBehaviorEnemySpawner>(11);
  Play("start");
  // One enemy comes from the start and two from these calls, made before any time has passed.
  // Their numbers must differ even though none of them has arrived.
  spawner->SpawnEnemy();
  spawner->SpawnEnemy();
  Play("wait 0.2");
  // Switching on a spawner that is already active asks for nobody. Switching it off and on again,
  // further down, brings number 4.
  spawner->SetGimmickActive(true);
  Play("wait 0.2");
  EXPECT_THAT(Numbers(), ElementsAre(1, 2, 3));
  spawner->SetGimmickActive(false);
  spawner->SetGimmickActive(true);
  Play("wait 0.2");
  EXPECT_THAT(Numbers(), ElementsAre(1, 2, 3, 4));
}

TEST_F(OnAMap, OnlyTheMasterAsksForEnemiesAndAllCountThem) {
  Load(Spawner(11));
  const Ref<Actor> enemy = NewActor(false);
  // Without the connection this player is not the master, so his own spawner stays silent after
  // the start.
  Engine::RoomService::Get().Disconnect();
  Play("start wait 0.2");
  EXPECT_TRUE(spawned.empty());
  const auto spawner = Find<GimmickBehaviorEnemySpawner>(11);
  // Reports an enemy the spawner never asked for, as happens when another player is the master. It
  // must still be counted, and its leaving must finish the spawner.
  spawner->OnEnemySpawned(enemy);
  EXPECT_EQ(spawner->AliveAndAboutToSpawnCount(), 1);
  Play("leave 11");
  EXPECT_TRUE(spawner->IsAllKilled());
}

TEST(SpawnCountTest, WhoeverBecomesMasterGoesOnWhereTheLastOneEnded) {
  SpawnCount guest;
  // Three are due and numbers 1 and 2 have come, so one is missing. Whoever takes over asks for
  // number 3 and then owes nothing more.
  for (int wish = 0; wish < 3; ++wish) guest.AddDue();
  for (const int number : {1, 2}) guest.OnComing(number);
  ASSERT_TRUE(guest.IsAnyDue()) << "one was still in the master's queue";
  EXPECT_EQ(guest.AskForNext(), 3);
  EXPECT_FALSE(guest.IsAnyDue());

  SpawnCount late;
  // An enemy arrives before this player's own schedule calls for it. When the schedule catches up,
  // that enemy settles the debt, and no second one is asked for.
  late.OnComing(1);
  EXPECT_TRUE(late.IsMasterAhead());
  late.AddDue();
  EXPECT_FALSE(late.IsMasterAhead() || late.IsAnyDue()) << "he has come already";

  SpawnCount endless;
  // Ticks counted with false leave nothing due, however many there are. Otherwise a new master
  // would ask for nine enemies at once. The one tick with true makes one due, and it follows
  // number 1 as number 2.
  for (int tick = 0; tick < 9; ++tick) endless.AddTick(false);
  endless.OnComing(1);
  EXPECT_FALSE(endless.IsAnyDue()) << "the ticks are the master's";
  endless.AddTick(true);
  EXPECT_EQ(endless.AskForNext(), 2);

  SpawnCount fooled;
  // The number after the largest int32 would overflow. The arrival counts as one enemy whatever
  // its number says, so the next is 2.
  fooled.OnComing(std::numeric_limits<std::int32_t>::max());
  fooled.AddTick(true);
  EXPECT_EQ(fooled.AskForNext(), 2) << "a false number of the last master's";
}

TEST_F(OnAMap, AGroupLetsItsSpawnersWaitTheirTime) {
  Load(Gimmick(10, "GimmickBehaviorEnemyGroup: {spawnerIDs: [11, 12], SpawnersActiveIntervals: [1]}") +
       Spawner(11, "InactiveOnAwake: true") + Spawner(12, "InactiveOnAwake: true"));
  const auto group = Find<GimmickBehaviorEnemyGroup>(10);
  Play("start");
  group->SetSpawnersActive(true, true);
  // The single interval belongs to spawner 11, the first in the list; 12 has none and comes at
  // once. After 0.9 seconds 12 can be killed while 11 is still waiting.
  Play("wait 0.9 kill 12");
  EXPECT_EQ(group->AliveEnemyCount(), 0);
  // With nobody alive the group is still not beaten, because a spawner that waits its turn counts
  // as unfinished.
  EXPECT_FALSE(group->IsAllKilled());
  Play("wait 0.3 kill 11");
  EXPECT_TRUE(group->IsAllKilled());
}

TEST_F(OnAMap, DifficultyAndQuestDecideWhoComes) {
  Load(Gimmick(11,
               "GimmickBehaviorEnemySpawner: {hasDrop: true, spawnData: {Interval: 2, TotalCount: 2}, specData: {"
               "Default: {SpecID: 1, EnemyLevelOffset: 2, Model: {template: Model}},"
               "Variants: [{Difficulty: 0, Value: {SpecID: 2}}, {Difficulty: 2, Value: {SpecID: 1, Rank: Boss}}]}}"),
       "normalLevel: 5, bossLevel: {Default: 8, Variants: [{Difficulty: 2, Value: 30}, {Difficulty: 2, Value: 40}]}");
  const auto spawner = Find<GimmickBehaviorEnemySpawner>(11);
  // The normal level 5 plus the offset 2 of the default spec.
  EXPECT_EQ(spawner->EnemyLevel(), 7);
  EXPECT_EQ(spawner->GetAgentTypeIndex(), 1);
  EXPECT_EQ(spawner->Sources().size(), 2u);
  {
    const DifficultyScope hard(2);
    // The variant for difficulty 2 makes it a boss and has no offset of its own. Of the two boss
    // levels given for that difficulty the first one counts, so the level is 30 and not 40.
    EXPECT_EQ(spawner->EnemyLevel(), 30);
    EXPECT_TRUE(spawner->IsInactiveOnDifficulty()) << "the variant has no model";
    const DifficultyScope other(3);
    // No variant fits difficulty 3, so the default spec applies again: 5 + 2. The inner scope
    // overrides the outer one until both end at the brace.
    EXPECT_EQ(spawner->EnemyLevel(), 7);
  }
  RunQuestWith({{.Id = 1, .QuestId = 7, .EnemyId = 2}});
  // The running quest's level replaces the map's: 9 + 2 is 11. The quest lists enemy 2, but the
  // default spec is enemy 1, so nobody may come.
  EXPECT_EQ(spawner->EnemyLevel(), 11);
  Play("start wait 0.2");
  EXPECT_TRUE(spawned.empty()) << "the quest does not list it";
}

// --- What is struck ---

TEST_F(OnAMap, OneBlowOfOnesOwnHeroOpensABoxOnce) {
  RunQuestWith({});
  // The list at the end of the map decides what a chest gives: 62 comes first, 60 second and again
  // third, and 61 is missing.
  Load(Gimmick(60, "BoxCollider, GimmickBehaviorTreasure") + Gimmick(61, "BoxCollider, GimmickBehaviorTreasure") +
           Gimmick(62, "BoxCollider, NavObstacle, GimmickBehaviorTreasure: {disappearWhenOpened: true}"),
       "treasureSourceCollections: [{GimmickId: 62}, {GimmickId: 60}, {GimmickId: 60}]");
  const auto chest = Find<GimmickBehaviorTreasure>(60), box = Find<GimmickBehaviorTreasure>(62);
  int answers = 0;
  hero->Receive<Events::ActorControllers::ValidHit>().Subscribe([&] { ++answers; });
  // Neither a blow before the start nor an enemy's bite after it may open the chest.
  Play("hit 60 start bite 60 wait 0.1");
  EXPECT_FALSE(chest->IsOpened());
  EXPECT_EQ(chest->ColliderSize(), vec3(2, 4, 2));
  EXPECT_EQ(Targeting::Target::Instances().size(), 3u);

  // Switching the object off and on must leave it a target that can still be struck.
  chest->Host()->SetActive(false);
  chest->Host()->SetActive(true);
  Play("hit 60 hit 60 wait 0.1");
  // Two blows fall on the chest but one is answered, since the first has opened it.
  EXPECT_EQ(answers, 1);
  chest->OpenTreasure();  // another player's blow came at the same time
  Play("hit 61 hit 62 wait 0.1");
  // The ids are places in the map's list, counted from 1, in the order of opening: 60 gives 2, the
  // first of its two entries, and 62 gives 1. Chest 61 has no entry and adds nothing, and the
  // repeated opening of 60 adds no second 2.
  EXPECT_THAT(Battle::Environment::Instance().Drops().Result().TreasureSourceIDs, ElementsAre(2, 1));
  EXPECT_TRUE(Targeting::Target::Instances().empty());
  // An opened chest still stands in the way. The box that disappears must also free the path, so
  // its collider, its obstacle for path finding and its visible part all go.
  EXPECT_TRUE(chest->GetComponent<Engine::Collider>()->Enabled());
  EXPECT_FALSE(box->GetComponent<Engine::Collider>()->Enabled());
  EXPECT_FALSE(box->GetComponent<Engine::NavObstacle>()->Enabled());
  EXPECT_FALSE(box->Host()->FindBelow("Box")->ActiveSelf());
}

TEST_F(OnAMap, ABreakableTakesItsLooksAndItsBarAlong) {
  // The art is a separate object beside the gate and names it by id. A throttle time of 0 lets
  // blows count however close together they fall.
  Load(Gimmick(41, "GimmickBehaviorBreakable: {healthPoint: 2, throttleTime: 0, statusBarText: Gate}") +
       "- {name: Art, components: [MeshRenderer, {BreakableConnector: {gimmickID: 41}}]}\n");
  const auto gate = Find<GimmickBehaviorBreakable>(41);
  // The subscription has to stand before the start, because that is when the gate asks for its
  // bar.
  Postman::SceneBroker().Receive<Events::Battle::CreateRequestOtherStatusUI>().Subscribe([](const auto& bar) {
    Notes().Add(bar.Description());
    Notes().Follow(bar.GaugeValue().Select([](float rate) { return static_cast<int>(rate * 100); }));
    Notes().Follow(bar.RemoveObservable());
  });
  EXPECT_EQ(Play("start"), "Gate 100");
  // The art has been moved below the gate, so it is found there and hides along with it.
  const Ref<SceneObject> art = gate->Host()->FindBelow("Art");
  EXPECT_EQ(gate->Target()->InScreenRenderer()->Host(), art.Get());
  // Each blow takes one of the two health points, so the bar goes from 100 to 50 and then to 0,
  // where its removal is noted as well.
  for (const char* expected : {"50", "0 . |"}) {
    Events::Maps::MapGimmickDamaged::Get(std::nullopt).PublishObject(gate->Host());
    EXPECT_EQ(Play("wait 0.1"), expected);
  }
  EXPECT_FALSE(gate->IsAlive());
  EXPECT_FALSE(art->ActiveSelf());
}

// --- Walls, rocks and starts ---

TEST_F(OnAMap, WallsAndFencesStandAlongTheirLines) {
  Load(
      Gimmick(30,
              "GimmickBehaviorWall: {isDynamic: true, templateObject: {template: Model}, localPoints: [[0, 0, 0], [4, 9, 0], [4, 0, 2]]}") +
      "    - {name: Fences, components: [{GimmickBehaviorFenceman: {fencePoints: [[-5, 0, 5], [5, 0, 5], [9, 9, 9]],"
      " borderPoints: [[-8, -5], [-8, 5]]}}], children: [{name: ColliderRoot, children: [name: a, name: b, name: c, name: d]}]}\n");
  // Looks from a point 50 above the middle, so a fence must reach far above its line to block the
  // view.
  const auto blocks = [](vec3 to, Layers::Id layer) { return Engine::Physics::IsBlocked({0, 50, 0}, to, Layers::Mask(layer)); };
  // This line crosses z = 5 at x = 3.3, within the fence from -5 to 5. The next one crosses at x =
  // 7.5, past the corner, and also misses the slanting piece towards (9, 9).
  EXPECT_TRUE(blocks({4, 50, 6}, Layers::MapFence));
  EXPECT_FALSE(blocks({9, 50, 6}, Layers::MapFence));
  EXPECT_TRUE(blocks({-9, 50, 0}, Layers::MapBorder));
  EXPECT_EQ(Engine::FindAtPath("Gimmicks/Fences/ColliderRoot")->Transform()->ChildCount(), 2)
      << "what stood there from before and is too much goes";

  const auto wall = Find<GimmickBehaviorWall>(30);
  const Ref<Engine::Transform> pieces = Engine::FindAtPath("Gimmicks/TemplateRoot")->Transform();
  wall->InstantiateTemplates();
  ASSERT_EQ(pieces->ChildCount(), 2);
  // The second piece runs from z = 0 to z = 2 at x = 4, so its end, half a unit along its own x
  // axis, lies at z = 2. The height 9 of the middle point does not show in it.
  EXPECT_TRUE(Engine::Same(pieces->Child(1)->PointToWorld({0.5f, 1, 0}), {4, 2, 2}));
  wall->DestroyTemplates();
  wall->InstantiateTemplates();
  Wait(0.6);
  // Pieces that were taken down linger for a while: after 0.6 seconds the two old ones still stand
  // beside the two new, and by 0.8 seconds they are gone.
  EXPECT_EQ(pieces->ChildCount(), 4);
  Wait(0.2);
  EXPECT_EQ(pieces->ChildCount(), 2);
}

TEST_F(OnAMap, RocksFallSlideAndRideOnConveyors) {
  const std::string rock = "{SphereCollider: {radius: 0.5}}, Body, GimmickBehaviorRock";
  const std::string belt = "{BoxCollider: {isTrigger: true, size: [2, 1, 30]}}, GimmickBehaviorBeltConveyor: {movingSpeed: 2}";
  // Rock 1 falls, rock 2 is pushed, and rock 3 lies on two belts in the same place.
  Load(Gimmick(1, rock, "position: [-5, 3, 0], layer: Gimmick") +
       Gimmick(2, rock + ": {applyForce: true, force: [0, 0, 5]}", "position: [0, 0.5, 0], layer: Gimmick") +
       Gimmick(3, rock, "position: [5, 0.5, 0], layer: Gimmick") + Gimmick(4, belt, "position: [5, 0.5, 0]") +
       Gimmick(5, belt, "position: [5, 0.5, 0]") +
       "- {name: Cliff, layer: Map/Cliff, position: [5, 0, 11], components: [{BoxCollider: {size: [4, 4, 1]}}]}\n");
  Wait(2);
  EXPECT_NEAR(PlaceOf(1).y, 0.5f, 0.02f);
  EXPECT_NEAR(PlaceOf(2).z, 1.25f, 0.15f);
  // The speeds of overlapping belts add up: (2 + 2) metres a second for 2 seconds make 8 metres.
  EXPECT_NEAR(PlaceOf(3).z, 8, 0.3f);
  Wait(2);
  // The cliff is 1 thick around z = 11, so its face is at 10.5, and a rock of radius 0.5 stops
  // with its centre at 10. Unhindered it would have reached 16.
  EXPECT_NEAR(PlaceOf(3).z, 10, 0.02f);
}

TEST_F(OnAMap, ABeltsPatternRunsAsFastAsItsLoad) {
  const std::string belt =
      "{MeshRenderer: {shape: Plane, sharedMaterials: [{isLit: false}]}}, GimmickBehaviorBeltConveyor: {movingSpeed: 0.5}";
  Load(Gimmick(1, belt, "scale: [3, 1, 6]") + Gimmick(2, belt, "scale: [4, 1, 14]"));
  for (const auto& [id, length] : {std::pair(1, 6.0f), {2, 14.0f}}) {
    // Reads the texture area from what the belt really draws: y holds the repeats along the belt
    // and w the shift.
    const auto pattern = [id = id] {
      Engine::Picture picture;
      GimmickBuilder::Find<GimmickBehavior>(id)->CachedRenderer()->Write(picture);
      return picture.items.at(0).textureArea;
    };
    const Engine::vec4 before = pattern();
    EXPECT_EQ(before.z, id == 1 ? 0 : 0.5f) << "half a tile aside on an even width";
    Wait(1);
    // The shift divided by the repeats is a share of the belt, and times its length it gives
    // metres, here 0.5 after one second. Taking the fraction keeps the result right when the shift
    // has wrapped around.
    EXPECT_NEAR(glm::fract(before.w - pattern().w) / before.y * length, 0.5f, 0.03f) << id;
  }
}

TEST_F(OnAMap, HeroesBeginAtTheirStartsButNeverInTheAir) {
  Load(Gimmick(1, "GimmickBehaviorPlayer", "position: [1, 0, 0]") +
       Gimmick(2, "GimmickBehaviorMultiplayer: {memberCode: 1}", "position: [2, 0, 0]") +
       Gimmick(3, "GimmickBehaviorMultiplayer: {memberCode: 2}", "position: [90, 0, 0]"));
  // Playing alone, member 1 takes the common start at x = 1, and in company his own at 2. Member
  // 2's start at 90 has no ground below it and member 3 has none, so both fall back to 1.
  for (const auto& [isSolo, member, x] : {std::tuple{true, 1, 1.0f}, {false, 1, 2.0f}, {false, 2, 1.0f}, {false, 3, 1.0f}}) {
    Events::Battle::StartAllyPositionSetter::Get(hero, isSolo, 0, member).PublishScene();
    EXPECT_EQ(hero->Transform()->Position(), vec3(x, 0, 0)) << member;
    // The check point moves along, so a hero who falls early returns to his own start.
    EXPECT_EQ(hero->CheckPoint(), vec3(x, 0, 0));
  }
}

// --- Mistakes ---

TEST_F(OnAMap, TheCheckNamesEachMistake) {
  RunQuestWith({{.Id = 1, .QuestId = 7, .EnemyId = 1, .EnemyRank = 2, .Level = 9}});
  // Eight mistakes in one map, reported in a fixed order: a start in the air, a missing id, a
  // doubled id, an unknown enemy, an unlisted one, a spring without a target, a trigger with
  // nothing to watch and a wall id that belongs to a spawner.
  Load(Gimmick(1, "GimmickBehaviorPlayer", "position: [0, 5, 0]") + Gimmick(0, "GimmickBehaviorTarget") + Spawner(11) + Spawner(11) +
           Spawner(12, "", "", 77) + Spawner(13, "", "", 2) + Gimmick(14, "GimmickBehaviorSpring: {target: none}"),
       "adjusters: {triggerSettings: [{condition: {type: EnemiesCleared}, task: {type: SetWallActive, wallIDs: [11]}}]}");
  EXPECT_THAT(MapCheck::Run(GimmickArchive::RunningQuest()),
              ElementsAre("Map: Gimmicks/G1: the start is off the ground", HasSubstr("G0: it has no id"), HasSubstr("11 is taken"),
                          HasSubstr("no enemy 77"), HasSubstr("does not list the enemy 2"), HasSubstr("no target"),
                          HasSubstr("nothing to watch"), HasSubstr("11 is no GimmickBehaviorWall")));
  Play("start wait 0.2");
  // The mistakes do not stop the map from running, but of its four spawners just one asks for an
  // enemy.
  EXPECT_EQ(spawned.size(), 1u);
}

// --- Drawn floors ---

TEST(MapPolygons, KnowTheirFloorsFromTheirHoles) {
  // The direction of the points tells floor from hole: bent runs anticlockwise with an area of +3,
  // hole clockwise with -4. Bent is an arrowhead whose corners average to (1, 2.25), which lies
  // outside it in the notch, so a plain average would not do as the inner point.
  const MapContour bent({{0, 0}, {1, 3}, {2, 0}, {1, 6}}), hole({{0, 0}, {0, 2}, {2, 2}, {2, 0}}), line({{0, 0}, {1, 1}});
  EXPECT_TRUE(bent.IsPointInPolygon(bent.CachedPointInPolygon()));
  MapPolygon floors(3, {bent, hole, line, bent, hole});
  EXPECT_THAT(floors.OuterIndexList(), ElementsAre(0, 3));
  // The argument counts floors, not contours. The first floor owns the hole and the line behind
  // it, the second the last hole, and a third does not exist, which gives 0.
  EXPECT_THAT((std::array{floors.GetHoleCount(0), floors.GetHoleCount(1), floors.GetHoleCount(2)}), ElementsAre(2, 1, 0));
  floors.RemoveOuterContour(0);
  floors.RemoveInnerContours();
  floors.MoveAllContours({1, 0});
  EXPECT_EQ(floors.ToString(), "(False, (1,0), (2,3), (3,0), (2,6))");
  // The stored bounds must move with the points, from x = 0 to x = 1.
  EXPECT_EQ(floors.Contours()[0].CachedRect().min, vec2(1, 0));
}

}  // namespace
}  // namespace Radez::QV::Maps::Gimmicks
