#include "game/screens/gacha/draw/AnimationScreens.h"

#include "engine/ui/UiTweens.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/account/Currencies.h"
#include "game/screens/gacha/GachaAnimationEvent.h"
#include "game/screens/gacha/GachaSceneArguments.h"
#include "game/screens/gacha/results/GachaResultEffectManager.h"
#include "game/ui/WaitingUI.h"
#include "game/ui/menu/FooterUI.h"
#include "game/ui/menu/GlobalMenuUI.h"

namespace Radez::QV::UI {

REGISTER(GachaEffectPrepareScreenPresenter)
REGISTER(GachaAnimationScreenPresenter)
REGISTER(EquipGachaAnimationScreenPresenter)

using SceneManagements::GachaAnimationSceneArgument;

// --- Loading ---

void GachaEffectPrepareScreenPresenter::SetupScreen(bool, const ScreenArgument&) {
  const auto draw = GachaAnimationSceneArgument::Current();
  if (!draw) return;
  effectManager->SpawnModels(draw->Results);
  if (const GachaPtr gacha = draw->GachaPlan->Gacha(); gacha && gacha->IsEffectAddonGacha()) effectManager->CreateAddonEffect(*gacha);
}

Routine GachaEffectPrepareScreenPresenter::OnStartMoveIn(bool) {
  WaitingUI::Enable(WaitingUI::Category::Gacha, true);
  SceneManagements::SceneRootManager::Instance().TransitionAllow();
  GlobalMenuUI::Instance()->Footer()->Close(GlobalMenuUIFadeType::None).Subscribe();
  return {};
}

Routine GachaEffectPrepareScreenPresenter::OnEndMoveIn(bool) {
  const auto draw = GachaAnimationSceneArgument::Current();
  if (!draw) co_return;
  auto& manager = AssetManagements::AssetBundleManager::Instance();
  std::vector<std::string> bundles = effectManager->GetDescriptors();
  for (const GachaCostBundle& cost : draw->CostBundles) bundles.push_back(cost.CostIconAssetBundleName);
  if (const GachaPtr gacha = draw->GachaPlan->Gacha()) {
    constexpr auto points = static_cast<std::uint32_t>(Models::UserWallets::WalletType::AwakeSellPoint);
    if (gacha->IsHeroGacha()) bundles.push_back(Models::UserWallets::WalletIconAssetBundleName(points));
    const std::string show = gacha->AnimationPackageAssetPath();
    if (manager.ManifestCache().IsExist(show)) bundles.push_back(show);  // some draws have none
  }
  std::erase(bundles, "");
  co_await manager.LoadAll(bundles);
}

void GachaEffectPrepareScreenPresenter::OnStartScreen() { ChangeScreen(GachaScreens::Animation, false); }

Routine GachaEffectPrepareScreenPresenter::OnEndMoveOut(bool) {
  WaitingUI::Disable();
  return {};
}

// --- What both animations do ---

void GachaAnimationScreenBase::SetupScreen(bool, const ScreenArgument&) {
  const auto draw = GachaAnimationSceneArgument::Current();
  const GachaPtr gacha = draw ? draw->GachaPlan->Gacha() : nullptr;
  hasAnimation = gacha && Controller().Initialize(draw->BestRarity(), gacha->AnimationPackageAssetPath());
  skip->Host()->SetActive(false);
}

Routine GachaAnimationScreenBase::OnStartMoveIn(bool) { co_await GlobalMenuUI::Instance()->CloseAll(GlobalMenuUIFadeType::None); }

void GachaAnimationScreenBase::OnStartScreen() {
  OnScene<GachaAnimationEvent::ToResult>().First().Subscribe([this] { ToResult().AddTo(Disposable()); }).AddTo(Disposable());
  if (hasAnimation)
    StartAnimation();
  else
    GachaAnimationEvent::ToResult::Get().PublishScene();
}

void GachaAnimationScreenBase::SkipEnabled() {
  skip->Host()->SetActive(true);
  skip->OnClick().First().Subscribe([] { GachaAnimationEvent::ToResult::Get().PublishScene(); }).AddTo(skipClick);
}

Routine GachaAnimationScreenBase::ToResult() {
  skip->Host()->SetActive(false);
  Engine::FadeTo(Ref<Engine::Graphic>(whiteSheet), 1, whiteOutTransitionDuration);
  GachaAnimationEvent::OnStartWhiteOut::Get().PublishScene();
  co_await Engine::Wait{whiteOutDuration};
  ClearStage();
  ChangeScreen(GachaScreens::Result, false);
}

// --- The smash ---

void GachaAnimationScreenPresenter::StartAnimation() {
  using namespace GachaAnimationEvent;
  OnScene<TapEnable>().Subscribe([this] { TapReceiveStart().AddTo(tapWait); }).AddTo(Disposable());
  OnScene<SmashStart>().Subscribe([this](const auto& smash) { controller->StartSmash(smash.SmashCount()); }).AddTo(Disposable());
  OnScene<HeroStart>().Subscribe([this] { controller->StartHero(); }).AddTo(Disposable());
  OnScene<OnStartWhiteOut>().Subscribe([this] { uiEffectRoot->SetActive(false); }).AddTo(Disposable());
  controller->StartGacha();
}

Routine GachaAnimationScreenPresenter::TapReceiveStart() {
  controller->SetActiveCutin(true);
  controller->SetTimeScale(false);
  tap->Host()->SetActive(true);
  co_await tap->OnClick().First();
  GachaAnimationEvent::OnTap::Get().PublishScene();
  tap->Host()->SetActive(false);
  controller->StartSmash();
  controller->SetTimeScale(true);
  SkipEnabled();
}

void GachaAnimationScreenPresenter::ClearStage() {
  tapWait.Clear();
  controller->SetTimeScale(true);
  animationRoot->SetActive(false);
  animationCameraRoot->SetActive(false);
  appealCameraRoot->SetActive(true);
}

// --- The forging ---

void EquipGachaAnimationScreenPresenter::StartAnimation() {
  OnScene<GachaAnimationEvent::TapEnable>().First().Subscribe([this] { SkipEnabled(); }).AddTo(Disposable());
  equipGachaAnimationController->StartCutAnimation();
}

void EquipGachaAnimationScreenPresenter::ClearStage() { GachaAnimationEvent::OnNeutralCamera::Get().PublishScene(); }

}  // namespace Radez::QV::UI
