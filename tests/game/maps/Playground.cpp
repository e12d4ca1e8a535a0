/*
 * Sets up a small offline game for map tests and drives it by hand. The constructor writes
 * templates, fills the tables, opens a room and makes a driver and a hero; Load then writes a
 * scene around the given gimmick text and runs frames until it stands. Play reads a line of steps,
 * Step turns each into a message, a hit or a wait, and Wait advances the frames and answers the
 * battle's spawn requests. The Note task and the map's finish write into one shared Trace, which
 * Play empties at its end.
 */
#include "tests/game/maps/Playground.h"

#include "engine/core/Scenes.h"
#include "engine/data/content/Content.h"
#include "engine/net/Rooms.h"
#include "engine/physics/Physics.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/setup/BattleSetupController.h"
#include "game/foundation/objects/Layers.h"
#include "game/foundation/objects/Tags.h"
#include "game/world/gimmicks/Enemies.h"
#include "game/world/maps/MapMessages.h"

namespace Radez::QV::Maps {
namespace {

using Gimmicks::GimmickBehaviorEnemySpawner;
using Gimmicks::Triggers::Condition;

struct Ringing {
  int number;
};
class Bell : public Condition {
  FIELDS(Bell, (int, number, 1))
  Observable<Unit> InitializeCondition(const Gimmicks::Triggers::Owner&) override {
    // Rings go to all bells through the scene broker, and each lets through those with its own
    // number.
    return Postman::SceneBroker().Receive<Ringing>().Where([this](Ringing ring) { return ring.number == number; }).AsUnit();
  }
};
class Note : public Gimmicks::Triggers::Task {
  FIELDS(Note, (std::string, text))
  void Execute(const Condition& condition) override {
    std::string entry = text;
    // Each parameter of the condition follows behind a colon: the text boss with the parameters
    // Warden and X becomes boss:Warden:X.
    for (const std::string& word : condition.CustomParams()) entry += ":" + word;
    Playground::Notes().Add(entry);
  }
};
REGISTER(Bell)
REGISTER(Note)

Engine::Path OwnContent() { return Engine::Folders::Data() / "content"; }

}  // namespace

std::string Gimmick(int id, const std::string& components, const std::string& more) {
  // Here more belongs to the object, such as its position or layer, while Spawner puts its more
  // inside the component. Left empty it leaves a trailing comma, which a YAML flow map allows.
  return Engine::Format("    - {name: G{0}, components: [{SceneIDHolder: {id: {0}}}, {1}], {2}}\n", id, components, more);
}

std::string Spawner(int id, const std::string& spawnData, const std::string& more, int enemy) {
  return Gimmick(id, "GimmickBehaviorEnemySpawner: {specData: {SpecID: " + std::to_string(enemy) +
                         ", Model: {template: Model}}, spawnData: {" + spawnData + "}, " + more + "}");
}

Playground::Playground() {
  const Engine::Path house(HOUSE_ROOT);
  Engine::Content::Open({OwnContent(), house / "content", house / "build" / "content"});
  Engine::WriteFile(OwnContent() / "templates/Model.yaml", "{name: Model, components: [MeshRenderer]}");
  Engine::WriteFile(OwnContent() / "templates/Box.yaml",
                    "{name: Box, scale: 2, components: [TreasureConnector, MeshRenderer, {BoxCollider: {size: [1, 2, 1]}}]}");
  Engine::WriteFile(OwnContent() / "templates/Tuning.yaml",
                    "{name: Tuning, components: [{BattleAdjusters: {ActionSettings: {}, FeverSettings: {}}}]}");
  Engine::Instantiate(Engine::BuiltIn::Load<SceneObject>("Tuning"));
  tables.Give<Protocol::Enemy>({{.Id = 1, .Name = "Slime", .EnemyRank = 2, .EnemySizeX = 1.5f},
                                {.Id = 2, .Name = "Wolf", .EnemyRank = 3},
                                {.Id = 3, .Name = "Warden", .EnemyRank = 4}});
  Engine::RoomService::Get().SetOffline(true);
  Engine::RoomService::Get().CreateRoom("playground");
  battle = NewDriver(2);
  hero = NewActor(true);
  // Every result other than Win is noted as lost, a retreat too.
  Postman::SceneBroker().Receive<Events::Maps::MapFinish>().Subscribe(
      [](const Events::Maps::MapFinish& finish) { Notes().Add(finish.Result() == MapResult::Win ? "won" : "lost"); });
}

// Never started: it keeps the queue and the line to the room, and loads nothing.
Ref<Battle::BattleManager> Playground::NewDriver(int viewId) {
  const std::string name = Engine::Format("Driver{0}", viewId);
  Engine::WriteFile(OwnContent() / "templates" / (name + ".yaml"),
                    Engine::Format("{name: Driver, components: [{NetworkView: {id: {0}}}, {BattleSynchronizer: {isEnabled: false}},"
                                   " {BattleManager: {isEnabled: false, synchronizer: Driver}}]}",
                                   viewId));
  return Engine::Instantiate(Engine::BuiltIn::Load<Battle::BattleManager>(name));
}

// The quest outlasts the driver that began it.
void Playground::RunQuest(const Models::Battle::Quest& quest) {
  battle->StartBattle(std::make_shared<Battle::BattleSetupController>(std::make_shared<const Models::Battle::Quest>(quest)));
  // The old driver is destroyed and a frame passes before the new one is made under another view
  // id. References to battle or hero taken earlier still mean the former ones.
  Engine::Destroy(battle->Host());
  Engine::FrameLoop::Step();
  battle = NewDriver(3);
  hero = NewActor(true);
}

void Playground::Load(const std::string& gimmicks, const std::string& archive) {
  // The floor is 1 thick and centred at -0.5, so its top is at height 0, and it reaches 20 from
  // the middle to each side. The gimmick lines are pasted below children and must bring their own
  // indentation, as those from Gimmick do.
  Engine::WriteFile(OwnContent() / "scenes/Map.yaml",
                    "- {name: Floor, layer: Map/Ground, position: [0, -0.5, 0], components: [{BoxCollider: {size: [40, 1, 40]}}]}\n"
                    "- {name: Status, components: [{MapStatus: {treasureTemplate: {template: Box}, woodBoxTemplate: {template: Box},"
                    " gimmickArchive: {" +
                        archive +
                        "}}}]}\n"
                        "- name: Gimmicks\n  components: [GimmickBuilder]\n  children:\n" +
                        gimmicks);
  Engine::Scenes::Load("Map");
  while (Engine::Scenes::IsBusy()) Engine::FrameLoop::Step();
  Engine::FrameLoop::Steps(2);
  // A failed assertion leaves Load but not its caller, which goes on.
  ASSERT_TRUE(Gimmicks::GimmickBuilder::Current());
}

Trace& Playground::Notes() { return Engine::Single<Trace>(); }

Ref<Actor> Playground::NewActor(bool isHero) {
  const Ref<SceneObject> object = Engine::RoomService::Get().Create("Actor", vec3(100, 0, 0));
  // Without a set-up its parts have nothing to work on.
  for (const auto& part : object->GetComponents<Engine::Component>())
    if (!part.As<Engine::Collider>() && !part.As<Engine::Transform>()) part->SetEnabled(false);
  object->SetLayer(isHero ? Layers::Ally : Layers::Enemy);
  object->SetTag(std::string(isHero ? Tags::ActorAlly : Tags::ActorEnemyMinion));
  return object->GetComponent<Actor>();
}

void Playground::Strike(const Ref<SceneObject>& object, const Ref<Actor>& attacker) {
  ActorControllers::Hit().Set(std::make_shared<const Battle::HitData>(), attacker, nullptr, attacker->Transform()).PublishObject(object);
}

// In frames of a thirty-second of a second, which add up exactly.
void Playground::Wait(double seconds) {
  // A part of a frame counts as a whole one: 0.9 seconds are 28.8 frames, so 29 are run, or
  // 0.90625 seconds.
  for (int frame = 0; frame < seconds * 32; ++frame) {
    Engine::FrameLoop::Steps(1, Seconds(1.0 / 32));
    if (!areEnemiesHeldUp) BringEnemies();
  }
}

void Playground::BringEnemies() {
  // The queue is emptied before the loop, so a request made while an enemy is announced waits for
  // the next round instead of changing the list being walked.
  for (const Battle::EnemySpawnParams& wish : std::exchange(battle->EnemySpawnQueue(), {})) {
    spawned.push_back(wish);
    Find<GimmickBehaviorEnemySpawner>(wish.SpawnerId)->OnEnemySpawned(NewActor(false));
  }
}

std::string Playground::Play(const std::string& steps) {
  std::istringstream words(steps);
  for (std::string verb; words >> verb;) {
    double number = 0;
    // Each verb but start needs a number. If none can be read, the verb runs with 0 and the failed
    // stream ends the loop.
    if (verb != "start") words >> number;
    Step(verb, number);
  }
  return Notes().Take();
}

void Playground::Step(const std::string& verb, double number) {
  const int id = static_cast<int>(number);
  if (verb == "start") return Events::Maps::MapStart::Get().PublishScene();
  if (verb == "wait") return Wait(number);
  if (verb == "ring") return Postman::SceneBroker().Publish(Ringing{id});

  const Ref<SceneObject> object = Find<Gimmicks::GimmickBehavior>(id)->Host();
  if (verb == "hit") return Strike(object, hero);
  if (verb == "bite") return Strike(object, NewActor(false));
  if (verb == "enter") return Engine::Physics::DeliverTriggerEnter(object, *hero->GetComponent<Engine::Collider>());

  // at throws when the spawner has no living enemy, so these steps need a wait between the spawn
  // and themselves.
  const Ref<Actor> enemy = Find<GimmickBehaviorEnemySpawner>(id)->AliveEnemies().at(0);
  if (verb == "kill") return Events::Battle::Knockout::Get(enemy).PublishScene();
  if (verb == "leave") return Events::Battle::Exit::Get(enemy, false).PublishScene();
  if (verb == "strike") return Strike(enemy->Host(), hero);
  FAIL() << "no step " << verb;
}

}  // namespace Radez::QV::Maps
