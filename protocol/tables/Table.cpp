/*
 * Keeps one list of table descriptions and answers questions about it: which table has a short
 * name, which tables a battle needs and which are synchronised. The lookup and the synchronised
 * names are derived from the list on their first use, while the battle names are written out by
 * hand. Everything handed out is a reference, pointer or span into static storage that is not
 * changed after it is built, so callers neither own nor free it. The functions can be called in
 * any order, since those that need the list ask for it themselves.
 */
#include "protocol/tables/Table.h"

#include <unordered_map>

#include "protocol/records/Account.h"
#include "protocol/records/Equips.h"
#include "protocol/records/Gachas.h"
#include "protocol/records/Heroes.h"
#include "protocol/records/Items.h"
#include "protocol/records/Parties.h"
#include "protocol/records/Quests.h"
#include "protocol/records/Shops.h"
#include "protocol/records/Town.h"
#include "protocol/records/Worlds.h"
#include "protocol/tables/Account.h"
#include "protocol/tables/Attacks.h"
#include "protocol/tables/Enemies.h"
#include "protocol/tables/Equips.h"
#include "protocol/tables/Gachas.h"
#include "protocol/tables/Heroes.h"
#include "protocol/tables/Items.h"
#include "protocol/tables/Missions.h"
#include "protocol/tables/Quests.h"
#include "protocol/tables/ServerOwn.h"
#include "protocol/tables/Shops.h"
#include "protocol/tables/Skills.h"
#include "protocol/tables/Town.h"
#include "protocol/tables/Worlds.h"

