/*
 * Keeps one preview posing in front of the lobby and moves it on when the clock runs out or the
 * change button is tapped. Requests go through WithRow to the hero or the weapon row, as the model
 * says. A new focus in the row's data makes the row's own subscriptions swap the model, so this
 * code only refreshes texts, buttons and camera and starts the clock again. Open ties the buttons
 * to visit, and Close drops them together with the clock.
 */
#include "game/screens/gacha/lobby/PreviewStage.h"

#include "engine/data/Localization.h"
#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/models/UniqueClipPackage.h"
#include "game/data/account/Users.h"
#include "game/data/heroes/Heroes.h"
#include "game/screens/gacha/GachaSceneArguments.h"
#include "game/ui/icons/SpritePackages.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

void GachaPreviewStage::Open() {
  changeButton->OnClick().Subscribe([this] { NextModel(); }).AddTo(visit);
  scenarioButton->OnClick().Subscribe([this] { OfferScenario().AddTo(visit); }).AddTo(visit);
}

void GachaPreviewStage::Close() {
  previewClock.Clear();
  visit.Clear();
}

// --- The rows ---

template <class Action>
void GachaPreviewStage::WithRow(Action action) const {
  // An empty selection leaves the action uncalled, so callers set their defaults before:
  // FocusToIndex then returns false and RefreshSpecView hides its parts.
  if (model->SelectedGachas().empty()) return;
  if (model->IsHero())
    action(*heroListAlignController);
  else
    action(*equipAlignController);
}

void GachaPreviewStage::ShowKind() const {
  heroListAlignController->Host()->SetActive(model->IsHero());
  equipAlignController->Host()->SetActive(!model->IsHero());
}

void GachaPreviewStage::MoveToGacha(const GachaPtr& gacha) {
  // Without a gacha there is no place to go to, but the lines below still run, so that texts,
  // buttons and clock fit what is left.
  if (gacha) Move(gacha).AddTo(visit);
  ChangePreviewVisible::Get(true).PublishScene();
  RefreshSpecView();
  RestartPreviewClock();
}

Routine GachaPreviewStage::Move(GachaPtr gacha) {
  Observable<Unit> move;
  WithRow([&](auto& row) { move = row.MoveToIndexImmediate(row.FindByGacha(*gacha)->Id); });
  // BindToHeroes and BindToEquips take the place that is in focus when they are called. Bound
  // before the move ends, they would follow the place that was in front before.
  co_await move;
  if (gacha->IsHeroGacha()) {
    heroListAlignController->BindToHeroes();
    heroListAlignController->DoSpawnCurrentHero();
  } else {
    equipAlignController->BindToEquips();
  }
}

bool GachaPreviewStage::FocusToIndex(const Models::Gacha& gacha, int focusIndex) {
  bool isFound = false;
  WithRow([&](auto& row) {
    auto* place = row.FindByGacha(gacha);
    if (!place) return;
    isFound = true;
    // The cell is redrawn by hand, because a place that is not bound has nobody listening to its
    // data. An index out of range keeps the old focus, and the result is still true.
    place->Data.FocusToIndex(focusIndex);
    place->Cell->ShowFocused(place->Data);
  });
  return isFound;
}

void GachaPreviewStage::DoSpawnCurrentHero() const {
  if (model->IsHero()) heroListAlignController->DoSpawnCurrentHero();
}

// --- One after the other ---

void GachaPreviewStage::NextModel() {
  // Only the data is moved on here; the bound place hears of it and swaps its model.
  WithRow([](auto& row) { row.FocusElement().Data.NextModel(); });
  RefreshSpecView();
  RestartPreviewClock();
}

// Nobody leaves the stage behind a popup: it may be about him.
void GachaPreviewStage::RestartPreviewClock() {
  // A tick that meets an open popup is dropped, not delayed. With 5 seconds, a popup that is open
  // at 5 and closed at 7 puts the change off until 10.
  Engine::Interval(PreviewDuration())
      .First([] { return !Popup::PopupManager::Instance().IsOpened(); })
      .Subscribe([this] { NextModel(); })
      .AddTo(previewClock);
}

