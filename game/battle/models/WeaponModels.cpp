/*
 * Turns weapon bundles into templates for the two hands, and templates into copies on a model's
 * bones. Load and Create both fill an instance through Take, which stores the bundle's reference
 * beside the template. InstantiateAndAttach returns a second instance with the copies; it holds no
 * bundle references, so the first must be kept for as long as the templates are needed.
 */
#include "game/battle/models/WeaponModels.h"

#include "game/app/bundles/AssetBundleManager.h"
#include "game/battle/models/CharacterSkeleton.h"

namespace Radez::QV::Battle {

using AssetManagements::AssetBundleReferenceDataPtr;
using CharacterControllers::HandType;

Observable<WeaponModels> WeaponModels::Load(const std::vector<Descriptor>& descriptors) {
  std::vector<Observable<AssetBundleReferenceDataPtr>> loads;
  std::vector<HandType> hands;
  for (const Descriptor& descriptor : descriptors) {
    // Both lists skip the same descriptors, so one index means one weapon in each. With the right
    // disabled and the left enabled, each has a single entry, and hands[0] is Left.
    if (!descriptor.IsEnable()) continue;
    loads.push_back(AssetManagements::AssetBundleManager::Instance().ReserveAssetBundle(descriptor, true).First());
    hands.push_back(descriptor.HandType);
  }
  // With empty hands the caller still gets his one value, whose IsValid is false.
  if (loads.empty()) return Engine::Return(WeaponModels());
  // The hands are those that were asked for here: whoever had the bundles loaded may have known them by their names only.
  return Engine::WhenAll(loads)
      .Select([hands](const std::vector<AssetBundleReferenceDataPtr>& references) {
        WeaponModels models;
        for (std::size_t index = 0; index < hands.size(); ++index) models.Take(hands[index], references[index]);
        return models;
      })
      .ShareLast();
}

WeaponModels WeaponModels::Create(const std::vector<AssetBundleReferenceDataPtr>& references) {
  WeaponModels models;
  for (const AssetBundleReferenceDataPtr& reference : references) {
    const auto* descriptor = dynamic_cast<const Descriptor*>(reference->Descriptor().get());
    if (!descriptor) throw std::invalid_argument(reference->Name() + " was not asked for as a weapon");
    models.Take(descriptor->HandType, reference);
  }
  return models;
}

// Any hand other than Left is taken as the right. A second weapon for the same hand replaces the
// template, but both references are kept.
void WeaponModels::Take(HandType hand, const AssetBundleReferenceDataPtr& reference) {
  (hand == HandType::Left ? Left : Right) = reference->GetObject<SceneObject>();
  keepers.push_back(reference);
}

WeaponModels WeaponModels::InstantiateAndAttach(const Ref<CharacterSkeleton>& skeleton) const {
  WeaponModels attached;
  const auto attach = [&](const Ref<SceneObject>& original, std::int32_t bone, Ref<SceneObject>& copy,
                          Ref<Rendering::RendererHolder>& holder) {
    if (!original) return;
    copy = Engine::Instantiate(original, skeleton->GetBoneTransform(bone));
    holder = copy->GetComponent<Rendering::RendererHolder>();
    // A weapon without a renderer holder is attached all the same, but whoever works through this
    // list, as CharacterModel does, will not reach it.
    if (holder) attached.AllRendererHolder.push_back(holder);
  };
  attach(Right, Bones::RightWeapon, attached.Right, attached.RightRendererHolder);
  attach(Left, Bones::LeftWeapon, attached.Left, attached.LeftRendererHolder);
  return attached;
}

}  // namespace Radez::QV::Battle
