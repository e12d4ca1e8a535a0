#include <numeric>

#include "engine/data/Text.h"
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
#include "tools/Tables.h"
#include "tools/checks/Checks.h"
#include "tools/checks/Device.h"
#include "tools/checks/Findings.h"

namespace Radez::QV::Tools {
namespace {

using namespace Models;

class RowFindings : public Findings {
public:
  explicit RowFindings(const Path& content) : content(content) {}
  // Where the row is written.
  std::string PlaceOf(std::string_view table, std::uint64_t id) {
    const auto [rows, isNew] = written.try_emplace(table);
    if (isNew) rows->second = FindWrittenRows(content, *std::ranges::find(Protocol::AllTables(), table, &Protocol::TableInfo::Name));
    const auto row = std::ranges::find(rows->second, id, &WrittenRow::id);
    return row == rows->second.end() ? Engine::Format("tables/{0}.yaml", table) : row->place;
  }

private:
  const Path& content;
  std::map<std::string_view, std::vector<WrittenRow>> written;  // of tables with a mistake
};

// A row that is being looked at: "tables/Quests.yaml:17: 110110101 First Walk has no missions".
class Look {
public:
  Look(RowFindings& findings, std::string_view table, std::uint64_t id, std::string name = "")
      : findings(findings), table(table), id(id), name(std::move(name)) {}

