/*
 * Keeps the heroes of one party standing on the stage, each in a slot that holds his character,
 * bonus flag, loading channel and current walk. A character is registered in a slot first and his
 * bundles are loaded through a channel; once his model has spawned, Welcome lights it, places it
 * and has it play its entrance. Since a slot can be filled long before its model exists, methods
 * that touch a model check for it and leave the rest to Welcome. InitializePartyHeroes comes
 * first, as it sets the form and binds the channels.
 */
#include "game/screens/party/stage/PartyListAlignCell.h"

#include "engine/tween/Sequence.h"
#include "engine/tween/TransformTweens.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/foundation/Extensions.h"
#include "game/screens/party/model/PartyEditModel.h"
#include "game/screens/party/stage/ElementEffectPackage.h"

namespace Radez::QV::UI {

using Mannequin::MannequinCharacter;
using Mannequin::MannequinCommand;
using Mannequin::ModelOf;

namespace {

std::string BonusKey() { return ElementEffectPackage::GetEffectKey(ElementEffectPackage::EffectType::Bonus); }

// The same hero in the same clothes.
bool Shows(const MannequinCharacter& character, const Models::UserPartyHero& member) {
  const auto hero = character.UserHero();
  // A skin id of 0 stands for the default: with 0 and a default of 12, he matches a member whose
  // skin is 12. The weapon is not compared here; Refresh handles it apart, without replacing the
  // hero.
  const std::uint16_t skin = character.HeroSkinId() != 0 ? character.HeroSkinId() : character.DefaultHeroSkinID();
  return hero && hero->Id == member.UserHeroId && skin == member.HeroSkinId;
}

void ShowOnStage(const Ref<Mannequin::Mannequin>& model, bool isSeen) {
  if (!model) return;
  constexpr float fadeDuration = 0.2f;
  // Add-ons and shadow switch at once, only the body fades.
  model->SetAddonObjectsEnable(isSeen);
  model->SetShadowEnable(isSeen);
  model->ChangeAlpha(isSeen ? 1 : 0, fadeDuration);
}

}  // namespace

REGISTER(PartyListAlignCell)

std::vector<PartyListAlignData> PartyListAlignData::OfAllParties() {
  std::vector<PartyListAlignData> parties;
  for (const auto party : Models::UserParties::All()) parties.emplace_back(party);
  return parties;
}

void PartyListAlignData::RefreshParty(Models::RowPtr<Models::UserParty> userParty) {
  UserParty = std::move(userParty);
  const auto members = UserParty->UserPartyHeroes();
  const auto heroes = UserParty->UserHeroes();
  // Worked out over the whole line-up, then read by slot, so the heroes must come in the same
  // order as the members. Members beyond SlotCount are left out.
  const auto effects = EffectsOfLineUp({heroes.begin(), heroes.end()});
  UserPartyData.clear();
  for (std::size_t slot = 0; slot < std::min<std::size_t>(members.size(), PartyListAlignCell::SlotCount); ++slot)
    UserPartyData.push_back({members[slot], HasElementBonus(effects[slot])});
}

// --- Who stands in it ---

std::vector<std::string> PartyListAlignCell::InitializePartyHeroes(const PartyListAlignData& cellData, PartyListAlignForm firstForm) {
  form = firstForm;
  for (LoadDescriptor& channel : loadDescriptors) channel.Bind().AddTo(this);
  std::vector<std::string> bundles;
  for (int index = 0; const auto& [member, isBonusActive] : cellData.UserPartyData)
    std::ranges::move(CreateMember(index++, member, isBonusActive), std::back_inserter(bundles));
  // The bundles are only named here, not loaded: that is up to the caller.
  return bundles;
}

void PartyListAlignCell::Refresh(const PartyListAlignData& cellData, bool playMotion) {
  const std::vector<PartyListAlignData::HeroData>& members = cellData.UserPartyData;
  // Those who stay are sorted into their new slots before anything is created. With A, B, C
  // standing and C, A, D wanted, A goes to slot 1, B is deleted, C goes to slot 0, and slot 2 is
  // left empty for D. The whole slot moves, so a hero keeps his channel and walk.
  std::array<Slot, SlotCount> retained;
  for (int index = 0; index < SlotCount; ++index) {
    const Character& present = SlotAt(index).Hero;
    const int kept = ExtensionMethods::IndexOf(members, [&](const auto& member) { return present && Shows(*present, *member.Hero); });
    // If the same hero stands in two slots, the first keeps the place and the second is deleted.
    if (kept >= 0 && !retained[kept].Hero)
      retained[kept] = std::move(SlotAt(index));
    else
      DeleteMannequin(index, playMotion);
  }
  // Only after the loop, because DeleteMannequin still works on the old slots.
  slots = std::move(retained);

  for (int index = 0; index < std::ssize(members); ++index) {
    const auto& [member, isBonusActive] = members[index];
    const Character character = SlotAt(index).Hero;
    if (!character) {
      Load(index, CreateMember(index, member, isBonusActive));
      continue;
    }
    character->SetUserPartyHero(member);
    SetBonusActive(index, isBonusActive);
    if (const auto model = character->Mannequin()) model->SetIdleIndex(index);
    const auto weapon = member->Weapon();
    const auto shown = character->EquipSkin();
    // Compares looks, with 0 for no weapon on either side: another weapon with the same skin
    // causes no load.
    if ((weapon ? weapon->EquipSkinId : 0) != (shown ? shown->Id : 0)) ChangeWeapon(index, weapon ? weapon->UserEquip() : UserEquipPtr());
  }
}

void PartyListAlignCell::InsertMannequinAtIndex(int index, const UserHeroPtr& userHero, bool isBonusActives) {
  if (const Character present = SlotAt(index).Hero) {
    // The same hero is left alone only if his model is there; one who is still loading is removed
    // and started afresh.
    if (present->Mannequin() && present->UserHero()->Id == userHero->Id) return;
    present->Remove();
  }
  Load(index, Register(index, std::make_shared<MannequinCharacter>(userHero, SettingsFor(index)), isBonusActives));
}

void PartyListAlignCell::DeleteMannequin(int index, bool playMotion) {
  // The slot is free from here on, so a successor can be registered while the old model is still
  // leaving.
  const Slot leaving = std::exchange(SlotAt(index), {});
  if (!leaving.Hero) return;
  leaving.Walk.Dispose();
  leaving.Hero->Dispose();
  if (!leaving.Hero->Mannequin()) return;
  if (playMotion) leaving.Hero->Mannequin()->ExecuteCommand(MannequinCommand::Back);
  // The timer holds the character, who is no longer in any slot, until his model is destroyed.
  Engine::Timer(Seconds(backAnimationDuraiton)).Subscribe([hero = leaving.Hero] { hero->DestroyMannequin(); }).AddTo(this);
}

void PartyListAlignCell::EvolveMannequin(const Character& evolved, bool isReUseMannequinCharacter) {
  // Matched by the hero's master id, not by the character object, since the evolved hero may come
  // as a new one.
  const int index = ExtensionMethods::IndexOf(
      slots, [&](const Slot& slot) { return slot.Hero && slot.Hero->ModelsHero()->Id == evolved->ModelsHero()->Id; });
  if (index < 0 || SlotAt(index).Hero == evolved) return;
  // A copy, because the slot is overwritten below while its bonus flag and hero are still needed.
  const Slot before = SlotAt(index);
  const auto member = before.Hero->UserPartyHero();
  before.Hero->Remove();
  if (isReUseMannequinCharacter) {
    evolved->SetUserPartyHero(member);
    // He comes with a model of his own, so he is neither registered nor loaded, and Welcome does
    // not run for him. ShowAll brings him to his place later.
    SlotAt(index) = {evolved, before.IsBonusActive};
  } else if (member) {
    Load(index, CreateMember(index, member, before.IsBonusActive));
  } else {
    InsertMannequinAtIndex(index, before.Hero->UserHero(), before.IsBonusActive);
  }
}

std::vector<std::string> PartyListAlignCell::CreateMember(int index, const Models::RowPtr<Models::UserPartyHero>& member,
                                                          bool isBonusActive) {
  return Register(index, std::make_shared<MannequinCharacter>(member, member->Weapon(), SettingsFor(index)), isBonusActive);
}

std::vector<std::string> PartyListAlignCell::Register(int index, const Character& character, bool isBonusActive) {
  // Replaces the whole slot, its channel included, so whoever stood there has to be removed
  // beforehand.
  SlotAt(index) = {character, isBonusActive};
  // Captures a plain pointer: a shared one, held by the character's own event, would keep him
  // alive through himself.
  character->OnSpawned().Subscribe([this, arrived = character.get()] { Welcome(*arrived); }).AddTo(this);
  return character->Descriptors();
}

// He may have changed slots since he was called.
void PartyListAlignCell::Welcome(const MannequinCharacter& character) {
  const int index = IndexOf(&character);
  Mannequin::Mannequin& model = *character.Mannequin();
  ElementEffectPackage::Instance()->Attach(model, character.ModelsHero()->ElementType, SlotAt(index).IsBonusActive);
  model.SetShadowEnable(true);
  // Put in place without a walk, before the entrance plays, so that it plays there.
  MovePosition(index, form, false);
  model.ExecuteCommand(MannequinCommand::Spawn);
}

void PartyListAlignCell::Load(int index, const std::vector<std::string>& bundles) {
  // A channel gives up what it was loading, so it must not be another hero's.
  if (SlotAt(index).Channel < 0)
    SlotAt(index).Channel = ExtensionMethods::IndexOf(
        loadDescriptors, [this](const LoadDescriptor& channel) { return std::ranges::count(slots, channel.Index, &Slot::Channel) == 0; });
  // The channel follows the hero through swaps, so its number need not be that of the slot: after
  // slots 0 and 1 are exchanged, slot 0 may load through channel 1. With as many channels as
  // slots, one is free for a slot that has none.
  LoadDescriptor& channel = loadDescriptors.at(SlotAt(index).Channel);
  for (const std::string& name : bundles)
    channel.AssetBundleDescriptors.Add(std::make_shared<AssetManagements::AssetBundleDescriptor>(name));
}

bool PartyListAlignCell::IsLoading(int index) const {
  const Slot& slot = slots.at(index);
  // A hero whose model already stands does not count, even while his channel fetches a new weapon.
  return slot.Channel >= 0 && !ModelOf(slot.Hero) && loadDescriptors.at(slot.Channel).IsLoading.Value();
}

Observable<Unit> PartyListAlignCell::OnLoadingChanged() const {
  Observable<Unit> changes = Engine::Empty<Unit>();
  // Tells only that some channel changed, not which slot it serves; listeners ask IsLoading for
  // that. The current values are skipped, so subscribing alone reports nothing.
  for (const LoadDescriptor& channel : loadDescriptors) changes = Engine::Merge(changes, channel.IsLoading.SkipCurrent().AsUnit());
  return changes;
}

int PartyListAlignCell::IndexOf(const MannequinCharacter* character) const {
  return ExtensionMethods::IndexOf(slots, [character](const Slot& slot) { return slot.Hero.get() == character; });
}

void PartyListAlignCell::OnDestroyed() {
  for (const Slot& slot : slots)
    if (slot.Hero) slot.Hero->Dispose();
}

// --- What they hold and show ---

void PartyListAlignCell::SetBonusActive(int index, bool isActives) {
  // Stored even without a model, as Welcome reads it when the model arrives.
  SlotAt(index).IsBonusActive = isActives;
  if (const auto model = ModelOf(SlotAt(index).Hero)) model->SetAddonObjectEnable(BonusKey(), isActives);
}

// Refresh passes an empty pointer for a member without a weapon.
void PartyListAlignCell::ChangeWeapon(int index, const UserEquipPtr& userEquip) {
  const Character character = SlotAt(index).Hero;
  if (!character) return;
  character->ChangeWeapon(userEquip);
  // With the hero himself: this load takes the place of the one that he may still wait for.
  Load(index, character->Descriptors());
}

int PartyListAlignCell::GetWeaponEvolutionIndex(const UserEquipPtr& userEquip) const {
  return ExtensionMethods::IndexOf(slots, [&](const Slot& slot) {
    // Heroes who stand here without a party row are passed over, and the result is negative if no
    // one carries it.
    if (!userEquip || !slot.Hero) return false;
    const auto member = slot.Hero->UserPartyHero();
    return member && member->Weapon() && member->Weapon()->UserEquipId == userEquip->Id;
  });
}

void PartyListAlignCell::ExecuteMannequinCommandAtIndex(int index, MannequinCommand command) const {
  if (const auto model = ModelOf(MannequinCharacterAt(index))) model->ExecuteCommand(command);
}

void PartyListAlignCell::ExecuteMannequinCommandAll(MannequinCommand command) const {
  for (int index = 0; index < SlotCount; ++index) ExecuteMannequinCommandAtIndex(index, command);
}

void PartyListAlignCell::ShowOnly(const Character& character) const {
  // Compares the character objects themselves: given one who is in no slot, it fades out everyone.
  for (const Slot& slot : slots) ShowOnStage(ModelOf(slot.Hero), slot.Hero == character);
}

void PartyListAlignCell::ShowAll() {
  for (int index = 0; index < SlotCount; ++index) {
    ShowOnStage(ModelOf(SlotAt(index).Hero), true);
    // One who was taken over after an evolution may still stand where that took place.
    if (SlotAt(index).Walk.HasEnded()) MovePosition(index, form, false);
  }
}

// --- Where they stand ---

const HeroPlacement& PartyListAlignCell::GetPlacement(int index, PartyListAlignForm inForm) const {
  return (inForm == PartyListAlignForm::Linear ? EditScreenPlacements : TopScreenPlacements).at(index);
}

void PartyListAlignCell::ExchangeMannequin(int index1, int index2) {
  // Bonus flag, channel and walk change places along with the hero; only the position is left to
  // catch up.
  std::swap(SlotAt(index1), SlotAt(index2));
  for (const int index : {index1, index2}) MovePosition(index, form, true);
}

void PartyListAlignCell::ChangeAlign(PartyListAlignForm newForm, bool useTween) {
  for (int index = 0; index < SlotCount; ++index) MovePosition(index, newForm, useTween);
  // Set last, because MovePosition compares the new form with the old one to choose the duration.
  // Set earlier, the two would be equal and a change of form would run at the pace of a swap.
  form = newForm;
}

void PartyListAlignCell::MovePosition(int index, PartyListAlignForm targetForm, bool useTween) {
  Slot& slot = SlotAt(index);
  const Ref<Mannequin::Mannequin> model = ModelOf(slot.Hero);
  if (!model) return;
  // Whether he is walking must be read before the walk is disposed of. An interrupted walk never
  // reaches its EndLoop, so the run has to be ended here.
  model->SetIdleIndex(index, !slot.Walk.HasEnded());  // which also ends a run
  slot.Walk.Dispose();
  const Ref<Engine::Transform> feet = model->Transform();
  const HeroPlacement& target = GetPlacement(index, targetForm);
  // Counted from where he stands now, so a walk that is cut short goes on from that point.
  const vec3 way = target.Position - feet->LocalPosition();
  // With no way to go there is no direction to turn to, so he is simply set into the placement's
  // pose.
  if (!useTween || way == vec3(0)) {
    feet->SetLocalPosition(target.Position);
    feet->SetLocalEuler(target.Rotation);
    return;
  }
  const Seconds running(targetForm == form ? positionChangeSpeed : alignChangeSpeed);
  // He turns to face his way, runs, then turns to the placement's rotation. The angle is measured
  // from +z towards +x: a way of (1, 0, 0) gives 90 degrees, and (0, 0, -1) gives 180.
  slot.Walk = Engine::NewSequence()
                  .Append(RotateLocalTo(feet, {0, glm::degrees(std::atan2(way.x, way.z)), 0}, Seconds(lookBackSpeed)))
                  .Append(MoveLocalTo(feet, target.Position, running).Ease(Engine::Ease::InOutSine))
                  .Append(RotateLocalTo(feet, target.Rotation, Seconds(lookForegroundSpeed)))
                  .OnStart([model] { model->ExecuteCommand(MannequinCommand::Run); })
                  .OnComplete([model] { model->EndLoop(); })
                  .BoundTo(model)
                  .AsSubscription();
}

}  // namespace Radez::QV::UI
