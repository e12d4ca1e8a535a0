#pragma once
// Weapons as they lie in the hand: some kinds have a model for each hand, the archer's bow lies in the left one.
#include "game/app/bundles/AssetBundleDescriptor.h"

namespace Radez::QV {

namespace CharacterControllers {
enum class HandType : std::int32_t { Right, Left };
}

namespace Weapon {

class WeaponModelAssetBundleDescriptor : public AssetManagements::AssetBundleDescriptor {
public:
  WeaponModelAssetBundleDescriptor(std::string path, CharacterControllers::HandType handType)
      : AssetBundleDescriptor(std::move(path)), HandType(handType) {}
  bool IsEnable() const { return !Path().empty(); }  // not without a model in this hand

  const CharacterControllers::HandType HandType;
};

// Empty for accessories, and for a hand that this kind of weapon leaves free.
std::string ModelNameOf(std::uint8_t weaponType, std::uint32_t skinCode, CharacterControllers::HandType hand);

}  // namespace Weapon
}  // namespace Radez::QV
