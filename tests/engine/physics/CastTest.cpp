/*
 * Checks what casts of rays, spheres, capsules and boxes meet, how far away and in which order.
 * Many tests go through Walk, which turns a cast into a text such as "wall 4500", so one
 * comparison covers both the collider and the distance. The expected numbers follow from where the
 * shapes are put, less the half metre by which the moving shape reaches ahead.
 */
#include <gtest/gtest.h>

#include "engine/data/Log.h"
#include "engine/physics/Body.h"
#include "tests/engine/physics/Bodies.h"

namespace Engine {
namespace {

// A man-high capsule that stands on `feet`, as every actor is moved. Tells what it meets and how far away.
std::string Walk(vec3 feet, vec3 direction, float reach, std::uint32_t mask = Everything) {
  Hit hit;
  // The end points are the centres of the round ends, half a metre inside, so the capsule reaches
  // from the feet to two metres above them. The distance is rounded to a thousandth, which hides
  // small errors of calculation.
  if (!Physics::CapsuleCast(feet + vec3(0, 0.5f, 0), feet + vec3(0, 1.5f, 0), 0.5f, direction, reach, mask, hit)) return "free";
  EXPECT_LT(glm::dot(hit.Normal, direction), 0) << "the normal faces the caster";
  return hit.Collider->Name() + " " + std::to_string(std::lround(hit.Distance * 1000));
}

const vec3 ahead(0, 0, 1), back(0, 0, -1), aside(-1, 0, 0);

TEST(Casts, StopAtWhatIsEnteredAndPassWhatIsTouched) {
  for (const bool isMesh : {false, true}) {
    SCOPED_TRACE(isMesh ? "mesh" : "box");
    // A box at 6 with a depth of 2 has its face at 5, just where the fence stands. Both kinds must
    // therefore give the same numbers: 5 less the radius 0.5 is 4500.
    const Ref<Collider> wall =
        isMesh ? Ref<Collider>(StandFence("wall", {0, 0, 5}, {20, 10, 1})) : StandBox("wall", {0, 0, 6}, {20, 10, 2});
    const Ref<Collider> next =
        isMesh ? Ref<Collider>(StandFence("next", {0, 0, 9}, {20, 10, 1})) : StandBox("next", {0, 0, 10}, {20, 10, 2});
    EXPECT_EQ(Walk({0, 0, 0}, ahead, 10), "wall 4500");
    EXPECT_EQ(Walk({0, 0, 0}, ahead, 4.4f), "free");
    EXPECT_EQ(Walk({0, 0, 0}, vec3(0), 10), "free");
    // Exactly touching and a millimetre inside must behave alike. Only the direction decides: a
    // slant of 0.01 into the wall stops at 0, the same slant away from it passes, so an actor can
    // slide along a wall.
    for (const float depth : {0.0f, 0.001f}) {
      const vec3 touching(0, 0, 4.5f + depth);
      EXPECT_EQ(Walk(touching, ahead, 10), "wall 0") << depth;
      EXPECT_EQ(Walk(touching, aside, 10), "free") << depth;
      EXPECT_EQ(Walk(touching, Normalized(vec3(-1, 0, -0.01f)), 10), "free") << depth;
      EXPECT_EQ(Walk(touching, Normalized(vec3(-1, 0, 0.01f)), 10), "wall 0") << depth;
      EXPECT_EQ(Walk(touching, back, 10), "free") << depth;
    }
    // The capsule's front is at 5.3, well behind the wall's face, so the wall no longer counts.
    // The next one is met at 9 - 0.5 - 4.8 = 3.7.
    EXPECT_EQ(Walk({0, 0, 4.8f}, ahead, 10), "next 3700") << "begun deep inside, it passes";
    EXPECT_EQ(Walk({0, 0, 4.8f}, aside, 9), "free") << "along what it stands in";
    // Clears the way for the second round, which puts its shapes in the same place.
    wall->Host()->SetActive(false);
    next->Host()->SetActive(false);
  }
}

TEST(Casts, SeeThisMoment) {
  const Ref<BoxCollider> wall = StandBox("wall", {0, 1, 3}, {1, 1, 1}, 4);
  const Ref<SceneObject> room = NewObject("room");
  const vec3 feet(0);
  // No frame runs in this test: each change must show in the very next cast. The wall's face is at
  // 2.5, so the capsule goes 2.
  EXPECT_EQ(Walk(feet, ahead, 10), "wall 2000");
  wall->Transform()->SetPosition({0, 1, 4});
  EXPECT_EQ(Walk(feet, ahead, 10), "wall 3000");
  wall->Transform()->SetParent(room->Transform());
  room->Transform()->SetPosition({0, 0, 1});
  EXPECT_EQ(Walk(feet, ahead, 10), "wall 4000");
  // The scale of the parent stretches distance and size: the centre moves to 1 + 4 * 2 = 9, the
  // half depth grows to 1, and 8 - 0.5 is 7.5. With a size of 3 the half depth is 3, which leaves
  // 5.5.
  room->Transform()->SetLocalScale({1, 1, 2});
  EXPECT_EQ(Walk(feet, ahead, 10), "wall 7500");
  wall->SetSize({1, 1, 3});
  EXPECT_EQ(Walk(feet, ahead, 10), "wall 5500");
  EXPECT_EQ(Walk(feet, ahead, 10, 1u << 4), "wall 5500");
  wall->Host()->SetLayer(5);
  EXPECT_EQ(Walk(feet, ahead, 10, 1u << 4), "free");
  wall->SetEnabled(false);
  EXPECT_EQ(Walk(feet, ahead, 10), "free");
  wall->SetEnabled(true);
  room->SetActive(false);
  EXPECT_EQ(Walk(feet, ahead, 10), "free");
  room->SetActive(true);
  EXPECT_EQ(Walk(feet, ahead, 10), "wall 5500");
  Destroy(room);
  EXPECT_EQ(Walk(feet, ahead, 10), "free");
}

TEST(Casts, MeetEachKindOfShape) {
  // Turned by 45 degrees it shows an edge to the caster, the square root of 2 ahead of its centre.
  StandBox("box", {0, 0, 5}, {2, 2, 2})->Transform()->SetEuler({0, 45, 0});
  Stand<SphereCollider>("ball", {10, 0, 5})->SetRadius(1);
  const auto capsule = Stand<CapsuleCollider>("capsule", {20, 0, 5});
  capsule->SetAxis(CapsuleAxis::Z);
  // Lying along z with a height of 4, it begins 2 ahead of its centre, at 3.
  capsule->SetHeight(4);
  // A wedge whose edge looks at the caster.
  const auto wedge = StandMesh("wedge", {{29, -1, 6}, {31, -1, 6}, {30, -1, 5}, {29, 1, 6}, {31, 1, 6}, {30, 1, 5}},
                               {0, 1, 2, 3, 5, 4, 0, 3, 4, 0, 4, 1, 1, 4, 5, 1, 5, 2, 2, 5, 3, 2, 3, 0});
  wedge->SetConvex(true);
  StandFence("fence", {40, -1, 5}, {3, 2, 1});
  struct Case {
    float x, ray, ball;  // how far away it is met
  };
  const float root2 = std::sqrt(2.0f);
  // A ball of radius 0.5 stops half a metre before the point the ray meets, for each of these
  // shapes. The fence at x = 40 is the one that has no inside, so it alone is met from behind at
  // the end.
  for (const auto& [x, ray, ball] : {Case{0, 5 - root2, 4.5f - root2}, {10, 4, 3.5f}, {20, 3, 2.5f}, {30, 5, 4.5f}, {40, 5, 4.5f}}) {
    SCOPED_TRACE(x);
    Hit hit;
    ASSERT_TRUE(Physics::Raycast({x, 0, 0}, ahead, std::numeric_limits<float>::infinity(), Everything, hit));
    EXPECT_NEAR(hit.Distance, ray, 1e-4f);
    EXPECT_TRUE(Same(hit.Point, {x, 0, hit.Distance}));
    Hit alone;
    EXPECT_TRUE(hit.Collider->Raycast({x, 0, 0}, ahead, 10, alone));
    EXPECT_EQ(alone.Distance, hit.Distance);
    ASSERT_TRUE(Physics::SphereCast({x, 0, 0}, 0.5f, ahead, 10, Everything, hit));
    EXPECT_NEAR(hit.Distance, ball, 1e-4f);
    EXPECT_NEAR(glm::distance(hit.Point, vec3(x, 0, ray)), 0, 1e-3f);
    ASSERT_TRUE(Physics::BoxCast({x, 0, 0}, {0.5f, 0.25f, 0.5f}, quat{}, ahead, 10, Everything, hit));
    EXPECT_LE(hit.Distance, ray - 0.49f);
    // From within, nothing that has an inside is met.
    EXPECT_EQ(Physics::Raycast({x, 0, 5.5f}, back, 10, Everything, hit), x == 40);
  }
}

TEST(Casts, GiveTheSideAndTriangleOfAStretchedFence) {
  const auto fence = StandFence("fence", {0, 0, 5}, {20, 100, 1});
  fence->Transform()->SetEuler({0, 30, 0});
  const vec3 front = fence->Transform()->Rotation() * back;
  Hit hit;
  // The fence can be met from both sides, and the normal turns towards the caster each time. The
  // ray strikes low, at a hundredth of the height, so it is the lower triangle 0 on either side.
  for (const vec3& side : {front, -front}) {
    const vec3 start = vec3(0, 1, 5) + side * 3.0f;
    ASSERT_TRUE(Physics::Raycast(start, -side, 10, Everything, hit));
    EXPECT_TRUE(Same(hit.Normal, side));
    EXPECT_EQ(hit.Triangle, 0);
    ASSERT_TRUE(Physics::SphereCast(start, 1, -side, 10, Everything, hit));
    EXPECT_TRUE(Same(hit.Normal, side));
    EXPECT_NEAR(hit.Distance, 2, 1e-4f);
  }
  // These corners are in the mesh's own space, without turn and scale: (1, 0, 0) cross (0, 1, 0)
  // gives (0, 0, 1).
  const auto [a, b, c] = fence->Mesh()->Triangle(0);
  EXPECT_TRUE(Same(glm::cross(b - a, c - b), ahead)) << "the front of a triangle";
}

TEST(Casts, PreferTheOlderOfEqualHits) {
  // Where colliders lie in memory and in the tree must not show.
  std::vector<Ref<BoxCollider>> walls;
  for (int i = 0; i < 9; ++i) walls.push_back(StandBox(std::to_string(i), {0, 1, 5.0f + static_cast<float>(i)}, {1, 1, 1}));
  // Moves all nine to one place, the youngest first, so the order of the moves runs against the
  // order of creation.
  for (int i = 8; i >= 0; --i) walls[static_cast<std::size_t>(i)]->Transform()->SetPosition({0, 1, 5});
  EXPECT_EQ(Walk({0, 0, 0}, ahead, 10), "0 4000");
  std::array<Hit, 4> hits;
  // Nine equal hits for four places: the four oldest must be kept, and in their order.
  ASSERT_EQ(Physics::RaycastAll({0, 1, 0}, ahead, 10, Everything, hits), 4);
  for (std::size_t i = 0; i < hits.size(); ++i) EXPECT_EQ(hits[i].Collider, walls[i]);
}

TEST(Casts, PassAMeshWithWrongTriangles) {
  Log::Recording log;
  // The index 3 points past the last of three vertices. The mesh is then left out of casts with a
  // single line in the log, and casting goes on.
  const auto broken = StandMesh("broken", {{-9, 0, 5}, {9, 0, 5}, {0, 9, 5}}, {0, 1, 3});
  EXPECT_EQ(Walk({0, 0, 0}, ahead, 10), "free");
  EXPECT_EQ(log.Take().size(), 1u);
  broken->Mesh()->SetTriangles({0, 1, 2});
  broken->SetMesh(broken->Mesh());
  EXPECT_EQ(Walk({0, 0, 0}, ahead, 10), "broken 4500");
}

TEST(Casts, GiveAllHitsNearestFirst) {
  const auto own = Stand<SphereCollider>("own");
  own->Host()->AddComponent<Body>();
  const auto trigger = StandBox("trigger", {0, 0, 3}, {1, 1, 1});
  trigger->SetTrigger(true);
  for (int i = 4; i < 8; ++i) StandBox("wall" + std::to_string(i), {0, 0, i}, {1, 1, 0.5f});
  const auto cast = [&](std::size_t room, Triggers triggers) {
    std::vector<Hit> hits(room);
    // The cast fills at most as many places as there are and returns how many it used; the rest is
    // cut off.
    hits.resize(static_cast<std::size_t>(Physics::SphereCastAll({0, 0, -0.1f}, 0.5f, ahead, 10, Everything, hits, triggers)));
    std::string names;
    for (const Hit& hit : hits) names += hit.Collider->Name() + " ";
    return names;
  };
  EXPECT_EQ(cast(9, Triggers::Include), "own trigger wall4 wall5 wall6 wall7 ");
  // Three places for five hits: the nearest stay and the farther walls are dropped.
  EXPECT_EQ(cast(3, Triggers::Ignore), "own wall4 wall5 ");
  EXPECT_EQ(cast(0, Triggers::Include), "");
  std::array<Hit, 1> hit;
  EXPECT_EQ(Physics::SphereCastAll(vec3(0, 0, -0.2f), 0.5f, ahead, 10, Everything, hit), 1);
  // Unlike the single cast that begins deep inside a wall, this one lists what it starts in, at
  // distance 0 and with the normal against the direction. Moving out again, it lists nothing.
  EXPECT_EQ(hit[0].Distance, 0);
  EXPECT_TRUE(Same(hit[0].Normal, back));
  EXPECT_EQ(Physics::SphereCastAll(vec3(0, 0, -0.2f), 0.5f, back, 10, Everything, hit), 0) << "moves out";
  EXPECT_TRUE(Physics::IsBlocked({0, 0, 2}, {0, 0, 5}, Everything));
  // The trigger fills 2.5 to 3.5 and the first wall begins at 3.75, so up to 3.6 there is nothing
  // but the trigger.
  EXPECT_FALSE(Physics::IsBlocked({0, 0, 2}, {0, 0, 3.6f}, Everything, Triggers::Ignore));

  const auto hand = Stand<SphereCollider>("hand", {5, 0, 0});
  hand->Transform()->SetParent(own->Transform());
  Hit touched;
  ASSERT_TRUE(Physics::Raycast({5, 0, -3}, ahead, 10, Everything, touched));
  // The ray meets the child's collider, but the owner is the parent above it that carries the
  // Body.
  EXPECT_EQ(touched.Owner(), own->Transform());
}

}  // namespace
}  // namespace Engine
