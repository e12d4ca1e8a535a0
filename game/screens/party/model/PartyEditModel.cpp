#include "game/screens/party/model/PartyEditModel.h"

#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/town/Town.h"
#include "game/screens/heroes/HeroPopup.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

using Battle::AdditionalEffectPtr;

namespace {

template <class Row>
bool IsSameOwned(const Models::RowPtr<Row>& one, const Models::RowPtr<Row>& other) {
  return one && other && one->Id == other->Id;
}

UserEquipPtr EquipOf(const Models::RowPtr<Models::UserPartyHeroEquip>& carried) { return carried ? carried->UserEquip() : UserEquipPtr(); }

}  // namespace

REGISTER(PartyEditModel)

std::vector<AdditionalEffectPtr> EffectsOfLineUp(const std::vector<UserHeroPtr>& heroes) {
  std::vector<Battle::BaseHeroSpec> specs;
  for (const UserHeroPtr& hero : heroes)
    if (hero) specs.push_back(Battle::BaseHeroSpec::Of(*hero));
  const std::vector<AdditionalEffectPtr> ofMembers = Battle::AdditionalEffects::Get(specs);
  std::vector<AdditionalEffectPtr> effects;
  auto next = ofMembers.begin();
  for (const UserHeroPtr& hero : heroes) effects.push_back(hero ? *next++ : nullptr);
  return effects;
}

void HeroEquipEditBundle::SetUserHero(const UserHeroPtr& hero) {
  userHero.Set(hero);
  if (!hero) SetAdditionalEffect(nullptr, false);
}

void PartyEditModel::Initialize() {
  editBundles.clear();
  for (int index = 0; index < SlotCount; ++index) editBundles.emplace_back(index);
}

Observable<bool> PartyEditModel::MayBeLeft() {
  if (!isDirty) return Engine::Return(true);
  // A link may come while he is being asked already.
  if (Popup::PopupManager::Instance().IsOpened("Common", "DoubleButton")) return Engine::Empty<bool>();
  return HeroPopup::CheckTransitionWithAPIObservable(this, true);
}

// --- Edits ---

void PartyEditModel::Reset(const Models::RowPtr<Models::UserParty>& userParty) {
  isDirty = false;
  resourceParty = userParty;
  std::vector<HeroEquipSubmissionBunlde> members;
  for (const auto& member : userParty->UserPartyHeroes())
    members.push_back({member->UserHero(), EquipOf(member->Weapon()), EquipOf(member->Accesssory())});
  members.resize(SlotCount);
  for (int index = 0; index < SlotCount; ++index) SetPartyHero(index, members[index]);
  SetAdditionalEffects(Cause::Reset);
  maxPartyCost = CostLimitOfTown();
}

void PartyEditModel::ReplaceHero(int targetIndex, const UserHeroPtr& userHero) {
  if (const HeroEquipEditBundle* present = FindSlot(userHero)) {
    const int from = present->Index();
    const bool isTaken = static_cast<bool>(EditBundle(targetIndex).UserHero().Value());
    Exchange(targetIndex, from);
    if (isTaken)
      exchanged.OnNext({targetIndex, from});
    else
      moved.OnNext({from, targetIndex});
  } else {
    SetPartyHero(targetIndex, {.UserHero = userHero});
    SetAdditionalEffects(Cause::NewLineUp);
    if (userHero)
      inserted.OnNext({targetIndex, userHero, EditBundle(targetIndex).IsElementBonusActive()});
    else
      deleted.OnNext({targetIndex});
  }
  isDirty = true;
  PartyChangeEvent::Get(SubmissionBundles()).PublishScene();
}

void PartyEditModel::InsertEquip(int targetIndex, const UserEquipPtr& equip, bool isWeapon) {
  if (IsHeroHaveEquip(EditBundle(targetIndex).UserHero().Value(), equip, isWeapon)) return;
  while (const HeroEquipEditBundle* holder = FindSlot(equip, isWeapon)) SetEquip(holder->Index(), {}, isWeapon);
  SetEquip(targetIndex, equip, isWeapon);
  isDirty = true;
}

void PartyEditModel::RefreshHero(const UserHeroPtr& grown) {
  editBundles.at(GetIndex(grown)).SetUserHero(grown);
  SetAdditionalEffects(Cause::Reset);  // an evolution may have taught him a skill for the party
}

void PartyEditModel::SetPartyHero(int index, const HeroEquipSubmissionBunlde& contents) {
  HeroEquipEditBundle& slot = editBundles.at(index);
  slot.SetUserHero(contents.UserHero);
  slot.SetUserEquipWeapon(contents.UserEquipWeapon);
  slot.SetUserEquipAccesory(contents.UserEquipAccessory);
}

void PartyEditModel::SetEquip(int index, const UserEquipPtr& equip, bool isWeapon) {
  if (!isWeapon) return editBundles.at(index).SetUserEquipAccesory(equip);
  editBundles.at(index).SetUserEquipWeapon(equip);
  weaponChanged.OnNext({index, equip});
}

void PartyEditModel::Exchange(int index1, int index2) {
  const HeroEquipSubmissionBunlde first = EditBundle(index1).Contents(), second = EditBundle(index2).Contents();
  SetPartyHero(index1, second);
  SetPartyHero(index2, first);
  SetAdditionalEffects(Cause::NewOrder);
}

