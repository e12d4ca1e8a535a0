/*
 * Lays a shadow object on the ground under a model in each late frame. OnCreated finds the model's
 * shadow locator and makes the shadow; OnLateFrame casts a ray down from the locator, then places,
 * tilts and scales the shadow or hides it. The shadow is not a child of the model, so enabling,
 * disabling and destroying have to be passed on to it.
 */
#include "game/battle/models/SimpleShadowCaster.h"

#include "engine/data/content/BuiltIn.h"
#include "engine/physics/Physics.h"
#include "game/battle/models/CharacterSkeleton.h"
#include "game/foundation/objects/Layers.h"
#include "game/foundation/objects/ObjectExtensions.h"

namespace Radez::QV::Battle {
namespace {

constexpr std::uint32_t receiveShadowLayer = Layers::Mask(Layers::MapGround, Layers::GimmickWalkable);
constexpr float raycastOriginOffset = 0.25f;  // feet may stand a little in the ground
constexpr float liftAboveGround = 0.101f;

}  // namespace

REGISTER(SimpleShadowCaster)

void SimpleShadowCaster::OnCreated() {
  projectionReferencePoint = ExtensionMethods::RequireComponent<CharacterSkeleton>(Host())->GetBoneTransform(Bones::Shadow);
  characterRenderers = ExtensionMethods::RequireComponent<Rendering::RendererHolder>(Host());
  // Without a locator there is nothing to cast from. `shadow` then stays empty, which is why the
  // other callbacks test it.
  if (!projectionReferencePoint) return SetEnabled(false);
  shadow = Engine::Instantiate(Engine::BuiltIn::Load<SceneObject>("SimpleShadow"))->Transform();
  shadowRenderers = shadow->GetComponentsInChildren<Engine::Renderer>(true);
  Rendering::RendererHolder::SetEnable(shadowRenderers, false);  // until it has found the ground
}

void SimpleShadowCaster::OnEnabled() {
  if (shadow) shadow->Host()->SetActive(true);
}

void SimpleShadowCaster::OnDisabled() {
  if (shadow) shadow->Host()->SetActive(false);
}

void SimpleShadowCaster::OnLateFrame() {
  if (!shadow) return;
  using Engine::Axis::Up;
  Engine::Hit ground;
  // A hidden model costs no raycast, as the first false ends the test. With the locator at height
  // 1, the ray starts at 1.25; ground met at 0.9 puts the shadow at 1.001.
  const bool isSeen =
      characterRenderers->IsEnable() && Engine::Physics::Raycast(projectionReferencePoint->Position() + Up * raycastOriginOffset, -Up,
                                                                 std::numeric_limits<float>::infinity(), receiveShadowLayer, ground);
  Rendering::RendererHolder::SetEnable(shadowRenderers, isSeen);
  if (!isSeen) return;
  // The ground's normal becomes the shadow's up, so it lies flat on a slope too.
  shadow->SetUp(ground.Normal);
  shadow->SetPosition(ground.Point + Up * liftAboveGround);
  shadow->SetLocalScale(projectionReferencePoint->LocalScale());
  // A camera that shows the model shows its shadow: on the victory's stage that is another than in the battle.
  if (const auto& body = characterRenderers->Renderers(); !body.empty())
    Rendering::RendererHolder::SetLayer(shadowRenderers, body[0]->Host()->Layer());
}

void SimpleShadowCaster::OnDestroyed() {
  if (shadow) Engine::Destroy(Ref<SceneObject>(shadow->Host()));
}

}  // namespace Radez::QV::Battle
