#pragma once
// One party while the player edits it. The screens of the hero scene share it; sending it to the server is theirs to do.
#include "game/battle/skills/AdditionalEffect.h"
#include "game/data/heroes/UserParties.h"
#include "game/foundation/QVEvent.h"
#include "game/ui/SceneModelBase.h"

namespace Radez::QV::UI {

using UserHeroPtr = Models::RowPtr<Models::UserHero>;
using UserEquipPtr = Models::RowPtr<Models::UserEquip>;

// What each of these heroes gains from standing with the others, in their order. None, for an empty slot, gains nothing.
std::vector<Battle::AdditionalEffectPtr> EffectsOfLineUp(const std::vector<UserHeroPtr>& heroes);
// Another member is of his element.
inline bool HasElementBonus(const Battle::AdditionalEffectPtr& effect) { return effect && effect->FormationNumber() > 1; }

// A slot with a hero in it, as the server is told of it. Either piece may be none.
struct HeroEquipSubmissionBunlde {
  UserHeroPtr UserHero;
  UserEquipPtr UserEquipWeapon, UserEquipAccessory;
};

// One slot. Its values may be none, and are told at every set: a new hero with the same weapon is shown with it again.
class HeroEquipEditBundle {
public:
  struct Effect {
    Battle::AdditionalEffectPtr Additional;
    bool IsScoreUp = false;  // the party's skills do more for him than before the last edit
  };

  explicit HeroEquipEditBundle(int index) : index(index) {}

  int Index() const { return index; }
  const ReadOnlyProperty<UserHeroPtr>& UserHero() const { return userHero; }
  const ReadOnlyProperty<UserEquipPtr>& UserEquipWeapon() const { return weapon; }
  const ReadOnlyProperty<UserEquipPtr>& UserEquipAccessory() const { return accessory; }
  const ReadOnlyProperty<UserEquipPtr>& Equip(bool isWeapon) const { return isWeapon ? weapon : accessory; }
  const ReadOnlyProperty<Effect>& AdditionalEffect() const { return additionalEffect; }
  bool IsElementBonusActive() const { return HasElementBonus(additionalEffect.Value().Additional); }
  HeroEquipSubmissionBunlde Contents() const { return {userHero.Value(), weapon.Value(), accessory.Value()}; }

  void SetUserHero(const UserHeroPtr& hero);
  void SetUserEquipWeapon(const UserEquipPtr& equip) { weapon.Set(equip); }
  void SetUserEquipAccesory(const UserEquipPtr& equip) { accessory.Set(equip); }
  void SetAdditionalEffect(Battle::AdditionalEffectPtr effect, bool isScoreUp) { additionalEffect.Set({std::move(effect), isScoreUp}); }

private:
  int index;
  ReactiveProperty<UserHeroPtr> userHero{UserHeroPtr(), Engine::Notify::EverySet};
  ReactiveProperty<UserEquipPtr> weapon{UserEquipPtr(), Engine::Notify::EverySet}, accessory{UserEquipPtr(), Engine::Notify::EverySet};
  ReactiveProperty<Effect> additionalEffect{Effect(), Engine::Notify::EverySet};
};

// Of the scene: the heroes of the edited party have changed.
struct PartyChangeEvent : QVEvent<PartyChangeEvent, std::vector<HeroEquipSubmissionBunlde>> {
  PARAMETERS(Bundles)
};

// Heroes and equipment are told apart by their ids, so that rows from before a reload of the tables still count. Slot 0 is the leader's.
class PartyEditModel : public SceneModelBase {
  FIELDS(PartyEditModel)

public:
  static constexpr int SlotCount = Models::UserParties::MaxPartyHeroCount;

  struct OnInsertParameter {
    int Index;
    UserHeroPtr UserHero;
    bool IsBonusActive;
  };
  struct OnDeleteParameter {
    int Index;
  };
  struct OnExchangeParameter {
    int Index1, Index2;
  };
  struct OnMoveParameter {
    int PreviousIndex, NextIndex;
  };
  struct OnWeaponChangeParameter {
    int Index;
    UserEquipPtr Weapon;
  };
  struct OnElementBonusChangeParameter {
    int Index;
    bool IsActive;
  };

  void Initialize() override;
  Observable<bool> MayBeLeft() override;  // edits are saved or given up first

