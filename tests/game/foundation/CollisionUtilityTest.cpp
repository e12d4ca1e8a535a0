#include "game/foundation/maths/CollisionUtility.h"

#include <gtest/gtest.h>

#include "engine/core/Scenes.h"
#include "engine/physics/Physics.h"
#include "engine/render/Mesh.h"

namespace Radez::QV {
namespace {

using Engine::Ref;
using Engine::vec3;

// A body at (10, 0, 0), twice its size and turned to the left, goes down towards a ground whose top lies at -5.
class Sweeps : public testing::Test {
protected:
  void SetUp() override {
    const auto ground = Engine::NewObject("ground");
    ground->Transform()->SetPosition({10, -6, 0});
    ground->AddComponent<Engine::BoxCollider>()->SetSize({100, 2, 100});
    body->SetLayer(1);
    body->Transform()->SetPosition({10, 0, 0});
    body->Transform()->SetLocalScale(vec3(2));
    body->Transform()->SetEuler({0, -90, 0});
  }
  // How far it falls, both ways of asking.
  float Fall(const Ref<Engine::Collider>& collider) {
    Engine::Hit hit, hits[4];
    const vec3 down(0, -1, 0);
    if (!CollisionUtility::VolumnCast(collider, body->Transform(), hit, centre, down, 100, 1)) return -1;
    EXPECT_EQ(CollisionUtility::VolumnCastAll(collider, body->Transform(), hits, centre, down, 100, 1), 1);
    EXPECT_NEAR(hits[0].Distance, hit.Distance, 1e-3);
    return hit.Distance;
  }
  const Ref<Engine::SceneObject> body = Engine::NewObject("body");
  vec3 centre{7};
};

TEST_F(Sweeps, KeepTheirSizeAndMoveTheirMiddleWithTheBody) {
  const auto box = body->AddComponent<Engine::BoxCollider>();
  box->SetCentre({0, 0, 1});
  box->SetSize({1, 3, 1});
  EXPECT_NEAR(Fall(box), 3.5f, 0.02f);
  EXPECT_TRUE(Engine::Same(centre, {8, 0, 0}));

  const auto sphere = body->AddComponent<Engine::SphereCollider>();
  sphere->SetRadius(2);
  EXPECT_NEAR(Fall(sphere), 3, 0.02f);

  const auto capsule = body->AddComponent<Engine::CapsuleCollider>();
  capsule->SetHeight(3);
  EXPECT_NEAR(Fall(capsule), 2.5f, 0.02f);  // its ends lie 1 from the middle, twice that on this body, and then comes the radius
  capsule->SetHeight(1);
  EXPECT_NEAR(Fall(capsule), 4.5f, 0.02f);
}

TEST_F(Sweeps, TakeAMeshForTheBoxAroundIt) {
  const auto set = std::make_shared<Engine::AssetSet>();
  auto mesh = set->Add(std::make_unique<Engine::Mesh>());
  mesh->SetVertices({{0, 0, 0}, {0, 2, 0}, {2, 0, 2}});
  mesh->SetTriangles({0, 1, 2});
  mesh->RecalculateBounds();
  const auto collider = body->AddComponent<Engine::MeshCollider>();
  collider->SetMesh(mesh);
  EXPECT_NEAR(Fall(collider), 6, 0.02f);
  EXPECT_TRUE(Engine::Same(centre, {8, 2, 2}));
  EXPECT_EQ(Fall({}), -1);
  EXPECT_TRUE(Engine::Same(centre, {8, 2, 2}));
}

}  // namespace
}  // namespace Radez::QV
