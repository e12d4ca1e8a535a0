/*
 * Runs a result view as a row of steps. StartView, taps, the back button and the completion of a
 * GoOn step enter through OnNext, which lets SequenceSubView start or hurry the first step that is
 * not completed, and calls FinishView when there is none. A step runs WaitForPlaying and then sets
 * isCompleted, which lets the row move on. Setup must have added the steps before StartView, or
 * the view finishes at once.
 */
#include "game/screens/results/QuestResultView.h"

#include "engine/data/Log.h"
#include "engine/ui/Canvas.h"
#include "game/data/account/Items.h"
#include "game/data/account/UserParams.h"
#include "game/data/equipment/UserEquips.h"
#include "game/foundation/events/App.h"
#include "game/menus/inbox/ReapingRewardsPopup.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

// --- Steps ---

Routine QuestResultSubView::OnStart() {
  if (std::exchange(isStarted, true)) co_return;
  try {
    co_await WaitForPlaying();
  } catch (...) { Engine::Log::Exception(std::current_exception(), "a step of the quest's result"); }
  isCompleted.Set(true);
}

void QuestResultSubView::OnSkip() {
  isSkiped = true;
  if (hasMovedIn) moveInTweenGroup->ForceCompleteInwardTweens();
}

Routine QuestResultSubView::MoveIn() {
  const Observable<Unit> movingIn = moveInTweenGroup->PlayInwardTweens();
  // Set before the wait, so that a skip during the movement can complete it; PlayOutward reads it
  // too, and leaves the tween group alone for a step that never moved in.
  hasMovedIn = true;
  co_await movingIn;
}

Engine::Until QuestResultSubView::UntilOrSkipped(std::function<bool()> condition) const {
  // isSkiped is never set back, so after a skip each later wait of the step passes at once too.
  return {[this, condition = std::move(condition)] { return isSkiped || condition(); }};
}

Observable<Unit> QuestResultSubView::PlayOutward() const { return hasMovedIn ? moveInTweenGroup->PlayWayOut() : Engine::ReturnUnit(); }

void RewardPopupGroup::Setup(const ResultPopupInitializeData& data, Protocol::RewardReason reason) {
  const auto& given = data.Response.Payload.FirstQuestRewards;
  const auto found = std::ranges::find_if(given, [reason](const auto& each) { return Models::IsMember(each.RewardReason, reason); });
  // Only the first reward with this reason is kept; without one WaitForPlaying ends at once.
  if (found != given.end()) firstClearReward = *found;
}

Routine RewardPopupGroup::WaitForPlaying() {
  if (!firstClearReward) co_return;
  Popup::ReapingRewardsPopupInitializeData data(static_cast<Protocol::RewardReason>(firstClearReward->RewardReason),
                                                Present::PresentInfoGenerator::Generate(*firstClearReward));
  const bool hasEquips = std::ranges::any_of(
      firstClearReward->Rewards, [](const auto& each) { return Models::IsMember(each.PresentType, Protocol::PresentType::Equip); });
  // With an inventory amount of 100, owning 100 equips sets the flag and owning 99 does not; the
  // inventory is not asked unless an equip is among the rewards.
  data.HasOverflow = hasEquips && Models::UserEquips::All().size() >= Models::UserParams::My()->Inventory()->Amount;
  data.IgnoreOpenSE();
  if (!data.PresentInfos.empty()) co_await Popup::Show<Popup::ReapingRewardsPopup>(data);
}

// --- Views ---

bool QuestResultView::IsStory(const ResultPopupInitializeData& data) {
  return data.ClearQuest && data.ClearQuest->IsMatchQuestType(Protocol::QuestType::Story);
}

void QuestResultView::AddSubView(QuestResultSubView& subView, Afterwards afterwards) {
  // The step is kept by address, so it has to live as long as the view; the order of these calls
  // is the order of play.
  subViews.push_back(&subView);
  if (afterwards == Afterwards::GoOn) subView.IsCompleted().First(std::identity()).Subscribe([this] { OnNext(); }).AddTo(disposable);
}

void QuestResultView::StartView() {
  ChangeVisibleView(true);
  if (button) button->OnClick().Subscribe([this] { OnNext(); }).AddTo(disposable);
  OnNext();
}

void QuestResultView::OnNext() {
  if (!isFinishing && !SequenceSubView()) FinishView();
}

bool QuestResultView::SequenceSubView() {
  const auto current = std::ranges::find_if(subViews, [](const QuestResultSubView* each) { return !each->IsCompleted().Value(); });
  if (current == subViews.end()) return false;
  // A current step that has already started means that the call came from a tap or the back
  // button, since a finished step leads to one not yet started.
  if ((*current)->IsStarted())
    isHurried = true;
  else
    (*current)->OnStart().AddTo(disposable);
  // isHurried stays set: a tap while the gold is counted also opens the drops as soon as their
  // step starts. A step that has completed within OnStart is left alone.
  if (isHurried && !(*current)->IsCompleted().Value()) (*current)->OnSkip();
  return true;
}

void QuestResultView::FinishView() {
  isFinishing = true;
  GetComponent<Engine::Raycaster>()->SetEnabled(false);
  // A kept view plays no way out and leaves its canvas on; only its raycaster is off.
  if (isKeepView) return Events::FinishedResultViewEvent::Get().PublishScene();

  std::vector<Observable<Unit>> outward{Engine::ReturnUnit()};
  for (const QuestResultSubView* subView : subViews) outward.push_back(subView->PlayOutward());
  const auto finish = [this] {
    ChangeVisibleView(false);
    Events::FinishedResultViewEvent::Get().PublishScene();
  };
  Engine::WhenAll(outward).Subscribe(finish, finish).AddTo(disposable);
}

void QuestResultView::ChangeVisibleView(bool isVisible) const {
  GetComponent<Engine::Canvas>()->SetEnabled(isVisible);
  GetComponent<Engine::Raycaster>()->SetEnabled(isVisible);
}

}  // namespace Radez::QV::UI
