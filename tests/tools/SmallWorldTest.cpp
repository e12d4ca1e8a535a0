// The world that the game comes with, as the game itself sees it.
#include <gmock/gmock.h>

#include "game/battle/status/StatusModifierType.h"
#include "game/data/account/Items.h"
#include "game/data/battle/Attacks.h"
#include "game/data/battle/Enemies.h"
#include "game/data/battle/Skills.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/EquipGrowth.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/HeroGrowth.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/heroes/UserParties.h"
#include "game/data/quests/Quests.h"
#include "game/data/quests/UserQuests.h"
#include "game/data/quests/Worlds.h"
#include "game/data/town/Town.h"
#include "protocol/AssetNamingConventions.h"
#include "tests/support/TemporaryFolders.h"
#include "tools/Packer.h"
#include "tools/Tables.h"

namespace Radez::QV::Models {
namespace {

// Fills the game's tables from the repository's own content, so that the tests read them through
// the models the game uses instead of through the YAML.
class SmallWorldTest : public testing::Test {
protected:
  SmallWorldTest() {
    // Each table is read from its YAML and written as the file the models load. ReloadAll has to
    // follow the whole loop, since rows of one table lead to rows of others.
    for (const Protocol::TableInfo& table : Protocol::AllTables())
      Engine::WriteFile(SyncableFile(table.ShortName), Tools::ReadTable(Engine::Path(HOUSE_ROOT) / "content", table));
    Reloader::ReloadAll();
  }
  // The models are reached through static calls and outlast a single test. This body runs before
  // the member folders is destroyed, so the reload happens while the temporary folders still
  // stand.
  ~SmallWorldTest() override { Reloader::ReloadAll(); }

private:
  Engine::TemporaryFolders folders;
};

TEST_F(SmallWorldTest, TheMapLeadsFromAFirstWalkToABoss) {
  std::set<std::uint32_t> onTheMap;
  // Goes down the first world alone, from region to quest, and collects the ids in a set, so a
  // quest reached by two ways counts once.
  for (const auto region : Worlds::All()[0]->Regions())
    for (const auto area : region->Areas())
      for (const auto level : area->AreaLevels())
        for (const auto location : level->Locations())
          for (const auto quest : location->Quests()) onTheMap.insert(quest->Id);
  EXPECT_GE(onTheMap.size(), 12u);

  constexpr std::uint16_t vento = 106;
  // Finds the first quest in which enemy 106 appears. If there were none, the walk below would
  // take no step and the check for twelve steps would fail.
  const RowPtr<Quest> boss = Quests::All().First([](const Quest& quest) {
    return static_cast<bool>(quest.QuestEnemies().First([](const QuestEnemy& enemy) { return enemy.EnemyId == vento; }));
  });
  std::uint32_t first = 0, steps = 0;
  // Walks backwards from the boss, from each quest to the one that opens it, until a quest has no
  // forerunner. The variable first then holds the id of the quest where the chain begins.
  for (RowPtr<Quest> quest = boss; quest; quest = quest->FromQuest()) {
    EXPECT_TRUE(onTheMap.contains(quest->Id));
    first = quest->Id;
    // Stops a chain that runs in a circle. A chain without repeats can't be longer than the number
    // of quests on the map: with 12 of them, a 13th step must be a repeat. It has to be an ASSERT,
    // as an EXPECT would let the loop run on for ever.
    ASSERT_LE(++steps, onTheMap.size());
  }
  EXPECT_GE(steps, 12u);
  EXPECT_TRUE((UserQuests::First<&UserQuest::QuestId>(first))) << "a new player has it";
}

TEST_F(SmallWorldTest, EveryQuestCanBeFoughtAndWon) {
  for (const auto quest : Quests::All()) {
    if (quest->IsMatchQuestType(Protocol::QuestType::Story)) continue;
    SCOPED_TRACE(quest->Name);
    EXPECT_FALSE(quest->WinConditionText().empty());
    EXPECT_TRUE(quest->HasMission());
    const bool liesNowhere = quest->LocationId == 0 && quest->NoAreaEventQuestLevelId == 0;  // the opening battle: nothing is won
    // Compares two truths, so it holds in both directions: a quest with a place must give a
    // reward, and one without a place must give none.
    EXPECT_EQ(quest->QuestRewards().empty(), liesNowhere);
    EXPECT_FALSE(quest->QuestEnemies().empty());
    for (const auto row : quest->QuestEnemies()) {
      const RowPtr<Enemy> enemy = row->Enemy();
      SCOPED_TRACE(enemy->Name);
      if (enemy->Id == 1) continue;  // the wooden boxes
      for (const float factor : {enemy->DamageFactor, enemy->BlastFactor, enemy->SmashFactor, enemy->AttackSpeed, enemy->RunSpeed,
                                 enemy->WalkSpeed, enemy->RotateSpeed, enemy->DeathGravityScale})
        EXPECT_GT(factor, 0);
      EXPECT_FALSE(enemy->EnemySkills().empty());
      // Having skills isn't enough: each one must also have a collider, so one good skill can't
      // hide an empty one.
      for (const auto skill : enemy->EnemySkills()) EXPECT_FALSE(skill->EnemySkillColliders().empty()) << skill->Name;
    }
  }
}

TEST_F(SmallWorldTest, AllThatGrowthAsksForIsWonSomewhere) {
  const Engine::Path content = Engine::Path(HOUSE_ROOT) / "content";
  std::set<std::uint32_t> won;
  // Gathers the ids of all items that some source gives. These rows come straight from the YAML,
  // not through the models that the fixture loaded.
  for (const auto& source : Tools::ReadRows<Protocol::ItemSource>(content)) won.insert(source.ItemId);
  using enum Protocol::ItemType;
  // Relies on the order of the enumerators: every type from HeroEnhance to EquipAwake counts as
  // growth material. A new growth type has to be numbered between these two, or its items go
  // unchecked.
  for (const auto& item : Tools::ReadRows<Protocol::Item>(content))
    if (const auto type = static_cast<Protocol::ItemType>(item.ItemType); type >= HeroEnhance && type <= EquipAwake)
      EXPECT_TRUE(won.contains(item.Id)) << item.Name;
}

TEST_F(SmallWorldTest, EveryHeroCanFight) {
  // Finds out whether one single row fits the step and has both target 1 and type 1. Two rows that
  // each meet half of this don't count.
  const auto hasStep = [](const auto& rows, int step) {
    return static_cast<bool>(
        rows.First([step](const auto& row) { return row.CombinationIndex == step && row.HitTarget == 1 && row.HitType == 1; }));
  };
  // Goes over the evolution stages and not the heroes, because factors and the longest combination
  // belong to the stage, while speeds of movement and the job come from the hero.
  for (const auto stage : HeroEvolutions::All()) {
    const RowPtr<Hero> hero = stage->Hero();
    SCOPED_TRACE(stage->Name);
    for (const float factor : {stage->DamageFactor, stage->BlastFactor, stage->SmashFactor, stage->AttackSpeed, stage->RotateSpeed,
                               hero->MoveSpeed, hero->BattleMoveSpeed})
      EXPECT_GT(factor, 0);
    EXPECT_GT(stage->MaxCombinationState, 0);
    // Step 0 needs the two flick attacks but not the two plain ones. With a MaxCombinationState of
    // 3, plain attacks must exist for steps 1 to 3 and flicks for steps 0 to 3, each in the normal
    // and the fever table.
    for (int step = 0; step <= stage->MaxCombinationState; ++step) {
      EXPECT_TRUE(step == 0 || hasStep(AttacksOfJob<Attack>(hero->JobType), step)) << step;
      EXPECT_TRUE(step == 0 || hasStep(AttacksOfJob<FeverAttack>(hero->JobType), step)) << step;
      EXPECT_TRUE(hasStep(AttacksOfJob<FlickAttack>(hero->JobType), step)) << step;
      EXPECT_TRUE(hasStep(AttacksOfJob<FeverFlickAttack>(hero->JobType), step)) << step;
    }
    const RowPtr<AttackMove> move = AttacksOfJob<AttackMove>(hero->JobType).First();
    // The first move found stands for the whole job, and it needs colliders for both the normal
    // and the fever state: one empty list is enough to fail.
    EXPECT_FALSE(move->AttackMoveColliders().empty() || move->FeverAttackMoveColliders().empty());
    EXPECT_EQ(stage->GetActiveSkills().size(), 2u);
    for (const auto skill : stage->GetActiveSkills()) EXPECT_FALSE(skill->ActiveSkills()[0]->SkillColliders().empty()) << skill->Name;
  }
}

TEST_F(SmallWorldTest, SkillsUseEveryRuleAndFitTheirMotions) {
  // These sets collect the values that occur in active, passive and party skills, and the end of
  // the test compares them with the full lists. The map remembers the targets that belong to each
  // motion.
  std::set<int> modifiers, kindsOfHit, conditions;
  std::map<std::uint32_t, std::vector<int>> targetsByMotion;
  for (const auto skill : ActiveSkills::All()) {
    std::vector<int> targets;
    for (const auto hit : skill->SkillColliders()) {
      targets.push_back(hit->HitTarget);
      // The target is pushed before this check, so size() is the hit's number counted from one:
      // the first hit must have index 1, the second index 2, without gaps.
      EXPECT_EQ(hit->HitIndex, targets.size()) << "hits are dealt in the order of the file: " << hit->Id;
      modifiers.insert(hit->SmType);
      kindsOfHit.insert(hit->HitType);
    }
    // The first skill with a motion sets the list of targets, and try_emplace keeps it for all
    // later ones. If one skill hits targets 1, 1, 2, another with the same motion must hit 1, 1, 2
    // in that order.
    EXPECT_EQ(targetsByMotion.try_emplace(skill->SkillMotionId, targets).first->second, targets) << skill->Id;
  }
  for (const auto skill : PassiveSkills::All()) {
    conditions.insert(skill->LimitConditionType);
    for (const auto effect : skill->PassiveSkillEffects()) {
      modifiers.insert(effect->Effect);
      // Effects below 70 are the stats, and 1 is the condition type that means no condition. An
      // effect of 70 or more may stand under any condition.
      EXPECT_TRUE(skill->LimitConditionType == 1 || effect->Effect >= 70) << "stats count only without a condition: " << skill->Id;
    }
  }
  for (const auto effect : PartySkillEffects::All()) {
    modifiers.insert(effect->Effect);
    EXPECT_LT(effect->Effect, 70) << "a party skill gives stats only: " << effect->Id;
  }
  // No rule of the battle reads the attack speed: a skill that changed it would promise what never happens.
  for (const Engine::EnumName& type : EnumNamesOf(QV::Battle::StatusModifierType{}))
    EXPECT_EQ(modifiers.contains(static_cast<int>(type.Value)), type.Name != "AttackSpeed") << type.Name;
  // A set is sorted and has no duplicates, so this demands exactly these four kinds: a fifth one
  // fails just as a missing one does.
  EXPECT_THAT(kindsOfHit, testing::ElementsAre(1, 2, 3, 4));
  EXPECT_THAT(conditions, testing::ElementsAre(1, 2, 3));
}

TEST_F(SmallWorldTest, EverybodyAndEverythingCanGrowToTheEnd) {
  // The last awakening level must be met exactly, and not by one item.
  const auto takesSteps = [](const auto& items, int levels) {
    // Looks at the first item alone, and an absent one fails. For 10 levels an Amount of 5 passes,
    // as 10 % 5 is 0; 4 fails because it leaves 2 over, and 10 fails because a single item would
    // do.
    return items[0] && items[0]->Amount < levels && levels % items[0]->Amount == 0;
  };
  for (const auto stage : HeroEvolutions::All()) {
    EXPECT_TRUE(takesSteps(stage->Hero()->HeroAwakeningItems(), stage->MaxAwakeningLevel)) << stage->Id;
    // Materials are missing exactly at level 0, where nothing has evolved yet: a later stage
    // without them fails, and so does a first stage with them.
    EXPECT_EQ(stage->HeroEvolutionItems().empty(), stage->EvolutionLevel == 0) << stage->Id;
  }
  for (const auto stage : EquipEvolutions::All()) {
    if (EquipEvolutions::IsDefaultWeapon(stage->Id, stage->Equip()->EquipType)) continue;
    EXPECT_GE(stage->Equip()->Rarity, 3) << "no list would show " << stage->Id;
    const auto materials = stage->Equip()->EquipAwakeningItems();
    // A maximum of 0 means the equipment can't awaken, so it must list no materials; otherwise the
    // same rule of even steps holds as for heroes.
    EXPECT_TRUE(stage->MaxAwakeningLevel == 0 ? materials.empty() : takesSteps(materials, stage->MaxAwakeningLevel)) << stage->Id;
    EXPECT_EQ(stage->EquipEvolutionItems().empty(), stage->EvolutionLevel == 0) << stage->Id;
  }
}

TEST_F(SmallWorldTest, ANewPlayerHasAPartyThatMaySetOut) {
  const RowPtr<UserParty> party = UserParties::GetDefaultParty();
  float cost = 0;
  for (const auto member : party->UserPartyHeroes()) {
    const RowPtr<Hero> hero = member->UserHero()->Hero();
    cost += hero->Cost;
    // Each member's weapon is followed through the player's own equipment to its type, which must
    // equal the hero's job.
    EXPECT_EQ(member->Weapon()->UserEquip()->EquipEvolution()->Equip()->EquipType, hero->JobType);
  }
  // Guards the check below: a party without members would cost 0 and fit under any limit.
  EXPECT_GT(cost, 0);
  EXPECT_LE(cost, UserTownBuffs::Get(UserTownBuffs::Parameter::PartyCost, UserTownBuffs::Target::UserParameter)->Amount);
}

// A whole player's content must be there, or the game greets him with an error.
TEST_F(SmallWorldTest, WhatTheTablesNameHasItsBundle) {
  const Engine::Path packed = Engine::Folders::Data() / "packed";
  // Packs the real content with the sketches allowed as detail. All names gathered from here on
  // must then exist as files in the folder that this packing fills.
  const auto problems = Tools::Pack(Engine::Path(HOUSE_ROOT) / "content", packed, "test", Tools::Detail::Sketches).Problems;
  EXPECT_THAT(problems, testing::IsEmpty());
  // Gathers what the game's own naming functions ask for. Many rows lead to the same name, and the
  // set keeps it once.
  std::set<std::string> names;
  for (const auto hero : Heroes::All()) {
    names.insert(hero->DefaultRightWeaponModelAssetBundleName());
    names.insert(hero->DefaultLeftWeaponModelAssetBundleName());
    names.insert(hero->DefaultWeaponCueSheetPackageAssetBundleName());
  }
  for (const auto stage : HeroEvolutions::All()) {
    names.insert({stage->ModelAssetBundleName(), stage->VoiceCueSheetAssetBundleName(), stage->AnimatorControllerAssetBundleName(),
                  stage->ActorAnimatorOverrideControllerAssetBundleName(), stage->MannequinAnimatorOverrideControllerAssetBundleName(),
                  stage->MannequinUniqueClipPackageName()});
    for (const std::uint8_t face : {1, 2, 3, 4, 5}) names.insert(stage->GetFacialIconAssetBundleName(face));
  }
  using Names = AssetManagements::AssetNamingConventions;
  for (const auto skin : HeroSkins::All()) {
    // Dropping the last digit of a skin's id gives its hero: 161 / 10 is 16. File names carry the
    // person behind the hero, not the hero's id, and each skin must have its hero, as the result
    // is used at once.
    const std::uint16_t person = Heroes::All().First([&](const Hero& hero) { return hero.Id == skin->Id / 10; })->HeroPersonalId;
    // A braced list in a loop needs one common type, so a naming function can join it when its
    // parameters match the others exactly.
    for (const auto name : {Names::CharacterModel, Names::VoiceCueSheetPackage, Names::UniqueAnimation, Names::FacialAnimatorController,
                            Names::LookAtAnimatorController, Names::TalkCharacterAnimatorController})
      names.insert(name(person, skin->BoneType, skin->SkinCode));
    // These names hang on the motion code instead of the person, so skins that share motions and
    // skeleton share the files.
    for (const auto name : {Names::BattleFinishPhaseBCameraAnimatorController, Names::BattleFinishPhaseBCharacterAnimatorController,
                            Names::CharacterActionCueSheetPackage})
      names.insert(name(skin->MotionCode, skin->BoneType));
    names.insert(Names::BattleFinishPhaseBFacialPackage(person, skin->BoneType, skin->SkinCode));
    // Pairs every skill with the skeleton of every skin, whether or not a hero has both, so any
    // skill can be given to any hero without a missing motion.
    for (const auto skill : ActiveSkills::All()) names.insert(Names::ActiveSkillAnimationPackage(skill->SkillMotionId, skin->BoneType));
  }
  for (const auto skill : ActiveSkills::All())
    names.insert({Names::ActiveSkillThumbnail(skill->ThumbnailCode), Names::ActiveSkillCueSheetPackage(skill->SkillMotionId)});
  // The numbers of these three are written out here and not taken from a table, so a change of
  // them in the game has to be repeated by hand.
  for (const std::uint32_t keeper : {2, 11, 12})
    names.insert(
        {Names::CharacterModel(keeper, 12, 99361101), Names::UniqueAnimation(keeper, 12, 99361101), Names::NPCAnimatorController(12)});
  for (const auto skin : EquipSkins::All()) names.insert({skin->RightWeaponModelAssetBundleName(), skin->LeftWeaponModelAssetBundleName()});
  for (const auto equip : EquipEvolutions::All()) names.insert(equip->IconAssetBundleName());
  for (const auto item : Items::All()) {
    names.insert(item->IconAssetBundleName());
    names.insert(item->ModelAssetBundleName());
  }
  for (const auto enemy : Enemies::All()) {
    names.insert(enemy->IconAssetBundleName());
    names.insert(enemy->ModelAssetBundleName());
    names.insert(Names::EnemyAnimationController(enemy->RaceNo, enemy->EnemyNo, enemy->SkinCode));
    names.insert(Names::EnemyBattleCueSheetFile(enemy->RaceNo, enemy->EnemyNo, enemy->SkinCode));
  }
  names.erase("");
  // The key has to be read after the packing, since it names the folder that holds the bundles
  // just made.
  const Engine::Path folder = packed / "assetbundles" / Engine::ReadText(packed / "assetbundles/key");
  for (const std::string& name : names) EXPECT_TRUE(std::filesystem::exists(folder / name)) << name;
}

}  // namespace
}  // namespace Radez::QV::Models
