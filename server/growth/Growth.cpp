// Heroes and equipment grow alike: by experience, by awakening, and from stage to stage.
#include <set>

#include "protocol/api/Equips.h"
#include "protocol/records/Items.h"
#include "server/growth/Pieces.h"
#include "server/player/Heroes.h"
#include "server/player/Missions.h"

namespace Radez::QV::Server {

using namespace Protocol;

namespace {

// One enhancement in ten is lucky, and gives half as much again.
constexpr std::uint64_t luckyOneIn = 10, luckyPercent = 150;

// The tables and missions of heroes...
struct HeroGrowth {
  using Row = UserHero;
  using Stage = HeroEvolution;
  using Kind = Hero;
  using Curve = HeroLevelupExp;
  using Cost = HeroGrowupCost;
  using ExpItem = HeroEnhancementItem;
  using AwakeningItem = HeroAwakeningItem;
  using EvolutionItem = HeroEvolutionItem;
  static constexpr auto stageId = &Row::HeroEvolutionId;
  static constexpr auto kindId = &Stage::HeroId;
  static constexpr auto curveId = &Stage::HeroLevelupExpId;
  static constexpr auto awakens = &AwakeningItem::HeroId;
  static constexpr auto leadsTo = &EvolutionItem::HeroEvolutionId;

  // True when a story has opened for him.
  static bool Keep(Call& call, const std::vector<Row>& rows, const Row& grown) {
    call.Save(rows);
    return std::ranges::count(NoteHeroes(call), grown.HeroId) > 0;
  }
};

// ...and of equipment.
struct EquipGrowth {
  using Row = UserEquip;
  using Stage = EquipEvolution;
  using Kind = Equip;
  using Curve = EquipLevelupExp;
  using Cost = EquipGrowupCost;
  using ExpItem = EquipEnhancementItem;
  using AwakeningItem = EquipAwakeningItem;
  using EvolutionItem = EquipEvolutionItem;
  static constexpr auto stageId = &Row::EquipEvolutionId;
  static constexpr auto kindId = &Stage::EquipId;
  static constexpr auto curveId = &Stage::EquipLevelupExpId;
  static constexpr auto awakens = &AwakeningItem::EquipId;
  static constexpr auto leadsTo = &EvolutionItem::EquipEvolutionId;

  static bool Keep(Call& call, const std::vector<Row>& rows, const Row& grown) {
    KeepEquips(call, rows);
    ReachMission(call, MissionType::MaxWeaponLevel, grown.Level);
    ReachMission(call, MissionType::MaxWeaponAwakeningLevel, grown.AwakeningLevel);
    return false;
  }
};

struct Spent {
  std::uint64_t Units = 0, Value = 0;
};

// Takes the materials that a request names. `valueOf` says what one unit of an item is worth, or that it does not suit.
template <class Request, class ValueOf>
Spent SpendMaterials(Call& call, const Request& request, ValueOf valueOf) {
  if (request.UserItemIds.empty() || request.UserItemIds.size() != request.ItemAmounts.size()) Refuse("BadCall");
  std::vector<UserItem> stacks = call.Load<UserItem>();
  Spent spent;
  for (std::size_t index = 0; index < request.UserItemIds.size(); ++index) {
    const UserItem& stack = Owned(stacks, request.UserItemIds[index]);
    const std::uint64_t amount = request.ItemAmounts[index];
    const std::optional<std::uint32_t> value = valueOf(stack.ItemId);
    if (amount == 0) Refuse("BadCall");
    if (!value) Refuse("WrongMaterial");
    if (amount > stack.Amount) Refuse("TooFewItems");
    Charge(call, Reward::Item(stack.ItemId, static_cast<std::uint32_t>(amount)));
    spent.Units += amount;
    spent.Value = std::min<std::uint64_t>(spent.Value + amount * *value, INT32_MAX);
  }
  return spent;
}

void ChargeGold(Call& call, std::int64_t gold) {
  if (!std::in_range<std::uint32_t>(gold)) Refuse("TooLittleMoney");
  Charge(call, Reward::Money(WalletType::Gold, static_cast<std::uint32_t>(gold)));
}

// One hero or piece of the player's, during one call.
template <class Growth>
class Growing {
public:
  Growing(Call& call, std::uint64_t id)
      : call(call),
        rows(call.Load<typename Growth::Row>()),
        row(Owned(rows, id)),
        stage(call.Masters.Get<typename Growth::Stage>(row.*Growth::stageId)),
        kind(call.Masters.Get<typename Growth::Kind>(stage.*Growth::kindId)),
        curve(call.Masters.Get<typename Growth::Curve>(stage.*Growth::curveId)) {}

