/*
 * Walks the recorded fields of the package and hands their clips to an override controller under
 * names made from the field names.
 */
#include "game/battle/models/UniqueClipPackage.h"

#include "engine/data/MessagePack.h"

namespace Radez::QV::Mannequin {

REGISTER(UniqueClipPackage)

void UniqueClipPackage::SetPackageClips(Engine::AnimatorOverrideController& controller) const {
  // The cast holds only as long as each field that is not a camera's is a Clip.
  for (const Engine::Field& field : Engine::RecordTypeOf<UniqueClipPackage>().Fields)
    if (!field.Name.ends_with("Camera")) controller.Replace(Engine::WireName(field.Name), *static_cast<const Clip*>(field.In(this)));
}

}  // namespace Radez::QV::Mannequin
