/*
 * Puts two-button questions to the player before the hero and equipment screens go on, and turns
 * the pressed button into a bool. Where nothing needs asking, a ready answer is returned and no
 * popup opens. CheckTransitionWithAPIObservable joins the two questions about leaving a party with
 * the request that saves it; the other functions only ask. Hero and party names are escaped before
 * they enter a message, so that markup in them is shown as plain text.
 */
#include "game/screens/heroes/HeroPopup.h"

#include "engine/data/Localization.h"
#include "engine/ui/RichText.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/heroes/UserParties.h"
#include "game/screens/heroes/HeroRequest.h"
#include "game/screens/party/model/PartyEditModel.h"
#include "game/ui/popup/CommonPopupUtility.h"

namespace Radez::QV::UI {

using Engine::Localize;

namespace {

Observable<bool> Question(std::string title, std::string message, std::string_view leftTerm = "Words/No",
                          std::string_view rightTerm = "Words/Yes") {
  return Popup::CommonPopupUtility::OpenDoubleButtonPopup(std::move(title), std::move(message), Localize(leftTerm), Localize(rightTerm))
      .Select([](Popup::CommonPopupButtonPosition pressed) { return pressed == Popup::CommonPopupButtonPosition::Right; });
}

// The first hero bears the name that the player chose.
std::string NameInText(const Models::UserHero& hero) { return Engine::RichText::Escape(hero.HeroEvolution()->DisplayName()); }

}  // namespace

Observable<bool> HeroPopup::CheckTransitionIfPartyChanged(const Ref<PartyEditModel>& model, bool isChengeHero, bool isCheckSave) {
  if (!model->Changed()) return Engine::Return(false);
  return Question(Localize(isChengeHero ? "Words/ChengeParty" : "Words/ChangeEquip"),
                  Localize(isCheckSave ? "Messages/Check_Save" : "Messages/CheckNonSaveTransition"));
}

Observable<bool> HeroPopup::CheckTransitionIfCostOver() {
  return Question(Localize("Words/CostOver"), Localize("Messages/NotSavePartyEdit"), "Words/NotSave", "Words/ContinuePartyEdit");
}

Observable<bool> HeroPopup::CheckTransitionWithAPIObservable(const Ref<PartyEditModel>& model, bool isChengeHero) {
  // A party over its cost is not offered for saving. Its question gives true for editing on, so
  // the answer is turned round to make true mean leaving. Otherwise yes saves first and no leaves
  // at once, and both end in true. A save that ends without a value gives none here either, so the
  // caller does not move on.
  if (model->IsOverCost()) return CheckTransitionIfCostOver().Select(std::logical_not<bool>());
  return CheckTransitionIfPartyChanged(model, isChengeHero, true)
      .SelectMany([model](bool isSaved) { return isSaved ? HeroRequest::ExecutePartyRequest(model) : Engine::ReturnUnit(); })
      .Select([] { return true; });
}

Observable<bool> HeroPopup::CheckOverwriteAsObservable(const Models::RowPtr<Models::UserEquip>& equip, const Ref<PartyEditModel>& model,
                                                       const Models::RowPtr<Models::UserHero>& hero) {
  const bool isWeapon = equip->IsWeapon();
  // The owner is dereferenced below without a check, so this return has to come first.
  if (!model->ContainsHeroExceptTarget(hero, equip, isWeapon)) return Engine::Return(true);
  const std::string holder = NameInText(*model->GetEquipOwner(equip, isWeapon));
  return Question("", Localize("Messages/Equip_Check_Equipped_PartyHero", holder, NameInText(*hero)), "Words/Cancel",
                  "Words/Replace_Equip");
}

Observable<bool> HeroPopup::CheckEquippedAsObservable(const Models::RowList<Models::UserPartyHeroEquip>& carried, std::string title,
                                                      const std::string& extraMessage) {
  std::string text;
  // Sorting by party id keeps the lines of one party together, with one line for each piece. The
  // last line already ends in a break, so the extra message stands below an empty line.
  for (const auto piece : carried.OrderBy([](const Models::UserPartyHeroEquip& each) { return each.UserPartyHero()->UserPartyId; })) {
    const auto member = piece->UserPartyHero();
    text += Localize("Messages/Equipped_PartyHero", Engine::RichText::Escape(member->UserParty()->Name), NameInText(*member->UserHero())) +
            '\n';
  }
  if (!extraMessage.empty()) text += '\n' + extraMessage + '\n';
  return Question(std::move(title), std::move(text));
}

}  // namespace Radez::QV::UI
