/*
 * Answers what a battle asks of the records that the server sent: their rows, skills, hits, asset
 * names and players. Ids become rows through the Kept fields, so a successful search is made once
 * and its result outlives a change of the tables. Skills, and a hero's hits, are reached through
 * the evolution, and fail with it when it is missing. Asset names are put together at each call
 * from those kept rows. Players are told apart by account id, as a number or as eight bytes.
 */
#include "game/data/battle/BattleRecords.h"

#include "game/data/account/Users.h"
#include "game/data/battle/Skills.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/quests/Quests.h"
#include "game/foundation/time/Times.h"
#include "game/net/Keychain.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Models::Battle {

using Names = AssetManagements::AssetNamingConventions;
using CharacterControllers::HandType;

namespace {

// Raises for none, so that none is not kept.
template <class R>
RowPtr<R> Needed(RowPtr<R> row) {
  // The dereference is the check; its result is not wanted. As it raises inside the search, Kept
  // stores nothing and the next call searches again.
  static_cast<void>(*row);
  return row;
}

}  // namespace

// --- Equipment ---

RowPtr<EquipEvolution> Equip::EquipEvolution() const {
  // Without Needed here: a missing row is handed out as an empty pointer, and looked for again
  // next time.
  return evolution.Get([this] { return EquipEvolutions::First<&Models::EquipEvolution::Id>(EquipEvolutionId); });
}
RowPtr<EquipSkin> Equip::EquipSkin() const {
  return skin.Get([this] { return Needed(EquipSkins::First<&Models::EquipSkin::Id>(SelectedEquipSkinId)); });
}
RowList<Skill> Equip::ActiveSkills() const {
  // Raises when the evolution is missing, since the arrow dereferences it.
  return activeSkills.Get([this] { return EquipEvolution()->GetSkills(Skills::SkillType::Active); });
}
RowList<Skill> Equip::PassiveSkills() const {
  return passiveSkills.Get([this] { return EquipEvolution()->GetSkills(Skills::SkillType::Passive); });
}

// Two sources decide. The type of the piece itself tells whether this hand holds anything, and the
// name found there serves only for that test. The type and code of the chosen skin then make the
// real name, with 1 for the right hand and 2 for the left.
std::string Equip::ModelIn(HandType hand) const {
  const std::uint8_t kind = EquipEvolution()->Equip()->EquipType;
  if (Weapon::ModelNameOf(kind, 0, hand).empty()) return {};
  return Names::WeaponModel(EquipSkin()->EquipType, EquipSkin()->SkinCode, hand == HandType::Right ? 1 : 2);
}
std::vector<AssetManagements::AssetBundleDescriptorPtr> Equip::WeaponModelAssetBundleDescriptors() const {
  std::vector<AssetManagements::AssetBundleDescriptorPtr> models;
  // Right comes before left. A free hand has an empty name and is left out, so a weapon for one
  // hand gives a single descriptor.
  for (const HandType hand : {HandType::Right, HandType::Left})
    if (std::string name = ModelIn(hand); !name.empty())
      models.push_back(std::make_shared<Weapon::WeaponModelAssetBundleDescriptor>(std::move(name), hand));
  return models;
}
std::string Equip::WeaponCueSheetAssetBundleName() const {
  return Names::WeaponCueSheetPackage(EquipSkin()->EquipType, EquipSkin()->SkinCode);
}
std::string Equip::IconAssetBundleName() const { return EquipEvolution()->IconAssetBundleName(); }

// --- Heroes ---

RowPtr<HeroEvolution> Hero::HeroEvolution() const {
  // A hero without an evolution cannot be played, so unlike the weapon's this one raises at once.
  return evolution.Get([this] { return Needed(HeroEvolutions::First<&Models::HeroEvolution::Id>(HeroEvolutionId)); });
}
RowPtr<HeroSkin> Hero::HeroSkin() const {
  return skin.Get([this] { return Needed(HeroSkins::First<&Models::HeroSkin::Id>(SelectedHeroSkinId)); });
}
RowList<Skill> Hero::ActiveSkills() const {
  return activeSkills.Get([this] { return HeroEvolution()->GetSkills(Skills::SkillType::Active); });
}
RowList<Skill> Hero::PassiveSkills() const {
  return passiveSkills.Get([this] { return HeroEvolution()->GetSkills(Skills::SkillType::Passive); });
}

// The job belongs to the hero behind the evolution stage, not to the stage or the skin.
std::uint8_t Hero::Job() const { return HeroEvolution()->Hero()->JobType; }
RowList<Attack> Hero::AttackHitData() const {
  // Sorted by AttacksOfJob before it is kept, as the motion deals its hits in that order. The four
  // lists below work the same way.
  return attacks.Get([this] { return AttacksOfJob<Attack>(Job()); });
}
RowList<FeverAttack> Hero::FeverAttackHitData() const {
  return feverAttacks.Get([this] { return AttacksOfJob<FeverAttack>(Job()); });
}
RowList<FlickAttack> Hero::FlickAttackHitData() const {
  return flickAttacks.Get([this] { return AttacksOfJob<FlickAttack>(Job()); });
}
RowList<FeverFlickAttack> Hero::FeverFlickAttackHitData() const {
  return feverFlickAttacks.Get([this] { return AttacksOfJob<FeverFlickAttack>(Job()); });
}
RowList<AttackMove> Hero::AttackMoveHitData() const {
  return attackMoves.Get([this] { return AttacksOfJob<AttackMove>(Job()); });
}