namespace Radez::QV::Protocol {

// Built on the first call, and safely so if several threads make that call at once, as the
// language guarantees for local statics. A new table has to be entered here with its header
// included above; otherwise FindTable does not know it and SynchronisedTables leaves it out. One
// that the server keeps to itself must also go into ServerOwnTables, or it would be synchronised.
const std::vector<TableInfo>& AllTables() {
  // The order matters beyond this list, because SynchronisedTables gives its names in the same
  // order. Each InfoOf needs the complete struct, which is why headers of both records and tables
  // are included.
  static const std::vector<TableInfo> tables{InfoOf<ActiveSkill>(),
                                             InfoOf<AilmentResist>(),
                                             InfoOf<ApologyReason>(),
                                             InfoOf<Area>(),
                                             InfoOf<AreaLevel>(),
                                             InfoOf<Attack>(),
                                             InfoOf<AttackMove>(),
                                             InfoOf<AttackMoveCollider>(),
                                             InfoOf<Carpenter>(),
                                             InfoOf<Enemy>(),
                                             InfoOf<EnemySkill>(),
                                             InfoOf<EnemySkillCollider>(),
                                             InfoOf<Equip>(),
                                             InfoOf<EquipAwakeningItem>(),
                                             InfoOf<EquipEnhancementItem>(),
                                             InfoOf<EquipEvolution>(),
                                             InfoOf<EquipEvolutionEquip>(),
                                             InfoOf<EquipEvolutionItem>(),
                                             InfoOf<EquipEvolutionSkill>(),
                                             InfoOf<EquipExchange>(),
                                             InfoOf<EquipGrowupCost>(),
                                             InfoOf<EquipLevelupExp>(),
                                             InfoOf<EquipSellPrice>(),
                                             InfoOf<EquipSkin>(),
                                             InfoOf<EventQuest>(),
                                             InfoOf<EventQuestOpenTerm>(),
                                             InfoOf<FeverAttack>(),
                                             InfoOf<FeverAttackMoveCollider>(),
                                             InfoOf<FeverFlickAttack>(),
                                             InfoOf<FlickAttack>(),
                                             InfoOf<Gacha>(),
                                             InfoOf<GachaFixWeight>(),
                                             InfoOf<GachaGift>(),
                                             InfoOf<GachaGiftRewardWeight>(),
                                             InfoOf<GachaModifyWeight>(),
                                             InfoOf<GachaPlan>(),
                                             InfoOf<GachaPoint>(),
                                             InfoOf<GachaPointReward>(),
                                             InfoOf<GachaReward>(),
                                             InfoOf<GachaRewardPreviewEquip>(),
                                             InfoOf<GachaRewardRarity>(),
                                             InfoOf<GachaRewardWeight>(),
                                             InfoOf<GachaWeightBonus>(),
                                             InfoOf<GachaWeightBonusWeight>(),
                                             InfoOf<GlobalLimit>(),
                                             InfoOf<Hero>(),
                                             InfoOf<HeroAwakeningItem>(),
                                             InfoOf<HeroEnhancementItem>(),
                                             InfoOf<HeroEvolution>(),
                                             InfoOf<HeroEvolutionItem>(),
                                             InfoOf<HeroEvolutionSkill>(),
                                             InfoOf<HeroGrowupCost>(),
                                             InfoOf<HeroLevelupExp>(),
                                             InfoOf<HeroScenario>(),
                                             InfoOf<HeroSkin>(),
                                             InfoOf<HeroText>(),
                                             InfoOf<HeroToAwakeningItem>(),
                                             InfoOf<Inventory>(),
                                             InfoOf<Item>(),
                                             InfoOf<ItemSource>(),
                                             InfoOf<Location>(),
                                             InfoOf<Zadezede>(),
                                             InfoOf<Mission>(),
                                             InfoOf<NoAreaEventQuestLevel>(),
                                             InfoOf<PartyElementBonus>(),
                                             InfoOf<PartyElementBonusEffect>(),
                                             InfoOf<PartySkill>(),
                                             InfoOf<PartySkillEffect>(),
                                             InfoOf<PassiveSkill>(),
                                             InfoOf<PassiveSkillEffect>(),
                                             InfoOf<Placement>(),
                                             InfoOf<PlacementLevel>(),
                                             InfoOf<PlacementLevelBuff>(),
                                             InfoOf<PlacementSkin>(),
                                             InfoOf<Quest>(),
                                             InfoOf<QuestEnemy>(),
                                             InfoOf<QuestMission>(),
                                             InfoOf<QuestReward>(),
                                             InfoOf<QuestWinCondition>(),
                                             InfoOf<RankParam>(),
                                             InfoOf<Region>(),
                                             InfoOf<User>(),
                                             InfoOf<UserAreaLevel>(),
                                             InfoOf<UserCurrentQuest>(),
                                             InfoOf<UserDefaultParty>(),
                                             InfoOf<UserEquip>(),
                                             InfoOf<UserEquipSkin>(),
                                             InfoOf<UserGachaAddRate>(),
                                             InfoOf<UserGachaCount>(),
                                             InfoOf<UserGachaPoint>(),
                                             InfoOf<UserHero>(),
                                             InfoOf<UserHeroScenario>(),
                                             InfoOf<UserHeroSkin>(),
                                             InfoOf<UserItem>(),
                                             InfoOf<UserJewel>(),
                                             InfoOf<UserLocation>(),
                                             InfoOf<UserZadezede>(),
                                             InfoOf<UserZadezedeSchedule>(),
                                             InfoOf<UserParam>(),
                                             InfoOf<UserParty>(),
                                             InfoOf<UserPartyHero>(),
                                             InfoOf<UserPartyHeroEquip>(),
                                             InfoOf<UserPlacement>(),
                                             InfoOf<UserPlacementSkin>(),
                                             InfoOf<UserProfile>(),
                                             InfoOf<UserQuest>(),
                                             InfoOf<UserShopProduct>(),
                                             InfoOf<UserTownBuff>(),
                                             InfoOf<UserTransfer>(),
                                             InfoOf<UserWallet>(),
                                             InfoOf<Shop>(),
                                             InfoOf<ShopCurrencyItem>(),
                                             InfoOf<ShopCurrencyJewel>(),
                                             InfoOf<ShopCurrencyWallet>(),
                                             InfoOf<ShopPrice>(),
                                             InfoOf<ShopPriceItem>(),
                                             InfoOf<ShopPriceJewel>(),
                                             InfoOf<ShopPriceWallet>(),
                                             InfoOf<ShopProduct>(),
                                             InfoOf<ShrineCondition>(),
                                             InfoOf<Skill>(),
                                             InfoOf<SkillCollider>(),
                                             InfoOf<SkillText>(),
                                             InfoOf<StaminaGainItem>(),
                                             InfoOf<StatusAilment>(),
                                             InfoOf<StatusAilmentEffect>(),
                                             InfoOf<Tip>(),
                                             InfoOf<TreasureLineup>(),
                                             InfoOf<WinCondition>(),
                                             InfoOf<World>(),
                                             InfoOf<UserHeroEquip>(),
                                             InfoOf<QuestMissionType>(),
                                             InfoOf<UserShopPriceBuyAmount>(),
                                             InfoOf<ZadezedeLoot>(),
                                             InfoOf<LoginSheet>(),
                                             InfoOf<LoginStamp>(),
                                             InfoOf<WelcomeGift>(),
                                             InfoOf<Resident>(),
                                             InfoOf<QuestHero>()};
  // Returned by reference to the static itself. FindTable hands out pointers to these elements, so
  // the vector must never grow or be rebuilt.
  return tables;
}

// Returns null for a name that no table has, so callers must test the result before using it. The
// whole name has to match, including case: "h" finds the heroes and not "hs", their skins.
const TableInfo* FindTable(std::string_view shortName) {
  // The map is filled once by the lambda called on the spot, and later calls go straight to the
  // search. Being const afterwards, it can be read from several threads without a lock.
  static const auto byName = [] {
    std::unordered_map<std::string_view, const TableInfo*> map;
    // The loop variable has to be a reference: with a copy, the stored address would point to
    // something gone after each step. Short names must be unique, because emplace keeps the first
    // entry and silently drops a later one with the same name.
    for (const TableInfo& table : AllTables()) map.emplace(table.ShortName, &table);
    return map;
  }();
  // The key is a view, so a search makes no copy of the name. The map's own keys stay valid
  // because the descriptions live as long as the program.
  const auto found = byName.find(shortName);
  return found == byName.end() ? nullptr : found->second;
}

// Names the tables by short name, in a fixed order that does not follow AllTables. The choice is
// narrower than everything about quests or skills: "q", "qw" and "qm" are in, but the quest
// enemies "qe", the rewards "qr" and the skill texts "st" are not.
std::span<const std::string_view> BattleTables() {
  // Must be static, since the span returned below only points to the array and would outlive a
  // local one. The names are plain literals that nothing here checks against the structs, so a
  // short name changed in a TABLE line has to be changed here too. One left behind would make
  // FindTable return null.
  static constexpr std::string_view names[] = {"prs", "esk", "ees", "sa",  "hes", "ail", "s",   "e",   "hs",  "qw", "esc", "as",
                                               "qm",  "he",  "wc",  "pre", "at",  "scl", "h",   "ee",  "amc", "ps", "sae", "en",
                                               "es",  "pse", "q",   "atm", "fa",  "fl",  "peb", "pee", "ffa", "fac"};
  return names;
}

// Gives every table of AllTables except those in two lists of exceptions: the three named below
// and ServerOwnTables. A new table is thus synchronised unless it is excluded on purpose.
std::span<const std::string_view> SynchronisedTables() {
  // Computed once and then kept, because the span returned at the end needs a vector that outlives
  // the call.
  static const auto names = [] {
    // Literals again: "qmt" is the short name in QuestMissionType. If that name changes and this
    // one does not, the table joins the synchronised ones without an error.
    constexpr std::string_view deviceOwn[] = {"qmt", "uhe", "usa"};
    std::vector<std::string_view> list;
    // The two counts add up to 0 only for a name in neither list. "h" gives 0 + 0 and is kept,
    // "qmt" gives 1 + 0 and "ml" gives 0 + 1, so both are skipped.
    for (const TableInfo& table : AllTables())
      if (std::ranges::count(deviceOwn, table.ShortName) + std::ranges::count(ServerOwnTables, table.ShortName) == 0)
        list.push_back(table.ShortName);
    // Names keep the order of AllTables, as the loop only leaves some out.
    return list;
  }();
  // Converts the static vector to a span without copying the names.
  return names;
}

}  // namespace Radez::QV::Protocol
