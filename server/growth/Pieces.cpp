#include "server/growth/Pieces.h"

#include "protocol/api/Equips.h"
#include "protocol/records/Account.h"
#include "protocol/tables/Account.h"
#include "server/player/Heroes.h"
#include "server/player/Missions.h"

namespace Radez::QV::Server {

using namespace Protocol;

std::vector<const EquipEvolution*> TakePieces(Call& call, const std::vector<std::uint64_t>& userEquipIds) {
  std::vector<UserEquip> equips = call.Load<UserEquip>();
  const std::vector<UserPartyHeroEquip> worn = call.Load<UserPartyHeroEquip>();
  std::vector<const EquipEvolution*> stages;
  for (const std::uint64_t id : userEquipIds) {
    const EquipEvolution& stage = call.Masters.Get<EquipEvolution>(Owned(equips, id).EquipEvolutionId);
    if (FindRow(worn, &UserPartyHeroEquip::UserEquipId, id)) Refuse("StillWorn");
    stages.push_back(&stage);
    std::erase_if(equips, [id](const UserEquip& equip) { return equip.Id == id; });
  }
  KeepEquips(call, equips);
  return stages;
}

namespace {

const Answers<EquipsSellRequest> equipsSell([](Call& call, const EquipsSellRequest& request) {
  if (request.UserEquipIds.empty()) Refuse("BadCall");
  for (const EquipEvolution* stage : TakePieces(call, request.UserEquipIds))
    for (const EquipSellPrice& price : call.Masters.Rows<EquipSellPrice>())
      if (price.EquipId == stage->EquipId) Pay(call, Reward::Money(WalletType{price.WalletType}, price.Amount));
  return ResponseBase();
});

const Answers<EquipsExchangeRequest> equipsExchange([](Call& call, const EquipsExchangeRequest& request) {
  const bool isKnown =
      request.ExchangeType == NumberOf(ExchangeType::Enhancement) || request.ExchangeType == NumberOf(ExchangeType::Awakening);
  if (request.UserEquipIds.empty() || !isKnown) Refuse("BadCall");
  EquipsExchangeResponse response;
  for (const EquipEvolution* stage : TakePieces(call, request.UserEquipIds)) {
    if (call.Masters.Get<Equip>(stage->EquipId).EquipType == NumberOf(EquipType::Accessory)) Refuse("WrongMaterial");
    for (const EquipExchange& yield : call.Masters.Rows<EquipExchange>()) {
      if (yield.EquipId != stage->EquipId || yield.ExchangeType != request.ExchangeType) continue;
      Pay(call, Reward::Item(yield.ItemId, yield.Amount));
      response.Payload.Items.push_back({yield.ItemId, yield.Amount});
    }
  }
  CountMission(call, MissionType::CountExchangeWeapon, static_cast<std::uint32_t>(request.UserEquipIds.size()));
  return response;
});

const Answers<InventoriesUpgradeRequest> inventoriesUpgrade([](Call& call, const InventoriesUpgradeRequest&) {
  const Inventory* next = call.Masters.Find<Inventory>(call.One<UserParam>().InventoryId + 1u);
  if (!next) Refuse("FullyGrown");
  Charge(call, Reward::Jewels(next->Jewel));
  call.Change<UserParam>([&](UserParam& params) { params.InventoryId = next->Id; });
  return ResponseBase();
});

}  // namespace
}  // namespace Radez::QV::Server
