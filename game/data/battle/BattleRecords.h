#pragma once
// The run of a quest as the server sent it: who takes part, with which heroes, carrying what. The rows that a record names are found once
// and kept as long as the record, also when the tables change meanwhile: a battle ends with the numbers that it began with.
#include <optional>

#include "game/data/Fwd.h"
#include "game/data/battle/Attacks.h"
#include "game/data/equipment/WeaponModels.h"
#include "protocol/api/Battle.h"

namespace Radez::QV::Models::Battle {

using Protocol::Battle::Status;
using Protocol::Battle::Treasure;

// How players of a room name each other: eight bytes, the lowest first. None for bytes of another length.
Engine::Bytes AccountBytes(std::uint64_t accountId);
std::optional<std::uint64_t> AccountOf(std::span<const std::byte> bytes);

// What was found stays. A row that is not there is looked for again.
template <class Found>
class Kept {
public:
  template <class F>
  Found Get(F find) const {
    if (found) return *found;
    Found answer = find();
    if constexpr (requires { answer->Id; })
      if (!answer) return answer;
    return found.emplace(std::move(answer));
  }

private:
  mutable std::optional<Found> found;
};

struct Equip : Protocol::Battle::Equip {
  RowPtr<Models::EquipEvolution> EquipEvolution() const;  // may be none; what needs it raises then
  RowPtr<Models::EquipSkin> EquipSkin() const;
  RowList<Skill> ActiveSkills() const;
  RowList<Skill> PassiveSkills() const;

  // Which hands hold it is a matter of the piece, what it looks like one of its skin. Empty for a free hand.
  std::string RightWeaponModelAssetBundleName() const { return ModelIn(CharacterControllers::HandType::Right); }
  std::string LeftWeaponModelAssetBundleName() const { return ModelIn(CharacterControllers::HandType::Left); }
  std::vector<AssetManagements::AssetBundleDescriptorPtr> WeaponModelAssetBundleDescriptors() const;
  std::string WeaponCueSheetAssetBundleName() const;
  std::string IconAssetBundleName() const;  // in the look that it has by itself

private:
  std::string ModelIn(CharacterControllers::HandType hand) const;
  Kept<RowPtr<Models::EquipEvolution>> evolution;
  Kept<RowPtr<Models::EquipSkin>> skin;
  Kept<RowList<Skill>> activeSkills, passiveSkills;
};

struct Hero : Protocol::Battle::HeroWith<Equip> {
  // These raise when the tables do not know the hero.
  RowPtr<Models::HeroEvolution> HeroEvolution() const;
  RowPtr<Models::HeroSkin> HeroSkin() const;
  RowList<Skill> ActiveSkills() const;
  RowList<Skill> PassiveSkills() const;

  // The attacks of the hero's job, in the order of their ids.
  RowList<Attack> AttackHitData() const;
  RowList<FeverAttack> FeverAttackHitData() const;
  RowList<FlickAttack> FlickAttackHitData() const;
  RowList<FeverFlickAttack> FeverFlickAttackHitData() const;
  RowList<AttackMove> AttackMoveHitData() const;

  std::string ModelAssetBundleName() const;
  std::string AnimatorControllerAssetBundleName() const;
  std::string ActorAnimatorOverrideControllerAssetBundleName() const;
  std::string MannequinAnimatorOverrideControllerAssetBundleName() const;
  std::string MannequinUniqueClipPackageName() const;
  std::string BattleFinishPhaseBCameraAnimationAssetBundleName() const;
  std::string BattleFinishPhaseBCharacterAnimatorControllerAssetBundleName() const;
  std::string BattleFinishPhaseBFacialPackageAssetBundleName() const;
  std::string CharacterActionCueSheetAssetBundleName() const;
  std::string VoiceCueSheetAssetBundleName() const;
  std::string GetFacialIconAssetBundleName(std::uint8_t facialType) const;  // in the look that the stage has by itself
  std::string IconAssetBundleName() const { return GetFacialIconAssetBundleName(1); }

  // One for each row of each active skill.
  std::vector<std::string> ActiveSkillAnimationPackageNames() const;
  std::vector<std::string> ActiveSkillButtonBackgroundNames() const;
  std::vector<std::string> ActiveSkillButtonFrameNames() const;
  std::vector<std::string> ActiveSkillButtonIconNames() const;
  std::vector<std::string> ActiveSkillCueSheetPackageNames() const;

private:
  std::uint8_t Job() const;
  Kept<RowPtr<Models::HeroEvolution>> evolution;
  Kept<RowPtr<Models::HeroSkin>> skin;
  Kept<RowList<Skill>> activeSkills, passiveSkills;
  Kept<RowList<Attack>> attacks;
  Kept<RowList<FeverAttack>> feverAttacks;
  Kept<RowList<FlickAttack>> flickAttacks;
  Kept<RowList<FeverFlickAttack>> feverFlickAttacks;
  Kept<RowList<AttackMove>> attackMoves;
};

// A player of the run, a helper, or somebody on a list of friends.
struct User : Protocol::Battle::UserWith<Hero> {
  using UserFollowType = Protocol::Battle::FollowType;

  Engine::Bytes AccoutIDBytes() const { return AccountBytes(AccountId); }
  const Hero& LeaderHero() const { return Heroes.at(0); }
  Engine::DateTime LastLoginedAt() const;  // local, like the next
  Engine::DateTime FollowedAt() const;
  bool IsMatchFollowType(UserFollowType type) const { return IsMember(FollowType, type); }
  // Packed and encrypted for the start of a quest, to which this player comes as helper.
  Engine::Bytes ToMsgPack(std::uint32_t questId) const;

  static User DummyUser();
};

struct Quest : Protocol::Battle::QuestWith<User> {
  RowPtr<Models::Quest> TargetQuest() const;  // raises when the tables do not know it
  RowList<QuestEnemy> QuestEnemies() const;
  std::string MapSceneAssetBundleName() const;
  std::string MapCollisionSceneAssetBundleName() const;
  std::string MapFinishSceneAssetBundleName() const;

  const User& My() const { return Users.at(MyIndex); }
  std::vector<const User*> AllUsers() const;  // with the helper, who comes last
  std::vector<const User*> OtherUsers() const;
  const User* Get(std::uint64_t accountId) const;  // not the helper
  bool IsMyAccount(std::span<const std::byte> accountId) const;

  // For a battle that no quest began.
  static Quest Dummy(std::uint8_t difficulty);

private:
  Kept<RowPtr<Models::Quest>> target;
  Kept<RowList<QuestEnemy>> enemies;
};

}  // namespace Radez::QV::Models::Battle
