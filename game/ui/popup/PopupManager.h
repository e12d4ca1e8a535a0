#pragma once
#include "game/foundation/events/Popups.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI::Popup {

// The stack of open popups. One shade for all lies just below the front one; a popup that wants to be hidden while another covers it goes
// before that one appears, and comes back after it.
//
// Popups are told what to do by messages that name their number, and do it in their own time.
class PopupManager {
public:
  using Popups = std::vector<Ref<PopupBase>>;  // in the order in which they were opened

  static PopupManager& Instance() { return Engine::Single<PopupManager>(); }

  // The layer that popups lie on; the first one stays as long as it is there.
  void Initialize(const Ref<Engine::Transform>& root, const Ref<Engine::Canvas>& filterCanvas, const Ref<SceneObject>& filterImage);

  // Gives the popup when it stands open. It is made and filled in the call, and appears when the stream is subscribed.
  template <class T>
  [[nodiscard]] Observable<Ref<T>> OpenPopup(const typename T::Data& initializeData) {
    return Open(initializeData, [](PopupBase& popup) { return dynamic_cast<T*>(&popup) != nullptr; }).template Cast<T>();
  }
  // Any open popup, not only the front one. One value when it has gone. It counts as closed from the call on.
  [[nodiscard]] Observable<Unit> ClosePopup(std::uint32_t registerID);
  // At once, without motions.
  void CloseAll(bool enableCloseEvent = true);

  const Popups& Opened() const { return openedPopupObjects; }
  bool IsOpened() const { return !openedPopupObjects.empty(); }
  bool IsOpened(std::string_view category) const;
  bool IsOpened(std::string_view category, std::string_view label) const;
  bool IsOpened(const Ref<PopupBase>& popup) const;
  bool IsExistClosingPopup() const { return !closingPopupRegisterIds.empty(); }
  std::uint32_t ForegroundPopupID() const { return IsOpened() ? openedPopupObjects.back()->RegisterID() : 0; }
  const Ref<Engine::Transform>& Root() const { return root; }

  // It was destroyed by somebody else while it was open.
  void Forget(const Ref<PopupBase>& popup);

private:
  Observable<Ref<PopupBase>> Open(const PopupInitializeBaseData& data, bool (*isWanted)(PopupBase&));
  Ref<PopupBase> Bring(const PopupInitializeBaseData& data, bool (*isWanted)(PopupBase&));
  static Ref<PopupBase> FindTemplate(const std::string& category, const std::string& label);
  Popups::const_iterator Find(std::uint32_t registerID) const;
  std::uint32_t GenerateRegisterID() const;
  int PopupOrder() const { return 3 * static_cast<int>(openedPopupObjects.size()); }
  int FilterOrder() const { return PopupOrder() - 2; }  // of what lies just below it

  Routine WaitForOpened(Engine::Observer<Ref<PopupBase>> observer, Ref<PopupBase> popup);
  Routine HideBehind(std::uint32_t registerID);
  Routine WaitForClosed(Engine::Observer<Unit> observer, Engine::CancelFlag isCancelled, Ref<PopupBase> popup);
  void ShowFront();
  bool IsDarkBehindFront() const;
  void HoldTouches(bool isOn);  // that miss the front popup
  void DarkenBehindFront();     // gradually

  Ref<Engine::Transform> root;
  Ref<Engine::Canvas> filterCanvas;
  Ref<SceneObject> filterImage;
  Popups openedPopupObjects;
  std::set<std::uint32_t> closingPopupRegisterIds;

  Events::PopupOpenOrderEvent openOrderEvent;
  Events::PopupCloseOrderEvent closeOrderEvent;
  Events::PopupVisibleOrderEvent visibleOrderEvent;
  Events::PopupHiddenOrderEvent hiddenOrderEvent;
};

// Opens a popup and gives its answer once it has gone: `co_await Show<HeaderMenuPopup>({"Menu", "HeaderMenu"})`. There is none when it was
// swept away, by a change of scenes for example: then nobody should go on as if the player had closed it.
template <class T>
[[nodiscard]] Observable<typename T::Answer> Show(const typename T::Data& initializeData) {
  return PopupManager::Instance().OpenPopup<T>(initializeData).SelectMany([](const Ref<T>& popup) { return popup->WhenAnswered(); });
}

}  // namespace Radez::QV::UI::Popup
