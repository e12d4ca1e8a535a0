/*
 * Builds a jointed figure out of simple shapes, and the clips that move it, all in code.
 * BuildFigure sets up the bones as a tree of scene objects and hangs scaled shapes on them, while
 * MakeController makes the clips and the states that play them. The two halves meet in the bones'
 * names: a channel finds its bone by a path such as "hips/chest/leftArm", so a name changed in one
 * place must change in the other.
 */
#include "game/battle/trial/Figure.h"

#include "engine/core/Transform.h"

namespace Radez::QV::Battle::Trial {
namespace {

using Keys = std::vector<std::pair<float, float>>;

// The keys are cleared first so that the curve holds just the given pairs. They are not sorted, so
// list them by rising time.
Curve Smooth(const Keys& keys) {
  Curve curve;
  curve.keys.clear();
  for (const auto& [time, value] : keys) {
    CurveKey key;
    key.time = time;
    key.value = value;
    curve.keys.push_back(key);
  }
  return curve;
}

// The three curves are the angles about x, y and z. The one about y stays 0, so no clip turns the
// figure away from its heading. A single key stands for an angle that does not change.
AnimationChannel Turn(const char* bone, const Keys& pitch, const Keys& roll = {{0, 0}}) {
  AnimationChannel channel;
  channel.path = bone;
  channel.value = AnimatedValue::Rotation;
  channel.curves = {Smooth(pitch), Smooth({{0, 0}}), Smooth(roll)};
  return channel;
}

// x and z stay 0, so a clip cannot carry the body away from the object that the actor moves.
AnimationChannel Height(const Keys& height) {
  AnimationChannel channel;
  channel.path = "hips";
  channel.curves = {Smooth({{0, 0}}), Smooth(height), Smooth({{0, 0}})};
  return channel;
}

AnimationEvent At(float time, const char* method) {
  AnimationEvent event;
  event.time = time;
  event.method = method;
  return event;
}

Ref<AnimationClip> MakeClip(AssetSet& set, const char* name, float length, bool loops, std::vector<AnimationChannel> channels,
                            std::vector<AnimationEvent> events = {}) {
  const Ref<AnimationClip> clip = set.Add(std::make_unique<AnimationClip>());
  clip->SetName(name);
  clip->SetLength(length);
  clip->SetLoops(loops);
  clip->Channels() = std::move(channels);
  clip->Events() = std::move(events);
  return clip;
}

// With a `next` the state leaves for it by itself. Walker::IsFree waits for that return to "Move",
// so an action without a `next` would leave its actor stuck.
AnimatorState MakeState(const char* name, const Ref<AnimationClip>& clip, const char* next = nullptr) {
  AnimatorState state;
  state.name = name;
  state.clip = clip;
  if (next) {
    AnimatorTransition transition;
    transition.to = next;
    transition.exitTime = 1.0f;
    transition.duration = 0.15f;
    state.transitions = {transition};
  }
  return state;
}

// Each clip drives the same seven channels, so none leaves a limb in the pose of the clip before.
// The looping ones end on the values they start with, which hides the seam.
Ref<AnimatorController> MakeController(AssetSet& set) {
  const char* const left = "hips/leftLeg";
  const char* const right = "hips/rightLeg";
  const char* const leftArm = "hips/chest/leftArm";
  const char* const rightArm = "hips/chest/rightArm";
  const auto idle =
      MakeClip(set, "idle", 2, true,
               {Height({{0, 0.9f}, {1, 0.88f}, {2, 0.9f}}), Turn("hips", {{0, 0}}), Turn("hips/chest", {{0, 2}, {1, 5}, {2, 2}}),
                Turn(left, {{0, 0}}), Turn(right, {{0, 0}}), Turn(leftArm, {{0, 4}, {1, 8}, {2, 4}}, {{0, -8}}),
                Turn(rightArm, {{0, -10}, {1, -14}, {2, -10}}, {{0, 8}})});
  // Each arm swings against the leg of its own side. One cycle of 0.6 seconds holds two strides,
  // so Step is called twice, 0.3 seconds apart.
  const auto run = MakeClip(
      set, "run", 0.6f, true,
      {Height({{0, 0.86f}, {0.15f, 0.95f}, {0.3f, 0.86f}, {0.45f, 0.95f}, {0.6f, 0.86f}}), Turn("hips", {{0, 8}}),
       Turn("hips/chest", {{0, 6}}), Turn(left, {{0, -45}, {0.3f, 45}, {0.6f, -45}}), Turn(right, {{0, 45}, {0.3f, -45}, {0.6f, 45}}),
       Turn(leftArm, {{0, 50}, {0.3f, -40}, {0.6f, 50}}, {{0, -8}}), Turn(rightArm, {{0, -40}, {0.3f, 50}, {0.6f, -40}}, {{0, 8}})},
      {At(0.05f, "Step"), At(0.35f, "Step")});
  // The sword arm starts raised and comes down between 0.1 and 0.22 seconds; Strike at 0.18 falls
  // within that swing.
  const auto attack = MakeClip(set, "attack", 0.55f, false,
                               {Height({{0, 0.9f}, {0.2f, 0.8f}, {0.55f, 0.9f}}), Turn("hips", {{0, 0}, {0.2f, 14}, {0.55f, 0}}),
                                Turn("hips/chest", {{0, -12}, {0.2f, 22}, {0.55f, 0}}), Turn(left, {{0, 0}, {0.2f, -30}, {0.55f, 0}}),
                                Turn(right, {{0, 0}, {0.2f, 25}, {0.55f, 0}}), Turn(leftArm, {{0, 0}, {0.2f, 35}, {0.55f, 0}}, {{0, -10}}),
                                Turn(rightArm, {{0, -165}, {0.1f, -170}, {0.22f, -35}, {0.55f, -10}}, {{0, 6}})},
                               {At(0.18f, "Strike")});
  // The figure lies from 0.25 to 1 second and is up again at 1.4.
  const auto down = MakeClip(
      set, "down", 1.4f, false,
      {Height({{0, 0.9f}, {0.25f, 0.25f}, {1, 0.25f}, {1.4f, 0.9f}}), Turn("hips", {{0, 0}, {0.25f, -85}, {1, -85}, {1.4f, 0}}),
       Turn("hips/chest", {{0, 0}}), Turn(left, {{0, 0}, {0.25f, -20}, {1.4f, 0}}), Turn(right, {{0, 0}, {0.25f, 10}, {1.4f, 0}}),
       Turn(leftArm, {{0, 0}, {0.25f, -60}, {1.4f, 0}}, {{0, -30}}), Turn(rightArm, {{0, 0}, {0.25f, -50}, {1.4f, 0}}, {{0, 30}})});

  const Ref<AnimatorController> controller = set.Add(std::make_unique<AnimatorController>());
  AnimatorParameter velocity;
  velocity.name = "Velocity";
  controller->Parameters() = {velocity};
  // Move has no clip of its own but blends two by "Velocity", idle at 0 and run at 1, the range
  // that Walker::Walk feeds in. The actors ask for the three states by these names.
  AnimatorState move = MakeState("Move", {});
  move.blendX = "Velocity";
  move.loops = true;
  move.motions.resize(2);
  move.motions[0].clip = idle;
  move.motions[1].clip = run;
  move.motions[1].at = vec2(1, 0);
  AnimatorLayer layer;
  layer.states = {move, MakeState("Attack", attack, "Move"), MakeState("Down", down, "Move")};
  controller->Layers() = {layer};
  return controller;
}

Ref<SceneObject> Bone(const char* name, const Ref<SceneObject>& parent, vec3 place) {
  const Ref<SceneObject> bone = NewObject(name, parent->Transform());
  bone->Transform()->SetLocalPosition(place);
  return bone;
}

// A piece is an object of its own so that its scale does not stretch the bones below the same
// parent.
void Piece(const Ref<SceneObject>& bone, ShapeKind shape, Colour colour, vec3 place, vec3 size) {
  const Ref<SceneObject> piece = Bone("piece", bone, place);
  piece->Transform()->SetLocalScale(size);
  const Ref<MeshRenderer> renderer = piece->AddComponent<MeshRenderer>();
  renderer->SetShape(shape);
  renderer->SetColour(colour);
}

}  // namespace

Ref<Animator> BuildFigure(SceneObject& object, Colour clothes, Colour hair) {
  constexpr Colour skin{0.98f, 0.82f, 0.70f}, leather{0.36f, 0.25f, 0.22f}, steel{0.85f, 0.89f, 0.97f}, gold{0.95f, 0.75f, 0.35f};
  const Ref<SceneObject> root(&object), hips = Bone("hips", root, {0, 0.9f, 0}), chest = Bone("chest", hips, {0, 0.12f, 0});
  Piece(hips, ShapeKind::Capsule, clothes, {0, 0, 0}, {0.42f, 0.18f, 0.32f});
  Piece(chest, ShapeKind::Capsule, clothes, {0, 0.25f, 0}, {0.46f, 0.3f, 0.34f});
  Piece(chest, ShapeKind::Box, gold, {0, 0.02f, 0}, {0.44f, 0.07f, 0.34f});
  Piece(chest, ShapeKind::Sphere, skin, {0, 0.78f, 0.02f}, {0.44f, 0.46f, 0.42f});
  Piece(chest, ShapeKind::Sphere, hair, {0, 0.84f, -0.05f}, {0.5f, 0.46f, 0.46f});
  // Each pass builds one side, with x mirrored by the sign: -1 gives the left limbs, 1 the right
  // ones and the sword.
  for (const float side : {-1.0f, 1.0f}) {
    Piece(chest, ShapeKind::Sphere, leather, {side * 0.09f, 0.77f, 0.215f}, vec3(0.05f, 0.08f, 0.03f));
    const Ref<SceneObject> arm = Bone(side < 0 ? "leftArm" : "rightArm", chest, {side * 0.3f, 0.42f, 0});
    Piece(arm, ShapeKind::Capsule, clothes, {0, -0.14f, 0}, {0.15f, 0.16f, 0.15f});
    Piece(arm, ShapeKind::Capsule, skin, {0, -0.36f, 0}, {0.12f, 0.14f, 0.12f});
    if (side > 0) {
      Piece(arm, ShapeKind::Box, steel, {0, -0.5f, 0.5f}, {0.05f, 0.12f, 0.85f});
      Piece(arm, ShapeKind::Box, gold, {0, -0.5f, 0.08f}, {0.08f, 0.3f, 0.06f});
    }
    const Ref<SceneObject> leg = Bone(side < 0 ? "leftLeg" : "rightLeg", hips, {side * 0.13f, -0.08f, 0});
    Piece(leg, ShapeKind::Capsule, leather, {0, -0.4f, 0}, {0.17f, 0.38f, 0.17f});
    Piece(leg, ShapeKind::Box, leather, {0, -0.76f, 0.06f}, {0.17f, 0.1f, 0.32f});
  }
  root->AddComponent<MeshRenderer>()->SetShadow(0.55f);
  auto set = std::make_shared<AssetSet>();
  // The set is a local here; holding it at the root keeps the clips and the controller alive after
  // the return.
  root->Hold(set);
  const Ref<Animator> animator = root->AddComponent<Animator>();
  animator->SetController(MakeController(*set));
  return animator;
}

}  // namespace Radez::QV::Battle::Trial
