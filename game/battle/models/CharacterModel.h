#pragma once
#include "engine/animation/Animator.h"
#include "game/battle/models/Fwd.h"
#include "game/foundation/objects/ObjectPools.h"
#include "game/foundation/rendering/RendererHolder.h"

namespace Radez::QV {
class Actor;
}

namespace Radez::QV::Battle {

class RendererFlashController;
namespace Adjusters {
struct FlashRegulation;
}

// The visible body of a character with its weapons: shown, hidden, put on a layer and flashed as one.
class CharacterModel : public Engine::Component {
  FIELDS(CharacterModel)

public:
  // A copy of the template at its parent's place, as large as the template.
  static Ref<CharacterModel> Create(const Ref<Engine::Transform>& parent, const Ref<SceneObject>& modelTemplate,
                                    const Ref<Engine::RuntimeAnimatorController>& controller, bool isShown);
  // Of the body of a model or its template, in metres along its longer side: what comes and goes with it is so large.
  static float WidthOf(const SceneObject& model);

  // Puts copies of the weapons into its hands. From then on they follow the calls below.
  void CreateWeapon(const WeaponModels& weapons);
  void SetEnableAll(bool isEnabled);
  void SetLayerAll(int layer);
  void ApplyFlashController(const Ref<Actor>& actor, const Adjusters::FlashRegulation& regulation);

  const std::vector<Ref<Rendering::RendererHolder>>& RendererHolders() const { return rendererHolders; }
  const Ref<Battle::CharacterSkeleton>& CharacterSkeleton() const { return skeleton; }
  const Ref<Battle::SkeletonEffectHolder>& SkeletonEffectHolder() const { return skeletonEffects; }  // or none
  const std::shared_ptr<RendererFlashController>& FlashController() const { return flashController; }
  const std::shared_ptr<Engine::PropertyBlock>& MaterialPropertyBlock() const { return propertyBlock; }
  const Ref<Engine::Animator>& Animator() const { return animator; }

private:
  std::vector<Ref<Rendering::RendererHolder>> rendererHolders;
  Ref<Battle::CharacterSkeleton> skeleton;
  Ref<Battle::SkeletonEffectHolder> skeletonEffects;
  std::shared_ptr<RendererFlashController> flashController;
  std::shared_ptr<Engine::PropertyBlock> propertyBlock;
  Ref<Engine::Animator> animator;
};

// Models of characters and weapons in the shared pools.
class PoolableModel : public ObjectPooling::Poolable<PoolableModel> {
  FIELDS(PoolableModel)
};

}  // namespace Radez::QV::Battle
