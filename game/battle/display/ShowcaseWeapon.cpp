/*
 * Puts weapons on a turntable, turns them and blends their hue, and loads what they are made of. A
 * loader works out the skin of an equipment row and waits for its bundles; then the spawner looks
 * up the turntable for the equipment type, sets it in its place and hangs the weapons into its
 * slots. Only after that does the loader announce the showcase, so whoever listens can use it at
 * once.
 */
#include "game/battle/display/ShowcaseWeapon.h"

#include "engine/tween/TransformTweens.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/UserParties.h"
#include "game/foundation/objects/SceneSingle.h"

namespace Radez::QV::Weapon {

using Models::RowPtr;

REGISTER(ShowcaseWeapon)
REGISTER(ShowcaseWeaponPackage)

// --- The turntable ---

void ShowcaseWeapon::SpawnWeapons(const std::vector<Ref<SceneObject>>& templates) {
  // The turntable needs a slot for each template, as at() throws when there are more templates
  // than slots. A weapon without renderers stays where it was spawned and takes no part in the
  // blending.
  for (std::size_t slot = 0; slot < templates.size(); ++slot) {
    const Ref<SceneObject> weapon = Engine::Instantiate(templates[slot], WeaponTransforms.at(slot));
    const auto holder = weapon->GetComponent<Rendering::RendererHolder>();
    if (!holder || holder->Renderers().empty()) continue;
    rendererHolders.push_back(holder);
    // A weapon is shaped about its grip; here it turns about its middle.
    const Engine::Renderer& shape = *holder->Renderers().front();
    // The bounds are in the shape's own units, so its scale has to come in: a centre 0.5 up at
    // scale 2 moves the weapon down by 1.
    const vec3 middle = shape.LocalBounds().centre * shape.Transform()->LocalScale();
    weapon->Transform()->SetLocalPosition(-middle);
  }
}

// The change starts from the value the block holds now, so turning back halfway goes on from there
// without a jump. One block serves the renderers of all holders, which keeps them in step.
void ShowcaseWeapon::ChangeBlendWeightMode(bool isEnable, float duration) {
  const auto set = [this](float value) {
    materialPropertyBlock.SetFloat(Engine::ShaderProperty::BlendWeight, value);
    for (const Ref<Rendering::RendererHolder>& holder : rendererHolders)
      for (const Ref<Engine::Renderer>& renderer : holder->Renderers()) renderer->SetPropertyBlock(materialPropertyBlock);
  };
  Engine::Animate([this] { return materialPropertyBlock.GetFloat(Engine::ShaderProperty::BlendWeight); }, set, isEnable ? 1.f : 0.f,
                  Seconds(duration))
      .BoundTo(blendWeightChange)
      .BoundTo(this);
}

// Linear, so that no slowing shows where one turn joins the next. With a speed of 3 it makes 120
// degrees a second.
Engine::Tween ShowcaseWeapon::RotateTween() const {
  return Engine::TurnBy(RotateTransform, Engine::Axis::Up, 360, Seconds(speed)).Ease(Engine::Ease::Linear).Loops(Engine::Endless);
}

void ShowcaseWeapon::SetRotateEnable(bool isEnable) {
  executedTween.Clear();
  if (isEnable) RotateTween().BoundTo(executedTween);
}

// It goes into the same slot as the endless turn, since both move the same transform.
void ShowcaseWeapon::StopResetRotate(vec3 rotation) {
  Engine::RotateTo(RotateTransform, rotation, Seconds(speed), Engine::FullTurn).Ease(Engine::Ease::Linear).BoundTo(executedTween);
}

void ShowcaseWeapon::ResetRotate() { RotateTransform->SetLocalEuler(vec3(0)); }

// --- Which one for which weapon ---

Ref<ShowcaseWeaponPackage> ShowcaseWeaponPackage::Instance() {
  // The reference is to the scene's own slot, so a package found by the search is remembered for
  // the next call.
  Ref<ShowcaseWeaponPackage>& current = SceneSingle<ShowcaseWeaponPackage>();
  if (!current) current = Engine::FindObject<ShowcaseWeaponPackage>();
  return current;
}

void ShowcaseWeaponPackage::OnCreated() { SceneSingle<ShowcaseWeaponPackage>() = this; }

Ref<ShowcaseWeapon> ShowcaseWeaponPackage::Find(int no) const {
  const auto found = std::ranges::find(showcaseTemplateSettings, no, &ShowcaseSetting::No);
  return found == showcaseTemplateSettings.end() ? Ref<ShowcaseWeapon>() : found->ShowcaseTemplate;
}

// The scene must hold a package by now. A type without a turntable gives none, before anything is
// made.
Ref<ShowcaseWeapon> ShowcaseWeaponSpawner::InstantiateShowcaseWeapon(const ShowcaseWeaponArgument& argument) {
  const Ref<ShowcaseWeapon> turntable = ShowcaseWeaponPackage::Instance()->Find(argument.EquipType);
  if (!turntable) return {};
  const Ref<ShowcaseWeapon> showcase = Engine::Instantiate(turntable);
  argument.Place.Put(showcase->Transform());
  showcase->SpawnWeapons(argument.Weapons);
  return showcase;
}

// --- Loading ---

ShowcaseWeaponLoader::ShowcaseWeaponLoader(const RowPtr<Models::Equip>& equip, const DisplayPlace& place) : equip(equip) {
  Initialize(*equip->EquipSkin(0), place);
}

ShowcaseWeaponLoader::ShowcaseWeaponLoader(const RowPtr<Models::EquipEvolution>& stage, const DisplayPlace& place)
    : equipEvolution(stage), equip(stage->Equip()) {
  Initialize(*stage->EquipSkin(), place);
}

ShowcaseWeaponLoader::ShowcaseWeaponLoader(const RowPtr<Models::UserEquip>& owned, const DisplayPlace& place)
    : userEquip(owned), equipEvolution(owned->EquipEvolution()), equip(equipEvolution->Equip()) {
  Initialize(*equipEvolution->EquipSkin(), place);
}

// The fields are filled in the order of their declaration in the class, each from the one before:
// party row, owned row, stage, equipment. Declaring them in another order would read a row that is
// still empty.
ShowcaseWeaponLoader::ShowcaseWeaponLoader(const RowPtr<Models::UserPartyHeroEquip>& carried, const DisplayPlace& place)
    : userPartyHeroEquip(carried),
      userEquip(carried->UserEquip()),
      equipEvolution(userEquip->EquipEvolution()),
      equip(equipEvolution->Equip()) {
  Initialize(*carried->EquipSkin(), place);
}

// The look comes first, as both the wait and the spawning read its bundles. The wait holds a
// pointer to this loader, which therefore has to stay where it was built.
void ShowcaseWeaponLoader::Initialize(const Models::EquipSkin& skin, const DisplayPlace& place) {
  look = WeaponLook::Of(skin);
  Mannequin::WhenInMemory(look.Bundles())
      .Subscribe([this, place] {
        ShowcaseWeaponSpawner::ShowcaseWeaponArgument argument{.EquipType = equip->EquipType, .Place = place};
        for (const std::string& bundle : look.Bundles())
          argument.Weapons.push_back(AssetManagements::AssetBundleManager::Instance().Loaded<SceneObject>(bundle));
        showcaseWeapon = ShowcaseWeaponSpawner::InstantiateShowcaseWeapon(argument);
        if (!showcaseWeapon) return;
        WeaponSpawned::Get(showcaseWeapon).PublishScene();
        isSpawned.Set(true);
      })
      .AddTo(loadAssetBundle);
}

Observable<Unit> ShowcaseWeaponLoader::Load() const { return AssetManagements::AssetBundleManager::Instance().LoadAll(look.Bundles()); }

// Takes away only a showcase that stands already; a wait still running is ended by Dispose.
void ShowcaseWeaponLoader::Destroy() {
  if (showcaseWeapon) Engine::Destroy(Ref<SceneObject>(showcaseWeapon->Host()));
  showcaseWeapon = {};
}

}  // namespace Radez::QV::Weapon
