/*
 * Leads objects, components, assets and scenes through their lives and compares the order of
 * callbacks with what is expected. Speaker writes its callbacks into the shared journal, and its
 * mischief makes it interfere from inside one, for example by destroying or building something.
 * Activation and destruction take effect partly at once and partly in a frame, so tests look both
 * before and after a FrameLoop::Step. Take empties the journal as it reads it, so an expectation
 * covers what happened since the last one. A Ref turns empty once its object is gone, while
 * EvenDestroyed can still read it for a time.
 */
#include <gtest/gtest.h>

#include "engine/core/Asset.h"
#include "engine/core/ErrorHook.h"
#include "engine/core/Scenes.h"
#include "engine/core/Transform.h"
#include "engine/data/Log.h"
#include "engine/reactive/Scheduler.h"
#include "engine/ui/RectTransform.h"
#include "tests/support/Trace.h"

namespace Engine {
namespace {

Trace journal;

// Writes down what the engine calls; the text is what it does in its first callback.
class Speaker : public Component {
  // Both are fields, so that copies take them over and an empty friend_ can be named in the log.
  FIELDS(Speaker, (std::string, mischief), (Ref<Speaker>, friend_))

public:
  void OnCreated() override {
    Say("created");
    if (mischief == "switch off") Host()->SetActive(false);
  }
  void OnEnabled() override { Say("on"); }
  void OnDisabled() override { Say("off"); }
  void OnStarted() override {
    Say("started");
    if (mischief == "make at start") NewObject("young")->AddComponent<Speaker>();
  }
  void OnFrame() override { Say("frame"); }
  // The friend is named before the mischief, since "leave a last one" replaces it. "take along"
  // needs a friend_ that is set.
  void OnDestroyed() override {
    Say("destroyed");
    if (friend_) Say("sees " + friend_->Name());
    if (mischief == "take along") Destroy(friend_->Host());
    if (mischief == "run away") Transform()->SetParent({});
    if (mischief == "come again") NewObject("again")->AddComponent<Speaker>();
    if (mischief == "leave a last one") friend_ = NewObject("last", Transform())->AddComponent<Speaker>();
  }
  void Say(const std::string& what) { journal.Add(Name() + ":" + what); }
  std::string& Mischief() { return mischief; }
  Ref<Speaker>& Friend() { return friend_; }

