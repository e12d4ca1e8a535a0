/*
 * Carries a popup through one opening at a time. Prepare fills it while it cannot be touched;
 * orders that bear its registerID then start motions through Play, and OnComplete turns the end of
 * each motion into a resting status. The manager's routines wait on that status. Subscriptions of
 * one opening lie in disposables, which Leave clears before TellGone wakes those who wait for the
 * end.
 */
#include "game/ui/popup/PopupBase.h"

#include "engine/ui/controls/TextField.h"
#include "game/foundation/objects/ObjectExtensions.h"
#include "game/foundation/rendering/SortingLayers.h"
#include "game/ui/lists/ScrollerCellViewBase.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI::Popup {

// --- From one state to the next ---

Observable<Unit> PopupBase::Close() { return PopupManager::Instance().ClosePopup(registerID); }

void PopupBase::OnClickedBackButton() {
  // While any popup is still closing, presses are ignored, so a quick second one does not close
  // the next popup too.
  if (NowStatus() != StatusType::Opened || PopupManager::Instance().IsExistClosingPopup() || isLockedBackButton) return;
  Close().Subscribe().AddTo(disposables);
}

Routine PopupBase::CloseWhenOpened() {
  // If this opening ends before the popup stands open, the wait gives nothing and Close is not
  // called.
  if (co_await WhenReached(StatusType::Opened)) co_await Close();
}

Observable<Unit> PopupBase::WhenGone() { return isGone ? Engine::ReturnUnit() : gone.First().TakeUntilDestroyed(Ref<PopupBase>(this)); }

Observable<Unit> PopupBase::WhenReached(StatusType status) {
  return nowStatus.First([status](StatusType now) { return now == status; }).AsUnit().TakeUntil(WhenGone());
}

void PopupBase::Play(MotionType type) {
  struct Step {
    StatusType From, To;
    bool IsAppearing;
  };
  // Indexed by MotionType, so the rows must keep that enum's order: Hidden is 3 and leads from
  // Opened to Hiding.
  static constexpr Step steps[] = {
      {StatusType::Closed, StatusType::Opening, true},
      {StatusType::Opened, StatusType::Closing, false},
      {StatusType::Hidden, StatusType::Opening, true},
      {StatusType::Opened, StatusType::Hiding, false},
  };
  const Step& step = steps[static_cast<int>(type)];
  // Touches stay off during every motion; OnComplete gives them back only when the popup stands
  // Opened.
  SetInteractable(false);
  if (const auto field = GetComponentInChildren<Engine::TextField>()) field->EndEdit();
  if (type == MotionType::Open && !isIgnoreOpenSE) Media::PlayBuiltin("SE_0005");
  if (NowStatus() != step.From) return;
  // Set before the motion is subscribed, because OnComplete chooses its branch by this status,
  // even if the motion ends at once.
  nowStatus.Set(step.To);
  // Its lists were filled while the popup before it was still there.
  if (type == MotionType::Open)
    for (const auto& cell : GetComponentsInChildren<ScrollerCellViewBase>()) cell->ComeIn();
  // Only Open has inward tweens. The others share the way out: Visible passes true to come back,
  // Close and Hidden pass false to leave.
  const Observable<Unit> motion = type == MotionType::Open ? tweenGroup->PlayInwardTweens() : tweenGroup->PlayWayOut(step.IsAppearing);
  motion.Subscribe([this] { OnComplete(); }).AddTo(disposables);
}

void PopupBase::OnComplete() {
  switch (NowStatus()) {
    case StatusType::Opening:
      // Opened comes before the event and OnOpened, since ClosePopup refuses a popup in any other
      // status and a handler may want to close this one.
      nowStatus.Set(StatusType::Opened);
      Events::PopupOpenedEvent::Get(registerID).PublishGlobal();
      OnOpened();
      // It may have closed itself meanwhile.
      if (NowStatus() != StatusType::Opened) break;
      SetInteractable(true);
      if (const auto field = GetComponentInChildren<Engine::TextField>()) field->BeginEdit();
      break;
    case StatusType::Closing:
      nowStatus.Set(StatusType::Closed);
      Events::PopupClosedEvent::Get(registerID).PublishGlobal();
      OnClosed();
      // Lets a popup that is lent by its scene be prepared again for its next opening.
      isPrepared = false;
      break;
    case StatusType::Hiding: nowStatus.Set(StatusType::Hidden); break;
    default: break;
  }
}