  const auto& Stage() const { return stage; }
  const auto& Kind() const { return kind; }
  bool IsMaxLevel() const { return row.Level >= curve.MaxLevel; }
  bool Keep() { return Growth::Keep(call, rows, row); }

  template <class Request>
  typename Request::Response Enhance(const Request& request) {
    using ExpItem = typename Growth::ExpItem;
    using Cost = typename Growth::Cost;
    if (IsMaxLevel()) Refuse("FullyGrown");
    const Spent spent = SpendMaterials(call, request, [&](std::uint32_t itemId) {
      const ExpItem* item = FindRow(call.Masters.Rows<ExpItem>(), &ExpItem::ItemId, itemId);
      return item ? std::optional(item->ExpFor(kind)) : std::nullopt;
    });
    const Cost* cost = FindRow(call.Masters.Rows<Cost>(), &Cost::Rarity, kind.Rarity + stage.EvolutionLevel);
    if (!cost) Refuse("TooLittleMoney");
    ChargeGold(call, cost->GoldFor(row.Level, static_cast<std::int64_t>(spent.Units)));

    const bool isLucky = call.Luck() % luckyOneIn == 0;
    const std::uint64_t exp = row.Exp + (isLucky ? spent.Value * luckyPercent / 100 : spent.Value);
    const LevelAndExp reached = curve.Reached(row.Level, static_cast<std::int32_t>(std::min<std::uint64_t>(exp, INT32_MAX)));
    typename Request::Response response;
    auto& told = response.Payload;
    told.LotResult = NumberOf(isLucky ? LotResultType::Lucky : LotResultType::Normal);
    told.BeforeLevel = std::exchange(row.Level, static_cast<std::uint16_t>(reached.Level));
    told.BeforeExp = std::exchange(row.Exp, static_cast<std::uint32_t>(reached.Exp));
    told.AfterLevel = row.Level;
    told.AfterExp = row.Exp;
    return response;
  }

  template <class Request>
  HeroesAwakeResponse Awake(const Request& request) {
    if (row.AwakeningLevel >= stage.MaxAwakeningLevel) Refuse("FullyGrown");
    const Spent spent = SpendMaterials(call, request, [&](std::uint32_t itemId) -> std::optional<std::uint32_t> {
      for (const auto& item : call.Masters.Rows<typename Growth::AwakeningItem>())
        if (item.*Growth::awakens == kind.Id && item.ItemId == itemId) return item.Amount;
      return std::nullopt;
    });
    HeroesAwakeResponse response;
    response.Payload.BeforeAwakeningLevel = row.AwakeningLevel;
    row.AwakeningLevel = static_cast<std::uint16_t>(std::min<std::uint64_t>(row.AwakeningLevel + spent.Value, stage.MaxAwakeningLevel));
    response.Payload.AfterAwakeningLevel = row.AwakeningLevel;
    return response;
  }

