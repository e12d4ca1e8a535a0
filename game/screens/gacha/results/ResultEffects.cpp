/*
 * Presents one reward on the whole screen, as a coroutine that the caller awaits. The shared base
 * switches the model on, picks the settings for its rarity and shows the view around a step that
 * heroes and equipment each fill in; model, camera and lights are reached only through scene
 * events. Equipment and plain heroes run against a timer that a skip can cut short, while a hero
 * who awakens or turns into points goes through pages or a popup. Close must come after Play,
 * since it uses the reward that Play has stored.
 */
#include "game/screens/gacha/results/ResultEffects.h"

#include "engine/core/NameId.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/foundation/events/Growup.h"
#include "game/menus/inbox/ReapingRewardsPopup.h"
#include "game/screens/gacha/GachaAnimationEvent.h"
#include "game/screens/gacha/results/ResultViews.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

REGISTER(HeroResultEffect)
REGISTER(EquipEffectResult)

namespace {

// Whether the player came before the time was over.
template <class T>
Observable<bool> CutShortBy(const Observable<T>& player, Seconds time) {
  // Whichever comes first decides, and First drops the other: with 5 seconds, a tap at 2 gives
  // true at once, and no tap gives false at 5.
  return Engine::FirstOf(player.Select([] { return true; }), Engine::Timer(time).Select([] { return false; })).First();
}

}  // namespace

void ShowOnlyRarity(const std::vector<Ref<SceneObject>>& objects, int rarity) {
  // The number is compared before it is raised, so the objects are tested as 3, 4 and 5; rarity 4
  // shows just the second.
  for (int own = 3; const Ref<SceneObject>& object : objects) object->SetActive(own++ == rarity);
}

// A rarity without an effect of its own has nothing to present.
Routine ResultEffectBase::Play(GachaRewardPtr reward) {
  model = std::move(reward);
  // Sent before the search, so the model appears even if the routine ends early, and Close takes
  // it away in either case.
  GachaAnimationEvent::OnActiveModel::Get(model, true).PublishScene();
  const auto found = std::ranges::find(rarityParameters, model->Rarity(), &RarityParameter::Rarity);
  if (found == rarityParameters.end()) co_return;
  // Points into rarityParameters, which must not change while the effect runs. SetTextEffectActive
  // reads it, so it has to be set before the calls below.
  selectedParameter = &*found;
  nextButton->Host()->SetActive(false);
  SetTextEffectActive(false);
  Host()->SetActive(true);
  specView->SetSpec(model);
  co_await Perform();
  SetTextEffectActive(false);
  Host()->SetActive(false);
}

void ResultEffectBase::Close() const {
  GachaAnimationEvent::OnNeutralCamera::Get().PublishScene();
  GachaAnimationEvent::OnActiveModel::Get(model, false).PublishScene();
}

Routine ResultEffectBase::PlayTimed() {
  Subscriptions listening;
  OnScene<GachaAnimationEvent::TextEffect>().Subscribe([this](const auto& text) { SetTextEffectActive(text.IsActive()); }).AddTo(listening);
  const auto skips = OnScene<GachaAnimationEvent::OnSkip>();
  // A forced skip counts from the start, an ordinary one only after SkipEnableDuration. If that is
  // 2 seconds, an ordinary skip at 1 is dropped, not kept for later, and one at 3 ends the wait.
  const auto accepted = Engine::Merge(skips.Where([](const auto& skip) { return skip.ForceSkip(); }).AsUnit(),
                                      skips.SkipUntil(Engine::Timer(selectedParameter->SkipEnableDuration)).AsUnit());
  if (co_await CutShortBy(accepted, selectedParameter->TotalDuration) == true) OnSkipAppeal();
  SetTextEffectActive(true);  // also when no clip has called for it
  nextButton->Host()->SetActive(true);
  co_await nextButton->OnClick().First();
}

void ResultEffectBase::OnSkipAppeal() {
  SetTextEffectActive(true);
  // Enters the state at its end, so that the text stands complete at once. Its object has been
  // made active just before.
  selectedParameter->TextEffectAnimator->Play(Engine::NameId("Start"), 0, 1);
}

void ResultEffectBase::SetTextEffectActive(bool isActive) const {
  caption->SetActive(isActive);
  selectedParameter->EffectObject->SetActive(isActive);
}

// --- Heroes ---

Routine HeroResultEffect::Perform() {
  using namespace GachaAnimationEvent;
  const auto hero = Hero();
  // Only a plain hero gets the flash and the timed presentation, and the second argument of
  // OnStartAppeal also asks for the rarity. If both kinds of data were set, awakening would win.
  const bool isPlain = !hero->AutoAwakeData && !hero->AutoSellData;
  FlashRootEnable::Get(isPlain).PublishScene();
  OnStartAppeal::Get(hero, isPlain && hero->Rarity() >= IGachaRewardModel::AppealRarity, isPlain).PublishScene();
  PlayVoice::Get().PublishScene();
  if (hero->AutoAwakeData) {
    co_await PresentAwakening();
  } else if (hero->AutoSellData) {
    co_await PresentAwakePoints();
  } else {
    AmbientFlashEffect::Get(true).PublishScene();
    co_await PlayTimed();
  }
  AmbientFlashEffect::Get(false).PublishScene();
  TextEffect::Get(false).PublishScene();
}

