/*
 * Opens the detail popup on one hero: it fills the pages, binds the heart if the hero is the
 * player's own, and builds a mannequin whose model appears once it has spawned. Model display goes
 * through the single ModelViewController, so the popup clears it both before it starts and when it
 * closes. Bundles for pages and mannequin are requested last, after the spawn handler is in place.
 */
#include "game/screens/heroes/details/HeroDetailPopup.h"

#include "game/battle/display/MannequinCharacter.h"
#include "game/battle/display/ModelViewController.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/heroes/UserParties.h"
#include "game/foundation/events/App.h"

namespace Radez::QV::UI::Popup {

REGISTER(HeroDetailPopup)

namespace {

// Picks the constructor by the kind of detail held; only the party kind passes a weapon
// separately. The last line takes for granted that a BattleDetail is left, and std::get throws on
// anything else, so a new kind of detail needs its own branch above it.
Mannequin::MannequinCharacterPtr CharacterOf(const DetailModel& model, const Mannequin::MannequinSettings& settings) {
  using Mannequin::MannequinCharacter;
  if (const auto* member = std::get_if<PartyDetail>(&model))
    return std::make_shared<MannequinCharacter>(member->UserPartyHero, member->Weapon, settings);
  if (const auto* own = std::get_if<UserDataDetail>(&model)) return std::make_shared<MannequinCharacter>(own->UserHero, settings);
  return std::make_shared<MannequinCharacter>(std::get<BattleDetail>(model).Hero, settings);
}

}  // namespace

void HeroDetailPopup::Initialize(const HeroDetailPopupInitializeData& data) {
  const std::optional<UserDataDetail> own = OwnedOf(data.DetailModel);
  favoriteButton.SetEnabled(own.has_value());
  if (own) favoriteButton.BindToHero(own->UserHero).AddTo(Disposables());
  pages.Show(data.DetailModel, true);

  ModelViewController::Instance()->DestroyModel();
  mannequinCharacter = CharacterOf(data.DetailModel, {.Rotation = spawnRotation, .IdleIndex = Mannequin::MannequinIdle::Unique});
  // Subscribed before the bundles are asked for below, so a spawn that follows at once still
  // reaches ShowModel.
  mannequinCharacter->OnSpawned().Subscribe([this] { ShowModel(); }).AddTo(Disposables());
  // The model is looked up when the lambda is called, not now, because none has spawned yet.
  Mannequin::BindTouchArea(heroClickArea, [this] { return ModelOf(mannequinCharacter); }).AddTo(Disposables());

  std::vector<std::string> bundles = HeroDetailScrollerController::IconNames(data.DetailModel);
  std::ranges::copy(mannequinCharacter->Descriptors(), std::back_inserter(bundles));
  AssetManagements::AssetBundleManager::Instance().LoadAll(bundles).Subscribe().AddTo(Disposables());
}

void HeroDetailPopup::ShowModel() const {
  // The model is dereferenced at once, so this may run only after OnSpawned has fired.
  const auto model = mannequinCharacter->Mannequin();
  ModelViewController::Instance()->Show(*model, *heroModelView);
  model->ExecuteCommand(Mannequin::MannequinCommand::Spawn);
}

void HeroDetailPopup::OnClosed() {
  mannequinCharacter->Dispose();  // one that is still loading would appear in the open scene
  heroModelView->SetTexture({});
  ModelViewController::Instance()->DestroyModel();
  Events::CloseHeroDitailEvents::Get().PublishScene();
}

}  // namespace Radez::QV::UI::Popup