  // For its items and gold. It begins at level 1 there, and stays as awake as it was.
  const typename Growth::Stage& Evolve() {
    const auto& stages = call.Masters.Rows<typename Growth::Stage>();
    const auto next = std::ranges::find_if(
        stages, [&](const auto& each) { return each.*Growth::kindId == kind.Id && each.EvolutionLevel == stage.EvolutionLevel + 1; });
    if (next == stages.end()) Refuse("FullyGrown");
    for (const auto& item : call.Masters.Rows<typename Growth::EvolutionItem>())
      if (item.*Growth::leadsTo == next->Id) Charge(call, Reward::Item(item.ItemId, item.Amount));
    ChargeGold(call, next->GoldCost);
    row.*Growth::stageId = next->Id;
    row.Level = 1;
    row.Exp = 0;
    return *next;
  }

private:
  Call& call;
  std::vector<typename Growth::Row> rows;
  typename Growth::Row& row;
  const typename Growth::Stage& stage;  // before the call
  const typename Growth::Kind& kind;
  const typename Growth::Curve& curve;
};

// The player owns the new skin from now on, and where the one who has evolved was seen in the old one, he is seen in the new.
template <class OwnedSkin, class Place, class SkinId>
void ChangeSkin(Call& call, SkinId OwnedSkin::*ownedSkin, SkinId Place::*wornSkin, std::uint64_t Place::*wearer, std::uint64_t id,
                SkinId before, SkinId after) {
  if (std::vector<OwnedSkin> skins = call.Load<OwnedSkin>(); !FindRow(skins, ownedSkin, after)) {
    skins.push_back({NextId(skins), after});
    call.Save(skins);
  }
  std::vector<Place> places = call.Load<Place>();
  for (Place& place : places)
    if (place.*wearer == id && place.*wornSkin == before) place.*wornSkin = after;
  call.Save(places);
}

// They must be just those that the stage asks for.
void GiveUpAccessories(Call& call, const EquipsEvolveRequest& request, const EquipEvolution& next) {
  if (std::ranges::count(request.MaterialUserEquipIds, request.UserEquipId) > 0) Refuse("WrongMaterial");
  std::multiset<std::uint32_t> asked, given;
  for (const EquipEvolutionEquip& need : call.Masters.Rows<EquipEvolutionEquip>())
    for (int piece = 0; need.EquipEvolutionId == next.Id && piece < need.Amount; ++piece) asked.insert(need.RequiredEquipEvolutionId);
  for (const EquipEvolution* piece : TakePieces(call, request.MaterialUserEquipIds)) given.insert(piece->Id);
  if (given != asked) Refuse("WrongMaterial");
}

// --- Heroes ---

const Answers<HeroesEnhanceRequest> heroesEnhance([](Call& call, const HeroesEnhanceRequest& request) {
  Growing<HeroGrowth> hero(call, request.UserHeroId);
  HeroesEnhanceResponse response = hero.Enhance(request);
  response.Payload.ScenarioOpened = hero.Keep();
  CountMission(call, MissionType::CountEnhanceHero);
  return response;
});

const Answers<HeroesAwakeRequest> heroesAwake([](Call& call, const HeroesAwakeRequest& request) {
  Growing<HeroGrowth> hero(call, request.UserHeroId);
  const HeroesAwakeResponse response = hero.Awake(request);
  hero.Keep();
  CountMission(call, MissionType::CountAwakeHero);
  return response;
});

const Answers<HeroesEvolveRequest> heroesEvolve([](Call& call, const HeroesEvolveRequest& request) {
  Growing<HeroGrowth> hero(call, request.UserHeroId);
  if (!hero.IsMaxLevel()) Refuse("LevelTooLow");
  const HeroEvolution& next = hero.Evolve();
  ChangeSkin(call, &UserHeroSkin::HeroSkinId, &UserPartyHero::HeroSkinId, &UserPartyHero::UserHeroId, request.UserHeroId,
             hero.Stage().DefaultHeroSkinId, next.DefaultHeroSkinId);
  HeroesEvolveResponse response;
  response.Payload.ScenarioOpened = hero.Keep();
  CountMission(call, MissionType::CountEvolveHero);
  return response;
});

// --- Equipment ---

const Answers<EquipsEnhanceRequest> equipsEnhance([](Call& call, const EquipsEnhanceRequest& request) {
  Growing<EquipGrowth> equip(call, request.UserEquipId);
  const EquipsEnhanceResponse response = equip.Enhance(request);
  equip.Keep();
  CountMission(call, MissionType::CountEnhanceWeapon);
  return response;
});

const Answers<EquipsAwakeRequest> equipsAwake([](Call& call, const EquipsAwakeRequest& request) {
  Growing<EquipGrowth> equip(call, request.UserEquipId);
  const EquipsAwakeResponse response = equip.Awake(request);
  equip.Keep();
  CountMission(call, MissionType::CountAwakeWeapon);
  return response;
});

const Answers<EquipsEvolveRequest> equipsEvolve([](Call& call, const EquipsEvolveRequest& request) {
  Growing<EquipGrowth> equip(call, request.UserEquipId);
  const bool isAccessory = equip.Kind().EquipType == NumberOf(EquipType::Accessory);
  if (!isAccessory && !equip.IsMaxLevel()) Refuse("LevelTooLow");
  const EquipEvolution& next = equip.Evolve();
  equip.Keep();
  GiveUpAccessories(call, request, next);
  ChangeSkin(call, &UserEquipSkin::EquipSkinId, &UserPartyHeroEquip::EquipSkinId, &UserPartyHeroEquip::UserEquipId, request.UserEquipId,
             equip.Stage().DefaultEquipSkinId, next.DefaultEquipSkinId);
  CountMission(call, isAccessory ? MissionType::CountEvolveAccessory : MissionType::CountEvolveWeapon);
  return ResponseBase();
});

}  // namespace
}  // namespace Radez::QV::Server
