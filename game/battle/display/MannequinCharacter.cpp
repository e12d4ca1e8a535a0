/*
 * Turns a row of game data into a model on display. The constructors note whom it shows, and
 * Initialize settles the bundle names and begins a wait; once the bundles are in memory, Assemble
 * builds the figure, arms it and announces it. Load merely brings the bundles in, and it is the
 * wait that spawns. The wait for the first spawn and the one for a new weapon share
 * loadDisposable, so that one at most is running, and isAwaited tells which of them a change of
 * weapon needs.
 */
#include "game/battle/display/MannequinCharacter.h"

#include "game/battle/models/SerializableAnimatorOverrideController.h"
#include "game/battle/models/UniqueClipPackage.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/heroes/UserParties.h"
#include "game/ui/media/CueSheetPackage.h"

namespace Radez::QV::Mannequin {

using AssetManagements::AssetBundleManager;
using Models::RowPtr;

namespace {

// An empty name stands for a part that the figure does without and gives none. It is called only
// from Assemble and Arm, which run once the wait for the bundles is over.
template <class T>
Ref<T> LoadedIfNamed(const std::string& bundle) {
  return bundle.empty() ? Ref<T>() : AssetBundleManager::Instance().Loaded<T>(bundle);
}

}  // namespace

MannequinCharacter::MannequinCharacter(const Models::Battle::Hero& hero, const MannequinSettings& settings) : battleHero(hero) {
  Initialize(MannequinLook::Of(hero), {}, settings);
}

MannequinCharacter::MannequinCharacter(const RowPtr<Models::Hero>& hero, const MannequinSettings& settings) : modelsHero(hero) {
  Initialize(MannequinLook::Of(*hero), {}, settings);
}

MannequinCharacter::MannequinCharacter(const RowPtr<Models::HeroEvolution>& stage, const MannequinSettings& settings)
    : MannequinCharacter(stage, RowPtr<Models::EquipEvolution>(), settings) {}

MannequinCharacter::MannequinCharacter(const RowPtr<Models::HeroEvolution>& stage, const RowPtr<Models::EquipEvolution>& weapon,
                                       const MannequinSettings& settings)
    : modelsHero(stage->Hero()), heroEvolution(stage) {
  Initialize(MannequinLook::Of(*stage), weapon ? weapon->EquipSkin() : RowPtr<Models::EquipSkin>(), settings);
}

MannequinCharacter::MannequinCharacter(const RowPtr<Models::UserHero>& hero, const MannequinSettings& settings)
    : modelsHero(hero->Hero()), heroEvolution(hero->HeroEvolution()), userHero(hero) {
  Initialize(MannequinLook::Of(*hero), {}, settings);
}

MannequinCharacter::MannequinCharacter(const RowPtr<Models::UserPartyHero>& member, const RowPtr<Models::UserPartyHeroEquip>& weapon,
                                       const MannequinSettings& settings)
    : userHero(member->UserHero()), userPartyHero(member) {
  heroEvolution = userHero->HeroEvolution();
  modelsHero = heroEvolution->Hero();
  // Must come before Initialize, whose events hand out this character. With IgnoreEquip the skin
  // stays none, so EquipSkin() does not report a weapon that the figure does not hold.
  if (weapon && !settings.IgnoreEquip) equipSkin = weapon->EquipSkin();
  Initialize(MannequinLook::Of(*member), equipSkin, settings);
}

MannequinCharacter::MannequinCharacter(const NpcRegulations::Data& npc, const MannequinSettings& settings) {
  MannequinSettings bareHanded = settings;
  // Overrides the pose that the caller asked for; the other settings are kept.
  bareHanded.IdleIndex = MannequinIdle::BareHand;
  Initialize(MannequinLook::Of(npc), {}, bareHanded);
}

void MannequinCharacter::Initialize(MannequinLook bundles, const RowPtr<Models::EquipSkin>& weapon, const MannequinSettings& given) {
  look = std::move(bundles);
  settings = given;
  if (weapon) look.Weapons = Weapon::WeaponLook::Of(*weapon);
  // Comes last so that it wins over both the weapon of the job, already in the look, and the piece
  // of equipment put in its place above.
  if (settings.IgnoreEquip) look.Weapons = {};
  // Goes out before the wait begins, as AwaitSpawn may assemble the model at once and
  // MannequinSpawned would then come first.
  MannequinWillSpawn::Get(this).PublishScene();
  AwaitSpawn();
}

// --- Loading ---

void MannequinCharacter::AwaitSpawn() {
  WhenInMemory(Descriptors()).Subscribe([this] { Assemble(); }).AddTo(loadDisposable);
}

void MannequinCharacter::Assemble() {
  // Cleared before the events below: a listener that changes the weapon then only arms the
  // standing model instead of waiting for a second spawn.
  isAwaited = false;
  loadedUniqueClipPackage = LoadedIfNamed<UniqueClipPackage>(look.UniqueClipPackage);
  // The animator's bundle must have a name, since its controller is asked for at once; the unique
  // clips and the voice may be none.
  mannequin = MannequinSpawner::InstantiateMannequin({
      .IdleIndex = settings.IdleIndex,
      .CharacterModelTemplate = LoadedIfNamed<SceneObject>(look.CharacterModel),
      .AnimatorController = LoadedIfNamed<Animations::SerializableAnimatorOverrideController>(look.Animator)->ToRuntimeAnimatorController(),
      .UniqueClipPackage = loadedUniqueClipPackage,
      .VoiceCueSheetPackage = LoadedIfNamed<Media::CueSheetPackage>(look.VoiceCueSheetPackage),
      .Place = {settings.Parent, settings.Position, settings.Rotation, settings.Scale},
  });
  // Weapons come before the announcement, so listeners meet a figure that is already armed.
  Arm();
  MannequinSpawned::Get(this).PublishScene();
  isSpawned.Set(true);
}

Observable<Unit> MannequinCharacter::Load() const { return AssetBundleManager::Instance().LoadAll(Descriptors()); }

Observable<bool> MannequinCharacter::OnSpawned() const {
  // The false from before the spawn is passed over, and the first true ends the stream.
  return isSpawned.First([](bool isThere) { return isThere; });
}

void MannequinCharacter::Dispose() {
  // Without this, a later ChangeWeapon would begin the wait for the spawn anew and bring up a
  // model after all. Now it merely leads to Arm, which finds no model and returns.
  isAwaited = false;
  loadDisposable.Clear();
}

void MannequinCharacter::DestroyMannequin() {
  if (mannequin) Engine::Destroy(Ref<SceneObject>(mannequin->Host()));
  mannequin = {};
}

void MannequinCharacter::Remove() {
  Dispose();
  DestroyMannequin();
}

// --- Whom it shows ---

RowPtr<Models::UserHero> MannequinCharacter::UserHero() const { return userHero ? userHero->RefreshedInstance() : userHero; }
RowPtr<Models::UserPartyHero> MannequinCharacter::UserPartyHero() const {
  return userPartyHero ? userPartyHero->RefreshedInstance() : userPartyHero;
}
// Reads the row as it was handed in, not the refreshed one that UserPartyHero() gives.
std::uint16_t MannequinCharacter::HeroSkinId() const { return userPartyHero ? userPartyHero->HeroSkinId : 0; }
std::uint16_t MannequinCharacter::DefaultHeroSkinID() const { return userHero ? userHero->DefaultHeroSkin()->Id : 0; }

// --- The figure's weapon ---

void MannequinCharacter::ChangeWeapon(const RowPtr<Models::UserEquip>& weapon) {
  equipSkin = weapon ? weapon->EquipEvolution()->EquipSkin() : RowPtr<Models::EquipSkin>();
  look.Weapons = equipSkin ? Weapon::WeaponLook::Of(*equipSkin) : Weapon::WeaponLook::DefaultOf(*modelsHero);
  // Ends the wait for the weapon before: if A is still loading when B is chosen, A's late arrival
  // can no longer put A back into the hand.
  loadDisposable.Clear();
  // The spawn was waiting for a list with the old weapon in it, so it starts over with the new
  // list.
  if (isAwaited) return AwaitSpawn();
  WhenInMemory(look.Weapons.Bundles()).Subscribe([this] { Arm(); }).AddTo(loadDisposable);
}

void MannequinCharacter::Arm() {
  if (!mannequin) return;
  // Both hands are set each time. Going from two weapons to one passes none for the free hand,
  // which empties it.
  mannequin->CreateWeapon(LoadedIfNamed<SceneObject>(look.Weapons.Left), false);
  mannequin->CreateWeapon(LoadedIfNamed<SceneObject>(look.Weapons.Right), true);
  // New weapons have to follow the body: one that arrives while the figure is hidden must stay
  // unseen too.
  SetWeaponEnable();
}

void MannequinCharacter::SetWeaponEnable() {
  if (mannequin) mannequin->SetWeaponEnable(mannequin->CharacterRendererHolder()->IsEnable());
}

}  // namespace Radez::QV::Mannequin
