#pragma once
#include "game/app/bundles/AssetReferenceData.h"
#include "game/battle/models/Fwd.h"
#include "game/data/equipment/WeaponModels.h"
#include "game/foundation/rendering/RendererHolder.h"

namespace Radez::QV::Battle {

// What a character holds in his two hands: the loaded templates, or the copies that lie in the hands of one model.
class WeaponModels {
public:
  using Descriptor = Weapon::WeaponModelAssetBundleDescriptor;

  // One value, when those of them that have a path are in memory; somebody else has them loaded.
  static Observable<WeaponModels> Load(const Descriptor& right, const Descriptor& left) { return Load({right, left}); }
  static Observable<WeaponModels> Load(const std::vector<Descriptor>& descriptors);
  // Of bundles that were asked for by weapon descriptors; any other is a std::invalid_argument.
  static WeaponModels Create(const std::vector<AssetManagements::AssetBundleReferenceDataPtr>& references);

  WeaponModels InstantiateAndAttach(const Ref<CharacterSkeleton>& skeleton) const;
  bool IsValid() const { return Right || Left; }

  Ref<SceneObject> Right, Left;
  // Of copies only, the right one first.
  Ref<Rendering::RendererHolder> RightRendererHolder, LeftRendererHolder;
  std::vector<Ref<Rendering::RendererHolder>> AllRendererHolder;

private:
  void Take(CharacterControllers::HandType hand, const AssetManagements::AssetBundleReferenceDataPtr& reference);

  std::vector<AssetManagements::AssetBundleReferenceDataPtr> keepers;  // the templates live as long as these are held
};

}  // namespace Radez::QV::Battle
