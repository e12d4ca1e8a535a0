#pragma once
// The small pictures that follow from a number in the game's data: frames by rarity, marks by element or job, signs of the currencies.
//
//   frame->SetSprite(SpritePackageManager::Instance().FindSprite(SpritePackageHash::EquipIconRarityFrames, rarity));
//
// A package is a file of its name in resources/SpritePackages; the game's data knows it by the checksum of that name.
#include <concepts>
#include <set>
#include <unordered_map>

#include "engine/core/NameId.h"
#include "engine/core/Single.h"
#include "engine/ui/Sprite.h"

namespace Radez::QV::UI {

using Engine::Ref;
using Engine::SpritePackage;

// clang-format off
#define SPRITE_PACKAGES \
  /* icons, and the stars and marks on them */ \
  CommonIconFrames, CommonIconBackgrounds, IconElementSquareFrames, IconElementCircleFrames, HeroRarityIconSquareBackgrounds, \
  HeroRarityIconCircleBackgrounds, EquipIconRarityFrames, EquipRarityIconBackgrounds, EquipRarityMarkBackgrounds, ItemIconRarityFrames, \
  ItemRarityIconBackgrounds, EnemyIconBackgrounds, IconElements, JobMarkIcons, EquipMarkIcons, EnemyMarkIcons, ActiveSkillElementFrames, \
  ActiveSkillElementBackgrounds, ActiveSkillJobIcons1, ActiveSkillJobIcons2, ActiveSkillBuffFrames, ActiveSkillBuffBackgrounds, \
  ActiveSkillBuffIcons, \
  /* what all screens share */ \
  PageIndicator, ResourceParameterIcons, ToastFrames, StatusLabels, SimpleElements, MarkElements, MarkElementsSmall, LockIconPackage, \
  FavoriteBackgrounds, FollowType, CombinationState, ButtonBackgrounds01, SkillDetailBackgrounds, AnnounceIndexFrames, \
  /* battle and map */ \
  MinimapPlayerIcons, MinimapEnemyIcons, EnemyStatusUIEnemyMarks, ElementBonusTooltips, DropRarityIcons, RegionNavigationDotIcons, \
  LocationStatusArrowIcons, AreaLevelButtonFrames, AreaLevelInfoFrames, AreaLevelTabFrames, PvEQuestBackgroundFrames, \
  PvEQuestMissionFrames, QuestClearRewardFrames, MissionStatusIcons, \
  /* heroes, growth, draws, bonuses */ \
  PartyHeroViewFrames, PartySkillElementGauges, GrowupAnimationRarities, GachaPreviewButtonBackgrounds, \
  HeroGachaDropRarityIcons, HeroGachaSpecViewFrames, EquipGachaDropRarityIcons, EquipGachaRarityMarkBackgrounds, \
  EquipGachaSpecViewFrames, LoginBonusDayFrames, LoginBonusRewardFrames
// clang-format on

struct SpritePackageHash {
#define SPRITE_PACKAGE_HASH(owner, name) static constexpr std::int32_t name = Engine::NameId(#name);
  HOUSE_FOR_EACH(SPRITE_PACKAGE_HASH, , SPRITE_PACKAGES)
#undef SPRITE_PACKAGE_HASH
  static std::span<const Engine::EnumName> Names();
};

class SpritePackageManager {
public:
  static SpritePackageManager& Instance() { return Engine::Single<SpritePackageManager>(); }

  // None when there is no such package. The checksum may also be written without its sign.
  Ref<SpritePackage> FindPackage(std::integral auto packageHash) { return Find(static_cast<std::int32_t>(packageHash)).Package; }
  // None, and a word in the log, when the package or the number is missing.
  Ref<Engine::Sprite> FindSprite(std::int32_t packageHash, int no);

private:
  struct Entry {
    Ref<SpritePackage> Package;
    std::set<int> Missing;
  };
  Entry& Find(std::int32_t packageHash);

  std::unordered_map<std::int32_t, Entry> cachedPackages;
};

}  // namespace Radez::QV::UI
