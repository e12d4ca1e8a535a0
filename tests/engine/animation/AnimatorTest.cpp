/*
 * Drives an Animator by hand through changes of state, cross-fades, events, replaced clips, mixers
 * and root travel, and checks what it shows after chosen amounts of time. The fixture builds a
 * fighter with a hand whose height tells which clip is at work: 0 for Idle, 2 for Attack, and
 * values between them during a fade. Calls made by animation events and state behaviours end up in
 * a shared journal, which is emptied each time it is read. Tests shape the clips and the
 * controller, hand the controller to the animator, and then advance time by updates or whole
 * frames.
 */
#include "engine/animation/Animator.h"

#include <gtest/gtest.h>

#include "engine/core/NameId.h"
#include "engine/core/Transform.h"
#include "tests/support/Trace.h"

namespace Engine {
namespace {

// Global, so that components and behaviours created by the engine can reach it as well as the
// tests.
Trace journal;

class Fighter : public Component {
public:
  void Strike(std::int32_t number) { journal.Add("strike" + std::to_string(number)); }
  // Asks for another state while the animator is still handing out events.
  void ChangeMind() {
    journal.Add("change");
    GetComponent<Animator>()->Play(NameId("Idle"));
  }
};
// Animation events name their method by text, so a method must be listed here to be found.
REGISTER(Fighter)
METHODS(Fighter, Strike, ChangeMind)

constexpr std::int32_t idle = NameId("Idle"), attack = NameId("Attack");

class AnimatorTest : public testing::Test {
protected:
  AnimatorTest() {
    // Throws away what an earlier test may have left in the shared journal.
    journal.Take();
    const Ref<SceneObject> object = NewObject("fighter");
    // A child of the animated object, since the clips address it by the path "hand".
    hand = NewObject("hand", object->Transform());
    object->AddComponent<Fighter>();
    controller = set->Add(std::make_unique<AnimatorController>());
    controller->Parameters() = {Parameter("Hit", AnimatorParameterKind::Trigger), Parameter("Speed", AnimatorParameterKind::Float)};
    AnimatorLayer layer;
    // The order matters: Idle comes first and is the state the animator begins in, and AttackClip
    // takes the second. Idle loops over 1 second; Attack runs once for 0.5.
    layer.states = {State("Idle", Clip("idle", 1, true, 0)), State("Attack", Clip("attack", 0.5f, false, 2))};
    controller->Layers() = {layer};
    animator = object->AddComponent<Animator>();
  }
  void Begin() { animator->SetController(controller); }

  static AnimatorParameter Parameter(const char* name, AnimatorParameterKind kind) {
    AnimatorParameter parameter;
    parameter.name = name;
    parameter.kind = kind;
    return parameter;
  }
  static AnimatorState State(const char* name, Ref<AnimationClip> clip) {
    AnimatorState state;
    state.name = name;
    state.clip = clip;
    return state;
  }
  // Holds the hand at a height.
  Ref<AnimationClip> Clip(const char* name, float length, bool loops, float height) {
    const Ref<AnimationClip> clip = set->Add(std::make_unique<AnimationClip>());
    clip->SetName(name);
    clip->SetLength(length);
    clip->SetLoops(loops);
    AnimationChannel channel;
    channel.path = "hand";
    // One curve each for x, y and z. A single key holds its value over the whole clip, so only y
    // differs from 0.
    Curve zero, up;
    zero.keys = {{}};
    up.keys = {{}};
    up.keys[0].value = height;
    channel.curves = {zero, up, zero};
    clip->Channels().push_back(channel);
    return clip;
  }
  static void AddEvent(const Ref<AnimationClip>& clip, float time, const char* method, int number = 0) {
    AnimationEvent event;
    event.time = time;
    event.method = method;
    event.with.number = number;
    clip->Events().push_back(event);
  }
  const Ref<AnimationClip>& AttackClip() { return controller->Layers()[0].states[1].clip; }
  float Height() const { return hand->Transform()->LocalPosition().y; }

