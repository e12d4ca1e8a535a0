#pragma once
#include "game/data/Fwd.h"
#include "game/data/Table.h"

namespace Radez::QV::Models {

// The bundles of a hero in the skin that a row shows him in: the hero himself, a stage, one that the player owns, a member of a party.
template <class Row>
class HeroLooks {
public:
  std::string ModelAssetBundleName() const;
  std::string AnimatorControllerAssetBundleName() const;
  std::string ActorAnimatorOverrideControllerAssetBundleName() const;      // in battle
  std::string MannequinAnimatorOverrideControllerAssetBundleName() const;  // outside
  std::string MannequinUniqueClipPackageName() const;
  std::string VoiceCueSheetAssetBundleName() const;

protected:
  std::string FacialIcon(std::uint8_t facialType) const;

private:
  const Row& Self() const { return static_cast<const Row&>(*this); }
};

}  // namespace Radez::QV::Models
