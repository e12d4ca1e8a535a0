/*
 * Checks which target the targeter picks from several and when it changes its choice. The fixture
 * sets up the hero, the camera, the filter and the weights; Put then places the dummies, and
 * Targeting makes the pick, which is compared by name. One test sends a table of line-ups through
 * the same targeter and clears up after each. The other follows one targeter through several calls
 * and the loss of its target.
 */
#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "game/foundation/objects/Tags.h"
#include "game/world/targeting/Targeter.h"
#include "tests/game/world/Dummy.h"

namespace Radez::QV::Targeting {
namespace {

// A row may stop after the position: it then stands for a living minion without a radius.
struct Mark {
  const char* name;
  vec3 position;
  std::string_view tag = Tags::ActorEnemyMinion;
  float life = 1, radius = 0;
};

// A hero at the origin who looks along z and reaches 5, seen from above by a camera that shows 4 to either side.
class Aiming : public testing::Test {
protected:
  Aiming() {
    property.Filter = {.Azimuth = 270, .Elevation = 90, .AttackRange = 5};
    property.Weight = {.Distance = 10, .Azimuth = 2, .Alive = 20, .LastTarget = 4, .enemy = {.Minion = 1, .Boss = 11}};
    targeter.SetTransform(hero->Transform());
    const auto camera = Engine::NewObject("camera")->AddComponent<Engine::Camera>();
    camera->SetOrthographic(true);
    camera->SetOrthographicSize(4 / camera->Aspect());
    camera->Transform()->Set({0, 20, 0}, Engine::FromEuler(90, 0, 0));
  }

  static Ref<Target> Put(const Mark& mark) {
    const Ref<Dummy> dummy = Dummy::At(mark.name, mark.position, mark.tag);
    dummy->Life = mark.life;
    dummy->AddComponent<Engine::MeshRenderer>()->SetShape(Engine::ShapeKind::Box);
    const Ref<Target> marker = Target::MarkWhole(dummy, dummy->Host());
    marker->SetRadius(mark.radius);
    Engine::FrameLoop::Step();
    return marker;
  }

  // Declared before the targeter, which is built from its address before the constructor body
  // fills in the values, and so it also outlives the targeter.
  TargetingProperty property;
  Ref<SceneObject> hero = Engine::NewObject("hero");
  Targeter targeter{&property};
};

TEST_F(Aiming, PicksTheBestOfThoseThatItCanReach) {
  constexpr std::string_view box = Tags::Untagged, minion = Tags::ActorEnemyMinion;
  // The large mark stands at 6 with a radius of 1, and 6 - 1 = 5 is just the reach. The unseen
  // marks stand at 4.9, within the reach of 5 but beyond the 4 that the camera shows.
  const struct {
    const char* rule;
    std::vector<Mark> marks;
    const char* picked;
  } cases[] = {
      {"the nearer", {{"far", {0, 0, 4}}, {"near", {0, 0, 2}}}, "near"},
      {"the one ahead", {{"aside", {3, 0, 0}}, {"ahead", {0, 0, 3}}}, "ahead"},
      {"of equals the first", {{"left", {-2, 0, 2}}, {"right", {2, 0, 2}}}, "left"},
      {"a boss before a nearer minion", {{"minion", {0, 0, 1}}, {"boss", {0, 0, 4}, Tags::ActorEnemyBoss}}, "boss"},
      {"the living before the dead", {{"dead", {0, 0, 1}, minion, 0}, {"living", {0, 0, 4}}}, "living"},
      {"the radius adds to the reach", {{"large", {0, 0, 6}, minion, 1, 1}}, "large"},
      {"out of reach", {{"far", {0, 0, 5.1f}}}, "nobody"},
      {"behind", {{"behind", {0, 0, -2}}}, "nobody"},
      {"too steep", {{"above", {0, 3, 1}}}, "nobody"},
      {"off the screen", {{"unseen", {4.9f, 0, 0}}}, "nobody"},
      {"an enemy before a nearer box", {{"box", {0, 0, 1}, box}, {"enemy", {0, 0, 4}}}, "enemy"},
      {"a box while enemies are far", {{"box", {0, 0, 1}, box}, {"enemy", {0, 0, 6}}}, "box"},
      {"no box while an unseen enemy is near", {{"box", {0, 0, 1}, box}, {"unseen", {4.9f, 0, 0}}}, "nobody"},
  };
  for (const auto& [rule, marks, picked] : cases) {
    std::vector<Ref<Target>> markers;
    for (const Mark& mark : marks) markers.push_back(Put(mark));
    // Otherwise the pick of the row before could still count through the LastTarget weight.
    targeter.ResetCurrent();
    EXPECT_EQ(NameOf(targeter.Targeting()), picked) << rule;
    // The markers would stay candidates in the next row if they were left on.
    for (const Ref<Target>& marker : markers) marker->SetEnabled(false);
  }
}

TEST_F(Aiming, KeepsItsTargetAgainstASlightlyBetterOneAndTellsEverySetting) {
  std::vector<std::string> told;
  Postman::GetObjectBroker(hero)
      ->Receive<Events::Battle::Targeted>()
      .Subscribe([&](const Events::Battle::Targeted& aim) { told.push_back(NameOf(aim.LastOwner()) + ">" + NameOf(aim.CurrentOwner())); })
      .AddTo(hero);
  Put({"first", {3, 0, 0}});
  targeter.Targeting();
  // Both marks are 3 away and differ only in direction, whose weight of 2 does not outdo the 4 for
  // the last target. Once moved to 1 away, the second gains by distance too and wins.
  const Ref<Target> second = Put({"second", {0, 0, 3}});
  targeter.Targeting();
  second->Transform()->SetPosition({0, 0, 1});
  targeter.Targeting();
  EXPECT_EQ(told, (std::vector<std::string>{"nobody>first", "first>first", "first>second"}));

  // Taken before the destruction, to show that a reference still held then counts as null.
  const Ref<ITargetable> locked = targeter.Current();
  Engine::Destroy(second->Host());
  Engine::FrameLoop::Step();
  EXPECT_TRUE(ITargetableExtensions::IsNull(locked));
  EXPECT_EQ(NameOf(targeter.Targeting()), "first");
}

}  // namespace
}  // namespace Radez::QV::Targeting
