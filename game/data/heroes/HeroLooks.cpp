/*
 * Builds the names of a hero's bundles from two things: the number of the person and the skin.
 * PersonOf and SkinOf find these for each kind of row that shows a hero, and the templates below
 * hand them to AssetNamingConventions. The skin must exist, as its fields are read without a test.
 */
#include "game/data/heroes/HeroLooks.h"

#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/heroes/UserParties.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Models {

using Names = AssetManagements::AssetNamingConventions;

namespace {

std::uint16_t PersonOf(const Hero& hero) { return hero.HeroPersonalId; }
std::uint16_t PersonOf(const HeroEvolution& stage) { return stage.Hero()->HeroPersonalId; }
// Calls the overload for stages above and is called by the one for party members below, so the
// order of these functions matters. Each link up to the hero must exist.
std::uint16_t PersonOf(const UserHero& hero) { return PersonOf(*hero.HeroEvolution()); }
std::uint16_t PersonOf(const UserPartyHero& member) { return PersonOf(*member.UserHero()); }

// A bare hero wears the skin of his first stage.
RowPtr<HeroSkin> SkinOf(const Hero& hero) { return hero.DefaultHeroSkin(); }
RowPtr<HeroSkin> SkinOf(const HeroEvolution& stage) { return stage.HeroSkin(); }
RowPtr<HeroSkin> SkinOf(const UserHero& hero) { return hero.DefaultHeroSkin(); }
// Taken from the party row, not from the owned hero, so the same hero can look different in a
// party.
RowPtr<HeroSkin> SkinOf(const UserPartyHero& member) { return member.HeroSkin(); }

}  // namespace

template <class Row>
std::string HeroLooks<Row>::ModelAssetBundleName() const {
  const auto skin = SkinOf(Self());
  return Names::CharacterModel(PersonOf(Self()), skin->BoneType, skin->SkinCode);
}
template <class Row>
std::string HeroLooks<Row>::AnimatorControllerAssetBundleName() const {
  const auto skin = SkinOf(Self());
  // Neither person nor SkinCode goes in, so skins with the same motion and bone type share one
  // controller.
  return Names::CharacterAnimationController(skin->MotionCode, skin->BoneType);
}
template <class Row>
std::string HeroLooks<Row>::ActorAnimatorOverrideControllerAssetBundleName() const {
  const auto skin = SkinOf(Self());
  // Same inputs as for the mannequin; only the AnimatorType keeps the two names apart.
  return Names::CharacterAnimatorOverrideController(Names::AnimatorType::Actor, skin->MotionCode, skin->BoneType);
}
template <class Row>
std::string HeroLooks<Row>::MannequinAnimatorOverrideControllerAssetBundleName() const {
  const auto skin = SkinOf(Self());
  return Names::CharacterAnimatorOverrideController(Names::AnimatorType::Mannequin, skin->MotionCode, skin->BoneType);
}
template <class Row>
std::string HeroLooks<Row>::MannequinUniqueClipPackageName() const {
  const auto skin = SkinOf(Self());
  // Goes by person and SkinCode like the model, not by MotionCode like the controllers.
  return Names::UniqueAnimation(PersonOf(Self()), skin->BoneType, skin->SkinCode);
}
template <class Row>
std::string HeroLooks<Row>::VoiceCueSheetAssetBundleName() const {
  const auto skin = SkinOf(Self());
  return Names::VoiceCueSheetPackage(PersonOf(Self()), skin->BoneType, skin->SkinCode);
}
template <class Row>
std::string HeroLooks<Row>::FacialIcon(std::uint8_t facialType) const {
  const auto skin = SkinOf(Self());
  // The skin counts as well as the face, so one facialType leads to a different icon for each
  // skin.
  return Names::HeroIconTexture(PersonOf(Self()), skin->BoneType, skin->SkinCode, facialType);
}

// A new kind of row needs a line here and overloads of PersonOf and SkinOf above.
template class HeroLooks<Hero>;
template class HeroLooks<HeroEvolution>;
template class HeroLooks<UserHero>;
template class HeroLooks<UserPartyHero>;

}  // namespace Radez::QV::Models