// A hero in his finery stays for all of his pose.
Seconds GachaPreviewStage::PreviewDuration() const {
  // The test for an empty row must come before FocusElement is asked for.
  if (!model->IsHero() || model->SelectedGachas().empty()) return modelPreviewDuration;
  const auto& place = heroListAlignController->FocusElement();
  const auto& hero = place.Cell->CurrentPreviewMnnequin();
  // A clip package that is not loaded when the clock starts counts as none, and the plain duration
  // holds.
  if (place.Data.IsCurrentOriginal() || !hero || !hero->LoadedUniqueClipPackage()) return modelPreviewDuration;
  const auto& pose = hero->LoadedUniqueClipPackage()->CommonAppealStart();
  // The pose can only lengthen the stay: with the default of 5 seconds, a pose of 8 gives 8 and a
  // pose of 3 gives 5.
  return pose ? std::max(modelPreviewDuration, Seconds(pose->Length())) : modelPreviewDuration;
}

// --- What is told of who poses ---

void GachaPreviewStage::RefreshSpecView() const {
  // These values hold when the row is empty or nobody is in focus: all is hidden, and the parts
  // for an enhanced stage stay off.
  bool isShown = false, isOriginal = true;
  WithRow([&](auto& row) {
    const auto& data = row.FocusElement().Data;
    if (!data.Focused()) return;
    isShown = true;
    isOriginal = data.IsCurrentOriginal();
    ShowSpec(data);
  });
  specView->Host()->SetActive(isShown);
  changeButton->Host()->SetActive(isShown);
  scenarioButton->Host()->SetActive(isShown && model->IsHero());
  changeButtonBG->SetSprite(SpritePackageManager::Instance().FindSprite(SpritePackageHash::GachaPreviewButtonBackgrounds, isOriginal));
  changeButtonEvolve->SetActive(isOriginal);
  for (const Ref<SceneObject>& part : {changeButtonNext, rarityLotCaution, pop}) part->SetActive(!isOriginal);
}

void GachaPreviewStage::ShowSpec(const GachaHeroListAlignData& data) const {
  specView->SetSpec(data.Focused());
  gachaTopCamera->SetHeroCameraAnimation(data.Focused()->HeroSkin()->BoneType);
  scenarioButton->SetInteractable(Models::Users::IsTutorialCompleted() && !data.Focused()->Hero()->HeroScenarios().empty());
}

void GachaPreviewStage::ShowSpec(const GachaEquipListAlignData& data) const {
  specView->SetSpec(data.Focused());
  gachaTopCamera->SetEquipCameraAnimation();
}

Routine GachaPreviewStage::OfferScenario() {
  using namespace SceneManagements;
  const GachaHeroListAlignData& shown = heroListAlignController->FocusElement().Data;
  // The story with the lowest phase is offered. A hero without stories gives none, and the routine
  // ends before the popup.
  const auto scenario = shown.Focused()->Hero()->HeroScenarios().OrderBy(std::mem_fn(&Models::HeroScenario::ScenarioPhase)).First();
  if (!scenario) co_return;
  // Made before the wait, so that the way back leads to the gacha and the stage that were in front
  // at the tap.
  const auto wayBack = std::make_shared<GachaSceneArgument>(GachaSceneArgument::OpenType::GachaTop, shown.Gacha(), shown.SelectedIndex());
  const auto answer = co_await Popup::CommonPopupUtility::OpenDoubleButtonPopup(
      Engine::Localize("Words/Scenario"), Engine::Localize("Messages/ScenarioTransition_GachaTop"), Engine::Localize("Words/No"),
      Engine::Localize("Words/Yes"));
  // Right is the "Yes" of the texts above; another answer leaves the player in the lobby.
  if (answer != Popup::CommonPopupButtonPosition::Right) co_return;
  // It holds wayBack by value and not this stage, as it is called from another scene.
  const auto comeBack = [wayBack] { SceneRootManager::Instance().LoadNextScene(SceneNames::Gacha, wayBack); };
  SceneRootManager::Instance().LoadNextScene(SceneNames::Talk, std::make_shared<PlayTalkArgument>(scenario->StoryCode, comeBack));
}

}  // namespace Radez::QV::UI