std::string Hero::ModelAssetBundleName() const {
  // The person comes from the hero, bones and look from the chosen skin. Names made with
  // MotionCode instead are shared by skins that move alike on the same bones.
  return Names::CharacterModel(HeroEvolution()->Hero()->HeroPersonalId, HeroSkin()->BoneType, HeroSkin()->SkinCode);
}
std::string Hero::AnimatorControllerAssetBundleName() const {
  return Names::CharacterAnimationController(HeroSkin()->MotionCode, HeroSkin()->BoneType);
}
std::string Hero::ActorAnimatorOverrideControllerAssetBundleName() const {
  return Names::CharacterAnimatorOverrideController(Names::AnimatorType::Actor, HeroSkin()->MotionCode, HeroSkin()->BoneType);
}
std::string Hero::MannequinAnimatorOverrideControllerAssetBundleName() const {
  return Names::CharacterAnimatorOverrideController(Names::AnimatorType::Mannequin, HeroSkin()->MotionCode, HeroSkin()->BoneType);
}
std::string Hero::MannequinUniqueClipPackageName() const {
  return Names::UniqueAnimation(HeroEvolution()->Hero()->HeroPersonalId, HeroSkin()->BoneType, HeroSkin()->SkinCode);
}
std::string Hero::BattleFinishPhaseBCameraAnimationAssetBundleName() const {
  return Names::BattleFinishPhaseBCameraAnimatorController(HeroSkin()->MotionCode, HeroSkin()->BoneType);
}
std::string Hero::BattleFinishPhaseBCharacterAnimatorControllerAssetBundleName() const {
  return Names::BattleFinishPhaseBCharacterAnimatorController(HeroSkin()->MotionCode, HeroSkin()->BoneType);
}
std::string Hero::BattleFinishPhaseBFacialPackageAssetBundleName() const {
  return Names::BattleFinishPhaseBFacialPackage(HeroEvolution()->Hero()->HeroPersonalId, HeroSkin()->BoneType, HeroSkin()->SkinCode);
}
std::string Hero::CharacterActionCueSheetAssetBundleName() const {
  return Names::CharacterActionCueSheetPackage(HeroSkin()->MotionCode, HeroSkin()->BoneType);
}
std::string Hero::VoiceCueSheetAssetBundleName() const {
  return Names::VoiceCueSheetPackage(HeroEvolution()->Hero()->HeroPersonalId, HeroSkin()->BoneType, HeroSkin()->SkinCode);
}
std::string Hero::GetFacialIconAssetBundleName(std::uint8_t facialType) const {
  return HeroEvolution()->GetFacialIconAssetBundleName(facialType);
}

namespace {

// His weapon's too: without its motion a skill strikes nothing.
template <class F>
std::vector<std::string> NamesOfActiveSkills(const Hero& hero, F name) {
  // The hero's skills come first, then the weapon's, each with its rows in turn. Two hero skills
  // of one row and a weapon skill of two give 2 + 2 = 4 names. Equal names are not merged, so the
  // lists made here match each other place by place.
  std::vector<std::string> names;
  for (const RowList<Skill>& skills : {hero.ActiveSkills(), hero.Weapon.ActiveSkills()})
    for (const auto skill : skills)
      for (const auto row : skill->ActiveSkills()) names.push_back(name(*row));
  return names;
}

}  // namespace

std::vector<std::string> Hero::ActiveSkillAnimationPackageNames() const {
  // The bone type is that of the hero's skin for the weapon's skills too, because it is his body
  // that performs them.
  return NamesOfActiveSkills(
      *this, [this](const ActiveSkill& row) { return Names::ActiveSkillAnimationPackage(row.SkillMotionId, HeroSkin()->BoneType); });
}
std::vector<std::string> Hero::ActiveSkillButtonBackgroundNames() const {
  return NamesOfActiveSkills(*this, [](const ActiveSkill& row) { return Names::ActiveSkillButtonBackGround(row.IconBg); });
}
std::vector<std::string> Hero::ActiveSkillButtonFrameNames() const {
  return NamesOfActiveSkills(*this, [](const ActiveSkill& row) { return Names::ActiveSkillButtonFrame(row.IconFrame); });
}
std::vector<std::string> Hero::ActiveSkillButtonIconNames() const {
  return NamesOfActiveSkills(*this, [](const ActiveSkill& row) { return Names::ActiveSkillButtonIcon(row.Icon); });
}
std::vector<std::string> Hero::ActiveSkillCueSheetPackageNames() const {
  return NamesOfActiveSkills(*this, std::mem_fn(&ActiveSkill::ActiveSkillCueSheetPackageName));
}

