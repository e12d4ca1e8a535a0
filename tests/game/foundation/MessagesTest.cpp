/*
 * Checks how events carry their values and how far they reach. Get fills the one shared instance
 * of an event type, and publishing hands it to the subscribers of a global, scene or object
 * broker. Several results follow from that sharing, such as what a later subscriber sees when an
 * earlier one publishes again. Object and scene brokers end with the scene, while the global one
 * lives on.
 */
#include <gtest/gtest.h>
#if __has_feature(address_sanitizer)
#include <sanitizer/allocator_interface.h>
#endif

#include "engine/core/Scenes.h"
#include "game/foundation/events/App.h"
#include "game/foundation/events/Battle.h"
#include "game/foundation/events/Home.h"
#include "game/foundation/events/Popups.h"
#include "game/foundation/events/Scenes.h"
#include "tests/support/Trace.h"

namespace Radez::QV {
namespace {

using namespace Events;

TEST(Messages, ShowTheirLatestValuesToWhoeverIsCalledNext) {
  Trace trace;
  Broker& global = Postman::GlobalBroker();
  const auto listen = [&](const std::string& name) {
    global.Receive<PopupClosedEvent>().Subscribe([&trace, name](const PopupClosedEvent& closed) {
      trace.Add(name + std::to_string(closed.PopupID()));
      // Publishing 2 inside the handling of 1 refills the shared instance. All three hear 2 in the
      // nested round, and when the outer round reaches c the instance already says 2, hence "c2
      // c2" and no "c1".
      if (name == "b" && closed.PopupID() == 1) PopupClosedEvent::Get(2).PublishGlobal();
    });
  };
  for (const char* name : {"a", "b", "c"}) listen(name);
  // Get alone only fills the instance; nobody hears the 7.
  PopupClosedEvent::Get(7);
  PopupClosedEvent::Get(1).PublishGlobal();
  EXPECT_EQ(trace.Take(), "a1 b1 a2 b2 c2 c2");

  // An event object of one's own does not touch the shared instance, which stays at 2 below and is
  // the only one that the clean-up sets back to 0.
  PopupClosedEvent own;
  own.Set(5).PublishGlobal();
  EXPECT_EQ(trace.Take(), "a5 b5 c5");
  EXPECT_EQ(PopupClosedEvent::Instance().PopupID(), 2u);

  UsersReloaded::Get();
  QVEvent<>::CleanUpAll();
  EXPECT_EQ(PopupClosedEvent::Instance().PopupID(), 0u);
  EXPECT_EQ(own.PopupID(), 5u);
}

TEST(Messages, OfASceneAndItsObjectsEndSilentlyWithIt) {
  Trace trace;
  const Ref<SceneObject> actor = Engine::NewObject("actor"), rock = Engine::NewObject("rock");
  Battle::Attack::Get().PublishObject(actor);  // nobody has asked for its broker yet
  const std::shared_ptr<Broker> broker = Postman::GetObjectBroker(actor);
  EXPECT_EQ(Postman::GetObjectBroker(actor), broker);
  // Find does not create a broker, while Get does.
  EXPECT_EQ(Postman::FindObjectBroker(rock), nullptr);
  trace.Follow(broker->Receive<Battle::Attack>().AsUnit());
  trace.Follow(Postman::SceneBroker().Receive<Battle::BattleStart>().AsUnit());
  trace.Follow(Postman::GlobalBroker().Receive<CleanupEvent>().AsUnit());
  Battle::Attack::Get().PublishObject(actor);
  Battle::BattleStart::Get().PublishScene();
  EXPECT_EQ(trace.Take(), ". .");

  Engine::Destroy(rock);
  Engine::FrameLoop::Step();
  // A destroyed object gets no broker, not even a new one.
  EXPECT_EQ(Postman::GetObjectBroker(rock), nullptr);
  Postman::OnSceneUnloaded();
  // Publishing to a broker kept from before the unload must do nothing. The empty trace also shows
  // that subscribers were given no end signal, only silence.
  broker->Publish(Battle::Attack::Instance());
  Battle::Attack::Get().PublishObject(actor);
  Battle::BattleStart::Get().PublishScene();
  EXPECT_EQ(trace.Take(), "");
  // The actor has outlived the unload and receives a fresh broker.
  EXPECT_NE(Postman::GetObjectBroker(actor), broker);
  CleanupEvent::Get().PublishGlobal();
  EXPECT_EQ(trace.Take(), ".");
}

TEST(Messages, CanBeReadInALog) {
  EXPECT_EQ(Battle::BattleStart::Instance().ToString(), "[BattleStart]");
  EXPECT_EQ(PopupCloseOrderEvent::Get(3, true).ToString(), "[PopupCloseOrderEvent: param1=3, param2=True]");
  // A null pointer is written as nothing between the equals sign and the comma.
  EXPECT_EQ(LoadedSceneEvent::Get("HomeScene", nullptr, false).ToString(), "[LoadedSceneEvent: param1=HomeScene, param2=, param3=False]");
  EXPECT_EQ(Battle::Dodge::Get({1, 0, 0}, {}).ToString(), "[Dodge: param1=(1.0, 0.0, 0.0), param2=(0.0, 0.0)]");
}

#if __has_feature(address_sanitizer)
// The hook below takes lambdas without captures, so the count has to be a global.
int allocations = 0;

TEST(Messages, CostNoMemoryToPublish) {
  __sanitizer_install_malloc_and_free_hooks([](const volatile void*, std::size_t) { ++allocations; }, [](const volatile void*) {});
  int heard = 0;
  Postman::GlobalBroker().Receive<LevelUpEvent>().Subscribe([&](const LevelUpEvent& up) { heard += up.Key().starts_with("a key"); });
  const auto publish = [] { LevelUpEvent::Get("a key that is too long to lie inside a string").PublishGlobal(); };
  // The first round may allocate, to give the shared instance room for the long key. The second
  // must reuse that room.
  publish();
  const int before = allocations;
  publish();
  EXPECT_EQ(allocations, before);
  EXPECT_EQ(heard, 2);
}
#endif

}  // namespace
}  // namespace Radez::QV
