/*
 * Calls methods of components by name on a scene object. METHODS makes a method known, the called
 * components write words into one Trace, and the order of the words shows who was reached.
 */
#include "engine/core/Methods.h"

#include <gtest/gtest.h>

#include "tests/support/Trace.h"

namespace Engine {
namespace {

Trace calls;

enum class Mood { Calm, Wild };
class Actor : public Component {
public:
  void Publish() { calls.Add("publish"); }
  void Speak(const std::string& text, float seconds) { calls.Add(text + std::to_string(static_cast<int>(seconds))); }
  void Feel(Mood mood) { calls.Add(mood == Mood::Wild ? "wild" : "calm"); }
  void Take(Ref<Component> part) { calls.Add(part ? "took" : "nothing"); }
  virtual void ムービーの終了() { calls.Add("end"); }
};
METHODS(Actor, Publish, Speak, Feel, Take, ムービーの終了)
class Hero : public Actor {
public:
  void Publish() { calls.Add("hero"); }
};
// Publish is not virtual: Hero's own entry has to win over the inherited one, while the rest is
// found in Actor.
METHODS(Hero, Publish)
class Extra : public Component {
public:
  void Publish() { calls.Add("extra"); }
};
METHODS(Extra, Publish)

TEST(Methods, AreCalledByNameOnAllWhoListThem) {
  const Ref<SceneObject> object = NewObject("object");
  const Ref<Hero> hero = object->AddComponent<Hero>();
  object->AddComponent<Extra>();
  calls.Take();
  EXPECT_TRUE(Methods::Call(*object, "Publish"));
  EXPECT_TRUE(Methods::Call(*object, "Speak", {.real = 2.5f, .text = "hello"}));
  EXPECT_TRUE(Methods::Call(*object, "Feel", {.number = 1}));
  EXPECT_TRUE(Methods::Call(*object, "Take", {.object = hero}));
  // An object is no Component, so Take gets an empty reference, but the call still counts.
  EXPECT_TRUE(Methods::Call(*object, "Take", {.object = object}));
  EXPECT_TRUE(Methods::Call(*object, "ムービーの終了"));
  EXPECT_FALSE(Methods::Call(*object, "OnFrame"));
  EXPECT_EQ(calls.Take(), "hero extra hello2 wild took nothing end");
}

}  // namespace
}  // namespace Engine
