#pragma once
// How a hero shows his buffs, debuffs and ailments. Enemies show none.
#include <map>
#include <span>

#include "engine/core/Asset.h"
#include "game/battle/status/StatusModifierType.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::ObjectPooling {
class PoolableEffect;
}

namespace Radez::QV::EffectControllers::StatusModifier {

// The look of one type of buff, or of debuff.
class ParameterModifierEffectPackage : public Engine::Asset {
public:
  FIELDS(ParameterModifierEffectPackage, (Ref<SceneObject>, Start), (Ref<SceneObject>, Loop))
};

// Keeps the effects of those modifiers that the hits of one battle can leave.
class StatusModifierEffectSpawner : public Engine::Component {
  FIELDS(StatusModifierEffectSpawner)

public:
  struct TypePath {
    static TypePath CreateAsBuff(Battle::StatusModifierType type);
    static TypePath CreateAsDebuff(Battle::StatusModifierType type);
    static TypePath CreateAsStatusAilment(Battle::StatusModifierType type);

    Battle::StatusModifierType Type;
    std::string AssetBundlePath;
  };

  // Makes the spawner. It loads nothing: the one value comes when whoever loads the battle has brought all these bundles.
  static Observable<Unit> Setup(std::span<const TypePath> usingBuffTypePaths, std::span<const TypePath> usingDebuffTypePaths,
                                std::span<const TypePath> usingStatusAilmentTypePaths);

  void OnCreated() override;
  // The first for a type stays.
  void AddPackage(Battle::StatusModifierType type, bool isBuff, const Ref<ParameterModifierEffectPackage>& package);
  void AddStatusAilment(Battle::StatusModifierType type, const Ref<SceneObject>& effectTemplate);

  // From the pool. None for what was not loaded, and outside a battle.
  static Ref<ObjectPooling::PoolableEffect> InstantiateParameterModifierStartEffect(Battle::StatusModifierType type, bool isBuff);
  static Ref<ObjectPooling::PoolableEffect> InstantiateParameterModifierLoopEffect(Battle::StatusModifierType type, bool isBuff);
  static Ref<ObjectPooling::PoolableEffect> InstantiateStatusAilmentEffect(Battle::StatusModifierType type);

private:
  static Ref<ParameterModifierEffectPackage> Package(Battle::StatusModifierType type, bool isBuff);

  std::map<Battle::StatusModifierType, Ref<ParameterModifierEffectPackage>> buffPackages, debuffPackages;
  std::map<Battle::StatusModifierType, Ref<SceneObject>> statusAilmentTemplate;
  std::vector<std::shared_ptr<const void>> bundles;  // they stay in memory with the spawner
};

}  // namespace Radez::QV::EffectControllers::StatusModifier

namespace Radez::QV::Battle {

struct StatusModifierEffectController {
  // From now on, and as long as it lives, the actor shows what runs on its member on the field.
  static void Attach(const Ref<Actor>& actor);
};

}  // namespace Radez::QV::Battle