void PopupBase::CloseImmediate(bool enableCloseEvent) {
  nowStatus.Set(StatusType::Closed);
  if (enableCloseEvent) {
    Events::PopupClosedEvent::Get(registerID).PublishGlobal();
    OnClosed();
  }
  isPrepared = false;
}

// --- Coming and going ---

void PopupBase::Prepare(const Opening& opening, const PopupInitializeBaseData& data) {
  if (std::exchange(isPrepared, true)) return;
  isSweptAway = false;
  category = data.Category;
  label = data.Label;
  registerID = opening.RegisterID;
  parentTransform = opening.HomeParent;
  isForceHideFilterImage = data.IsForceHideFilterImage;
  isIgnoreOpenSE = data.IsIgnoreOpenSE;
  // Must precede Fill: an Initialize that answers at once waits through WhenReached, which would
  // end immediately if the popup still counted as gone.
  isGone = false;
  FindParts();
  rootCanvas->SetOverrideSorting(true);
  rootCanvas->SetSortingLayer(std::string(SortingLayers::Popup));
  rootCanvas->SetSortingOrder(opening.Order);
  SetInteractable(false);
  FollowOrders();
  Fill(data);
}

void PopupBase::FindParts() {
  const Ref<SceneObject> host = Host();
  rootCanvas = ExtensionMethods::RequireComponent<Engine::Canvas>(host);
  rootRaycaster = ExtensionMethods::RequireComponent<Engine::Raycaster>(host);
  tweenGroup = ExtensionMethods::RequireComponent<TweenGroup>(host);
}

void PopupBase::FollowOrders() {
  using namespace Events;
  const auto follow = [this]<class Order>(std::type_identity<Order>, auto action) {
    // The broker is shared, so each popup hears the orders for all and acts only on its own
    // number.
    Postman::GlobalBroker()
        .Receive<Order>()
        .Where([this](const Order& order) { return order.TargetPopupID() == registerID; })
        .Subscribe([action] { action(); })
        .AddTo(disposables);
  };
  follow(std::type_identity<PopupOpenOrderEvent>(), [this] { Play(MotionType::Open); });
  follow(std::type_identity<PopupCloseOrderEvent>(), [this] { Play(MotionType::Close); });
  follow(std::type_identity<PopupVisibleOrderEvent>(), [this] {
    // ShowFront sends this whatever the front popup's status. Without the check, Play would take
    // touches from one that is already Opened and return without giving them back.
    if (NowStatus() == StatusType::Hidden) Play(MotionType::Visible);
  });
  follow(std::type_identity<PopupHiddenOrderEvent>(), [this] {
    if (hiddenIfForwardOpenedPopup) Play(MotionType::Hidden);
  });
  follow(std::type_identity<PopupBackButtonOrderEvent>(), [this] {
    // Checked here as well, because OnClickedBackButton can be overridden without that test.
    if (NowStatus() == StatusType::Opened) OnClickedBackButton();
  });
  if (backButton) WhenClicked(backButton, [this] { OnClickedBackButton(); });
}

void PopupBase::ChangeParent(Ref<Engine::Transform> parent) {
  if (!parent) parent = parentTransform;
  if (parent) Transform()->SetParent(parent, false);
  Transform()->SetLocalPosition(vec3(0));
  Transform()->SetLocalScale(vec3(1));
  if (auto* rectangle = Engine::RectTransform::Of(Transform())) rectangle->SetSizeDelta(vec2(0));
}

void PopupBase::Leave() {
  // Only a popup lent by its scene is given a home parent; copies of templates have none and are
  // destroyed.
  if (parentTransform) {
    ChangeParent({});
    Host()->SetActive(false);
  } else {
    Engine::Destroy(Ref<SceneObject>(Host()));
  }
  disposables.Clear();
}

void PopupBase::TellGone() {
  // The flag goes first, so that a listener who asks WhenGone again gets its value at once.
  isGone = true;
  gone.OnNext();
}

void PopupBase::OnDestroyed() { PopupManager::Instance().Forget(this); }

}  // namespace Radez::QV::UI::Popup