  // --- Edits ---
  void Reset(const Models::RowPtr<Models::UserParty>& userParty);
  // None empties the slot. A member goes there with his equipment, and changes places with whoever stands there; anybody else comes
  // empty-handed, in place of all that the slot held.
  void ReplaceHero(int targetIndex, const UserHeroPtr& userHero);
  // None takes it off. A member who has the piece gives it up, and gets nothing for it.
  void InsertEquip(int targetIndex, const UserEquipPtr& equip, bool isWeapon);
  // The same hero, after he has grown. That is no edit.
  void RefreshHero(const UserHeroPtr& grown);
  // Whether there was an edit, also one that was undone by hand.
  bool Changed() const { return isDirty; }
  void SetChanged(bool isChanged) { isDirty = isChanged; }

  // --- The party ---
  std::uint64_t EditUserPartyId() const { return resourceParty->Id; }
  const std::vector<HeroEquipEditBundle>& EditBundles() const { return editBundles; }
  const HeroEquipEditBundle& EditBundle(int index) const { return editBundles.at(static_cast<std::size_t>(index)); }
  std::vector<HeroEquipSubmissionBunlde> SubmissionBundles() const;  // without the empty slots
  std::vector<UserHeroPtr> Heroes() const;                           // likewise
  // By slot, as they would be with that hero in that one, or with nobody there. None for an empty slot.
  std::vector<Battle::AdditionalEffectPtr> DiffAdditionalEffects(int index, const UserHeroPtr& addHero) const;

  // --- Its cost ---
  static std::optional<int> CostLimitOfTown();  // none while no building sets one: the server decides then
  std::optional<int> MaxPartyCost() const { return maxPartyCost; }
  int CurrentCost() const;
  bool IsOverCost() const { return maxPartyCost && CurrentCost() > *maxPartyCost; }

  // --- Who and what is in it. None is in no party ---
  bool ContainsHero(const UserHeroPtr& userHero) const { return FindSlot(userHero); }
  bool ContainsEquip(const UserEquipPtr& userEquip, bool isWeapon) const { return FindSlot(userEquip, isWeapon); }
  bool ContainsHeroExceptTarget(const UserHeroPtr& exceptHero, const UserEquipPtr& userEquip, bool isWeapon) const;  // another has it
  bool IsHeroHaveEquip(const UserHeroPtr& userHero, const UserEquipPtr& userEquip, bool isWeapon) const;
  UserEquipPtr GetHaveHeroEquip(const UserHeroPtr& userHero) const;  // his weapon, or none
  // The leader may change places, but never leaves his slot empty.
  bool CanReplace(const UserHeroPtr& targetHero, const UserHeroPtr& replaceHero) const;
  // These raise std::invalid_argument for what is not in it.
  int GetIndex(const UserHeroPtr& userHero) const;
  int GetIndex(const UserEquipPtr& userEquip, bool isWeapon) const;
  UserHeroPtr GetEquipOwner(const UserEquipPtr& userEquip, bool isWeapon) const;
  bool IsLeader(const UserHeroPtr& userHero) const { return GetIndex(userHero) == 0; }

  // --- What happened, inside the edit and when the slots are as it leaves them ---
  Observable<OnInsertParameter> OnInsertAsObservable() const { return inserted; }
  Observable<OnDeleteParameter> OnDeleteAsObservable() const { return deleted; }
  Observable<OnExchangeParameter> OnExchangeAsObservable() const { return exchanged; }
  Observable<OnMoveParameter> OnMoveAsObservable() const { return moved; }
  Observable<OnWeaponChangeParameter> OnWeaponChangeAsObservable() const { return weaponChanged; }
  Observable<OnElementBonusChangeParameter> OnElementBonusObservable() const { return elementBonusChanged; }

private:
  enum class Cause { Reset, NewLineUp, NewOrder };

  std::vector<UserHeroPtr> HeroesBySlot() const;
  const HeroEquipEditBundle* FindSlot(const UserHeroPtr& userHero) const;
  const HeroEquipEditBundle* FindSlot(const UserEquipPtr& userEquip, bool isWeapon) const;
  void SetPartyHero(int index, const HeroEquipSubmissionBunlde& contents);
  void SetEquip(int index, const UserEquipPtr& equip, bool isWeapon);
  void Exchange(int index1, int index2);
  void SetAdditionalEffects(Cause cause);

  Models::RowPtr<Models::UserParty> resourceParty;
  std::optional<int> maxPartyCost;
  std::vector<HeroEquipEditBundle> editBundles;
  bool isDirty = false;
  Subject<OnInsertParameter> inserted;
  Subject<OnDeleteParameter> deleted;
  Subject<OnExchangeParameter> exchanged;
  Subject<OnMoveParameter> moved;
  Subject<OnWeaponChangeParameter> weaponChanged;
  Subject<OnElementBonusChangeParameter> elementBonusChanged;
};

}  // namespace Radez::QV::UI
