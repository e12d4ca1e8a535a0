#pragma once
#include "game/battle/display/MannequinCharacter.h"
#include "game/data/heroes/UserParties.h"
#include "game/screens/party/stage/StageMessages.h"
#include "game/ui/lists/ListAlignController.h"
#include "game/ui/loading/LoadDescriptor.h"

namespace Radez::QV::UI {

// What the stage shows of one party.
struct PartyListAlignData {
  struct HeroData {
    Models::RowPtr<Models::UserPartyHero> Hero;
    bool IsBonusActive;
  };

  explicit PartyListAlignData(Models::RowPtr<Models::UserParty> userParty) { RefreshParty(std::move(userParty)); }
  static std::vector<PartyListAlignData> OfAllParties();
  void RefreshParty(Models::RowPtr<Models::UserParty> userParty);

  Models::RowPtr<Models::UserParty> UserParty;
  std::vector<HeroData> UserPartyData;  // by slot
};

struct HeroPlacement {
  FIELDS(HeroPlacement, (vec3, Position), (vec3, Rotation))
};

// The heroes of one party on their places. It has those loaded who come after the first fill; a slot whose hero is still loading takes
// every order, and he is as they leave him when he appears.
class PartyListAlignCell : public ListAlignCell {
  // The speeds are seconds.
  FIELDS(PartyListAlignCell, (std::vector<HeroPlacement>, TopScreenPlacements), (std::vector<HeroPlacement>, EditScreenPlacements),
         (float, alignChangeSpeed, 0.5f), (float, positionChangeSpeed, 0.3f), (float, lookBackSpeed, 0.2f),
         (float, lookForegroundSpeed, 0.2f), (float, backAnimationDuraiton, 0.3f), (Ref<Engine::Transform>, Root))

public:
  using Character = Mannequin::MannequinCharacterPtr;
  static constexpr int SlotCount = Models::UserParties::MaxPartyHeroCount;

  // Gives the bundles that they wait for.
  std::vector<std::string> InitializePartyHeroes(const PartyListAlignData& cellData, PartyListAlignForm firstForm);
  // Those who are still members stay where they stand, until the next ChangeAlign.
  void Refresh(const PartyListAlignData& cellData, bool playMotion);

  // --- One slot ---
  const Character& MannequinCharacterAt(int index) const { return slots.at(static_cast<std::size_t>(index)).Hero; }  // or none
  int IndexOf(const Mannequin::MannequinCharacter* character) const;                                                 // or -1
  bool IsLoading(int index) const;  // its hero is still to appear; not one whose bundles could not be had
  vec3 GetPosition(int index) const { return GetPlacement(index, form).Position; }
  void InsertMannequinAtIndex(int index, const Models::RowPtr<Models::UserHero>& userHero, bool isBonusActives);
  void DeleteMannequin(int index, bool playMotion);
  void ExchangeMannequin(int index1, int index2);  // either may be empty
  void SetBonusActive(int index, bool isActives);
  void ChangeWeapon(int index, const Models::RowPtr<Models::UserEquip>& userEquip);
  int GetWeaponEvolutionIndex(const Models::RowPtr<Models::UserEquip>& userEquip) const;  // of the member who carries it, or -1
  void ExecuteMannequinCommandAtIndex(int index, Mannequin::MannequinCommand command) const;

  // --- All of them ---
  void EvolveMannequin(const Character& evolved, bool isReUseMannequinCharacter);
  void ChangeAlign(PartyListAlignForm newForm, bool useTween);
  void ExecuteMannequinCommandAll(Mannequin::MannequinCommand command) const;
  void SetActiveMannequins(bool isActive) const { Root->Host()->SetActive(isActive); }
  void ShowOnly(const Character& character) const;
  void ShowAll();
  Observable<Unit> OnLoadingChanged() const;

  void OnDestroyed() override;

private:
  struct Slot {
    Character Hero;
    bool IsBonusActive = false;
    Subscription Walk;
    int Channel = -1;  // through which he was last loaded: it goes with him when he changes slots
  };

  Slot& SlotAt(int index) { return slots.at(static_cast<std::size_t>(index)); }
  const HeroPlacement& GetPlacement(int index, PartyListAlignForm inForm) const;
  Mannequin::MannequinSettings SettingsFor(int index) const { return {.Parent = Root, .IdleIndex = index}; }
  std::vector<std::string> CreateMember(int index, const Models::RowPtr<Models::UserPartyHero>& member, bool isBonusActive);
  std::vector<std::string> Register(int index, const Character& character, bool isBonusActive);
  void Welcome(const Mannequin::MannequinCharacter& character);
  void Load(int index, const std::vector<std::string>& bundles);
  void MovePosition(int index, PartyListAlignForm targetForm, bool useTween);

  std::array<Slot, SlotCount> slots;
  std::array<LoadDescriptor, SlotCount> loadDescriptors{LoadDescriptor(0), LoadDescriptor(1), LoadDescriptor(2), LoadDescriptor(3)};
  PartyListAlignForm form = PartyListAlignForm::Diamond;
};

}  // namespace Radez::QV::UI
