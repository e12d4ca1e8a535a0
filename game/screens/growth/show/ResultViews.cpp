/*
 * Plays the opening pages for enhancement, awakening and evolution. Setup stores what to show,
 * StartView subscribes to the scene's messages and then sets the materials going, and those
 * messages bring the world effect, the title with its delayed canvas effect, and the end. A tap
 * before the end takes the other way, through Complete, which brings the page straight to its
 * final state. Both ways lead to Finish, after which a tap cleans up.
 */
#include "game/screens/growth/show/ResultViews.h"

#include "engine/tween/Sequence.h"
#include "engine/tween/TransformTweens.h"
#include "game/battle/display/NpcControllers.h"
#include "game/foundation/events/Growup.h"
#include "game/screens/growth/show/FlyingMaterials.h"
#include "game/screens/growth/show/GrowupEffects.h"
#include "game/ui/icons/SpritePackages.h"

namespace Radez::QV::UI {

REGISTER(GrowupAnimationResultView)
REGISTER(GrowupRarity)
REGISTER(GrowupAnimationRarityUpView)

namespace {

Ref<Engine::Sprite> StarOf(std::int32_t rarity) {
  return SpritePackageManager::Instance().FindSprite(SpritePackageHash::GrowupAnimationRarities, rarity);
}

}  // namespace

// --- What both pages do ---

void GrowupAnimationOpeningView::Setup(std::int32_t id, ResultEffectID effect, bool isHero, GrowupAnimationItemManager* items,
                                       GrowupAnimationEffectController* effects) {
  GrowupAnimationView::Setup(id);
  effectId = effect;
  isHeroGrown = isHero;
  itemManager = items;
  effectController = effects;
}

void GrowupAnimationOpeningView::StartView() {
  ChangeVisibleView(true);
  isSEPlay = true;
  Broker& scene = Postman::SceneBroker();
  scene.Receive<Events::StartEffect>().Subscribe([this] { SetEffectActive(true, false); }).AddTo(disposable);
  scene.Receive<Events::FinishedGrowupAnimationView>().Subscribe([this] { OnAnimatorFinished(); }).AddTo(disposable);
  scene.Receive<Events::StartGrowupAnimationView>()
      .Subscribe([this] {
        OnTitle();
        // Kept in disposable, so a page that is finished within the delay does not light its
        // canvas effect after CleanUp has switched it off.
        Engine::Timer(effectDelayTime).Subscribe([this] { SetEffectActive(true, true); }).AddTo(disposable);
      })
      .AddTo(disposable);
  // Comes last, so that a message published while the materials start already finds its
  // subscribers.
  if (itemManager) itemManager->StartView(animationId);
}

void GrowupAnimationOpeningView::SetEffectActive(bool isActive, bool is2D) const {
  if (effectController) effectController->SetResultEffectActive(effectId, isActive, is2D);
}

void GrowupAnimationOpeningView::SkipTo(std::int32_t loopState) {
  if (itemManager) {
    itemManager->StopItemAnimation();
    // The sound is cut only while nothing has followed it. A result page clears isSEPlay at its
    // title, an evolution page when the animator has finished.
    if (isSEPlay) itemManager->StopSE();
  }
  Events::SkipGrowupAnimation::Get(loopState).PublishScene();
  SetEffectActive(true, true);
  SetEffectActive(true, false);
}

void GrowupAnimationOpeningView::Finish() {
  OnFinishAnimation();
  using enum Mannequin::SmithEmotion;
  // In the order of ResultEffectID, which is the index: Awake is 2 and gives AwakeResult. The
  // smith speaks for equipment only.
  constexpr Mannequin::SmithEmotion comments[] = {EnhanceResult, EnhanceLuckyResult, AwakeResult, EvolveResult};
  if (!isHeroGrown) Mannequin::ReserveSmithEmotion::Get(comments[static_cast<std::size_t>(effectId)]).PublishScene();
}

// The effects belong to the screen's controller and not to the page, so they would stay lit after
// it hides if they were not switched off here.
void GrowupAnimationOpeningView::CleanUp() {
  if (itemManager) itemManager->DestroyItems();
  if (!effectController) return;
  SetEffectActive(false, true);
  SetEffectActive(false, false);
  effectController->SetItemStartEffectActive(false);
  effectController->SetItemEndEffectActive(false);
}

// --- Enhanced, awakened ---

void GrowupAnimationResultView::Setup(GrowupAnimation::GrowupResultStateID id, bool isHero, GrowupAnimationItemManager* items,
                                      GrowupAnimationEffectController* effects) {
  // Normal, lucky, awake: first of heroes, then of equipment.
  const std::array titles{growupResultNormal, growupResultLucky, growupResultAwake};
  // Three outcomes for heroes are followed by the same three for equipment, so the remainder drops
  // the kind: id 4 gives 4 % 3 = 1, the lucky title. The same number serves as ResultEffectID,
  // whose first three values must keep this order.
  const std::size_t outcome = static_cast<std::size_t>(id) % titles.size();
  GrowupAnimationOpeningView::Setup(static_cast<std::int32_t>(id), static_cast<ResultEffectID>(outcome), isHero, items, effects);
  for (const Ref<SceneObject>& each : titles) each->SetActive(false);
  resultTitle = titles[outcome];
}

void GrowupAnimationResultView::OnTitle() {
  resultTitle->SetActive(true);
  // The exchange lets the appeal out once, even if a skip calls OnTitle again after the animator
  // has already brought the title.
  if (std::exchange(isSEPlay, false)) Events::CommonAppealWithCV::Get().PublishScene();
}

void GrowupAnimationResultView::Complete() {
  // Must precede OnTitle, which clears isSEPlay; the other way round, the sound of the materials
  // would not be stopped.
  SkipTo(GrowupAnimation::StateNameHashes::GrowupResultLoop);
  OnTitle();
  Finish();
}

// --- Evolved ---

void GrowupRarity::SetRarity(std::int32_t before) {
  beforeRarity = before;
  image->SetSprite(StarOf(before));
}

// Counts from the stored rarity and not from the sprite shown, so a repeated call changes nothing:
// before 3, it is a star of 4 each time.
void GrowupRarity::RarityUp() { image->SetSprite(StarOf(beforeRarity + 1)); }

void GrowupRarity::StartAnimation() {
  const Ref<Engine::Transform> star = image->Transform();
  Engine::NewSequence()
      .Append(ScaleTo(star, vec3(0, 1.5f, 1), 0.1s))
      .AppendCallback([this] { RarityUp(); })
      .Append(ScaleTo(star, vec3(1), 0.25s).Ease(Engine::Ease::OutBack))
      .BoundTo(this)
      .BoundTo(turning);
}

void GrowupRarity::EndAnimation() {
  // The sequence is dropped first, or it would go on scaling the star after the reset. A star that
  // has not yet begun to turn ends up the same.
  turning.Clear();
  image->Transform()->SetLocalScale(vec3(1));
  RarityUp();
}

void GrowupAnimationRarityUpView::Setup(std::string newName, std::int32_t beforeRarity, GrowupAnimation::RarityUpStateID id,
                                        GrowupAnimationItemManager* items, GrowupAnimationEffectController* effects) {
  // Relies on the order of the enum: each state before EquipEvolve1 counts as a hero's.
  const bool isHero = id < GrowupAnimation::RarityUpStateID::EquipEvolve1;
  GrowupAnimationOpeningView::Setup(static_cast<std::int32_t>(id), ResultEffectID::Evolve, isHero, items, effects);
  evolvedName->SetText(std::move(newName));
  content->SetActive(false);
  isSkinChanged = false;
  // Judges the rarity reached: from 3 it is 4 and false, from 4 it is 5 and true.
  isOber5 = beforeRarity + 1 > 4;

  // The row is added to, not replaced, so CleanUp must have emptied it since the last Setup. With
  // a rarity of 3 it gets three stars of 3, and addRarity becomes the fourth.
  for (std::int32_t star = 0; star < beforeRarity; ++star) {
    rarity.push_back(Engine::Instantiate(rarityPrefab, rarityRoot));
    rarity.back()->Host()->SetActive(true);
    rarity.back()->SetRarity(beforeRarity);
  }
  addRarity->SetSprite(StarOf(beforeRarity + 1));
  addRarity->Host()->SetActive(false);
  addRarity->Transform()->Parent()->SetSiblingIndex(rarityRoot->ChildCount());
}

void GrowupAnimationRarityUpView::StartView() {
  Postman::SceneBroker().Receive<Events::ChangeEvolution>().Subscribe([this] { isSkinChanged = true; }).AddTo(disposable);
  GrowupAnimationOpeningView::StartView();
}

void GrowupAnimationRarityUpView::OnTitle() {
  content->SetActive(true);
  PlayInwardTweens(tweenGroup);
}

void GrowupAnimationRarityUpView::OnAnimatorFinished() {
  isSEPlay = false;
  // Also keeps RaiseStars from dividing by a row of zero stars.
  if (rarity.empty()) return Finish();
  RaiseStars().AddTo(disposable);
}

Routine GrowupAnimationRarityUpView::RaiseStars() {
  // With four stars and the default 0.5 seconds the interval is 0.125: the stars start at 0,
  // 0.125, 0.25 and 0.375, the added one appears at 0.625, and the page finishes at 1.625.
  const Seconds interval = beforeRarityAnimationTotalTime / rarity.size();
  for (const Ref<GrowupRarity>& star : rarity) {
    star->StartAnimation();
    co_await Engine::Wait{interval};
  }
  co_await Engine::Wait{interval};
  (isOber5 ? addRarityEffectOver5 : addRarityEffectUnder4)->SetActive(true);
  addRarity->Host()->SetActive(true);
  co_await Engine::Wait{1s};
  Finish();
}

void GrowupAnimationRarityUpView::Complete() {
  SkipTo(GrowupAnimation::StateNameHashes::RarityUpLoop);
  OnTitle();
  // OnTitle has just started these tweens, so forcing them to their end has to come after it.
  ForceCompleteInwardTweens(tweenGroup);
  for (const Ref<GrowupRarity>& star : rarity) star->EndAnimation();
  addRarity->Host()->SetActive(true);
  // A tap may come before the change of form has been announced. It is then announced here, but
  // not a second time if the subscription in StartView has already seen it.
  if (!isSkinChanged) Events::ChangeEvolution::Get().PublishScene();
  Finish();
}

void GrowupAnimationRarityUpView::CleanUp() {
  GrowupAnimationOpeningView::CleanUp();
  addRarityEffectUnder4->SetActive(false);
  addRarityEffectOver5->SetActive(false);
  for (const Ref<GrowupRarity>& star : std::exchange(rarity, {})) Engine::Destroy(Ref<SceneObject>(star->Host()));
}

}  // namespace Radez::QV::UI
