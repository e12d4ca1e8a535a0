/*
 * Checks the parts of the scene that end up in a picture: cameras, renderers, lights with their
 * air, and particles. The earlier cases ask the components directly. Those with the Shown fixture
 * build objects from written content, let frames pass and look at the shared Picture that results.
 * Time moves only through FrameLoop::Steps, so a case decides exactly how much of it has gone by.
 */
#include <gtest/gtest.h>

#include "engine/animation/AnimationClip.h"
#include "engine/core/Single.h"
#include "engine/core/Transform.h"
#include "engine/data/content/ContentNode.h"
#include "engine/data/content/ContentReader.h"
#include "engine/maths/Random.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/render/Light.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/PostProcessing.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Texture.h"

namespace Engine {
namespace {

// Stands at z = -10 and looks along z, so the origin is 10 in front of it. The tag makes it a
// candidate for Camera::Main.
Ref<Camera> MakeCamera(vec3 position = {0, 0, -10}) {
  const Ref<SceneObject> object = NewObject("camera");
  object->SetTag("MainCamera");
  object->Transform()->SetPosition(position);
  return object->AddComponent<Camera>();
}

TEST(Cameras, TellWhereThingsLieOnTheScreenAndBack) {
  const Ref<Camera> camera = MakeCamera();
  // Screen points are in pixels, with the distance as z: the origin lies in the middle of 720 by
  // 1280, 10 away.
  EXPECT_TRUE(Same(camera->WorldToScreenPoint({0, 0, 0}), vec3(360, 640, 10)));
  for (const bool isFlat : {false, true}) {
    camera->SetOrthographic(isFlat);
    for (const vec3& point : {vec3(1, 2, 3), vec3(-2, 0, 40)}) {
      const vec3 back = camera->ScreenToWorldPoint(camera->WorldToScreenPoint(point));
      EXPECT_LT(glm::distance(back, point), 0.001f);
    }
  }
  camera->SetOrthographic(false);
  // Dividing by a negative depth swaps the sides, so x = 1 behind the camera lands left of the
  // middle. A point beside the camera has depth 0 and must not end in a division by zero.
  const vec3 behind = camera->WorldToScreenPoint({1, 0, -20}), beside = camera->WorldToScreenPoint({1, 0, -10});
  EXPECT_LT(behind.z, 0);
  EXPECT_LT(behind.x, 360) << "mirrored";
  EXPECT_TRUE(std::isfinite(beside.x) && std::isfinite(beside.y));

  // A smaller picture of the world shows the same.
  const vec3 part = camera->WorldToViewportPoint({1, 1, 0});
  auto set = std::make_shared<AssetSet>();
  const Ref<RenderTexture> texture = set->Add(std::make_unique<RenderTexture>());
  // Half the size but the same proportions, so a place given as a part of the view does not
  // change.
  texture->Resize(360, 640);
  camera->SetTargetTexture(texture);
  EXPECT_TRUE(Same(camera->WorldToViewportPoint({1, 1, 0}), part));
  EXPECT_EQ(camera->TargetSize(), vec2(360, 640));
}

// c has the greatest depth and still comes first, because its texture must be ready before others
// show it. The rest follow by rising depth.
TEST(Cameras, AreDrawnByDepthButThoseForTexturesFirst) {
  const Ref<Camera> a = MakeCamera(), b = MakeCamera(), c = MakeCamera();
  auto set = std::make_shared<AssetSet>();
  a->SetDepth(2);
  b->SetDepth(1);
  c->SetDepth(3);
  c->SetTargetTexture(set->Add(std::make_unique<RenderTexture>()));
  EXPECT_EQ(CamerasInOrder(), (std::vector<Camera*>{c.Get(), b.Get(), a.Get()}));
  EXPECT_EQ(Camera::Main(), a);
  // A camera that is switched off is passed over, and the next one takes its place.
  a->SetEnabled(false);
  EXPECT_EQ(Camera::Main(), b);
}

TEST(Renderers, AreVisibleWhenACameraCanSeeThem) {
  const Ref<Camera> camera = MakeCamera();
  const Ref<MeshRenderer> box = NewObject("box")->AddComponent<MeshRenderer>();
  box->SetShape(ShapeKind::Box);
  EXPECT_TRUE(box->IsVisible());
  box->Transform()->SetPosition({0, 0, -20});
  EXPECT_FALSE(box->IsVisible()) << "behind the camera";
  box->Transform()->SetPosition({0, 50, 0});
  EXPECT_FALSE(box->IsVisible());
  // The box itself is still at y = 50; it is the bounds that count, and these now reach into the
  // view.
  box->SetLocalBounds({vec3(0), vec3(100)});
  EXPECT_TRUE(box->IsVisible());
  // The mask is a set of bits: 2 stands for layer 1, while the box is still on layer 0.
  camera->SetCullingMask(2);
  EXPECT_FALSE(box->IsVisible());
  box->Host()->SetLayer(1);
  EXPECT_TRUE(box->IsVisible());
}

// Setting a block replaces the renderer's values, so whoever changes one property must read the
// block first. Done that way, two writers keep each other's values: the slider and the flash both
// survive.
TEST(Renderers, ShareOneBlockOfProperties) {
  const Ref<MeshRenderer> box = NewObject("box")->AddComponent<MeshRenderer>();
  PropertyBlock block;
  box->GetPropertyBlock(block);
  // A property nobody has set reads as clear.
  EXPECT_EQ(block.GetColor(ShaderProperty::Flash), Colour::Clear);
  block.SetFloat(ShaderProperty::OutlineSlider, 3);
  box->SetPropertyBlock(block);
  PropertyBlock other;
  box->GetPropertyBlock(other);
  other.SetColor(ShaderProperty::Flash, Colour::White);
  box->SetPropertyBlock(other);
  box->GetPropertyBlock(block);
  EXPECT_EQ(block.GetFloat(ShaderProperty::OutlineSlider), 3);
  EXPECT_EQ(block.GetColor(ShaderProperty::Flash), Colour::White);
}

TEST(Particles, LiveAndEndByTheClock) {
  const Ref<ParticleSystem> effect = NewObject("effect")->AddComponent<ParticleSystem>();
  effect->SetLoop(false);
  effect->SetDuration(0.5f);
  // One second is past the duration of 0.5, so nothing new comes, but the particles already there
  // live on. After the next second they have ended too.
  FrameLoop::Steps(10, Seconds(0.1));
  EXPECT_FALSE(effect->IsEmitting());
  EXPECT_TRUE(effect->IsAlive());
  FrameLoop::Steps(10, Seconds(0.1));
  EXPECT_FALSE(effect->IsAlive());

  effect->Host()->SetActive(false);
  effect->Host()->SetActive(true);
  EXPECT_TRUE(effect->IsEmitting()) << "off and on begins anew";
  // With the clock's scale at 0 frames pass without time, so no particle appears; Advance moves
  // the effect all the same.
  Clock::SetScale(0);
  FrameLoop::Steps(10, Seconds(0.1));
  EXPECT_EQ(effect->ParticleCount(), 0);
  effect->Advance(0.4f);
  const int moved = effect->ParticleCount();
  EXPECT_GT(moved, 0);
  Clock::SetScale(1);
  // Once advanced by hand, the effect no longer follows the clock, even at full speed, until Play
  // is called.
  FrameLoop::Steps(20, Seconds(0.1));
  EXPECT_EQ(effect->ParticleCount(), moved) << "held by hand until it plays";
  effect->Play();
  effect->Stop();
  FrameLoop::Steps(20, Seconds(0.1));
  EXPECT_FALSE(effect->IsAlive());
}

// The same seed must give the same first number whether or not an effect ran in between, so
// particles may not draw from the game's generator.
TEST(Particles, LeaveTheLuckOfTheGameAlone) {
  Random::Seed(7);
  const float expected = Random::Value();
  Random::Seed(7);
  const Ref<ParticleSystem> effect = NewObject("effect")->AddComponent<ParticleSystem>();
  effect->Advance(0.5f);
  // Without any particles the comparison would prove nothing.
  ASSERT_GT(effect->ParticleCount(), 0);
  EXPECT_EQ(Random::Value(), expected);
}

// What a frame would show, of objects that are written as content.
struct Shown : testing::Test {
  Shown() { Screen::ShowOn(display.get()); }
  // Takes the display away from Screen before the member that owns it is destroyed.
  ~Shown() override { Screen::ShowOn(nullptr); }