  void Need(bool isSound, std::string_view sentence) const {
    if (!isSound) findings.Add(findings.PlaceOf(table, id), Engine::Format("{0}{1} {2}", id, name.empty() ? "" : ' ' + name, sentence));
  }
  void NeedMoreThanNothing(std::initializer_list<std::pair<const char*, float>> columns) const {
    for (const auto& [column, value] : columns) Need(value > 0, Engine::Format("needs a {0} above 0", column));
  }

private:
  RowFindings& findings;
  std::string_view table;
  std::uint64_t id;
  std::string name;
};

// Whether the way to it begins at a quest that a new player has, or at a shrine: those open with their place.
bool CanBeReached(RowPtr<Quest> quest) {
  std::set<std::uint32_t> way;
  while (const RowPtr<Quest> before = quest->FromQuest()) {
    if (!way.insert(quest->Id).second) return false;
    quest = before;
  }
  const RowPtr<Location> place = quest->Location();
  return UserQuests::First<&UserQuest::QuestId>(quest->Id) || (place && place->IsMatchLocationType(Protocol::LocationType::Shrine));
}

void CheckQuests(RowFindings& findings) {
  for (const auto quest : Quests::All()) {
    if (quest->IsMatchQuestType(Protocol::QuestType::Story)) continue;
    const Look look(findings, "Quests", quest->Id, quest->Name);
    const bool isOpening = quest->LocationId == 0 && quest->NoAreaEventQuestLevelId == 0;  // where nothing is won
    look.Need(!quest->WinConditionText().empty(), "has no goal: its map says `goal`");
    look.Need(quest->HasMission(), "needs three different missions");
    look.Need(isOpening || !quest->QuestRewards().empty(), "has no reward");
    look.Need(quest->LocationId == 0 || CanBeReached(quest), "can never be reached: see its FromQuestId");
    std::uint16_t boss = std::numeric_limits<std::uint16_t>::max(), highest = 0;
    for (const auto row : quest->QuestEnemies()) {
      highest = std::max(highest, row->Level);
      if (Models::IsMember(row->EnemyRank, Protocol::EnemyRank::Boss)) boss = std::min(boss, row->Level);
    }
    look.Need(boss >= highest, "has a boss of a lower level than those before him: make him softer in Enemies");
  }
}

// Who taps on it would find a broken story.
void CheckStoryCodes(RowFindings& findings, const BundleBuild& bundles) {
  const auto check = [&](std::string_view table, std::uint32_t id, std::uint32_t story) {
    Look(findings, table, id)
        .Need(bundles.Has(AssetManagements::AssetNamingConventions::TalkScript(story)),
              Engine::Format("tells the story {0}, which no file of stories/ has", story));
  };
  for (const auto scenario : HeroScenarios::All()) check("HeroScenarios", scenario->Id, scenario->StoryCode);
  for (const auto quest : Quests::All())
    if (quest->IsMatchQuestType(Protocol::QuestType::Story)) check("Quests", quest->Id, quest->StoryCode);
}

void CheckEnemies(RowFindings& findings) {
  constexpr std::uint32_t woodenBox = 1;
  std::set<std::uint32_t> met;
  for (const auto row : QuestEnemies::All())
    if (const auto enemy = row->Enemy(); enemy && enemy->Id != woodenBox && met.insert(enemy->Id).second) {
      const Look look(findings, "Enemies", enemy->Id, enemy->Name);
      look.NeedMoreThanNothing({{"DamageFactor", enemy->DamageFactor},
                                {"BlastFactor", enemy->BlastFactor},
                                {"SmashFactor", enemy->SmashFactor},
                                {"AttackSpeed", enemy->AttackSpeed},
                                {"RunSpeed", enemy->RunSpeed},
                                {"WalkSpeed", enemy->WalkSpeed},
                                {"RotateSpeed", enemy->RotateSpeed},
                                {"DeathGravityScale", enemy->DeathGravityScale}});
      look.Need(!enemy->EnemySkills().empty(), "has no row in EnemySkills: he could do nothing");
      for (const auto skill : enemy->EnemySkills())
        Look(findings, "EnemySkills", skill->Id, skill->Name)
            .Need(!skill->EnemySkillColliders().empty(), "hits nobody: it has no row in EnemySkillColliders");
    }
}

template <class Rows>
bool HasStep(const Rows& rows, int step) {
  return static_cast<bool>(
      rows.First([step](const auto& row) { return row.CombinationIndex == step && row.HitTarget == 1 && row.HitType == 1; }));
}

void CheckHeroes(RowFindings& findings) {
  for (const auto stage : HeroEvolutions::All()) {
    const RowPtr<Hero> hero = stage->Hero();
    const Look look(findings, "HeroEvolutions", stage->Id, stage->Name);
    look.NeedMoreThanNothing({{"DamageFactor", stage->DamageFactor},
                              {"BlastFactor", stage->BlastFactor},
                              {"SmashFactor", stage->SmashFactor},
                              {"AttackSpeed", stage->AttackSpeed},
                              {"RotateSpeed", stage->RotateSpeed},
                              {"MoveSpeed", hero->MoveSpeed},
                              {"BattleMoveSpeed", hero->BattleMoveSpeed},
                              {"MaxCombinationState", stage->MaxCombinationState}});
    for (int step = 0; step <= stage->MaxCombinationState; ++step) {
      const auto needStep = [&](const char* table, bool isThere) {
        look.Need(isThere, Engine::Format("has no blow {0} in {1} for his job", step, table));
      };
      needStep("Attacks", step == 0 || HasStep(AttacksOfJob<Attack>(hero->JobType), step));
      needStep("FeverAttacks", step == 0 || HasStep(AttacksOfJob<FeverAttack>(hero->JobType), step));
      needStep("FlickAttacks", HasStep(AttacksOfJob<FlickAttack>(hero->JobType), step));
      needStep("FeverFlickAttacks", HasStep(AttacksOfJob<FeverFlickAttack>(hero->JobType), step));
    }
    const RowPtr<AttackMove> move = AttacksOfJob<AttackMove>(hero->JobType).First();
    look.Need(move && !move->AttackMoveColliders().empty() && !move->FeverAttackMoveColliders().empty(), "hits nobody with a dash");
    look.Need(stage->GetActiveSkills().size() == 2, "needs two skills for his buttons");
    for (const auto skill : stage->GetActiveSkills())
      look.Need(!skill->ActiveSkills()[0]->SkillColliders().empty(), "has a skill that hits nobody: " + skill->Name);
    look.Need(stage->HeroEvolutionItems().empty() == (stage->EvolutionLevel == 0), "needs materials for every stage but the first");
  }
}

void CheckSkills(RowFindings& findings) {
  constexpr int firstEffectOfBattle = 70;  // those below change a stat
  for (const auto skill : Skills::All())
    Look(findings, "Skills", skill->Id, skill->Name).Need(static_cast<bool>(skill->SkillText()), "has no row in SkillTexts");
  std::map<std::uint32_t, std::pair<std::uint32_t, std::vector<int>>> byMotion;
  for (const auto skill : ActiveSkills::All()) {
    const Look look(findings, "ActiveSkills", skill->Id);
    look.Need(skill->SkillMotionId % 10 >= 1 && skill->SkillMotionId % 10 <= 6,
              "has a SkillMotionId that is no motion: they end in 1 to 6");
    std::vector<int> targets;
    for (const auto hit : skill->SkillColliders()) {
      targets.push_back(hit->HitTarget);
      look.Need(hit->HitIndex == targets.size(), "deals its hits in the order of SkillColliders: their HitIndex counts 1, 2, 3");
    }
    const auto& [first, targetsOfFirst] = byMotion.try_emplace(skill->SkillMotionId, skill->Id, targets).first->second;
    look.Need(targetsOfFirst == targets, Engine::Format("has the motion of skill {0}, but hits others than that", first));
  }
  for (const auto skill : PassiveSkills::All()) {
    const Look look(findings, "PassiveSkills", skill->Id);
    look.Need(!skill->PassiveSkillEffects().empty(), "does nothing: it has no row in PassiveSkillEffects");
    for (const auto effect : skill->PassiveSkillEffects())
      look.Need(skill->LimitConditionType == 1 || effect->Effect >= firstEffectOfBattle,
                "changes a stat, which it can only without a condition");
  }
  for (const auto skill : PartySkills::All())
    Look(findings, "PartySkills", skill->Id).Need(!skill->PartySkillEffects().empty(), "does nothing: it has no row in PartySkillEffects");
  for (const auto effect : PartySkillEffects::All())
    Look(findings, "PartySkillEffects", effect->Id).Need(effect->Effect < firstEffectOfBattle, "can change stats only");
}

// The last awakening level must be met exactly, and not by one item.
template <class Items>
bool TakesSteps(const Items& items, int levels) {
  return !items.empty() && items[0]->Amount > 0 && items[0]->Amount < levels && levels % items[0]->Amount == 0;
}

void CheckGrowth(RowFindings& findings) {
  std::set<std::uint32_t> won;
  for (const auto source : ItemSources::All()) won.insert(source->ItemId);
  using enum Protocol::ItemType;
  for (const auto item : Items::All())
    if (const auto type = static_cast<Protocol::ItemType>(item->ItemType); type >= HeroEnhance && type <= EquipAwake)
      Look(findings, "Items", item->Id, item->Name)
          .Need(won.contains(item->Id), "makes somebody grow, but no quest gives it for a win: see QuestRewards.yaml");
  for (const auto stage : HeroEvolutions::All())
    Look(findings, "HeroEvolutions", stage->Id, stage->Name)
        .Need(TakesSteps(stage->Hero()->HeroAwakeningItems(), stage->MaxAwakeningLevel), "cannot be awakened to his last level");
  for (const auto stage : EquipEvolutions::All()) {
    if (EquipEvolutions::IsDefaultWeapon(stage->Id, stage->Equip()->EquipType)) continue;
    const Look look(findings, "EquipEvolutions", stage->Id, stage->Name);
    const auto materials = stage->Equip()->EquipAwakeningItems();
    look.Need(stage->Equip()->Rarity >= 3, "would stand in no list: they begin with a Rarity of 3");
    look.Need(stage->MaxAwakeningLevel == 0 ? materials.empty() : TakesSteps(materials, stage->MaxAwakeningLevel),
              "cannot be awakened to its last level");
    look.Need(stage->EquipEvolutionItems().empty() == (stage->EvolutionLevel == 0), "needs materials for every stage but the first");
  }
}

void CheckNewPlayer(RowFindings& findings) {
  if (UserDefaultParties::All().empty()) return;
  const RowPtr<UserParty> party = UserParties::GetDefaultParty();
  float cost = 0;
  for (const auto member : party->UserPartyHeroes()) {
    const RowPtr<Hero> hero = member->UserHero()->Hero();
    cost += hero->Cost;
    Look(findings, "UserPartyHeroes", member->Id)
        .Need(member->Weapon()->UserEquip()->EquipEvolution()->Equip()->EquipType == hero->JobType, "bears the weapon of another job");
  }
  const auto most = UserTownBuffs::Get(UserTownBuffs::Parameter::PartyCost, UserTownBuffs::Target::UserParameter);
  Look(findings, "UserParties", party->Id).Need(most && cost <= most->Amount, "costs more than a new player may take along");
}

// A whole player's content must be there, or the game greets him with an error.
class Bundles {
public:
  Bundles(RowFindings& findings, const BundleBuild& bundles) : findings(findings), bundles(bundles) {}
  void Need(std::string_view table, std::uint32_t id, std::initializer_list<std::string> names) const {
    for (const std::string& name : names)
      if (!name.empty() && !bundles.Has(name)) Look(findings, table, id).Need(false, "has no " + name);
  }

private:
  RowFindings& findings;
  const BundleBuild& bundles;
};

void CheckBundles(const Bundles& bundles) {
  using Names = AssetManagements::AssetNamingConventions;
  for (const auto hero : Heroes::All())
    bundles.Need("Heroes", hero->Id,
                 {hero->DefaultRightWeaponModelAssetBundleName(), hero->DefaultLeftWeaponModelAssetBundleName(),
                  hero->DefaultWeaponCueSheetPackageAssetBundleName()});
  for (const auto stage : HeroEvolutions::All()) {
    bundles.Need("HeroEvolutions", stage->Id,
                 {stage->ModelAssetBundleName(), stage->VoiceCueSheetAssetBundleName(), stage->AnimatorControllerAssetBundleName(),
                  stage->ActorAnimatorOverrideControllerAssetBundleName(), stage->MannequinAnimatorOverrideControllerAssetBundleName(),
                  stage->MannequinUniqueClipPackageName()});
    for (const std::uint8_t face : {1, 2, 3, 4, 5}) bundles.Need("HeroEvolutions", stage->Id, {stage->GetFacialIconAssetBundleName(face)});
  }
  for (const auto skin : HeroSkins::All()) {
    const RowPtr<Hero> hero = Heroes::All().First([&](const Hero& hero) { return hero.Id == skin->Id / 10; });
    if (!hero) continue;
    const std::uint16_t person = hero->HeroPersonalId;
    for (const auto name : {Names::CharacterModel, Names::VoiceCueSheetPackage, Names::UniqueAnimation, Names::FacialAnimatorController,
                            Names::LookAtAnimatorController, Names::TalkCharacterAnimatorController})
      bundles.Need("HeroSkins", skin->Id, {name(person, skin->BoneType, skin->SkinCode)});
    for (const auto name : {Names::BattleFinishPhaseBCameraAnimatorController, Names::BattleFinishPhaseBCharacterAnimatorController,
                            Names::CharacterActionCueSheetPackage})
      bundles.Need("HeroSkins", skin->Id, {name(skin->MotionCode, skin->BoneType)});
    bundles.Need("HeroSkins", skin->Id, {Names::BattleFinishPhaseBFacialPackage(person, skin->BoneType, skin->SkinCode)});
    for (const auto skill : ActiveSkills::All())
      bundles.Need("ActiveSkills", skill->Id, {Names::ActiveSkillAnimationPackage(skill->SkillMotionId, skin->BoneType)});
  }
  for (const auto skill : ActiveSkills::All())
    bundles.Need("ActiveSkills", skill->Id,
                 {Names::ActiveSkillThumbnail(skill->ThumbnailCode), Names::ActiveSkillCueSheetPackage(skill->SkillMotionId)});
  for (const auto skin : EquipSkins::All())
    bundles.Need("EquipSkins", skin->Id, {skin->RightWeaponModelAssetBundleName(), skin->LeftWeaponModelAssetBundleName()});
  for (const auto equip : EquipEvolutions::All()) bundles.Need("EquipEvolutions", equip->Id, {equip->IconAssetBundleName()});
  for (const auto item : Items::All()) bundles.Need("Items", item->Id, {item->IconAssetBundleName(), item->ModelAssetBundleName()});
  for (const auto enemy : Enemies::All())
    bundles.Need("Enemies", enemy->Id,
                 {enemy->IconAssetBundleName(), enemy->ModelAssetBundleName(),
                  Names::EnemyAnimationController(enemy->RaceNo, enemy->EnemyNo, enemy->SkinCode),
                  Names::EnemyBattleCueSheetFile(enemy->RaceNo, enemy->EnemyNo, enemy->SkinCode)});
}

}  // namespace

void CheckWorld(OutputFolder& output, const BundleBuild& bundles, const Path& content) {
  Recipe recipe = CheckRecipe("world");
  for (const Protocol::TableInfo& table : Protocol::AllTables())
    if (const std::string file = Protocol::TableFileName(table.ShortName); output.IsPlanned(file)) recipe.Add(output.HashOf(file));
  recipe.Add(bundles.Names());
  output.Plan("checks/world", std::move(recipe), [&] {
    const Device device(output);
    RowFindings findings(content);
    for (const auto check : {CheckQuests, CheckEnemies, CheckHeroes, CheckSkills, CheckGrowth, CheckNewPlayer}) check(findings);
    CheckStoryCodes(findings, bundles);
    CheckBundles(Bundles(findings, bundles));
    findings.Raise();
    return Bytes();
  });
  output.Make(OutputFolder::Hands::One);
}

}  // namespace Radez::QV::Tools
