#pragma once
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

class PartyEditModel;

// What the hero and equipment screens ask before they go on. Each question opens when it is subscribed; true is the right-hand button.
struct HeroPopup {
  // True: save. Nobody is asked about a party that has not changed.
  static Observable<bool> CheckTransitionIfPartyChanged(const Ref<PartyEditModel>& model, bool isChengeHero, bool isCheckSave);
  // True: go on editing.
  static Observable<bool> CheckTransitionIfCostOver();
  // Both of them, and the saving: true when the player may leave the party. Without a value when the server has refused it.
  static Observable<bool> CheckTransitionWithAPIObservable(const Ref<PartyEditModel>& model, bool isChengeHero);

  // True: the hero may have it. Only what another member carries is asked about.
  static Observable<bool> CheckOverwriteAsObservable(const Models::RowPtr<Models::UserEquip>& equip, const Ref<PartyEditModel>& model,
                                                     const Models::RowPtr<Models::UserHero>& hero);
  // Names who carries the equipment, party by party. True: go on.
  static Observable<bool> CheckEquippedAsObservable(const Models::RowList<Models::UserPartyHeroEquip>& carried, std::string title,
                                                    const std::string& extraMessage);
};

}  // namespace Radez::QV::UI
