/*
 * Keeps the open popups in a list whose last entry is the front one, and moves them by publishing
 * orders with their registerID. Opening makes and fills the popup in the call; after subscription
 * WaitForOpened makes room, sends the order and waits. Closing takes it off the list in the call,
 * and WaitForClosed does the rest. Filter and shade are worked out anew from the list whenever it
 * changes hands. Initialize has to come before any opening or closing.
 */
#include "game/ui/popup/PopupManager.h"

#include "engine/data/Log.h"
#include "engine/data/Text.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/maths/Random.h"
#include "game/foundation/Exceptions.h"
#include "game/ui/popup/PopupShade.h"

namespace Radez::QV::UI::Popup {

using Exceptions::PopupException;
using Status = PopupBase::StatusType;

namespace {

// The sentence stands in the log, for whoever made the popup.
template <class... Values>
[[noreturn]] void Refuse(const char* reason, std::string_view sentence, const Values&... values) {
  // The details go to the log; the exception carries only the fixed reason.
  Engine::Log::Warn(sentence, values...);
  throw PopupException(reason);
}

}  // namespace

void PopupManager::Initialize(const Ref<Engine::Transform>& root, const Ref<Engine::Canvas>& filterCanvas,
                              const Ref<SceneObject>& filterImage) {
  if (this->root) return;
  this->root = root;
  this->filterCanvas = filterCanvas;
  this->filterImage = filterImage;
  HoldTouches(false);
}

bool PopupManager::IsOpened(std::string_view category) const {
  return std::ranges::any_of(openedPopupObjects, [&](const Ref<PopupBase>& popup) { return popup->Category() == category; });
}
bool PopupManager::IsOpened(std::string_view category, std::string_view label) const {
  return std::ranges::any_of(openedPopupObjects,
                             [&](const Ref<PopupBase>& popup) { return popup->Category() == category && popup->Label() == label; });
}
bool PopupManager::IsOpened(const Ref<PopupBase>& popup) const {
  return std::ranges::find(openedPopupObjects, popup) != openedPopupObjects.end();
}

PopupManager::Popups::const_iterator PopupManager::Find(std::uint32_t registerID) const {
  return std::ranges::find(openedPopupObjects, registerID, [](const Ref<PopupBase>& popup) { return popup->RegisterID(); });
}

// Joins two 16-bit halves, so 1 and 2 give 65538. It draws again on 0, which ForegroundPopupID
// uses for no popup, and on numbers in the list.
std::uint32_t PopupManager::GenerateRegisterID() const {
  const auto half = [] { return static_cast<std::uint32_t>(Engine::Random::Range(0, 1 << 16)); };
  std::uint32_t id = 0;
  while (id == 0 || Find(id) != openedPopupObjects.end()) id = half() << 16 | half();
  return id;
}

// --- Opening ---

Observable<Ref<PopupBase>> PopupManager::Open(const PopupInitializeBaseData& data, bool (*isWanted)(PopupBase&)) {
  // Whatever Bring throws becomes an error of the stream, so callers have one place to handle
  // failures.
  try {
    const Ref<PopupBase> popup = Bring(data, isWanted);
    return Engine::FromRoutine<Ref<PopupBase>>(
        [this, popup](const auto& observer, const Engine::CancelFlag&) { return WaitForOpened(observer, popup); });
  } catch (...) { return Engine::Throw<Ref<PopupBase>>(std::current_exception()); }
}

// The popup is in the list and filled, or nothing has changed.
Ref<PopupBase> PopupManager::Bring(const PopupInitializeBaseData& data, bool (*isWanted)(PopupBase&)) {
  if (!root) throw PopupException("初期化が完了していません");
  const bool isPlaced(data.PlacementScenePopup);
  const Ref<PopupBase> candidate = isPlaced ? data.PlacementScenePopup : FindTemplate(data.Category, data.Label);
  // The class is checked on the template, before a copy exists or a scene popup is moved, so a
  // refusal leaves nothing to undo.
  if (!isWanted(*candidate))
    Refuse("指定された型に変換できませんでした", "The popup {}/{} is a {}, and was opened as another class", data.Category, data.Label,
           candidate->Class().ShortName);
  // Copies go into the list, not their template, so one template can be open several times. A
  // scene popup exists once, and is refused even while closing, when it has already left the list.
  if (IsOpened(candidate) || (isPlaced && closingPopupRegisterIds.contains(candidate->RegisterID())))
    throw PopupException("既に開いているポップアップです");

  PopupBase::Opening opening{.RegisterID = GenerateRegisterID()};
  Ref<PopupBase> popup = candidate;
  if (isPlaced) {
    // Read before ChangeParent moves the popup, or the way home would be lost.
    opening.HomeParent = Ref<Engine::Transform>(popup->Transform()->Parent());
    popup->ChangeParent(root);
    popup->Host()->SetActive(true);
  } else {
    popup = Engine::Instantiate(candidate, root);
    popup->Transform()->SetLocalPosition(vec3(0));
  }
  // The order counts this popup too, so it must be in the list first. A second popup gets 6 and
  // the filter 4, just above the first popup at 3.
  openedPopupObjects.push_back(popup);
  opening.Order = PopupOrder();
  try {
    popup->Prepare(opening, data);
  } catch (...) {
    // When filling fails, the popup leaves the list and goes home or is destroyed. No closed event
    // is sent, as it never opened.
    std::erase(openedPopupObjects, popup);
    popup->CloseImmediate(false);
    popup->Leave();
    throw;
  }
  // From here on the filter lies below the new popup, even before anybody subscribes and it
  // appears.
  HoldTouches(true);
  return popup;
}

Ref<PopupBase> PopupManager::FindTemplate(const std::string& category, const std::string& label) {
  // Category Shop and label Count give ui/popups/Shop/Count.
  const std::string name = "ui/popups/" + category + '/' + label;
  const auto object = Engine::BuiltIn::Load<SceneObject>(name);
  if (!object)
    Refuse("指定されたカテゴリ名とIDのポップアップは存在しません", "There is no popup {}/{}: its template would be templates/{}.yaml",
           category, label, name);
  const Ref<PopupBase> popup = object->GetComponent<PopupBase>();
  if (!popup) Refuse("PopupSettingsにポップアップPrefabが設定されていません", "templates/{}.yaml has no component that is a popup", name);
  return popup;
}

Routine PopupManager::WaitForOpened(Engine::Observer<Ref<PopupBase>> observer, Ref<PopupBase> popup) {
  const std::uint32_t registerID = popup->RegisterID();
  if (!popup->IgnoreBehindPopup()) co_await HideBehind(registerID);
  DarkenBehindFront();  // not what is just leaving
  // During the wait above the popup may have been swept away or destroyed. Then no order is sent,
  // and the stream ends without a value.
  if (Find(registerID) != openedPopupObjects.end()) {
    openOrderEvent.Set(registerID).PublishGlobal();
    if (co_await popup->WhenReached(Status::Opened)) observer.OnNext(popup);
  }
  observer.OnCompleted();
}

// Ends when the popup that makes room for the new one cannot be seen any more. One that still appears does so first.
Routine PopupManager::HideBehind(std::uint32_t registerID) {
  // Takes the earliest opened popup that wants to hide and is not hidden yet; one at most makes
  // room per opening.
  const auto behind = std::ranges::find_if(openedPopupObjects, [&](const Ref<PopupBase>& popup) {
    return popup->RegisterID() != registerID && popup->HiddenIfForwardOpenedPopup() && popup->NowStatus() != Status::Hidden;
  });
  if (behind == openedPopupObjects.end()) co_return;
  const Ref<PopupBase> popup = *behind;
  // Another new one may send it away in the very moment in which it stands.
  if (!co_await Engine::Merge(popup->WhenReached(Status::Opened), popup->WhenReached(Status::Hiding)).First()) co_return;
  // If another opening has already sent it into Hiding, Play drops this second order, and the wait
  // below still ends with the first motion.
  hiddenOrderEvent.Set(popup->RegisterID()).PublishGlobal();
  co_await popup->WhenReached(Status::Hidden);
}

// --- Closing ---

Observable<Unit> PopupManager::ClosePopup(std::uint32_t registerID) {
  const auto fail = [](const std::string& message) { return Engine::Throw<Unit>(PopupException(message)); };
  if (!root) return fail("初期化が完了していません");
  if (!IsOpened()) return fail("開いているポップアップが存在しません");
  const auto found = Find(registerID);
  if (found == openedPopupObjects.end()) return fail("存在しないIDのポップアップです");
  const Ref<PopupBase> popup = *found;
  // A popup that is hidden or in motion cannot be closed; the caller gets an error that names its
  // status.
  if (popup->NowStatus() != Status::Opened)
    return fail(Engine::Format("ステータスが{0}であるため、閉じることができません",
                               EnumNamesOf(Status{})[static_cast<std::size_t>(popup->NowStatus())].Name));
  // The number changes lists in the call itself. From now on a second ClosePopup fails and back
  // buttons are ignored, though the motion starts only on subscription.
  closingPopupRegisterIds.insert(registerID);
  openedPopupObjects.erase(found);
  return Engine::FromRoutine<Unit>(
      [this, popup](const auto& observer, const Engine::CancelFlag& isCancelled) { return WaitForClosed(observer, isCancelled, popup); });
}

Routine PopupManager::WaitForClosed(Engine::Observer<Unit> observer, Engine::CancelFlag isCancelled, Ref<PopupBase> popup) {
  const std::uint32_t registerID = popup->RegisterID();
  closeOrderEvent.Set(registerID, popup->NowStatus() != Status::Opened).PublishGlobal();
  co_await popup->WhenReached(Status::Closed);
  // Should two routines wait for the same closing, only the one that still finds the number cleans
  // up.
  const bool isFirst = closingPopupRegisterIds.erase(registerID) > 0;
  if (isFirst) {
    if (popup && !isCancelled) popup->Leave();  // who let go of the closing keeps the popup's object
    // The next popup is called back before TellGone, so those who waited go on with the new front
    // already in place.
    ShowFront();
    if (popup) popup->TellGone();
  }
  observer.OnNext({});
  observer.OnCompleted();
}

void PopupManager::CloseAll(bool enableCloseEvent) {
  // Emptied first, so handlers of the closed events see no open popup, and one they open is not
  // swept away by this loop.
  const Popups all = std::exchange(openedPopupObjects, {});
  for (const Ref<PopupBase>& popup : all) {
    // Set before anyone is told, because WhenAnswered of a popup without an answer reads it to
    // hold back its value.
    popup->isSweptAway = true;
    popup->CloseImmediate(enableCloseEvent);
    popup->Leave();
  }
  if (filterCanvas) HoldTouches(IsOpened());  // one of them may have opened another
  DarkenBehindFront();
  // Only after all have left, so that whoever wakes up finds none of the others half closed.
  for (const Ref<PopupBase>& popup : all) popup->TellGone();
}

void PopupManager::Forget(const Ref<PopupBase>& popup) {
  // A popup that was closed in the usual way is off the list before it is destroyed, so the front
  // is not called twice.
  if (std::erase(openedPopupObjects, popup) > 0) ShowFront();
}

void PopupManager::ShowFront() {
  // With nothing open this sends 0, a number no open popup has, so nobody acts on it.
  visibleOrderEvent.Set(ForegroundPopupID()).PublishGlobal();
  HoldTouches(IsOpened());
  DarkenBehindFront();
}

// The empty list is tested first, since back() needs an entry; it counts as dark.
bool PopupManager::IsDarkBehindFront() const { return !IsOpened() || !openedPopupObjects.back()->IsForceHideFilterImage(); }

void PopupManager::HoldTouches(bool isOn) {
  filterCanvas->SetEnabled(isOn);
  filterCanvas->SetSortingOrder(FilterOrder());
  filterImage->SetActive(IsDarkBehindFront());
}

// Moves the shade to the front popup or lifts it when none is open; without a shade, nothing
// happens.
void PopupManager::DarkenBehindFront() {
  const Ref<PopupShade>& shade = PopupShade::Instance();
  if (!shade) return;
  if (IsOpened())
    shade->Cover(FilterOrder(), IsDarkBehindFront());
  else
    shade->Lift();
}

}  // namespace Radez::QV::UI::Popup
