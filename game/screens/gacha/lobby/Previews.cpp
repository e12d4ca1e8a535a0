/*
 * Keeps the order in which the stages of a gacha take their turn and puts the model of the focused
 * one into the scene. The data lays originals and enhanced stages out in one list and publishes
 * each change of focus; a cell replaces its model with the focused one; a controller ties the data
 * of the place in front to its cell. Spawning fills all places of a row at once, while binding
 * covers only the place then in focus, so it is done again after each move.
 */
#include "game/screens/gacha/lobby/Previews.h"

#include "game/data/equipment/Equips.h"
#include "game/data/heroes/Heroes.h"
#include "game/foundation/objects/Layers.h"
#include "game/foundation/objects/ObjectExtensions.h"
#include "game/screens/gacha/GachaAnimationEvent.h"

namespace Radez::QV::UI {

REGISTER(RarityScaleSetting)
REGISTER(GachaHeroListAlignCell)
REGISTER(GachaEquipListAlignCell)
REGISTER(GachaHeroListAlignController)
REGISTER(GachaEquipListAlignController)

// --- Whose turn it is ---

GachaHeroListAlignData::GachaHeroListAlignData(const GachaPtr& gacha)
    : BaseGachaListAlignData(gacha), previewHeroEquipEvolutionSets(gacha->PreviewHeroEquipEvolutionSets()) {
  // Two sets, A with an enhanced A2 and B without one, give the stages A, A2, B but only two
  // preview models. Those stay in the order of the sets.
  for (const auto& [hero, equip] : previewHeroEquipEvolutionSets) AddPreview(hero, hero->Hero()->SkinChangedEvolution());
}

Models::RowPtr<Models::EquipEvolution> GachaHeroListAlignData::FocusedHerosEquipEvolution() const {
  // The selected index can't be used for the sets, since enhanced stages take up numbers of their
  // own: with A, A2, B, index 2 is B, whose weapon is in set 1. An absent enhanced stage matches
  // nobody, as Focused is null only when there are no models to search.
  for (std::size_t index = 0; index < previewModels.size(); ++index)
    if (previewModels[index].Original == Focused() || previewModels[index].Enhanced == Focused())
      return previewHeroEquipEvolutionSets[index].second;
  return nullptr;
}

std::vector<std::string> GachaHeroListAlignData::Bundles() const {
  std::vector<std::string> bundles;
  // All stages are named, not just the focused one, since each gets its turn. Bundles that stages
  // share are listed more than once.
  for (const StagePtr& hero : PreviewEvolutions())
    std::ranges::move(Mannequin::MannequinLook::Of(*hero).Bundles(), std::back_inserter(bundles));
  // A hero may come without a weapon.
  for (const auto& [hero, equip] : previewHeroEquipEvolutionSets)
    if (equip) std::ranges::move(Weapon::WeaponLook::Of(*equip->EquipSkin()).Bundles(), std::back_inserter(bundles));
  return bundles;
}

GachaEquipListAlignData::GachaEquipListAlignData(const GachaPtr& gacha) : BaseGachaListAlignData(gacha) {
  for (const auto equip : gacha->PreviewEquipEvolutions()) AddPreview(equip, equip->Equip()->SkinChangedEvolution());
}

std::vector<std::string> GachaEquipListAlignData::Bundles() const {
  std::vector<std::string> bundles;
  for (const StagePtr& equip : PreviewEvolutions())
    std::ranges::move(Weapon::WeaponLook::Of(*equip->EquipSkin()).Bundles(), std::back_inserter(bundles));
  return bundles;
}

// --- Where they stand ---

float RarityScaleSetting::GetRarityScale(int rarity) const {
  const auto found = std::ranges::find(scaleDatas, rarity, &ScaleData::rarity);
  // The end of the list must not be dereferenced, so a rarity that is missing from the asset stops
  // the spawn here.
  if (found == scaleDatas.end()) throw std::out_of_range("previews have no scale for the rarity " + std::to_string(rarity));
  return found->scale;
}

void GachaHeroListAlignCell::ShowFocused(const GachaHeroListAlignData& data) {
  // With nobody in focus the last model stays where it is.
  if (!data.Focused()) return;
  if (preview) preview->Remove();
  const Mannequin::MannequinSettings settings{.Parent = spawnTransform,
                                              .Scale = vec3(setting->GetRarityScale(data.Focused()->Rarity())),
                                              .IdleIndex = Mannequin::MannequinIdle::Unique};
  // Both stages of a hero carry the weapon of their set. The new character is made after the old
  // one is removed, so that two never share the spawn transform.
  preview = std::make_shared<Mannequin::MannequinCharacter>(data.Focused(), data.FocusedHerosEquipEvolution(), settings);
  // The mannequin is there only once it has spawned, so shadow and layer have to wait for that.
  preview->OnSpawned()
      .Subscribe([this] {
        preview->Mannequin()->SetShadowEnable(true);
        ExtensionMethods::SetLayerRecursively(preview->Mannequin()->Host(), Layers::Ally);
      })
      .AddTo(spawning);
}

void GachaEquipListAlignCell::ShowFocused(const GachaEquipListAlignData& data) {
  if (!data.Focused()) return;
  if (showcase) showcase->Destroy();
  const Weapon::DisplayPlace place{.Parent = spawnTransform, .Scale = vec3(setting->GetRarityScale(data.Focused()->Rarity()))};
  showcase = std::make_unique<Weapon::ShowcaseWeaponLoader>(data.Focused(), place);
  // A report of false, or of a spawn that brought no weapon, is passed over; the first one with a
  // weapon is used, and only that one.
  showcase->IsSpawned()
      .First([this](bool isSpawned) { return isSpawned && showcase->ShowcaseWeapon(); })
      .Subscribe([this] {
        showcase->ShowcaseWeapon()->SetRotateEnable(true);
        ExtensionMethods::SetLayerRecursively(showcase->ShowcaseWeapon()->Host(), Layers::Ally);
      })
      .AddTo(spawning);
}

// --- The rows ---

void GachaHeroListAlignController::SpawnHeroes() {
  // This goes straight to the cells: the models appear without the entrance that DoSpawn gives.
  for (const auto& element : Elements()) element.Cell->ShowFocused(element.Data);
}

void GachaHeroListAlignController::BindToHeroes() {
  // The timers of DoSpawn hang here too, so a new binding also drops a voice line that still waits
  // for its frame.
  cellDisposables.Clear();
  if (Elements().empty()) return;
  // The subscriptions below keep this reference, so the row must not be filled anew while they
  // live. They stay with this place even when the focus moves on.
  const auto& bound = FocusElement();
  OnScene<ChangePreviewVisible>()
      .Subscribe([&bound](const auto& change) { bound.Cell->SetEnable(change.Enabled()); })
      .AddTo(cellDisposables);
  // The same stage published twice in a row is let through once, so its model is not built again.
  bound.Data.OnChangeEvolution().Subscribe([this, &bound] { ShowNextHero(bound.Data, *bound.Cell); }).AddTo(cellDisposables);
}

void GachaHeroListAlignController::ShowNextHero(const GachaHeroListAlignData& data, GachaHeroListAlignCell& cell) {
  // This replaces the character, so it must come before CurrentPreviewMnnequin is asked for the
  // one to wait for.
  cell.ShowFocused(data);
  cell.CurrentPreviewMnnequin()
      ->OnSpawned()
      .Subscribe([this, &data, &cell] {
        const auto model = Mannequin::ModelOf(cell.CurrentPreviewMnnequin());
        // Only an original makes the full entrance. In the row A, A2, B the heroes A and B drop
        // in, while A2 just strikes his pose.
        if (data.IsCurrentOriginal())
          DoSpawn(model);
        else
          model->ExecuteCommand(Mannequin::MannequinCommand::CommonAppeal);
      })
      .AddTo(cellDisposables);
}

void GachaHeroListAlignController::DoSpawnCurrentHero() {
  // The model may not have spawned yet; DoSpawn does nothing for a null one.
  if (!Elements().empty()) DoSpawn(Mannequin::ModelOf(FocusElement().Cell->CurrentPreviewMnnequin()));
}

void GachaHeroListAlignController::DoSpawn(const Ref<Mannequin::Mannequin>& model) {
  static const std::string addonKey = "ChangeEffect";
  if (!model) return;
  model->ExecuteCommand(Mannequin::MannequinCommand::Spawn);
  // A frame later: the first of the row may at once make way for another, whom the player has asked for.
  Engine::Timer(0s)
      .TakeUntilDestroyed(model)
      .Subscribe([model] { model->ExecuteCV(Mannequin::CVType::CommonAppeal); })
      .AddTo(cellDisposables);
  // The same model can spawn more than once, so an effect left under this key is turned off before
  // the next is created.
  model->SetAddonObjectEnable(addonKey, false);
  model->CreateAddonObject(addonKey, characterChangeEffect, vec3(0), vec3(0), characterChangeEffectScale);
  // The effect is only switched off, not removed. The timer ends early with its model, since the
  // next stage may replace that one sooner.
  Engine::Timer(characterChangeEffectDuration)
      .TakeUntilDestroyed(model)
      .Subscribe([model] { model->SetAddonObjectEnable(addonKey, false); })
      .AddTo(cellDisposables);
}

void GachaEquipListAlignController::SpawnEquips() {
  for (const auto& element : Elements()) element.Cell->ShowFocused(element.Data);
}

void GachaEquipListAlignController::BindToEquips() {
  cellDisposables.Clear();
  if (Elements().empty()) return;
  // The focused place is looked up when the event comes, while the change of evolution below stays
  // with the place that is bound now.
  OnScene<ChangePreviewVisible>()
      .Subscribe([this](const auto& change) { FocusElement().Cell->SetEnable(change.Enabled()); })
      .AddTo(cellDisposables);
  const auto& bound = FocusElement();
  // Weapons have no entrance: the cell swaps the model and that is all.
  bound.Data.OnChangeEvolution().Subscribe([&bound] { bound.Cell->ShowFocused(bound.Data); }).AddTo(cellDisposables);
}

}  // namespace Radez::QV::UI