  Subscriptions Bag;
  SubscriptionSlot Slot;
};
REGISTER(Speaker)

Ref<Speaker> Speak(const std::string& name, Ref<Transform> parent = {}) {
  const Ref<SceneObject> object = NewObject(name, parent);
  // Switched off before the component is added, so that no callback comes until a test has set
  // mischief and friend and activates the object.
  object->SetActive(false);
  return object->AddComponent<Speaker>();
}

class Objects : public testing::Test {
  void SetUp() override { journal.Take(); }
};

TEST_F(Objects, AreCalledInTheirOrder) {
  const Ref<Speaker> a = Speak("a");
  EXPECT_EQ(journal.Take(), "");
  a->Mischief() = "make at start";
  a->Host()->SetActive(true);
  // Created and on come at once, started waits for the frame. What is made in a start still starts
  // in that frame, and both starts come before the first frame callback.
  EXPECT_EQ(journal.Take(), "a:created a:on");
  FrameLoop::Step();
  EXPECT_EQ(journal.Take(), "a:started young:created young:on young:started a:frame young:frame");
  // Once the component itself is disabled, switching its host off and on tells it nothing.
  a->SetEnabled(false);
  a->Host()->SetActive(false);
  a->Host()->SetActive(true);
  FrameLoop::Step();
  EXPECT_EQ(journal.Take(), "a:off young:frame");

  const Ref<Speaker> shy = Speak("shy");
  shy->Mischief() = "switch off";
  shy->Host()->SetActive(true);
  FrameLoop::Step();
  EXPECT_EQ(journal.Take(), "shy:created young:frame");
  const Ref<Speaker> brief = Speak("brief");
  brief->Host()->SetActive(true);
  // Asked to go before its first frame, it is not started, and its end comes after the frame
  // callback of young.
  Destroy(brief->Host());
  FrameLoop::Step();
  EXPECT_EQ(journal.Take(), "brief:created brief:on young:frame brief:off brief:destroyed");
}

TEST_F(Objects, WhoseFieldIsEmptyAreNamedWhenSomebodyUsesIt) {
  const Ref<Speaker> lonely = Speak("lonely", NewObject("parent")->Transform()), happy = Speak("happy");
  happy->Friend() = lonely;
  lonely->Host()->SetActive(true);
  happy->Host()->SetActive(true);
  Log::Recording log;
  // Using the empty friend_ fails inside Guarded, and the log has to give the path and field of
  // that reference; the one in happy is full and must not be blamed.
  Guarded([&] { lonely->Friend()->Say("hello"); });
  const std::string told = log.Take().at(0).Text;
  EXPECT_NE(told.find("parent/lonely: Speaker.friend_"), std::string::npos) << told;
  EXPECT_EQ(told.find("happy"), std::string::npos) << told;
}

TEST_F(Objects, WorkUntilTheEndOfTheFrameInWhichTheirDestructionWasAsked) {
  const Ref<SceneObject> parent = NewObject("parent");
  const Ref<Speaker> a = Speak("a", parent->Transform()), b = Speak("b", parent->Transform());
  a->Friend() = b;
  b->Friend() = a;
  a->Host()->SetActive(true);
  b->Host()->SetActive(true);
  parent->Transform()->SetPosition({1, 2, 3});
  Trace ends;
  ends.Follow(Never<int>().TakeUntilDestroyed(a));
  Subject<int> subject;
  subject.Subscribe([&](int) { ends.Add("heard"); }).AddTo(a);
  journal.Take();

  // Asking twice counts once. These two calls take the whole object, which its parent stops
  // counting at once; the third takes the component b alone and leaves its object below the
  // parent.
  Destroy(a->Host());
  Destroy(a->Host());
  Destroy(b);
  EXPECT_EQ(parent->Transform()->ChildCount(), 1);
  EXPECT_EQ(a->Transform()->Position(), vec3(1, 2, 3));
  EXPECT_TRUE(a->GetComponent<Speaker>());
  EXPECT_FALSE(b->GetComponent<Speaker>()) << "a component is left out for those who look from outside";
  subject.OnNext(1);
  EXPECT_EQ(ends.Take(), "heard");
  FrameLoop::Step();
  // References stay full until the round of destruction is over, so b still sees a after a was
  // destroyed.
  EXPECT_EQ(journal.Take(), "a:off a:destroyed a:sees b b:off b:destroyed b:sees a");
  EXPECT_EQ(ends.Take(), "|");
  subject.OnNext(1);
  EXPECT_EQ(ends.Take(), "");
  EXPECT_FALSE(a);
  EXPECT_THROW(a->Say("no"), NullReference);
  EXPECT_EQ(a.EvenDestroyed()->Name(), "a");
  // Two destroyed objects do not become equal by being gone: a reference still knows which one it
  // meant.
  EXPECT_EQ(a, a);
  EXPECT_FALSE(a == b);
  FrameLoop::Step();
  EXPECT_THROW(a.EvenDestroyed(), NullReference);
  ends.Follow(Never<int>().TakeUntilDestroyed(a));
  EXPECT_EQ(ends.Take(), "|");
}

TEST_F(Objects, EmptyTheirOwnBagsWhileTheirMemoryIsStillKept) {
  const Ref<Speaker> leaving = Speak("leaving"), staying = Speak("staying");
  Subject<int> subject;
  for (const Ref<Speaker>& speaker : {leaving, staying}) {
    // The name is copied into the subscription, so one that wrongly survived would write its line
    // without touching the speaker. Neither speaker was ever active, so no callbacks join the
    // journal.
    subject.Subscribe([name = speaker->Name()](int) { journal.Add(name + ":bag"); }).AddTo(speaker->Bag);
    subject.Subscribe([name = speaker->Name()](int) { journal.Add(name + ":slot"); }).AddTo(speaker->Slot);
  }
  Destroy(leaving->Host());
  FrameLoop::Step();
  ASSERT_TRUE(leaving.AsObject());
  subject.OnNext(1);
  EXPECT_EQ(journal.Take(), "staying:bag staying:slot");
}

TEST_F(Objects, DoNotKeepAStreamThatEndedBeforeThem) {
  const Ref<SceneObject> pooled = NewObject("pooled");
  const auto held = std::make_shared<int>();
  const auto follow = [&](const Subject<int>& source) {
    return source.Select([held](int value) { return value; })
        .TakeUntilDestroyed(pooled)
        .Subscribe([](int) {}, [](const std::exception_ptr&) {});
  };
  const Subject<int> completed, failed, left;
  follow(completed);
  follow(failed);
  const Subscription leaving = follow(left);
  // One holder here and one in each of the three streams. pooled lives on, so a count that does
  // not fall would show that it holds on to a stream past its end.
  EXPECT_EQ(held.use_count(), 4);
  completed.OnCompleted();
  EXPECT_EQ(held.use_count(), 3);
  failed.OnError(std::make_exception_ptr(std::runtime_error("lost")));
  EXPECT_EQ(held.use_count(), 2);
  leaving.Dispose();
  EXPECT_EQ(held.use_count(), 1);
}

TEST_F(Objects, CanBeReplacedTwiceInOneFrame) {
  const Ref<SceneObject> parent = NewObject("parent");
  for (int i = 0; i < 3; ++i) {
    // ChildCount and Child skip a child at once when it is asked to go, so a round finds the icon
    // of the round before.
    if (parent->Transform()->ChildCount() > 0) Destroy(parent->Transform()->Child(0)->Host());
    NewObject("icon" + std::to_string(i), parent->Transform());
  }
  EXPECT_EQ(parent->Transform()->ChildCount(), 1);
  FrameLoop::Step();
  EXPECT_EQ(parent->Transform()->Child(0)->Name(), "icon2");
}

TEST_F(Objects, GoWithWhatTheyComeUnderToo) {
  const Ref<SceneObject> house = NewObject("house"), moving = NewObject("moving"), hand = NewObject("hand", house->Transform());
  const Ref<SceneObject> weapons[] = {NewObject("sword", hand->Transform()), NewObject("shield", hand->Transform())};
  const Ref<Speaker> owner = house->AddComponent<Speaker>(), witness = house->AddComponent<Speaker>();
  owner->Mischief() = "take along";
  witness->Mischief() = "leave a last one";
  // From here on the house is going: what is put below it afterwards goes too, and so does the
  // shield, although it is detached before the frame.
  Destroy(house);
  const Ref<SceneObject> late = NewObject("late", house->Transform());
  owner->Friend() = late->AddComponent<Speaker>();
  moving->Transform()->SetParent(house->Transform());
  EXPECT_EQ(house->Transform()->ChildCount(), 3) << "who builds below it still finds what was built";
  Destroy(weapons[0]);
  hand->Transform()->DetachChildren();
  EXPECT_EQ(hand->Transform()->ChildCount(), 0);
  const Ref<SceneObject> bystanders[] = {NewObject("one"), NewObject("two"), NewObject("three")};
  journal.Take();
  FrameLoop::Step();
  // Owner and witness sit on one object, hence house twice. late is asked to go from inside the
  // owner's end but waits its turn, and "last", built below a house that is going, is not called.
  EXPECT_EQ(journal.Take(), "house:off house:destroyed house:sees late house:off house:destroyed late:off late:destroyed");
  const Ref<Speaker> last = witness.EvenDestroyed()->Friend();
  EXPECT_EQ(last.EvenDestroyed()->Name(), "last");
  EXPECT_FALSE(last);
  for (const Ref<SceneObject>& gone : {house, late, moving, hand, weapons[0], weapons[1]})
    EXPECT_FALSE(gone) << gone.EvenDestroyed()->Name();
  FrameLoop::Steps(2);
  for (const Ref<SceneObject>& bystander : bystanders) EXPECT_TRUE(bystander);
}

TEST_F(Objects, HearOnceThatTheyGoAndStayGone) {
  const Ref<Speaker> part = NewObject("a")->AddComponent<Speaker>(), last = NewObject("b")->AddComponent<Speaker>(),
                     runaway = NewObject("c", NewObject("home")->Transform())->AddComponent<Speaker>();
  last->Friend() = part;
  last->Mischief() = "take along";
  runaway->Mischief() = "run away";
  // Whoever hears of the end may still build.
  runaway->Transform()->WhenDestroyed().Subscribe([object = runaway->Host()] {
    for (int i = 0; i < 9; ++i) object->AddComponent<Speaker>();
    NewObject("child", object->Transform())->AddComponent<Speaker>();
  });
  Destroy(part);
  Destroy(last);
  Destroy(runaway->Host());
  // Neither leaving its parent, nor new components and a child, nor being kept across scenes may
  // save an object that is going.
  KeepAcrossScenes(runaway->Host());
  journal.Take();
  FrameLoop::Step();
  // The whole object c goes before the single components, though it was asked last. When b takes a
  // along, that part is already destroyed and is not told again.
  EXPECT_EQ(journal.Take(), "c:off c:destroyed a:off a:destroyed b:off b:destroyed b:sees a");
  SceneObject& gone = *runaway.EvenDestroyed()->Host();
  gone.SetActive(false);
  gone.SetActive(true);
  FrameLoop::Steps(2);
  EXPECT_EQ(journal.Take(), "");
  EXPECT_FALSE(FindAtPath("c"));
}

TEST_F(Objects, TellWhenTheyAreSwitched) {
  const Ref<SceneObject> parent = NewObject("parent"), child = NewObject("child", parent->Transform());
  child->SetActive(false);
  Trace trace;
  child->WhenEnabled().Subscribe([&] { trace.Add("on"); });
  child->WhenDisabled().Subscribe([&] { trace.Add("off"); });
  int frames = 0;
  child->EveryFrame().Subscribe([&] { ++frames; });
  // Of the three frames the middle one alone finds both child and parent active, hence a count of
  // 1.
  FrameLoop::Step();
  child->SetActive(true);
  FrameLoop::Step();
  parent->SetActive(false);
  FrameLoop::Step();
  EXPECT_EQ(trace.Take(), "on off");
  EXPECT_EQ(frames, 1);
}

class Setting : public Asset {
  FIELDS(Setting, (int, value, 1))
public:
  int& Value() { return value; }
};
REGISTER(Setting)
class Holder : public Component {
  // Inside a component the plain name Transform is the inherited method, so the type has to be
  // written with its namespace.
  FIELDS(Holder, (Ref<Engine::Transform>, inner), (Ref<SceneObject>, outer), (std::vector<Ref<Setting>>, settings))
public:
  Ref<Engine::Transform>& Inner() { return inner; }
  Ref<SceneObject>& Outer() { return outer; }
  std::vector<Ref<Setting>>& Settings() { return settings; }
};
REGISTER(Holder)

TEST_F(Objects, CopiesPointIntoThemselvesAndKeepWhatTheyLiveOn) {
  const Ref<SceneObject> outside = NewObject("outside");
  auto set = std::make_shared<AssetSet>();
  auto* root = new SceneObject("template");
  auto* child = new SceneObject("child");
  child->Transform()->SetParent(root->Transform(), false);
  child->Transform()->SetLocalPosition({0, 1, 0});
  const Ref<Holder> holder = root->AddComponent<Holder>();
  holder->Inner() = child->Transform();
  holder->Outer() = outside;
  // The second is added with true, as written inline: a copy of the holder gets its own, where the
  // first stays shared.
  holder->Settings() = {set->Add(std::make_unique<Setting>()), set->Add(std::make_unique<Setting>(), true)};
  root->AddComponent<Speaker>();
  set->AddTemplate(*root);
  EXPECT_EQ(journal.Take(), "") << "a template is never called";
  EXPECT_FALSE(FindObject<Holder>());

  // Given a component, Instantiate copies the whole object and returns the copy's counterpart.
  // References into the template are turned to the copy, those to the outside stay.
  const Ref<Holder> first = Instantiate(holder), second = Instantiate(holder, outside->Transform());
  EXPECT_EQ(journal.Take(), "template:created template:on template:created template:on");
  EXPECT_EQ(first->Inner(), first->Transform()->Child(0));
  EXPECT_EQ(first->Outer(), outside);
  EXPECT_EQ(first->Settings()[0], second->Settings()[0]);
  first->Settings()[1]->Value() = 9;
  EXPECT_EQ(second->Settings()[1]->Value(), 1) << "settings written inline are not shared by copies";
  set.reset();
  EXPECT_TRUE(first->Settings()[0]) << "a copy keeps the set that it came from";
  const Ref<Setting> shared = first->Settings()[0];
  Destroy(shared);
  EXPECT_FALSE(second->Settings()[0]);
  // The template itself can lose a child, which the next copy then leaves out, even before a frame
  // has passed.
  Destroy(child);
  EXPECT_EQ(Instantiate(holder, second->Transform())->Transform()->ChildCount(), 0);
  Destroy(second);
  EXPECT_TRUE(Instantiate(second->GetComponent<Speaker>(), second->Transform())) << "which comes behind one that is not copied any more";
  // The two later copies hang below second and go with it. With the last copy the set is let go,
  // and the template too, so holder turns empty.
  Destroy(first->Host());
  Destroy(second->Host());
  FrameLoop::Steps(2);
  EXPECT_FALSE(holder);
}

TEST_F(Objects, KeepTheirPlaceInTheWorldWhenAsked) {
  const Ref<SceneObject> parent = NewObject("parent"), object = NewObject("object");
  parent->Transform()->Set({1, 0, 0}, FromEuler(0, 90, 0));
  object->Transform()->Set({0, 0, 5}, FromEuler(0, 90, 0));
  // Without a false behind it, SetParent keeps the place in the world. Both are turned by 90
  // degrees, so no local turn is left; moving the parent from x = 1 to 2 then takes the child from
  // x = 0 to 1.
  object->Transform()->SetParent(parent->Transform());
  EXPECT_TRUE(Same(object->Transform()->Position(), {0, 0, 5}));
  EXPECT_TRUE(Same(object->Transform()->LocalEuler(), {0, 0, 0}));
  parent->Transform()->SetPosition({2, 0, 0});
  EXPECT_TRUE(Same(object->Transform()->Position(), {1, 0, 5}));
  EXPECT_TRUE(Same(object->Transform()->Forward(), {1, 0, 0}));
  EXPECT_THROW(parent->Transform()->SetParent(object->Transform()), std::invalid_argument);
  // A scale of 0 cannot be undone by dividing, so the local place becomes 0 instead of something
  // infinite.
  parent->Transform()->SetLocalScale({1, 0, 1});
  object->Transform()->SetPosition({3, 4, 5});
  EXPECT_EQ(object->Transform()->LocalPosition(), vec3(0)) << "below something flat there is no other place";
}

TEST_F(Objects, OfASceneComeAndGoTogether) {
  Scenes::SetReader([](const std::string& name) {
    return Operation<Scenes::Contents>::Soon([name]() -> Scenes::Contents {
      if (name == "Unknown") throw std::runtime_error("no such scene");
      auto* first = new SceneObject(name + "1");
      auto* second = new SceneObject(name + "2");
      const Ref<Speaker> a = first->AddComponent<Speaker>(), b = second->AddComponent<Speaker>();
      a->Friend() = b;
      return {{first, second}, {}};
    });
  });
  Trace trace;
  const auto load = [&](const char* name) {
    Scenes::Load(name).AsObservable().Subscribe([&](Scene scene) { trace.Add("loaded " + scene.Name()); },
                                                [&](const std::exception_ptr&) { trace.Add("failed"); });
  };
  load("A");
  load("Unknown");
  // A scene that is there or on its way is not loaded a second time: this one fails like the
  // unknown one.
  load("A");
  EXPECT_EQ(trace.Take(), "");
  FrameLoop::Steps(2);
  EXPECT_EQ(trace.Take(), "loaded A failed failed");
  EXPECT_EQ(journal.Take(), "A1:created A1:on A2:created A2:on A1:started A2:started A1:frame A2:frame A1:frame A2:frame");
  EXPECT_EQ(Scenes::Active().Name(), "A");
  const Ref<Speaker> old = FindObject<Speaker>();
  const Ref<SceneObject> kept = NewObject("kept");
  KeepAcrossScenes(kept);

  Scenes::Unload("A").AsObservable().Subscribe([&] { trace.Add("unloaded"); });
  Scenes::Unload("Unknown").AsObservable().Subscribe([&] { trace.Add("nothing to do"); });
  // Both come into A when its unloading is asked for but not yet done; saved is taken out in time.
  const Ref<SceneObject> late = NewObject("late"), saved = NewObject("saved");
  KeepAcrossScenes(saved);
  old->Mischief() = "come again";
  FrameLoop::Step();
  EXPECT_EQ(journal.Take(), "A1:off A1:destroyed A1:sees A2 A2:off A2:destroyed");
  EXPECT_FALSE(late) << "it came to the top of a scene that was unloading";
  EXPECT_TRUE(saved);
  const Ref<SceneObject> next = NewObject("next");
  EXPECT_EQ(FindAtPath("next"), next);
  FrameLoop::Steps(3);
  EXPECT_EQ(trace.Take(), "nothing to do unloaded");
  EXPECT_FALSE(old);
  EXPECT_EQ(old.EvenDestroyed()->Name(), "A1") << "the clean-up after an unload still reads what went";
  EXPECT_TRUE(kept);
  load("A");
  FrameLoop::Steps(3);
  EXPECT_EQ(trace.Take(), "loaded A");
  EXPECT_THROW(old.EvenDestroyed(), NullReference);
  EXPECT_TRUE(FindObject<Speaker>());
}

TEST_F(Objects, LeaveAllInOrderWhenTheirSceneGoes) {
  Ref<Asset> setting;
  Scenes::SetReader([&setting](const std::string&) {
    return Operation<Scenes::Contents>::Soon([&setting]() -> Scenes::Contents {
      auto set = std::make_shared<AssetSet>();
      setting = set->Add(ClassOf<Setting>());
      return {{}, std::move(set)};
    });
  });
  Scenes::Load("A");
  FrameLoop::Steps(2);
  Ref<SceneObject> heir;
  // The reader runs again for B and overwrites setting, so the subscription has to be made while
  // it still means the one of A.
  setting->WhenDestroyed().Subscribe([&heir] { heir = NewObject("heir"); });
  const Ref<SceneObject> home = NewObject("home"), parent = NewObject("parent", home->Transform()),
                         child = NewObject("child", parent->Transform());
  const Ref<Transform> place = parent->Transform();
  home->Transform()->SetPosition({1, 2, 3});
  Scenes::Load("B");
  FrameLoop::Steps(2);
  Destroy(child);
  // A RectTransform takes the place of the plain Transform, so a reference to the old one turns
  // empty.
  parent->AddComponent<RectTransform>();
  EXPECT_FALSE(place);
  Scenes::Unload("A");
  FrameLoop::Steps(3);
  // The asset is destroyed as A goes; what its subscriber builds at that moment has to land in B.
  EXPECT_EQ(heir->Scene().Name(), "B");
  EXPECT_EQ(child.EvenDestroyed()->Transform()->Position(), vec3(1, 2, 3)) << "what it stood below is kept as long";
}

TEST_F(Objects, AreWorkedOnInTheOrderOfTheFrame) {
  Trace trace;
  // Subscribed in another order than expected below, so that the order seen comes from LateOrder
  // and the kind of work.
  EveryLateFrame(LateOrder::Followers).Subscribe([&] { trace.Add("follower"); });
  EveryLateFrame(LateOrder::Movers).Subscribe([&] { trace.Add("mover"); });
  EveryLateFrame(LateOrder::Cameras).Subscribe([&] { trace.Add("camera"); });
  EveryFrames(1, FrameKind::FrameEnd).Subscribe([&] { trace.Add("end"); });
  EveryFrame().Subscribe([&] { trace.Add("frame"); });
  EveryPhysicsStep().Subscribe([&] { trace.Add("physics"); });
  Interval(0s).Subscribe([&] { trace.Add("timer"); });
  RunOnMain([&] { trace.Add("posted"); });
  DeliverOnMain([&] { trace.Add("delivered"); });
  FrameLoop::Step();
  EXPECT_EQ(trace.Take(), "delivered physics frame posted timer mover camera follower end");
  // With the clock stopped no physics step comes, but frames and the timer go on. Posted and
  // delivered work ran once and is used up.
  Clock::SetScale(0);
  FrameLoop::Step();
  EXPECT_EQ(trace.Take(), "frame timer mover camera follower end");
  EXPECT_EQ(Clock::FrameTime(), 0);
}

}  // namespace
}  // namespace Engine
