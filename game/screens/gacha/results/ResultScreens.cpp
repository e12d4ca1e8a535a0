/*
 * Runs the screen that follows a draw, and the one that shows a single reward from it. Setup takes
 * the draw, fills either the list or the single view and lifts a white sheet; the first start then
 * plays the presentation, and only its end brings the buttons and frees the way back. A return
 * from the details leaves all this as it was. Where the back button leads depends on whether the
 * tutorial is completed and, if not, on whether the user is logged in.
 */
#include "game/screens/gacha/results/ResultScreens.h"

#include "engine/data/Localization.h"
#include "engine/ui/UiTweens.h"
#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/account/Users.h"
#include "game/foundation/events/App.h"
#include "game/foundation/time/NewDay.h"
#include "game/menus/TutorialManager.h"
#include "game/screens/gacha/GachaAnimationEvent.h"
#include "game/screens/heroes/HeroScreens.h"
#include "game/screens/worldmap/QuestSceneArguments.h"
#include "game/ui/ButtonFace.h"
#include "game/ui/toast/Toaster.h"

namespace Radez::QV::UI {

REGISTER(GachaResultScreenPresenter)
REGISTER(GachaResultDetailScreenPresenter)

using Engine::Localize;
using SceneManagements::SceneRootManager;

namespace {

void LetMiliaSay(std::string line) {
  Toast::Toaster::RegisterInstantTalk(Toast::TalkerType::Heroine01, Toast::IconType::Default, Localize("BuiltinInstantTalk/Name_Heroine1"),
                                      std::move(line));
}

// A new player first sees the islands from afar.
void EnterWorldAsNewcomer() {
  using SceneManagements::QuestSceneArgument;
  SceneRootManager::Instance().LoadNextScene(SceneManagements::SceneNames::Quest,
                                             std::make_shared<QuestSceneArgument>(nullptr, QuestSceneArgument::OpenType::Region));
}

}  // namespace

void GachaResultScreenPresenter::SetupScreen(bool isBack, const ScreenArgument&) {
  // On a return the views still hold their rewards, and another SetData would add a second set of
  // cards to the list.
  if (isBack) return;
  GachaAnimationEvent::OnNeutralCamera::Get().PublishScene();
  draw = SceneManagements::GachaAnimationSceneArgument::Current();
  costArea->Host()->SetActive(false);
  buttonsRoot->SetActive(false);
  if (!Models::Users::IsTutorialCompleted()) {
    GoldButton::Set(backButton, true);
    backButtonText->SetText(Localize("Words/ToTheIslands"));
  }
  growupButtonText->SetText(IsHeroGacha() ? Localize("Words/CharacterEdit") : Localize("Words/WeaponGrowup"));
  // Just one of the two views is active. The list's branch below reads the draw without a check,
  // so IsMultiGacha may be true only when there is one; the single view gets a null reward if the
  // draw is absent or empty.
  listView->Host()->SetActive(IsMultiGacha());
  singleView->Host()->SetActive(!IsMultiGacha());
  if (IsMultiGacha())
    listView->SetData(draw->Results);
  else
    singleView->SetData(draw && !draw->Results.empty() ? draw->Results.front() : nullptr);
  // Not awaited: setup goes on while the white waits and fades.
  WhiteIn();
  // Sent as an ordinary skip, not a forced one, so a timed effect ignores it until its
  // SkipEnableDuration has passed.
  WhenClicked(skip, [] { GachaAnimationEvent::OnSkip::Get(false).PublishScene(); });
}

bool GachaResultScreenPresenter::IsHeroGacha() const {
  // No draw, or a plan without a gacha, counts as not being for heroes, so the growth button is
  // then labelled for weapons and leads to equipment.
  const GachaPtr gacha = draw ? draw->GachaPlan->Gacha() : nullptr;
  return gacha && gacha->IsHeroGacha();
}

Routine GachaResultScreenPresenter::WhiteIn() {
  co_await Engine::Wait{whiteInDelay};
  GachaAnimationEvent::OnStartWhiteIn::Get().PublishScene();
  Engine::FadeTo(Ref<Engine::Graphic>(whiteSheet), 0, whiteInDuration).Ease(whiteInEase);
}

Routine GachaResultScreenPresenter::OnStartMoveIn(bool) {
  listView->OnSelectThumbnail()
      .Subscribe([this](const GachaRewardPtr& reward) {
        ChangeScreen(GachaScreens::ResultDetail, true, std::make_shared<Screens::GachaResultDetailArgument>(reward));
      })
      .AddTo(Disposable());
  WhenClicked(backButton, [this] { OnClickedBackButton(); });
  WhenClicked(growupButton, [this] { GoToGrowth(); });
  return {};
}

void GachaResultScreenPresenter::OnStartScreen() {
  // The exchange returns the old value: false the first time, which starts the presentation, and
  // true later, so a return from the details does not replay it.
  if (!std::exchange(isTweenPlayed, true)) PresentRewards();
}

Routine GachaResultScreenPresenter::PresentRewards() {
  if (IsMultiGacha()) {
    co_await listView->Play();
    GachaAnimationEvent::OnNeutralCamera::Get().PublishScene();
  } else {
    co_await singleView->Play();
  }
  OnEnableTransition();
}

void GachaResultScreenPresenter::OnEnableTransition() {
  GachaAnimationEvent::OnEndGachaAnimation::Get().PublishScene();
  // Until this is set, OnClickedBackButton ignores every press.
  isEnableTransition = true;
  buttonsRoot->SetActive(true);
  skip->Host()->SetActive(false);
  Events::EnableGuideSymbolEvent::Get(this, backButton->Transform()).PublishGlobal();
  // All that follows reads the draw. The buttons are already out by now, so the player can leave
  // even without one.
  if (!draw) return;
  if (draw->IsSentPresentBox) Toast::Toaster::RegisterForceToastMessage(Localize("Messages/SentToPresentBox"));
  if (draw->IsFirstHeroGacha) LetMiliaSay(Localize("BuiltinInstantTalk/Message_FirstHeroGacha"));
  // The first draw of all is not repeated.
  if (Models::Users::IsTutorialCompleted()) return OfferAnotherDraw();
  LetMiliaSay(Localize("BuiltinInstantTalk/Message_TutorialGacha"));
}

// Shows the costs as they stood at the draw, then works them out afresh when a new day comes, but
// only after the init request has answered. Reloaded jewels refresh just the possessions, not the
// costs. The caller has already made sure that there is a draw.
void GachaResultScreenPresenter::OfferAnotherDraw() {
  ShowCosts(draw->CostBundles);
  TimeManagements::NewDay()
      .SelectMany([](Unit) { return GachaRequest::ExecuteInitRequest(); })
      .Subscribe([this](const auto&) { ShowCosts(GachaSceneModel::GetCostBundle(*draw->GachaPlan->Gacha())); })
      .AddTo(this);
  Postman::GlobalBroker().Receive<Events::UserJewelsReloaded>().Subscribe([this] { costArea->RefreshPossessions(); }).AddTo(this);
}

void GachaResultScreenPresenter::ShowCosts(const GachaCostBundles& costs) const {
  // Looks for the position of the cost that was paid, so that it is chosen again: among the ids 7,
  // 9 and 12, a draw paid with 9 gives 1. Without a focused cost it is the first, 0.
  const auto paidWith =
      draw->FocusCostBundle ? std::ranges::find(costs, draw->FocusCostBundle->CostId, &GachaCostBundle::CostId) : costs.begin();
  costArea->Show(costs, static_cast<int>(paidWith - costs.begin()));
}

void GachaResultScreenPresenter::GoToGrowth() const {
  using SceneManagements::HeroSceneArgument;
  // The same test chose the button's label in SetupScreen, so the text and the destination agree.
  SceneRootManager::Instance().LoadNextScene(
      SceneManagements::SceneNames::Hero,
      IsHeroGacha() ? std::make_shared<HeroSceneArgument>(HeroSceneArgument::OpenType::HeroTop, std::string(HeroScreens::HeroTop))
                    : std::make_shared<HeroSceneArgument>(HeroSceneArgument::OpenType::EquipTop, std::string(HeroScreens::EquipTop)));
}

void GachaResultScreenPresenter::OnClickedBackButton() {
  using SceneManagements::GachaSceneArgument;
  if (!isEnableTransition) return;
  if (Models::Users::IsTutorialCompleted()) {
    GachaAnimationEvent::OnDeleteAllModel::Get().PublishScene();
    // Handed on so that the gacha scene can be opened with the one just drawn from; it may be
    // null.
    const GachaPtr drawn = draw ? draw->GachaPlan->Gacha() : nullptr;
    SceneRootManager::Instance().LoadNextScene(SceneManagements::SceneNames::Gacha,
                                               std::make_shared<GachaSceneArgument>(GachaSceneArgument::OpenType::GachaTop, drawn));
  } else if (Models::Users::IsLogin()) {
    EnterWorldAsNewcomer();
  } else {
    // The user has to be created first, and the world is entered only if that succeeds. On an
    // error nothing more happens: the player stays here and can press again.
    Tutorial::TutorialManager::Instance().CreateUser().Subscribe(EnterWorldAsNewcomer, Engine::IgnoreErrors);
  }
}

// --- The details ---

void GachaResultDetailScreenPresenter::SetupScreen(bool, const ScreenArgument& argument) {
  // The cast is to a reference, so an argument of another type throws std::bad_cast instead of
  // giving null.
  reward = dynamic_cast<const Screens::GachaResultDetailArgument&>(*argument).RewardModel;
  specView->SetSpec(reward);
  specView->StartAwakeCountTweenIfNeeded(false);
}

Routine GachaResultDetailScreenPresenter::OnEndMoveIn(bool) {
  WhenClicked(backButton, [this] { ScreenPresenterBase::OnClickedBackButton(); });
  // Waits until the screen has come in, and is undone as soon as it starts to leave.
  GachaAnimationEvent::OnActiveModel::Get(reward, true).PublishScene();
  return {};
}

Routine GachaResultDetailScreenPresenter::OnStartMoveOut(bool) {
  // Must name the same reward as OnEndMoveIn did, or its model would stay on the stage behind the
  // results.
  GachaAnimationEvent::OnActiveModel::Get(reward, false).PublishScene();
  return {};
}

}  // namespace Radez::QV::UI
