/*
 * Lays out the rewards of a draw as closed cards and opens them one by one in a coroutine. The
 * layout must come first: it makes the cards and gives each its skip number. The coroutine then
 * slides them in, presents the appealing ones on the shared stage and opens each in its turn. Once
 * they are in, a skip only marks cards, and the coroutine looks at the marks before each wait.
 * Cards can be tapped only after the last has opened.
 */
#include "game/screens/gacha/results/GachaResultListView.h"

#include "engine/core/NameId.h"
#include "engine/tween/TransformTweens.h"
#include "engine/ui/UiTweens.h"
#include "game/screens/gacha/results/GachaResultEffectManager.h"
#include "game/screens/gacha/results/ResultEffects.h"
#include "game/ui/BGRotater.h"
#include "game/ui/icons/SpritePackages.h"

namespace Radez::QV::UI {

REGISTER(GachaResultThumbnailButton)
REGISTER(GachaResultListView)

using Engine::Wait;

namespace {

void DarkenStage(bool isDark) { BackgroundColorChange::Get(0, isDark).PublishScene(); }

}  // namespace

void GachaResultThumbnailButton::SetData(GachaRewardPtr model) {
  reward = std::move(model);
  // Begins closed: the icon is hidden until its turn, and the button is dead until Play has opened
  // every card.
  iconRoot->SetActive(false);
  button->SetEnabled(false);
  specView->SetSpec(reward);
  const auto faces = AsHero(*reward) ? SpritePackageHash::HeroGachaDropRarityIcons : SpritePackageHash::EquipGachaDropRarityIcons;
  rarity->SetSprite(SpritePackageManager::Instance().FindSprite(faces, reward->Rarity()));
  ShowOnlyRarity(rarityEffects, reward->Rarity());
}

void GachaResultThumbnailButton::Flash() const { openAnimator->SetTrigger(Engine::NameId("Flash")); }

void GachaResultThumbnailButton::StartOpening(bool isAnimated) const {
  iconRoot->SetActive(true);
  if (isAnimated) openAnimator->SetTrigger(Engine::NameId("Open"));
}

void GachaResultThumbnailButton::EndOpening(bool isAnimated) const {
  rarityRoot->SetActive(false);
  specView->StartAwakeCountTweenIfNeeded(isAnimated);
}

void GachaResultListView::SetData(const std::vector<GachaRewardPtr>& rewards) {
  int run = 1;
  for (const GachaRewardPtr& reward : rewards) {
    // Of 11 rewards the first goes to addonRoot and the other ten to listRoot; of 10, all go to
    // listRoot.
    const bool standsAlone = thumbnails.empty() && rewards.size() % 2 == 1;
    const Thumbnail thumbnail = Engine::Instantiate(thumbnailButton, standsAlone ? addonRoot : listRoot);
    thumbnail->SetName(std::to_string(thumbnails.size()));
    thumbnail->Host()->SetActive(true);
    thumbnail->SetData(reward);
    // Each appealing reward raises the number, so ordinary ones share it only when none stands
    // between them: ordinary, ordinary, appealing, ordinary gives 1, 1, -1, 2.
    if (reward->IsAppeal()) ++run;
    thumbnail->SkipId = reward->IsAppeal() ? -1 : run;
    thumbnails.push_back(thumbnail);
  }
}

Routine GachaResultListView::Play() {
  DarkenStage(true);
  co_await SlideIn();
  Subscriptions skips;
  // Subscribed after the slide, which handles its own skip. While an effect plays, the same event
  // belongs to that effect and must not mark cards behind it.
  OnScene<GachaAnimationEvent::OnSkip>().Where([this] { return !isEffectPlaying; }).Subscribe([this] { SkipRun(); }).AddTo(skips);
  for (const Thumbnail& thumbnail : thumbnails) {
    if (thumbnail->Reward()->IsAppeal()) co_await Appeal(thumbnail);
    co_await Open(thumbnail);
  }
  for (const Thumbnail& thumbnail : thumbnails) {
    thumbnail->Button()->SetEnabled(true);
    thumbnail->Button()->OnClick().Subscribe([this, thumbnail] { onSelectThumbnail.OnNext(thumbnail->Reward()); }).AddTo(this);
  }
}

Routine GachaResultListView::SlideIn() {
  const Engine::Sequence inward = Engine::NewSequence();
  for (const Thumbnail& thumbnail : thumbnails) inward.Append(thumbnail->GetComponentInChildren<Engine::TweenAnimation>()->Tween());
  Subscriptions skips;
  OnScene<GachaAnimationEvent::OnSkip>().First().Subscribe([inward] { inward.Complete(); }).AddTo(skips);
  co_await inward.BoundTo(this);
}

// The swaps are made while something hides them: the closed face goes under the white sheet, and
// the card returns home while canvasGroup is still at 0.
Routine GachaResultListView::Appeal(Thumbnail thumbnail) {
  const Ref<Engine::Graphic> white = whiteSheet;
  const Ref<Engine::Transform> place = thumbnail->Transform(), face = thumbnail->RarityRoot()->Transform();
  const vec3 home = place->LocalPosition();
  const bool isEquip = !AsHero(*thumbnail->Reward());
  // Not awaited: it runs beside the scaling, which has the same duration and ease.
  Engine::MoveTo(place, focusTransform->Position(), moveDuration).Ease(moveEase);
  co_await Engine::ScaleTo(face, expandScale, moveDuration).Ease(moveEase);
  thumbnail->Flash();
  co_await Wait{flashDuration};
  Engine::FadeTo(canvasGroup, 0, whiteOutDuration).Ease(whiteOutEase);
  co_await Engine::FadeTo(white, 1, whiteOutDuration).Ease(whiteOutEase);
  SetActiveParticles(false);
  thumbnail->RarityRoot()->SetActive(false);
  face->SetLocalScale(vec3(1));
  co_await Wait{whiteInDelay};
  Engine::FadeTo(white, 0, whiteInDuraiton).Ease(whiteInEase);

  if (isEquip) DarkenStage(false);
  // Without an effect for this kind, the card simply returns. Close has to follow Play, which
  // leaves the model standing.
  if (const auto effect = GachaResultEffectManager::Instance()->Get2D(*thumbnail->Reward())) {
    isEffectPlaying = true;
    co_await effect->Play(thumbnail->Reward());
    isEffectPlaying = false;
    effect->Close();
  }
  if (isEquip) DarkenStage(true);

  place->SetLocalPosition(home);
  SetActiveParticles(true);
  co_await Engine::FadeTo(canvasGroup, 1, fadeInDuration);
}

Routine GachaResultListView::Open(Thumbnail thumbnail) {
  // Set as the turn begins, so that SkipRun looks for a card still waiting and not for this one.
  thumbnail->IsCompleted = true;
  thumbnail->StartOpening(!thumbnail->IsSkipped);
  if (!thumbnail->IsSkipped) co_await Wait{openToAwakeNumberStartDuration};
  thumbnail->EndOpening(!thumbnail->IsSkipped);
  if (!thumbnail->IsSkipped) co_await Wait{awakeNumberStartToOpenEndDuration};
}

void GachaResultListView::SkipRun() {
  // With the ids 1, 1, -1, 2, a skip at the first card marks both of run 1, and the last card
  // still opens with its animation.
  const auto next = std::ranges::find_if(thumbnails, [](const Thumbnail& each) { return each->SkipId >= 0 && !each->IsCompleted; });
  if (next == thumbnails.end()) return;
  for (const Thumbnail& thumbnail : thumbnails)
    if (thumbnail->SkipId == (*next)->SkipId) thumbnail->IsSkipped = true;
}

void GachaResultListView::SetActiveParticles(bool isActive) const {
  for (const Thumbnail& thumbnail : thumbnails) thumbnail->SetRarityEffectEnabled(isActive);
}

}  // namespace Radez::QV::UI