  // Reads the text as a list of one object, registers that object as a template and returns a copy
  // placed in the scene.
  Ref<SceneObject> Make(const std::string& yaml) {
    SceneObject* original = ReadObjects(ParseContent('[' + yaml + ']', "test"), "test", *set).at(0);
    set->AddTemplate(*original);
    return Instantiate(Ref<SceneObject>(original));
  }
  // Runs frames of a tenth of a second, so times are rounded to tenths. The result refers to the
  // one shared Picture: later calls change what an earlier reference shows, and whoever needs the
  // old state must copy it.
  static const Picture& After(float seconds) {
    FrameLoop::Steps(std::lround(seconds * 10), Seconds(0.1));
    return Single<Picture>();
  }

  std::shared_ptr<AssetSet> set = std::make_shared<AssetSet>();
  std::unique_ptr<Display> display = WithoutWindow();
};

TEST_F(Shown, AMapsNightKeepsOutOfAPopupAndEndsWithTheMap) {
  // View 0 shows only layer 13 and view 1 only layer 24. The night reaches the first; the second
  // keeps plain air, and the lamp shines on its own layer alone.
  MakeCamera()->SetCullingMask(1 << 13);
  MakeCamera()->SetCullingMask(1 << 24);
  Make("{name: town, components: [Atmosphere: {fogEnd: 10}]}");
  // While two atmospheres exist, the later one holds. Once it is destroyed, the town's fog end of
  // 10 must return.
  const Ref<SceneObject> map = Make("{name: map, components: [Atmosphere: {fogEnd: 20}]}");
  Make("{name: lamp, layer: 24, components: [Light]}");
  const Picture& picture = After(0.1f);
  EXPECT_EQ(picture.views[0].air.fog.end, 20);
  EXPECT_EQ(picture.views[1].air, Picture::Air());
  EXPECT_EQ(picture.lights.at(0).layers, 1u << 24);
  Destroy(map);
  EXPECT_EQ(After(0.2f).views[0].air.fog.end, 10);
}

TEST_F(Shown, ASkinFindsItsBonesByNameAndMovesAsTheyDo) {
  const Ref<SceneObject> figure = Make(
      "{name: figure, position: [9, 0, 0], children: [{name: skin, components: [SkinnedMeshRenderer]}, {name: Arm, position: [0, 3, 0]}]}");
  const Ref<Mesh> mesh = set->Add(std::make_unique<Mesh>());
  // The figure has no Tail, so that bone stays at rest. The Arm stands at y = 3 and its matrix
  // takes off 1, which leaves a shift of 2.
  mesh->Set({.vertices = {{}, {}, {}}, .triangles = {0, 1, 2}, .bones = {{"Tail"}, {"Arm", glm::translate(mat4(1), vec3(0, -1, 0))}}});
  figure->GetComponentInChildren<MeshRenderer>()->SetMesh(mesh);
  const Picture& picture = After(0.1f);
  ASSERT_EQ(picture.items.at(0).boneCount, 2u);
  EXPECT_EQ(picture.bones[0][1], vec4(0, 1, 0, 0)) << "a missing bone rests";
  EXPECT_EQ(picture.bones[1][1], vec4(0, 1, 0, 2));
  // The figure stands at x = 9, but the bones are relative to it; otherwise that 9 would be added
  // twice.
  EXPECT_EQ(picture.bones[1][0].w, 0) << "the figure's place counts once";
}

TEST_F(Shown, ParticlesWaitGrowWithTheirObjectAndFollowItOntoACanvas) {
  MakeCamera();
  for (const std::string staysInWorld : {"true", "false"}) {
    const Ref<SceneObject> effect = Make(
        "{name: effect, scale: 3, components: [ParticleSystem: {delay: 0.25, rate: 0, burst: 1, shape: Point, lifetime: {From: 9, To: 9},"
        " startAngle: {From: 0, To: 0}, shrinks: false, staysInWorld: " +
        staysInWorld + "}]}");
    // 0.2 seconds are within the delay of 0.25, so nothing may be seen yet.
    EXPECT_TRUE(After(0.2f).world.vertices.empty());
    // A copy, since the shared picture changes with the frames that follow.
    const std::vector<Picture::Vertex> corners = After(0.6f).world.vertices;
    ASSERT_EQ(corners.size(), 4u);
    // Corner 2 is the upper right one: 0.3 from the particle's middle on both axes, which has
    // risen to 1.5 under an object scaled by 3.
    EXPECT_TRUE(Same(corners[2].position, vec3(0.3f, 1.5f + 0.3f, 0))) << ToText(corners[2].position);

    // Under a canvas the same particle must move from the world's quads to those of the canvas,
    // and back again when it leaves, without ever being in both.
    effect->Transform()->SetParent(Make("{name: canvas, components: [Canvas]}")->Transform(), false);
    const Picture& picture = After(0.1f);
    EXPECT_EQ(std::pair(picture.world.vertices.size(), picture.canvas.vertices.size()), std::pair(0ul, 4ul));
    effect->Transform()->SetParent({}, false);
    After(0.1f);
    EXPECT_EQ(std::pair(picture.world.vertices.size(), picture.canvas.vertices.size()), std::pair(4ul, 0ul));
    Destroy(effect);
  }
}

TEST_F(Shown, ParticlesFadeBeforeTheyFillTheLens) {
  Make("{name: camera, components: [Camera: {clearance: 4}]}");
  // Standing still, living long, ending in white and tied to its object, the particle keeps its
  // looks, so only the distance can change its alpha.
  const Ref<SceneObject> puff = Make(
      "{name: puff, components: [ParticleSystem: {rate: 0, burst: 1, shape: Point, speed: {From: 0, To: 0}, lifetime: {From: 9, To: 9},"
      " endColor: '#ffffff', staysInWorld: false}]}");
  // At 9 it is beyond the clearance of 4 and full, at 3 half faded, at 1.5 gone.
  for (const auto& [distance, alpha] : {std::pair(9.0f, 1.0f), {3, 0.5f}, {1.5f, 0}}) {
    puff->Transform()->SetPosition({0, 0, distance});
    EXPECT_NEAR(Unpacked(After(0.1f).world.vertices.at(0).colour).a, alpha, 0.01f) << distance;
  }
}

TEST_F(Shown, ARibbonRunsWithoutGapsAlongTheWayOfItsObject) {
  MakeCamera();
  const Ref<SceneObject> trail = Make(
      "{name: trail, components: [ParticleSystem: {facing: Ribbon, rate: 60, shape: Point, speed: {From: 0, To: 0}, shrinks: false}]}");
  for (int step = 1; step <= 4; ++step) {
    trail->Transform()->SetPosition({step, 0, 0});
    After(0.1f);
  }
  const auto& corners = Single<Picture>().world.vertices;
  ASSERT_GE(corners.size(), 12u);
  // Each quad must begin with the very corners the one before ended with: its 0 and 3 are the
  // other's 1 and 2, in colour and texture as well. The earlier quad is also checked to be 0.2
  // wide.
  for (std::size_t quad = 4; quad < corners.size(); quad += 4) {
    EXPECT_EQ(corners[quad], corners[quad - 3]);
    EXPECT_EQ(corners[quad + 3], corners[quad - 2]);
    EXPECT_NEAR(std::abs(corners[quad - 4].position.y - corners[quad - 1].position.y), 0.2f, 0.001f);
  }
  // The ribbon has to reach up to the object, which stands at x = 4 in the end.
  EXPECT_EQ(corners[corners.size() - 2].position.x, 4);
}

TEST_F(Shown, APictureOfTilesIsLeafedThroughRowByRow) {
  MakeCamera();
  Make("{name: puff, components: [ParticleSystem: {rate: 0, burst: 1, tiles: [2, 2]}]}");
  // The times add up, as the same particle lives on. Corner 0 is the lower left of a tile: upper
  // left, then upper right at v = 0.5, then the lower row at 0.
  for (const auto& [seconds, corner] : {std::pair(0.2f, vec2(0, 0.5f)), {0.3f, vec2(0.5f, 0.5f)}, {0.2f, vec2(0, 0)}})
    EXPECT_EQ(After(seconds).world.vertices.at(0).uv, corner);
}

TEST_F(Shown, AHeldParticleStaysOneUntilItsLoopEnds) {
  const auto mark =
      Make("{name: mark, components: [ParticleSystem: {rate: 0, burst: 1, isHeld: true, duration: 0.35}]}")->GetComponent<ParticleSystem>();
  // Thirty frames are 3 seconds, many loops of 0.35. Neither a new loop nor Play in the middle of
  // one may add a second particle or leave a frame without any.
  for (int frame = 0; frame < 30; ++frame) {
    if (frame == 12) mark->Play();
    After(0.1f);
    ASSERT_EQ(mark->ParticleCount(), 1) << frame;
  }
  mark->SetLoop(false);
  After(1.5f);
  EXPECT_FALSE(mark->IsAlive());
}

TEST_F(Shown, AClipMovesOneChannelOfAColourAndLeavesTheOtherProperties) {
  const Ref<SceneObject> box = Make("{name: box, components: [MeshRenderer: {shape: Box}]}");
  (*AnimatedProperty::Find("Renderer._Visibility"))(*box, 0.5f);
  (*AnimatedProperty::Find("Renderer._Color.g"))(*box, 0.25f);
  // The first setter changed the visibility and the second only green. Red and blue keep their 1,
  // and the visibility is not reset by the later call.
  const Picture::Item item = After(0.1f).items.at(0);
  EXPECT_EQ(item.colour, Colour(1, 0.25f, 1));
  EXPECT_EQ(item.visibility, 0.5f);
}

}  // namespace
}  // namespace Engine