void PartyEditModel::SetAdditionalEffects(Cause cause) {
  const std::vector<AdditionalEffectPtr> effects = EffectsOfLineUp(HeroesBySlot());
  for (HeroEquipEditBundle& slot : editBundles) {
    const AdditionalEffectPtr before = slot.AdditionalEffect().Value().Additional;
    const AdditionalEffectPtr& now = effects[slot.Index()];
    const bool isScoreUp = cause == Cause::NewLineUp && now && (!before || now->PartySkillScoreRate() > before->PartySkillScoreRate());
    slot.SetAdditionalEffect(now, isScoreUp);
    // Those who change places take their light along.
    if (cause != Cause::NewOrder && HasElementBonus(now) != HasElementBonus(before))
      elementBonusChanged.OnNext({slot.Index(), HasElementBonus(now)});
  }
}

// --- The party ---

std::vector<HeroEquipSubmissionBunlde> PartyEditModel::SubmissionBundles() const {
  std::vector<HeroEquipSubmissionBunlde> members;
  for (const HeroEquipEditBundle& slot : editBundles)
    if (slot.UserHero().Value()) members.push_back(slot.Contents());
  return members;
}

std::vector<UserHeroPtr> PartyEditModel::HeroesBySlot() const {
  std::vector<UserHeroPtr> heroes;
  for (const HeroEquipEditBundle& slot : editBundles) heroes.push_back(slot.UserHero().Value());
  return heroes;
}

std::vector<UserHeroPtr> PartyEditModel::Heroes() const {
  std::vector<UserHeroPtr> heroes = HeroesBySlot();
  std::erase_if(heroes, [](const UserHeroPtr& hero) { return !hero; });
  return heroes;
}

std::vector<AdditionalEffectPtr> PartyEditModel::DiffAdditionalEffects(int index, const UserHeroPtr& addHero) const {
  std::vector<UserHeroPtr> heroes = HeroesBySlot();
  heroes.at(index) = addHero;
  return EffectsOfLineUp(heroes);
}

// --- Its cost ---

std::optional<int> PartyEditModel::CostLimitOfTown() {
  for (const auto& buff : Models::UserTownBuffs::All())
    if (buff->Parameter == static_cast<int>(Protocol::TownBuffParameter::PartyCost)) return static_cast<int>(buff->Amount);
  return {};
}

int PartyEditModel::CurrentCost() const {
  int cost = 0;
  for (const UserHeroPtr& hero : Heroes()) cost += hero->Hero()->Cost;
  return cost;
}

// --- Who and what is in it ---

const HeroEquipEditBundle* PartyEditModel::FindSlot(const UserHeroPtr& userHero) const {
  for (const HeroEquipEditBundle& slot : editBundles)
    if (IsSameOwned(slot.UserHero().Value(), userHero)) return &slot;
  return nullptr;
}

const HeroEquipEditBundle* PartyEditModel::FindSlot(const UserEquipPtr& userEquip, bool isWeapon) const {
  for (const HeroEquipEditBundle& slot : editBundles)
    if (IsSameOwned(slot.Equip(isWeapon).Value(), userEquip)) return &slot;
  return nullptr;
}

bool PartyEditModel::ContainsHeroExceptTarget(const UserHeroPtr& exceptHero, const UserEquipPtr& userEquip, bool isWeapon) const {
  const HeroEquipEditBundle* holder = FindSlot(userEquip, isWeapon);
  return exceptHero && holder && holder->UserHero().Value() && holder != FindSlot(exceptHero);
}

bool PartyEditModel::IsHeroHaveEquip(const UserHeroPtr& userHero, const UserEquipPtr& userEquip, bool isWeapon) const {
  const HeroEquipEditBundle* holder = FindSlot(userEquip, isWeapon);
  return holder && holder == FindSlot(userHero);
}

UserEquipPtr PartyEditModel::GetHaveHeroEquip(const UserHeroPtr& userHero) const {
  const HeroEquipEditBundle* slot = FindSlot(userHero);
  return slot ? slot->UserEquipWeapon().Value() : UserEquipPtr();
}

bool PartyEditModel::CanReplace(const UserHeroPtr& targetHero, const UserHeroPtr& replaceHero) const {
  return targetHero || !ContainsHero(replaceHero) || !IsLeader(replaceHero);
}

int PartyEditModel::GetIndex(const UserHeroPtr& userHero) const {
  if (const HeroEquipEditBundle* slot = FindSlot(userHero)) return slot->Index();
  throw std::invalid_argument("the hero is not in the party");
}

int PartyEditModel::GetIndex(const UserEquipPtr& userEquip, bool isWeapon) const {
  if (const HeroEquipEditBundle* slot = FindSlot(userEquip, isWeapon)) return slot->Index();
  throw std::invalid_argument("nobody in the party carries the equipment");
}

UserHeroPtr PartyEditModel::GetEquipOwner(const UserEquipPtr& userEquip, bool isWeapon) const {
  return EditBundle(GetIndex(userEquip, isWeapon)).UserHero().Value();
}

}  // namespace Radez::QV::UI