  std::shared_ptr<AssetSet> set = std::make_shared<AssetSet>();
  Ref<AnimatorController> controller;
  Ref<Animator> animator;
  Ref<SceneObject> hand;
};

// How the game waits for the end of an attack.
Observable<Unit> WhenOver(const Ref<Animator>& animator) {
  // Time counts passes through the clip, so 1 is its end whatever its length. The layer is checked
  // because other layers report too, and the transition because the state being left may already
  // be past 1.
  return animator->WhenStateUpdate()
      .Where(
          [animator](const AnimatorStateEvent& event) { return event.Layer == 0 && !animator->IsInTransition() && event.State.Time >= 1; })
      .First()
      .AsUnit();
}

TEST_F(AnimatorTest, TheEndThatIsWaitedForIsThatOfTheNewState) {
  Begin();
  // Two seconds of a looping clip of 1 second bring Idle's own time well past 1. A wait that
  // looked at the old state would end at once.
  FrameLoop::Steps(20, Seconds(0.1));
  // The second case starts Attack over after it has itself run to its end. The fade of 0.2 seconds
  // lies within the attack's 0.5, so it does not make the wait longer.
  const struct {
    const char* how;
    std::function<void()> start;
    int frames;
  } cases[] = {
      {"at once", [&] { animator->CrossFade(attack, 0); }, 6},
      {"again", [&] { animator->CrossFade(attack, 0); }, 6},
      {"with a cross-fade", [&] { animator->CrossFadeInSeconds(attack, 0.2f); }, 6},
  };
  for (const auto& each : cases) {
    each.start();
    Trace trace;
    trace.Follow(WhenOver(animator));
    int frames = 0;
    // The trace is read before each step, so the count is that of the steps needed until the end
    // was reported. The bound of 50 turns an end that never comes into a failed comparison instead
    // of an endless loop.
    for (; trace.Take().empty() && frames < 50; ++frames) FrameLoop::Step(Seconds(0.1));
    EXPECT_EQ(frames, each.frames) << each.how;
  }
}

TEST_F(AnimatorTest, ACallbackMayChangeTheController) {
  const Ref<AnimatorController> other = set->Add(std::make_unique<AnimatorController>());
  other->Layers().emplace_back().states = {State("Bow", Clip("bow", 1, true, 5))};
  Begin();
  animator->Update(0.1f);
  // The exit is reported in the middle of the change to Attack, so the controller is swapped while
  // the animator is still working through the old one.
  animator->WhenStateExit().First().Subscribe([&](const AnimatorStateEvent&) { animator->SetController(other); });
  animator->Play(attack);
  animator->Update(0.1f);
  // The new controller's state wins over the Attack that was asked for, and its pose of 5 is
  // already applied in the same update.
  EXPECT_TRUE(animator->State().Is(NameId("Bow")));
  EXPECT_EQ(Height(), 5);
}

TEST_F(AnimatorTest, ACrossFadeThatIsCutOffLeavesOtherLayersAlone) {
  const Ref<AnimationClip> nod = Clip("nod", 1, true, 0);
  // Without channels the second layer moves nothing, so whatever disturbs the hand can only come
  // from a fade gone astray.
  nod->Channels().clear();
  AnimatorLayer& face = controller->Layers().emplace_back();
  face.states = {State("Calm", nod), State("Glad", nod)};
  Begin();
  animator->Update(0.1f);
  // The second fade starts 0.1 seconds into the first, which would have taken 5, and so cuts it
  // off on layer 1.
  for (const char* mood : {"Glad", "Calm"}) {
    animator->CrossFadeInSeconds(NameId(mood), 5, 1);
    animator->Update(0.1f);
  }
  animator->Play(attack);
  animator->Update(0.1f);
  // Exactly 2, the pose of Attack alone; a leftover share of the cut-off fade would pull it away
  // from that.
  EXPECT_EQ(Height(), 2);
}

TEST_F(AnimatorTest, EventsFireOnceInTheirTime) {
  // Three events at the start, the middle and the very end of a clip of 0.5 seconds.
  AddEvent(AttackClip(), 0, "Strike", 1);
  AddEvent(AttackClip(), 0.25f, "Strike", 2);
  AddEvent(AttackClip(), 0.5f, "Strike", 3);
  Begin();
  animator->Play(attack);
  // Enters the state and shows its pose, but no time passes, so even the event at 0 has to wait
  // for the next update.
  animator->Update(0);
  EXPECT_EQ(journal.Take(), "");
  EXPECT_EQ(Height(), 2);
  animator->Update(0.1f);
  EXPECT_EQ(journal.Take(), "strike1");
  // At speed 0 half a second passes without moving the clip, so no event may fire.
  animator->SetSpeed(0);
  animator->Update(0.5f);
  EXPECT_EQ(journal.Take(), "");
  animator->SetSpeed(1);
  // Both updates go beyond the end of a clip that does not loop. The event at 0.5 fires in the
  // first and must not come again in the second.
  animator->Update(1);
  animator->Update(1);
  EXPECT_EQ(journal.Take(), "strike2 strike3");
  AttackClip()->SetLoops(true);
  animator->Play(attack);
  animator->Update(0);
  // One second holds two rounds of 0.5, so the three events fire twice, the one at the end of a
  // round before the one at the start of the next.
  animator->Update(1);
  EXPECT_EQ(journal.Take(), "strike1 strike2 strike3 strike1 strike2 strike3");
}

TEST_F(AnimatorTest, AHandlerMayChangeTheAnimation) {
  AddEvent(AttackClip(), 0.1f, "ChangeMind");
  AddEvent(AttackClip(), 0.2f, "Strike", 2);
  Begin();
  animator->Play(attack);
  animator->Update(0);
  // A single update passes both events. The change asked for at 0.1 must not swallow the event at
  // 0.2, and takes effect in the next update.
  animator->Update(0.3f);
  EXPECT_EQ(journal.Take(), "change strike2");
  EXPECT_TRUE(animator->State().Is(attack)) << "until the next update";
  animator->Update(0.1f);
  EXPECT_TRUE(animator->State().Is(idle));
}

TEST_F(AnimatorTest, ATriggerWaitsForItsTransitionAndFadesInto) {
  AnimatorTransition transition;
  transition.to = "Attack";
  transition.duration = 0.2f;
  AnimatorCondition condition;
  condition.parameter = "Hit";
  transition.conditions = {condition};
  controller->Layers()[0].states[0].transitions = {transition};
  Begin();
  animator->SetTrigger(NameId("Hit"));
  // A parameter the controller does not have must be passed over without harm to the rest.
  animator->SetTrigger(NameId("Unknown"));
  animator->Update(0.1f);
  animator->Update(0.1f);
  // Half way through the fade State still names the state being left, while the trigger is already
  // used up. The height is half of 0 plus half of 2, which is 1.
  EXPECT_TRUE(animator->IsInTransition());
  EXPECT_TRUE(animator->State().Is(idle));
  EXPECT_FALSE(animator->GetBool(NameId("Hit")));
  EXPECT_NEAR(Height(), 1, 0.001f);
  animator->Update(0.1f);
  EXPECT_TRUE(animator->State().Is(attack));
  EXPECT_EQ(Height(), 2);
}

TEST_F(AnimatorTest, BeginsAnewWithItsObjectButNotWithItself) {
  Begin();
  animator->Play(attack);
  FrameLoop::Step(Seconds(0.1));
  // Switching off the component alone keeps the state; switching off its object below starts again
  // from Idle.
  animator->SetEnabled(false);
  animator->SetEnabled(true);
  FrameLoop::Step(Seconds(0.1));
  EXPECT_TRUE(animator->State().Is(attack));
  animator->Host()->SetActive(false);
  animator->Host()->SetActive(true);
  FrameLoop::Step(Seconds(0.1));
  EXPECT_TRUE(animator->State().Is(idle));
}

TEST_F(AnimatorTest, ReplacedClipsAndMixersDoNotTouchOthers) {
  const Ref<AnimatorOverrideController> high = set->Add(std::make_unique<AnimatorOverrideController>()),
                                        plain = set->Add(std::make_unique<AnimatorOverrideController>());
  high->SetBase(controller);
  plain->SetBase(controller);
  // Replacements go by the name of the clip, not of the state. An empty clip and an unknown name
  // must leave the list at its two clips.
  high->Replace("idle", Clip("high", 1, true, 9));
  high->Replace("attack", {});
  high->Replace("unknown", Clip("none", 1, true, 5));
  animator->SetController(high);
  animator->Update(0);
  EXPECT_EQ(Height(), 9);
  EXPECT_EQ(high->Clips().size(), 2u);
  // Both override the same base, so a height of 0 shows that the replacement stayed with the other
  // one.
  animator->SetController(plain);
  animator->Update(0);
  EXPECT_EQ(Height(), 0);

  // The mixer plays a second controller on top of the animator's own. Weight 0 leaves the hand at
  // 0; weight 0.5 gives half of 0 plus half of 9, which is 4.5.
  AnimatorMixer mixer(animator, high);
  mixer.SetWeight(0);
  animator->Update(0.1f);
  EXPECT_EQ(Height(), 0);
  mixer.SetWeight(0.5f);
  animator->SetFloat(NameId("Speed"), 3);
  // A parameter set on the animator must reach the mixer's controller too.
  EXPECT_EQ(mixer.GetFloat(NameId("Speed")), 3);
  animator->Update(0.1f);
  EXPECT_NEAR(Height(), 4.5f, 0.001f);
}

TEST_F(AnimatorTest, WhatAStateAsksForAsItBeginsIsKept) {
  Begin();
  // Lets Idle enter before the subscription, which takes one event only and would otherwise be
  // spent on it.
  animator->Update(0);
  animator->WhenStateEnter().First().Subscribe([&](const AnimatorStateEvent&) { animator->Play(idle); });
  animator->Play(attack);
  animator->Update(0.1f);
  // The request made on entering is neither lost nor carried out at once: Attack lasts for this
  // update and Idle follows in the next.
  EXPECT_TRUE(animator->State().Is(attack));
  animator->Update(0.1f);
  EXPECT_TRUE(animator->State().Is(idle));
}

TEST_F(AnimatorTest, BonesGoByNameAndBackToTheirRest) {
  // Lies below the hand, and its tracks still find it by name alone. No bone is called "tail", so
  // that track must be passed over.
  const Ref<Transform> finger = NewObject("finger", hand->Transform())->Transform();
  finger->SetLocalPosition({1, 0, 0});
  const quat bent = FromEuler(90, 0, 0);
  const Ref<MotionLibrary> library = set->Add(std::make_unique<MotionLibrary>());
  library->SetMotions({{.name = "point",
                        .length = 2,
                        .tracks = {{"finger", BoneValue::Offset, {0, 2}, {vec4(0), vec4(0, 4, 0, 0)}},
                                   {"finger", BoneValue::Turn, {0}, {vec4(bent.x, bent.y, bent.z, bent.w)}},
                                   {"tail", BoneValue::Scale, {0}, {vec4(2)}}}}});
  AttackClip()->SetMotion(library, "point");
  Begin();
  animator->Play(attack);
  animator->Update(0);
  animator->Update(1);
  // The motion's length of 2 takes the place of the clip's 0.5. After 1 second the offset is half
  // of 4, added to the resting place: (1, 0, 0) becomes (1, 2, 0).
  EXPECT_EQ(animator->State().Length, 2);
  EXPECT_TRUE(Same(finger->LocalPosition(), {1, 2, 0}));
  EXPECT_NEAR(Angle(finger->LocalRotation(), bent), 0, 0.1f);

  animator->CrossFadeInSeconds(idle, 1);
  animator->Update(0.5f);
  EXPECT_NEAR(finger->LocalEuler().x, 45, 0.1f) << "half way to its rest, though the new clip does not move it";
  animator->Update(1);
  EXPECT_TRUE(Same(finger->LocalPosition(), {1, 0, 0}));
  EXPECT_NEAR(finger->LocalEuler().x, 0, 0.1f);

  // Idle leaves the finger at rest, so half of the 90 degrees is 45. Mixing onto the previous
  // frame's result would give 45, then 67.5, then 78.75, which is why several frames are run.
  AnimatorMixer mixer(animator, controller);
  mixer.SetWeight(0.5f);
  mixer.PlayState(attack);
  for (int frame = 0; frame < 5; ++frame) animator->Update(0.1f);
  EXPECT_NEAR(finger->LocalEuler().x, 45, 0.1f) << "half of it in every frame, not half of what is left";

  // Two times with a single value do not match, and such a track must be rejected when it is set.
  EXPECT_ANY_THROW(library->SetMotions({{.name = "cut", .tracks = {{"finger", BoneValue::Turn, {0, 1}, {vec4(0)}}}}}));
}

TEST_F(AnimatorTest, TheRootTravelsAlongItsCurve) {
  // Moves forward by 3 in the 0.5 seconds of the clip.
  Curve still{.keys = {}}, forward{.keys = {{0, 0, 0, 0}, {0.5f, 3, 0, 0}}};
  AttackClip()->SetTravel({still, still, forward});
  // Five updates of 0.2 make 1 second. Without looping the travel stops at 3; with it two rounds
  // add up to 6. The first round ends between 0.4 and 0.6, so one update has to join the end of a
  // round to the start of the next.
  for (const auto& [loops, distance] : {std::pair(false, 3.0f), std::pair(true, 6.0f)}) {
    AttackClip()->SetLoops(loops);
    // Back to the origin, as the distance of the first case would otherwise be added to the
    // second.
    animator->Transform()->SetPosition(vec3(0));
    Begin();
    animator->Play(attack);
    animator->Update(0);
    for (int frame = 0; frame < 5; ++frame) animator->Update(0.2f);
    EXPECT_NEAR(animator->Transform()->Position().z, distance, 0.001f);
  }
}

// Notes any state other than Idle as the attack, which is enough for a controller with two states.
struct Doorman : StateBehaviour {
  void OnStateEnter(Animator&, const AnimatorStateInfo& state, int) override { journal.Add(state.Is(idle) ? "idle" : "attack"); }
};

TEST_F(AnimatorTest, ABehaviourOfTheControllerIsOneForAllStates) {
  controller->Behaviours().push_back(set->Add(std::make_unique<Doorman>()));
  Begin();
  animator->Update(0);
  animator->Play(attack);
  animator->Update(0);
  EXPECT_EQ(journal.Take(), "idle attack");
  // One instance has seen both entries, rather than a copy for each state.
  EXPECT_EQ(animator->Behaviours<Doorman>().size(), 1u);
}

}  // namespace
}  // namespace Engine
