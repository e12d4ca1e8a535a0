/*
 * Builds a character's visible body from a template and gathers the renderer holders of body and
 * weapons in one list. Create puts the body's holder there, and CreateWeapon appends those of the
 * weapons. SetEnableAll and SetLayerAll reach only what is in the list when they are called, so
 * weapons given to a model that is hidden or on another layer need the call once more.
 */
#include "game/battle/models/CharacterModel.h"

#include "game/battle/animation/AnimationEventBridge.h"
#include "game/battle/effects/RendererFlashController.h"
#include "game/battle/models/CharacterSkeleton.h"
#include "game/battle/models/SimpleShadowCaster.h"
#include "game/battle/models/SkeletonEffectHolder.h"
#include "game/battle/models/WeaponModels.h"

namespace Radez::QV::Battle {

REGISTER(CharacterModel)
REGISTER(PoolableModel)

Ref<CharacterModel> CharacterModel::Create(const Ref<Engine::Transform>& parent, const Ref<SceneObject>& modelTemplate,
                                           const Ref<Engine::RuntimeAnimatorController>& controller, bool isShown) {
  using ExtensionMethods::RequireComponent;
  const Ref<SceneObject> instance = Engine::Instantiate(modelTemplate, parent);
  ExtensionMethods::ResetLocal(instance->Transform())->SetLocalScale(modelTemplate->Transform()->LocalScale());
  RequireComponent<Animations::AnimationEventBridge>(instance);

  const Ref<CharacterModel> model = RequireComponent<CharacterModel>(instance);
  model->rendererHolders.push_back(RequireComponent<Rendering::RendererHolder>(instance));
  model->skeleton = instance->GetComponent<Battle::CharacterSkeleton>();
  // Looked up but not added: most callers must expect none here, whereas CreateWeapon counts on
  // the skeleton above.
  model->skeletonEffects = instance->GetComponent<Battle::SkeletonEffectHolder>();
  model->animator = RequireComponent<Engine::Animator>(instance);
  model->SetEnableAll(isShown);
  model->animator->SetController(controller);
  // On its creation the shadow caster asks this same object for its renderer holder, so it comes
  // after that is in place.
  RequireComponent<SimpleShadowCaster>(instance);
  model->propertyBlock = std::make_shared<Engine::PropertyBlock>();
  return model;
}

float CharacterModel::WidthOf(const SceneObject& model) {
  float widest = 0;
  // Inactive parts count too, so a hidden model measures the same as a shown one. Without a
  // skinned mesh the width is 0.
  for (const auto& skin : model.GetComponentsInChildren<Engine::SkinnedMeshRenderer>(Engine::IncludeInactive)) {
    // Extents are half sizes, and the height is left out. At scale 1, extents of 0.4 in x and 0.7
    // in z give a width of 1.4.
    const vec3 extents = skin->LocalBounds().extents * skin->Transform()->WorldScale();
    widest = std::max({widest, extents.x, extents.z});
  }
  return 2 * widest;
}

void CharacterModel::CreateWeapon(const WeaponModels& weapons) {
  std::ranges::copy(weapons.InstantiateAndAttach(skeleton).AllRendererHolder, std::back_inserter(rendererHolders));
}

void CharacterModel::SetEnableAll(bool isEnabled) {
  for (const Ref<Rendering::RendererHolder>& holder : rendererHolders) holder->SetEnableAll(isEnabled);
}

void CharacterModel::SetLayerAll(int layer) {
  for (const Ref<Rendering::RendererHolder>& holder : rendererHolders) holder->SetLayerAll(layer);
}

void CharacterModel::ApplyFlashController(const Ref<Actor>& actor, const Adjusters::FlashRegulation& regulation) {
  flashController = RendererFlashController::Attach(actor, regulation, propertyBlock, rendererHolders);
}

}  // namespace Radez::QV::Battle
