#pragma once
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

class PartyEditModel;

// Changes of parties and heroes. Each gives one value when the player's tables are new, and ends without one when he has been told why not.
struct HeroRequest {
  // The party as it stands in the call. Its heroes close ranks: an empty slot between them is not kept.
  static Observable<Unit> ExecutePartyRequest(const Ref<PartyEditModel>& model);
  // Takes the equipment off these stored parties, one after the other, before it is sold. The value comes after the last.
  static Observable<Unit> ExecuteEquipRemovePartyRequest(const Ref<PartyEditModel>& model, std::vector<std::uint64_t> equippedPartiesID,
                                                         Models::RowList<Models::UserEquip> equippedUserEquips);
  static Observable<Unit> ExecutePartiesRenameRequest(const Models::UserParty& userParty, std::string partyName);

  static Observable<Unit> ExecuteFavoriteRequest(const Models::UserHero& userHero);
  static Observable<Unit> ExecuteUnFavoriteRequest(const Models::UserHero& userHero);
};

}  // namespace Radez::QV::UI
