/*
 * Turns changes of parties and heroes into server requests and reduces each reply to a Unit. The
 * party request is built from the edit model at the moment of the call, so later edits do not
 * reach it. Taking equipment off uses the same model as a workbench: each stored party is loaded
 * into it, stripped and sent before the next one is loaded.
 */
#include "game/screens/heroes/HeroRequest.h"

#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/heroes/UserParties.h"
#include "game/net/ApiRequest.h"
#include "game/screens/party/model/PartyEditModel.h"
#include "protocol/api/Heroes.h"
#include "protocol/api/Parties.h"

namespace Radez::QV::UI {
namespace {

void TakeOff(PartyEditModel& model, std::uint64_t partyId, const Models::RowList<Models::UserEquip>& equips) {
  model.Reset(Models::UserParties::First<&Models::UserParty::Id>(partyId));
  // Pieces that this party does not carry are passed over, so one list serves for all the parties.
  for (const auto equip : equips)
    if (const bool isWeapon = equip->IsWeapon(); model.ContainsEquip(equip, isWeapon))
      model.InsertEquip(model.GetIndex(equip, isWeapon), nullptr, isWeapon);
}

}  // namespace

Observable<Unit> HeroRequest::ExecutePartyRequest(const Ref<PartyEditModel>& model) {
  const auto idOf = [](const auto& row) -> std::uint64_t { return row ? row->Id : 0; };
  Protocol::PartiesUpdateRequest request{.UserPartyId = model->EditUserPartyId()};
  auto members = model->SubmissionBundles();
  // The three id lists run in step, one entry to a slot, with 0 for nothing. If the maximum were
  // 5, two members would send two hero ids and three zeros.
  members.resize(Models::UserParties::MaxPartyHeroCount);
  for (const auto& member : members) {
    request.UserHeroIds.push_back(idOf(member.UserHero));
    request.UserWeaponIds.push_back(idOf(member.UserEquipWeapon));
    request.UserAccessoryIds.push_back(idOf(member.UserEquipAccessory));
  }
  return Networking::Ask(request).AsUnit();
}

Observable<Unit> HeroRequest::ExecuteEquipRemovePartyRequest(const Ref<PartyEditModel>& model, std::vector<std::uint64_t> equippedPartiesID,
                                                             Models::RowList<Models::UserEquip> equippedUserEquips) {
  // Each party waits for the value of the one before it. A refused request gives none, so the
  // parties after it are not sent. Without any parties the value comes at once.
  Observable<Unit> updates = Engine::ReturnUnit();
  for (const std::uint64_t partyId : equippedPartiesID)
    updates = updates.SelectMany([model, partyId, equippedUserEquips] {
      TakeOff(*model, partyId, equippedUserEquips);
      const Observable<Unit> update = ExecutePartyRequest(model);
      model->SetChanged(false);  // the editor was only borrowed: the player has no edits in it
      return update;
    });
  return updates;
}

Observable<Unit> HeroRequest::ExecutePartiesRenameRequest(const Models::UserParty& userParty, std::string partyName) {
  return Networking::Ask(Protocol::PartiesRenameRequest{.UserPartyId = userParty.Id, .Name = std::move(partyName)}).AsUnit();
}

Observable<Unit> HeroRequest::ExecuteFavoriteRequest(const Models::UserHero& userHero) {
  return Networking::Ask(Protocol::HeroesFavoriteRequest{.UserHeroId = userHero.Id}).AsUnit();
}

Observable<Unit> HeroRequest::ExecuteUnFavoriteRequest(const Models::UserHero& userHero) {
  return Networking::Ask(Protocol::HeroesUnfavoriteRequest{.UserHeroId = userHero.Id}).AsUnit();
}

}  // namespace Radez::QV::UI
