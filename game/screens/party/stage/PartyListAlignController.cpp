/*
 * Turns the messages on the scene's broker into orders for the party cells, and tells the loading
 * indicators which slots of the party in focus are still waiting. SpawnCharacters fills the cells
 * and hands back the bundles to load; BindToCharacters comes after the cells exist, since it walks
 * them once to hook up their loading signals. Orders about a single slot go to the cell in focus,
 * while a new look, a weapon's evolution or a change of form goes to every cell.
 * HeroMannequinManager keeps one further character outside the slots, parented to the cell that is
 * in focus when he is made.
 */
#include "game/screens/party/stage/PartyListAlignController.h"

#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/heroes/UserParties.h"
#include "game/ui/loading/LoadingIndicator.h"

namespace Radez::QV::UI {
namespace {

template <class Message, class Action>
void WhileOnStage(PartyListAlignController* stage, Action action) {
  // AddTo ends the subscription together with the stage, which is why the handlers may capture it
  // by plain pointer.
  Postman::SceneBroker().Receive<Message>().Subscribe(std::move(action)).AddTo(stage);
}

}  // namespace

REGISTER(PartyListAlignController)
REGISTER(HeroMannequinManager)

std::vector<std::string> PartyListAlignController::SpawnCharacters(PartyListAlignForm form) {
  std::vector<std::string> bundles;
  for (const ListAlignElement& party : Elements())
    std::ranges::move(party.Cell->InitializePartyHeroes(party.Data, form), std::back_inserter(bundles));
  return bundles;
}

void PartyListAlignController::Refresh(bool playMotion) {
  for (ListAlignElement& party : Elements()) {
    // The data is renewed before the cell is, because the cell reads its members from it; the loop
    // takes the element by reference so that the new row stays.
    party.Data.RefreshParty(party.Data.UserParty->RefreshedInstance());
    party.Cell->Refresh(party.Data, playMotion);
  }
  TellWhoIsLoading();
}

vec3 PartyListAlignController::GetPosition(int index) { return FocusCell().Transform()->Position() + FocusCell().GetPosition(index); }

void PartyListAlignController::BindToCharacters() {
  BindToEdits();
  WhileOnStage<EvolveMannequin>(this, [this](const EvolveMannequin& evolution) {
    for (const ListAlignElement& party : Elements())
      party.Cell->EvolveMannequin(evolution.MannequinCharacter(), party.Id == FocusIndex().Value());
  });
  WhileOnStage<WeaponEvolutionChange>(this, [this](const WeaponEvolutionChange& evolution) {
    // Slot 0 is a valid answer and -1 means that nobody in this party carries the weapon, hence
    // the test against zero.
    for (const ListAlignElement& party : Elements())
      if (const int index = party.Cell->GetWeaponEvolutionIndex(evolution.UserEquip()); index >= 0)
        party.Cell->ChangeWeapon(index, evolution.UserEquip());
  });
  WhileOnStage<ChangeAlign>(this, [this](const ChangeAlign& align) {
    // Cells out of focus get false for the tween whatever the message asks.
    for (const ListAlignElement& party : Elements())
      party.Cell->ChangeAlign(align.Form(), align.UseMoveTween() && party.Id == FocusIndex().Value());
  });
  WhileOnStage<OnAppeal>(this, [this](const OnAppeal& appeal) {
    FocusCell().ExecuteMannequinCommandAtIndex(appeal.Index(), Mannequin::MannequinCommand::CommonAppealWithCV);
  });
  WhileOnStage<FocusHero>(this, [this](const FocusHero& focus) { FocusCell().ShowOnly(focus.MannequinCharacter()); });
  WhileOnStage<FocusReset>(this, [this] { FocusCell().ShowAll(); });
  WhileOnStage<Mannequin::MannequinSpawned>(this, [this] { TellWhoIsLoading(); });
  for (const ListAlignElement& party : Elements()) party.Cell->OnLoadingChanged().Subscribe([this] { TellWhoIsLoading(); }).AddTo(this);
  // The indicators are numbered by slot and not by party, so a new focus needs all of them told
  // again.
  FocusIndex().Subscribe([this] { TellWhoIsLoading(); }).AddTo(this);
}

void PartyListAlignController::BindToEdits() {
  // One handler serves both messages: the cell accepts an empty slot on either side, so a move is
  // an exchange with an empty place.
  const auto exchange = [this](int index1, int index2) {
    FocusCell().ExchangeMannequin(index1, index2);
    TellWhoIsLoading();
  };
  WhileOnStage<InsertMannequin>(this, [this](const InsertMannequin& insertion) {
    FocusCell().InsertMannequinAtIndex(insertion.Index(), insertion.UserHero(), insertion.IsBonusActive());
    TellWhoIsLoading();
  });
  WhileOnStage<DeleteMannequin>(this, [this](const DeleteMannequin& deletion) {
    FocusCell().DeleteMannequin(deletion.Index(), true);
    TellWhoIsLoading();
  });
  WhileOnStage<ExchangeMannequin>(this, [exchange](const ExchangeMannequin& two) { exchange(two.Index1(), two.Index2()); });
  WhileOnStage<MoveMannequin>(this, [exchange](const MoveMannequin& move) { exchange(move.Previous(), move.Next()); });
  WhileOnStage<ElementBonusChange>(
      this, [this](const ElementBonusChange& bonus) { FocusCell().SetBonusActive(bonus.Index(), bonus.IsActive()); });
  WhileOnStage<WeaponChange>(this, [this](const WeaponChange& weapon) { ChangeWeapon(weapon.Index(), weapon.UserEquip()); });
}

void PartyListAlignController::ChangeWeapon(int index, const Models::RowPtr<Models::UserEquip>& userEquip) {
  const Mannequin::MannequinCharacterPtr character = CurrentMannequinByIndex(index);
  if (!character) return;
  // Skins are compared, not weapons, and 0 stands for none on both sides. A hero showing skin 12
  // who is given another weapon with skin 12 is left alone, and so is one without a skin who is
  // given no weapon.
  const std::uint32_t shown = character->EquipSkin() ? character->EquipSkin()->Id : 0;
  const std::uint32_t wanted = userEquip ? userEquip->EquipEvolution()->EquipSkin()->Id : 0;
  if (shown != wanted) FocusCell().ChangeWeapon(index, userEquip);
}

void PartyListAlignController::TellWhoIsLoading() {
  // Finished slots are published too, as false, so that their indicators can stop.
  for (int index = 0; index < PartyListAlignCell::SlotCount; ++index)
    LoadingIndicator::LoadingStateChanged::Get(index, FocusCell().IsLoading(index)).PublishScene();
}

void HeroMannequinManager::GenerateModel(const Models::RowPtr<Models::UserHero>& userHero) {
  if (standalone && standalone->HeroEvolution()->Id == userHero->HeroEvolutionId) return;
  DestroyModel();
  const Mannequin::MannequinSettings settings{.Parent = partyListController->FocusElement().Cell->Transform()};
  standalone = std::make_shared<Mannequin::MannequinCharacter>(userHero, settings);
}

void HeroMannequinManager::DestroyModel() {
  // The member is emptied before Remove runs, so a second call, such as the one from OnDestroyed,
  // finds nothing to do.
  if (standalone) std::exchange(standalone, {})->Remove();
}

}  // namespace Radez::QV::UI
