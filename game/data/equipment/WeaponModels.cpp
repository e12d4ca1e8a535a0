/*
 * Chooses the weapon model for a hand, or an empty name if the hand holds none.
 */
#include "game/data/equipment/WeaponModels.h"

#include "protocol/AssetNamingConventions.h"
#include "protocol/tables/Equips.h"

namespace Radez::QV::Weapon {

std::string ModelNameOf(std::uint8_t weaponType, std::uint32_t skinCode, CharacterControllers::HandType hand) {
  using enum Protocol::EquipType;
  const auto type = static_cast<Protocol::EquipType>(weaponType);
  // Relies on the enum keeping weapons together, from saber to heavy gunner.
  if (type < WeaponSaber || type > WeaponHeavyGunner) return {};
  const bool isRight = hand == CharacterControllers::HandType::Right;
  const bool needsBoth = type == WeaponGunner || type == WeaponFighter || type == WeaponDoubleSaber;
  // Archers hold their weapon in the left hand, other single weapons go in the right.
  if (!needsBoth && isRight == (type == WeaponArcher)) return {};
  return AssetManagements::AssetNamingConventions::WeaponModel(weaponType, skinCode, isRight ? 1 : 2);
}

}  // namespace Radez::QV::Weapon
