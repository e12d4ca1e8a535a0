#pragma once
// Weapons as they lie in the hand: some kinds have a model for each hand, the archer's bow lies in the left one.
#include <cstdint>
#include <string>
#include <vector>

namespace Radez::QV {

namespace CharacterControllers {
enum class HandType : std::int32_t { Right, Left };
}

namespace Weapon {

struct WeaponModelAssetBundleDescriptor {
  std::string Path;  // empty: no model in this hand
  CharacterControllers::HandType HandType;
  bool IsEnable() const { return !Path.empty(); }
};

// Empty for accessories, and for a hand that this kind of weapon leaves free.
std::string ModelNameOf(std::uint8_t weaponType, std::uint32_t skinCode, CharacterControllers::HandType hand);

}  // namespace Weapon
}  // namespace Radez::QV