void HeroResultEffect::OnSkipAppeal() {
  // Tells the stage to cut its part short; the base then does the same for the text.
  GachaAnimationEvent::OnSkipAppeal::Get(Hero()).PublishScene();
  ResultEffectBase::OnSkipAppeal();
}

Routine HeroResultEffect::PresentAwakening() {
  co_await Engine::Wait{heroBadgeDelay};
  awakeRoot->SetActive(true);
  // Filled before the badge, so that the pages are ready as soon as it goes.
  SetAwakeViews();
  co_await ShowBadge();
  animationResultView->StartView();
  Events::StartGrowupAnimationView::Get().PublishScene();
  GachaAnimationEvent::AwakeEffect::Get().PublishScene();
  co_await WaitForPage(animationResultDuration);
  awakeLevelUpView->StartView();
  co_await WaitForPage(awakeLevelUpDuration);
  parameterView->StartView();
  // The last page has no timed part, so it waits for this event alone.
  co_await OnScene<Events::NextGrowupAnimationView>().AsUnit().First();
  awakeRoot->SetActive(false);
}

void HeroResultEffect::SetAwakeViews() const {
  using Parameters = GrowupAnimationParametersUpView::Parameters;
  const auto stage = Hero()->Evolution();
  const auto before = static_cast<int>(Hero()->AutoAwakeData->BeforeAwakeningLevel);
  const auto after = static_cast<int>(Hero()->AutoAwakeData->AfterAwakeningLevel);
  const auto owned = Models::UserHeroes::First<&Models::UserHero::HeroId>(stage->HeroId);
  const auto statsAt = [&](int awakening) {
    // Both sides use the hero's present level, so the difference comes from awakening alone. If
    // the user does not own him, both sides are 100 throughout and nothing seems to rise.
    return owned ? Parameters::Of(*owned, owned->Level, awakening) : Parameters{100, 100, 100, 100, 100};
  };
  animationResultView->Initialize();
  awakeLevelUpView->Initialize();
  parameterView->Initialize();
  animationResultView->Setup(GrowupAnimation::GrowupResultStateID::HeroAwake, true);
  awakeLevelUpView->Setup(before, after, stage->MaxAwakeningLevel);
  parameterView->Setup(GrowupAnimation::ParametersStateID::ParametersUp, statsAt(before), statsAt(after));
}

Routine HeroResultEffect::ShowBadge() {
  const auto show = [this](bool isShown) {
    heroBadgeAnimator->Host()->SetActive(isShown);
    badgeSkipButton->Host()->SetActive(isShown);
  };
  show(true);
  heroBadgeAnimator->SetInt(Engine::NameId("Rarity"), selectedParameter->Rarity);
  // Only the stage is told. The text effect belongs to the timed presentation, which an awakening
  // does not run, so the OnSkipAppeal method is not called.
  if (co_await CutShortBy(badgeSkipButton->OnClick(), heroBadgeDuration) == true)
    GachaAnimationEvent::OnSkipAppeal::Get(Hero()).PublishScene();
  show(false);
}

// A page that the player has left early does not finish the next one.
Routine HeroResultEffect::WaitForPage(Seconds timedPart) {
  // The timer only announces that the timed part is over; the page itself ends with
  // NextGrowupAnimationView, whether that comes before or after.
  Engine::Timer(timedPart).Subscribe([] { Events::FinishedGrowupAnimationView::Get().PublishScene(); }).AddTo(pageTimer);
  co_await OnScene<Events::NextGrowupAnimationView>().AsUnit().First();
  pageTimer.Clear();
}

Routine HeroResultEffect::PresentAwakePoints() {
  co_await Engine::Wait{reapingRewardsPopupDelay};
  Popup::ReapingRewardsPopupInitializeData points(Popup::ReapingRewardsPopup::RewardType::AwakePointGet,
                                                  Present::PresentInfoGenerator::Generate(*Hero()->AutoSellData));
  // Has to be set before the data is handed to Show.
  points.IgnoreOpenSE();
  co_await Popup::Show<Popup::ReapingRewardsPopup>(points);
}

// --- Equipment ---

Routine EquipEffectResult::Perform() {
  // The cast is not checked at run time: it relies on Get2D choosing the equipment effect only for
  // rewards that are not heroes.
  GachaAnimationEvent::OnStartSpawn::Get(std::static_pointer_cast<const EquipRewardModel>(model)).PublishScene();
  co_await PlayTimed();
}

}  // namespace Radez::QV::UI