// --- Players ---

Engine::Bytes AccountBytes(std::uint64_t accountId) {
  // The lowest byte goes first whatever the machine's own order: account 258 becomes 2, 1 and six
  // zeros. AccountOf reads the same order, so the two must change together.
  Engine::Bytes bytes;
  for (int shift = 0; shift < 64; shift += 8) bytes.push_back(static_cast<std::byte>(accountId >> shift));
  return bytes;
}

std::optional<std::uint64_t> AccountOf(std::span<const std::byte> bytes) {
  if (bytes.size() != sizeof(std::uint64_t)) return std::nullopt;
  std::uint64_t accountId = 0;
  // Each byte is widened to 64 bits before the shift, since the last one moves up by 56. The bytes
  // 2, 1 and six zeros give 2 + 1 * 256 = 258.
  for (std::size_t place = 0; place < bytes.size(); ++place) accountId |= std::to_integer<std::uint64_t>(bytes[place]) << (8 * place);
  return accountId;
}

// The server's number counts in Unix time, and is turned into local time only here.
Engine::DateTime User::LastLoginedAt() const { return TimeManagements::Times::FromUnixTime(lastLoginedAt).ToLocal(); }
Engine::DateTime User::FollowedAt() const { return TimeManagements::Times::FromUnixTime(followedAt).ToLocal(); }

Engine::Bytes User::ToMsgPack(std::uint32_t questId) const {
  // Wipes the unencrypted bytes when the function is left, also when the encryption raises.
  struct Plain {
    Engine::Bytes Packed;
    ~Plain() { Engine::Wipe(Packed); }
  } const plain{Engine::Pack(*this)};
  return Protocol::Encrypt(plain.Packed, Security::Keychain::Of(Protocol::KeyOwner::Player), static_cast<std::int32_t>(questId));
}

User User::DummyUser() {
  User user;
  // Only the name is set; the other fields keep their defaults.
  user.Name = "ダミーユーザー";
  return user;
}

// --- The run ---

RowPtr<Models::Quest> Quest::TargetQuest() const {
  // Dummy fills this field beforehand, and then the tables are not asked.
  return target.Get([this] { return Needed(Quests::First<&Models::Quest::Id>(QuestId)); });
}
RowList<QuestEnemy> Quest::QuestEnemies() const {
  return enemies.Get([this] { return Quests::FindEnemies(QuestId); });
}
// Look and shape of a map are named apart: this takes GraphicNo, the collision scene GeographyNo.
// Quests that differ only in GraphicNo therefore share one collision scene.
std::string Quest::MapSceneAssetBundleName() const { return Names::MapScene(ThemeNo, GraphicNo, SituationNo, TimezoneNo); }
std::string Quest::MapCollisionSceneAssetBundleName() const {
  return Names::MapCollisionScene(ThemeNo, GeographyNo, SituationNo, TimezoneNo);
}
std::string Quest::MapFinishSceneAssetBundleName() const { return Names::BattleFinishScene(ThemeNo, SituationNo, TimezoneNo); }

std::vector<const User*> Quest::AllUsers() const {
  // The pointers lead into this quest. They end with it, and those to Users also when that vector
  // grows.
  std::vector<const User*> users;
  for (const User& user : Users) users.push_back(&user);
  if (Helper) users.push_back(&*Helper);
  return users;
}
std::vector<const User*> Quest::OtherUsers() const {
  std::vector<const User*> users;
  // Left out by place, not by account id. The helper is not among the others either.
  for (std::size_t index = 0; index < Users.size(); ++index)
    if (index != MyIndex) users.push_back(&Users[index]);
  return users;
}
const User* Quest::Get(std::uint64_t accountId) const {
  // Null when nobody in Users has the id, so callers must check before they use the answer.
  for (const User& user : Users)
    if (user.AccountId == accountId) return &user;
  return nullptr;
}
bool Quest::IsMyAccount(std::span<const std::byte> accountId) const {
  // Both checks guard the next line: first(8) needs eight bytes, and My() would raise for an index
  // outside Users. Bytes after the eighth are ignored, so a longer message that starts with the id
  // will do.
  if (accountId.size() < 8 || MyIndex >= Users.size()) return false;
  return std::ranges::equal(accountId.first(8), My().AccoutIDBytes());
}

Quest Quest::Dummy(std::uint8_t difficulty) {
  Models::Quest row;
  // A row made up by hand, as no table has one for this battle. The levels are 1.
  row.QuestType = static_cast<std::uint8_t>(Quests::QuestType::Battle);
  row.MinionBrokenLevel = row.MinionLevel = row.KeyLevel = row.BossLevel = 1;
  Quest quest;
  quest.Difficulty = difficulty;
  quest.Users.push_back(User::DummyUser());
  // Puts the made-up row into the empty Kept, so that TargetQuest returns it without a search that
  // would raise. The row is copied into shared ownership and outlives this function.
  quest.target.Get([&] { return RowPtr<Models::Quest>(std::make_shared<const Models::Quest>(row)); });
  return quest;
}

}  // namespace Radez::QV::Models::Battle
