/*
 * Checks which colliders are told of touches, in which order and in which frame. Feelers and vases
 * write what they hear into one shared journal, and a test moves, switches or destroys objects,
 * runs a frame and compares what was written. In that text + is an enter, = a stay, - an exit and
 * * a collision, with the receiver's name first. A frame's reports depend on the touches of the
 * frame before, so the steps within a test cannot be reordered.
 */
#include <gtest/gtest.h>

#include "engine/physics/Body.h"
#include "engine/reactive/Scheduler.h"
#include "tests/engine/physics/Bodies.h"
#include "tests/support/Trace.h"

namespace Engine {
namespace {

Trace journal;

// Writes down what touches its object, and does to its own collider what a hit does.
class Feeler : public Component {
  FIELDS(Feeler, (bool, goesToItsPool))

public:
  void OnTriggerEnter(Collider& other) override {
    journal.Add(Name() + "+" + other.Name());
    // Switches the object off in the middle of a delivery, while other touches of the same step
    // may still be waiting.
    if (goesToItsPool) Host()->SetActive(false);
  }
  void OnTriggerStay(Collider& other) override { journal.Add(Name() + "=" + other.Name()); }
  void OnTriggerExit(Collider& other) override { journal.Add(Name() + "-" + other.Name()); }
  bool& GoesToItsPool() { return goesToItsPool; }
};
REGISTER(Feeler)

Ref<BoxCollider> StandFeeler(const std::string& name, float x, bool isTrigger, bool isMovable) {
  const Ref<BoxCollider> box = StandBox(name, {x, 0, 0}, {1, 1, 1});
  box->SetTrigger(isTrigger);
  box->AddComponent<Feeler>();
  if (isMovable) box->AddComponent<Body>();
  return box;
}

// Taking the text also empties the journal, so each call returns what was written since the last
// one.
std::string Step() {
  FrameLoop::Step();
  return journal.Take();
}

class Touches : public testing::Test {
  // The journal is shared by all tests here, so what an earlier one left behind has to go first.
  void SetUp() override { journal.Take(); }
};

TEST_F(Touches, AreToldBothSidesFromEnterToExit) {
  const auto zone = StandFeeler("zone", 0, true, false), actor = StandFeeler("actor", 5, false, true);
  Trace streams;
  const auto follow = [&](const char* what, const Observable<Ref<Collider>>& stream) {
    stream.Subscribe([&streams, what](const Ref<Collider>& other) { streams.Add(what + other->Name()); }).AddTo(zone);
  };
  follow("+", zone->WhenTriggerEnter());
  follow("=", zone->WhenTriggerStay());
  follow("-", zone->WhenTriggerExit());
  EXPECT_EQ(Step(), "");
  // Boxes 1 wide at 0 and 1 share the face at 0.5, which is no overlap. At 0.9 they overlap by
  // 0.1.
  actor->Transform()->SetPosition({1, 0, 0});
  EXPECT_EQ(Step(), "") << "side by side they only touch";
  actor->Transform()->SetPosition({0.9f, 0, 0});
  EXPECT_EQ(Step(), "zone+actor actor+zone");
  Clock::SetScale(0);
  EXPECT_EQ(Step(), "") << "game time stands";
  Clock::SetScale(1);
  // This frame's stay is thrown out of the journal below, but it is the first =actor in the
  // streams.
  FrameLoop::Step();
  zone->GetComponent<Feeler>()->SetEnabled(false);
  journal.Take();
  EXPECT_EQ(Step(), "zone=actor actor=zone") << "a disabled component still hears";
  // A change of layer that parts two overlapping colliders is told as an exit, just like moving
  // away.
  zone->Host()->SetLayer(30);
  EXPECT_EQ(Step(), "zone-actor actor-zone") << "layer 30 meets nothing";
  zone->Host()->SetLayer(3);
  actor->Host()->SetLayer(4);
  // The pair is ignored as (4, 3) and allowed again as (3, 4), so the order of the two layers must
  // not matter.
  Physics::IgnoreLayers(4, 3);
  EXPECT_EQ(Step(), "");
  Physics::IgnoreLayers(3, 4, false);
  EXPECT_EQ(Step(), "zone+actor actor+zone");
  actor->Transform()->SetPosition({5, 0, 0});
  EXPECT_EQ(Step(), "zone-actor actor-zone");
  // Frames in which game time stood added no stay here either.
  EXPECT_EQ(streams.Take(), "+actor =actor =actor -actor +actor -actor");
}

TEST_F(Touches, NeedATriggerAndABody) {
  struct Case {
    bool isTrigger, isMovable, isOtherTrigger, isOtherMovable, isTold;
  };
  // One trigger and one body are enough, and they may sit on different sides. Two triggers without
  // a body are not told, nor are two bodies without a trigger.
  for (const auto& [isTrigger, isMovable, isOtherTrigger, isOtherMovable, isTold] : {Case{true, true, true, true, true},
                                                                                     {true, false, true, false, false},
                                                                                     {true, false, false, true, true},
                                                                                     {false, true, false, true, false}}) {
    const auto a = StandFeeler("a", 0, isTrigger, isMovable), b = StandFeeler("b", 0.5f, isOtherTrigger, isOtherMovable);
    EXPECT_EQ(Step(), isTold ? "a+b b+a" : "");
    Destroy(a->Host());
    Destroy(b->Host());
    EXPECT_EQ(Step(), "") << "who is destroyed says no farewell";
  }
  const auto body = StandFeeler("body", 0, false, true), hand = StandFeeler("hand", 0.5f, true, false);
  // The hand has no body of its own, so as a child it belongs to the one above it, and the overlap
  // is within a single body.
  hand->Transform()->SetParent(body->Transform());
  EXPECT_EQ(Step(), "") << "parts of one body";
}

TEST_F(Touches, BeginAnewWhenSwitchedOnAgain) {
  StandFeeler("target", 0, false, true);
  const auto hit = StandFeeler("hit", 0.5f, true, true);
  EXPECT_EQ(Step(), "target+hit hit+target");
  hit->Host()->SetActive(false);
  hit->Host()->SetActive(true);
  EXPECT_EQ(Step(), "target+hit hit+target") << "off and on between two steps";
  // Switching off the collider itself, unlike its Feeler, ends the touch, and no exit is told to
  // either side.
  hit->SetEnabled(false);
  EXPECT_EQ(Step(), "");
  hit->SetEnabled(true);
  EXPECT_EQ(Step(), "target+hit hit+target");

  // Spawned by an animation and gone after one frame: its timer ends behind the next step.
  hit->Host()->SetActive(false);
  // The late phase comes after this frame's touches, so the first step tells nothing. The second
  // tells the touch before the timer switches the object off again.
  EveryLateFrame().First().Subscribe([&] {
    hit->Host()->SetActive(true);
    Timer(0s).Subscribe([&] { hit->Host()->SetActive(false); });
  });
  EXPECT_EQ(Step(), "");
  EXPECT_EQ(Step(), "target+hit hit+target");
  EXPECT_FALSE(hit->Host()->ActiveSelf());
}

TEST_F(Touches, GoOnWhenAReceiverGoesToItsPool) {
  const auto arrow = StandFeeler("arrow", 0, true, true);
  arrow->GetComponent<Feeler>()->GoesToItsPool() = true;
  const auto a = StandFeeler("a", 0.3f, false, true);
  StandFeeler("b", -0.3f, false, true);
  // The arrow overlaps both boxes but is off after the first, so it does not hear of b. Still a
  // and b are both told.
  EXPECT_EQ(Step(), "arrow+a a+arrow b+arrow") << "it hits once, and whoever it touched hears of it";
  EXPECT_EQ(Step(), "");

  arrow->Host()->SetActive(true);
  // Here the arrow is destroyed rather than switched off, while a is being told, so b hears
  // nothing.
  a->WhenTriggerEnter().Subscribe([&] { Destroy(arrow->Host()); });
  arrow->GetComponent<Feeler>()->GoesToItsPool() = false;
  EXPECT_EQ(Step(), "arrow+a a+arrow") << "what is destroyed is out of all further reports";
}

TEST_F(Touches, CanBeHandedOver) {
  const auto spring = StandFeeler("spring", 0, true, false), actor = StandFeeler("actor", 9, false, true);
  // Delivers at once, without a step, and to the given object alone: the actor has a Feeler too
  // but writes nothing. An inactive object or an empty reference is passed over.
  Physics::DeliverTriggerEnter(spring->Host(), *actor);
  EXPECT_EQ(journal.Take(), "spring+actor");
  spring->Host()->SetActive(false);
  Physics::DeliverTriggerEnter(spring->Host(), *actor);
  Physics::DeliverTriggerEnter({}, *actor);
  EXPECT_EQ(Step(), "");
}

class Vase : public Component {
  FIELDS(Vase)

public:
  // Adding zero turns a negative zero into a plain one, which would otherwise show in the text as
  // -0.0.
  void OnCollisionEnter(Collider& other, vec3 normal) override { journal.Add(Name() + "*" + other.Name() + ToText(normal + vec3(0))); }
};
REGISTER(Vase)

TEST_F(Touches, OfSolidsAreToldOnce) {
  const auto vase = StandBox("vase", {0, 0, 0}, {1, 1, 1}), rock = StandBox("rock", {1.5f, 0, 0}, {1, 1, 1});
  vase->AddComponent<Vase>();
  rock->AddComponent<Body>();
  EXPECT_EQ(Step(), "");
  // The faces are 0.01 apart and the solids still count as touching. The normal points from the
  // other collider towards the receiver, here from the rock at +x to the vase, so -1 in x.
  rock->Transform()->SetPosition({1.01f, 0, 0});
  EXPECT_EQ(Step(), "vase*rock(-1.0, 0.0, 0.0)");
  EXPECT_EQ(Step(), "");
  rock->Transform()->SetPosition({1.5f, 0, 0});
  EXPECT_EQ(Step(), "");
  // The touch had ended at 1.5, so this one is new and is told again, now with the rock above.
  rock->Transform()->SetPosition({0, 0.9f, 0});
  EXPECT_EQ(Step(), "vase*rock(0.0, -1.0, 0.0)");
}

TEST_F(Touches, KnowTheShapes) {
  const auto probe = Stand<SphereCollider>("probe");
  probe->AddComponent<Body>();
  probe->AddComponent<Feeler>();
  probe->SetTrigger(true);
  const auto capsule = Stand<CapsuleCollider>("capsule", {10, 0, 0});
  capsule->SetHeight(4);
  StandFence("fence", {20, 0, 0}, {2, 2, 1});
  const auto hull = StandMesh("hull", {{28, -1, -1}, {32, -1, -1}, {30, -1, 2}, {30, 3, 0}}, {0, 1, 2, 0, 1, 3, 1, 2, 3, 2, 0, 3});
  hull->SetConvex(true);
  struct Case {
    vec3 position;
    std::string told;
  };
  // The rows build on each other: each second row leaves the shape that the row before entered.
  // {30, 0, 0} lies inside the hull, so its filled volume counts. {30, 2.9, 2} is within the
  // hull's bounding box but off its slanting sides, so the box alone must not count.
  for (const auto& [position, told] : {Case{{10, 2.4f, 0}, "probe+capsule"},
                                       {{10.8f, 2.4f, 0}, "probe-capsule"},
                                       {{20, 1, 0.4f}, "probe+fence"},
                                       {{20, 1, 0.6f}, "probe-fence"},
                                       {{30, 0, 0}, "probe+hull"},
                                       {{30, 2.9f, 2}, "probe-hull"}}) {
    probe->Transform()->SetPosition(position);
    EXPECT_EQ(Step(), told);
  }
}

}  // namespace
}  // namespace Engine
