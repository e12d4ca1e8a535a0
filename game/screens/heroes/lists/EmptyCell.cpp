/*
 * Tells the player that a list is empty and offers the way to the gacha. SetText stores what kind
 * of list it is; SetEnabled and GoToGacha rely on that later, the one to hide the button and the
 * other to choose the tab. Before the scene changes the player is asked once, and which question
 * he gets depends on whether a party has unsaved changes.
 */
#include "game/screens/heroes/lists/EmptyCell.h"

#include "engine/data/Localization.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/equipment/Equips.h"
#include "game/screens/gacha/GachaSceneArguments.h"
#include "game/screens/heroes/HeroPopup.h"
#include "game/screens/party/model/PartyEditModel.h"
#include "game/ui/popup/CommonPopupUtility.h"

namespace Radez::QV::UI {

REGISTER(EmptyCell)

using Engine::Localize;

void EmptyCell::OnCreated() {
  button->OnClick().Subscribe([this] { GoToGacha(); }).AddTo(this);
}

void EmptyCell::SetText(bool isHeroList, std::uint8_t type) {
  isHero = isHeroList;
  isAccessory = type == Accessories;
  buttonText->SetText(Localize(isHero ? "Words/GoingToGet_Chara" : "Words/GoingToGet_Weapon"));
  // Types 0 and 99 take the general message, while another, say 3, takes the one about a job's
  // weapons. Both are given the name of the type.
  const std::string_view ofEquipment = type == AnyWeapon || isAccessory ? "Messages/EmptyUserEquip" : "Messages/EmptyWeapon_Job";
  emptyText->SetText(isHero ? Localize("Messages/EmptyUserHero") : Localize(ofEquipment, Models::Equips::EquipTypeName(type)));
}

// Call SetText first: the button depends on isAccessory, which is set there.
void EmptyCell::SetEnabled(bool isEnabled) {
  emptyText->SetEnabled(isEnabled);
  button->Host()->SetActive(isEnabled && !isAccessory);  // no draw is made for those
}

void EmptyCell::SetModel(const Ref<PartyEditModel>& edited) { model = edited; }

Routine EmptyCell::GoToGacha() {
  // Without a model, or with a party that is unchanged, the plain question below is enough.
  if (const auto edited = model.As<PartyEditModel>(); edited && edited->Changed()) {
    // Any answer but true keeps the player here.
    if (co_await HeroPopup::CheckTransitionWithAPIObservable(edited, false) != true) co_return;
  } else {
    const auto pressed = co_await Popup::CommonPopupUtility::OpenDoubleButtonPopup("", Localize("Messages/ConfirmLoadNextScene"),
                                                                                   Localize("Words/No"), Localize("Words/Gacha"));
    // Only the right button, the one labelled for the gacha, goes on; any other result ends the
    // routine with nothing loaded.
    if (pressed != Popup::CommonPopupButtonPosition::Right) co_return;
  }
  using Lobby = SceneManagements::GachaSceneArgument;
  SceneManagements::SceneRootManager::Instance().LoadNextScene(
      SceneManagements::SceneNames::Gacha,
      std::make_shared<Lobby>(Lobby::OpenType::GachaTop, isHero ? Lobby::OpenTabType::Hero : Lobby::OpenTabType::Equip));
}

}  // namespace Radez::QV::UI
