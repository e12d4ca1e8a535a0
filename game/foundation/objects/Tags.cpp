/*
 * Turns a tag into its number by a search through the list, and recognises the Zadezede family by
 * its prefix.
 */
#include "game/foundation/objects/Tags.h"

namespace Radez::QV {

int Tags::ValueToId(std::string_view tag) {
  const auto found = std::ranges::find(Values, tag);
  return found == std::end(Values) ? -1 : static_cast<int>(found - Values);
}

bool Tags::IsZadezede(const Ref<SceneObject>& object) { return object->Tag().starts_with("Gimmick/Zadezede/"); }

}  // namespace Radez::QV
