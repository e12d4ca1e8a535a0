#pragma once
// The result of a quest is a series of views, and each view a series of steps. A new view is a class and a template, and takes its
// place among the `views` of templates/ui/popups/Battle/QuestResult:
//
//   bool QuestResultGoldView::Setup(const ResultPopupInitializeData& data) {
//     goldGroup.Setup(data.Response.Payload.Gold);
//     AddSubView(goldGroup, Afterwards::WaitForTap);
//     return true;
//   }
#include "engine/ui/controls/Button.h"
#include "game/battle/runtime/BattlePopups.h"
#include "game/foundation/tweening/TweenGroup.h"

namespace Radez::QV::UI {

using Popup::ResultPopupInitializeData;

// One step: a card that comes in, a gauge that fills, a popup that is waited for. A plain member of its view. It is played once.
class QuestResultSubView {
  FIELDS(QuestResultSubView, (Ref<TweenGroup>, moveInTweenGroup))  // none for a step that shows nothing itself

public:
  virtual ~QuestResultSubView() = default;

  ReadOnlyProperty<bool> IsCompleted() const { return isCompleted; }
  bool IsStarted() const { return isStarted; }
  bool IsSkiped() const { return isSkiped; }

  // It completes also when it fails: a won quest never hangs on its result.
  Routine OnStart();
  virtual void OnSkip();
  Observable<Unit> PlayOutward() const;  // what has come in goes out

protected:
  virtual Routine WaitForPlaying() = 0;

  // Both end early when the step is skipped.
  Routine MoveIn();
  Engine::Until UntilOrSkipped(std::function<bool()> condition) const;

private:
  ReactiveProperty<bool> isCompleted{false};
  bool isStarted = false;
  bool isSkiped = false;
  bool hasMovedIn = false;
};

// A step that presents what was given for one reason, in the popup of rewards. It cannot be skipped.
class RewardPopupGroup : public QuestResultSubView {
  FIELDS(RewardPopupGroup)

public:
  void Setup(const ResultPopupInitializeData& data, Protocol::RewardReason reason);

protected:
  Routine WaitForPlaying() override;

private:
  std::optional<Protocol::FirstQuestRewardViewModelData> firstClearReward;
};

// Stands on an object with a canvas and a raycaster. A tap, and the back button, start the next step, or hurry the running one and those
// that follow it by themselves; behind the last one the view goes, and tells the scene with one FinishedResultViewEvent.
class QuestResultView : public Engine::Component {
  FIELDS(QuestResultView, (Ref<Engine::Button>, button),  // none: it takes no taps
         (bool, isKeepView))                              // it stays to be seen, behind the views that follow

public:
  void Initialize() const { ChangeVisibleView(false); }
  virtual bool Setup(const ResultPopupInitializeData& data) = 0;  // whether it has anything to show
  void StartView();
  void Skip() { OnNext(); }
  Subscriptions& Disposable() { return disposable; }

protected:
  enum class Afterwards : std::uint8_t { GoOn, WaitForTap };

  void AddSubView(QuestResultSubView& subView, Afterwards afterwards);
  void OnNext();
  static bool IsStory(const ResultPopupInitializeData& data);  // it was read, not fought

private:
  bool SequenceSubView();
  void FinishView();
  void ChangeVisibleView(bool isVisible) const;

  std::vector<QuestResultSubView*> subViews;
  bool isHurried = false;
  bool isFinishing = false;
  Subscriptions disposable;
};

}  // namespace Radez::QV::UI
