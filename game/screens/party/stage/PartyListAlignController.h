#pragma once
// The stage of the hero scene: the player's parties in a row, each on an island of its own, of which one is in focus.
//
//   stage->InitializeController(PartyListAlignData::OfAllParties());
//   co_await AssetBundleManager::Instance().LoadAll(stage->SpawnCharacters(PartyListAlignForm::Diamond));
//   stage->CompleteLoad();
//   stage->BindToCharacters();
#include "game/screens/party/stage/PartyListAlignCell.h"

namespace Radez::QV::UI {

class PartyListAlignController : public ListAlignControllerOf<PartyListAlignData, PartyListAlignCell> {
  FIELDS(PartyListAlignController)

public:
  std::vector<std::string> SpawnCharacters(PartyListAlignForm form);  // gives the bundles that they wait for
  void CompleteLoad() { isCompleteLoad.Set(true); }
  ReadOnlyProperty<bool> IsCompleteLoad() const { return isCompleteLoad; }
  void BindToCharacters();  // once: from now on it follows the messages of StageMessages.h

  // Brings every party that stands on it up to date with the tables.
  void Refresh(bool playMotion);

  // --- The party in focus ---
  const Models::RowPtr<Models::UserParty>& FocusParty() { return FocusElement().Data.UserParty; }
  Mannequin::MannequinCharacterPtr CurrentMannequinByIndex(int index) { return FocusCell().MannequinCharacterAt(index); }  // or none
  vec3 GetPosition(int index);                                                                                             // in the world

private:
  PartyListAlignCell& FocusCell() { return *FocusElement().Cell; }
  void BindToEdits();
  void ChangeWeapon(int index, const Models::RowPtr<Models::UserEquip>& userEquip);
  void TellWhoIsLoading();

  ReactiveProperty<bool> isCompleteLoad{false};
};

// The one hero who is shown outside the line-up, in the middle of the stage. Having him loaded is his caller's part.
class HeroMannequinManager : public Engine::Component {
  FIELDS(HeroMannequinManager, (Ref<PartyListAlignController>, partyListController))

public:
  const Mannequin::MannequinCharacterPtr& GeneratedStandaloneMannequinCharacter() const { return standalone; }  // or none
  void GenerateModel(const Models::RowPtr<Models::UserHero>& userHero);  // one of the same stage who stands there stays
  void DestroyModel();
  void OnDestroyed() override { DestroyModel(); }
  void Replace(Mannequin::MannequinCharacterPtr character) { standalone = std::move(character); }  // the one before is left as he is

private:
  Mannequin::MannequinCharacterPtr standalone;
};

}  // namespace Radez::QV::UI
