/*
 * Turns the kind of a present into the name under which it is counted.
 */
#include "protocol/api/Presents.h"

namespace Radez::QV::Protocol {

std::string TypeNameOf(PresentType type, std::uint32_t thingId, bool isAccessory) {
  switch (type) {
    case PresentType::Item: return "Item";
    case PresentType::Hero: return "Chara";
    case PresentType::Equip: return isAccessory ? "Accessory" : "Weapon";
    case PresentType::Building: return "Building";
    case PresentType::Jewel: return "Jewel";
    case PresentType::UserExp: return "UserExp";
    // Ids start at 1, so 3 gives names[2], "FriendPoint"; 0 and 5 are outside the table and give
    // "Gold".
    case PresentType::Wallet: {
      static constexpr const char* names[] = {"Gold", "Mana", "FriendPoint", "AwakeSellPoint"};
      return thingId >= 1 && thingId <= std::size(names) ? names[thingId - 1] : "Gold";
    }
  }
  return "Item";
}

}  // namespace Radez::QV::Protocol
