#pragma once
// The base of every popup. A new one is a data class, a header, a source and a template; it registers itself:
//
//   struct CountInitializeData : PopupInitializeBaseData {
//     CountInitializeData(int most) : PopupInitializeBaseData("Shop", "Count"), Most(most) {}
//     int Most;
//   };
//
//   class CountPopup : public PopupOf<CountInitializeData, int> {           // fields that are wired by name, as in every component
//     FIELDS(CountPopup, (Ref<Engine::Slider>, slider), (Ref<Engine::Button>, okButton))
//   protected:
//     void Initialize(const CountInitializeData& data) override;            // fills it, and ends with AnswerWith(count)
//   };
//
// Whoever wants to know opens it with one call: `const std::optional<int> count = co_await Show<CountPopup>({stock});`
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/controls/Button.h"
#include "game/foundation/tweening/TweenGroup.h"
#include "game/ui/popup/PopupInitializeData.h"

namespace Radez::QV::UI::Popup {

class PopupBase : public Engine::Component {
  // The back button, if there is one, does what the device's does.
  FIELDS(PopupBase, (Ref<Engine::Button>, backButton), (bool, hiddenIfForwardOpenedPopup), (bool, ignoreBehindPopup))

public:
  enum class StatusType : std::int32_t { Opening, Opened, Closing, Closed, Hiding, Hidden };
  enum class MotionType : std::int32_t { Open, Close, Visible, Hidden };
  using Data = PopupInitializeBaseData;

  // One value when it has closed and is gone.
  [[nodiscard]] Observable<Unit> Close();
  StatusType NowStatus() const { return nowStatus.Value(); }
  ReadOnlyProperty<StatusType> Status() const { return nowStatus; }
  // One value as soon as it has that status; none when this opening of it is over before.
  Observable<Unit> WhenReached(StatusType status);
  // One value when this opening of it is over, however it came to that.
  Observable<Unit> WhenGone();
  bool IsSweptAway() const { return isSweptAway; }  // it went with all others, without being closed

  std::uint32_t RegisterID() const { return registerID; }  // another one each time it is opened; never 0
  const std::string& Category() const { return category; }
  const std::string& Label() const { return label; }
  bool HiddenIfForwardOpenedPopup() const { return hiddenIfForwardOpenedPopup; }
  bool IgnoreBehindPopup() const { return ignoreBehindPopup; }
  bool IsForceHideFilterImage() const { return isForceHideFilterImage; }
  bool Interactable() const { return rootRaycaster && rootRaycaster->Enabled(); }
  void SetInteractable(bool value) { rootRaycaster->SetEnabled(value); }

  // What lasts only while it is open. Cleared before those hear of its end who wait for it.
  Subscriptions& Disposables() { return disposables; }

  // Under another parent, over whose whole area it lies; none: where it stood in its scene.
  void ChangeParent(Ref<Engine::Transform> parent);

  void OnDestroyed() override;
  const Engine::ClassInfo* NeededTransform() const override { return &Engine::ClassOf<Engine::RectTransform>(); }

protected:
  // --- What a popup does ---
  virtual void OnOpened() {}  // also each time it comes back from behind another one
  virtual void OnClosed() {}
  virtual void OnClickedBackButton();  // closes it

  // While the popup is open, a click does this.
  template <class Action>
  void WhenClicked(const Ref<Engine::Button>& button, Action action) {
    button->OnClick().Subscribe(std::move(action)).AddTo(disposables);
  }
  // As soon as it stands open: it may still be coming back from behind another one.
  Routine CloseWhenOpened();

  bool isLockedBackButton = false;  // the back button does not close it

private:
  friend class PopupManager;
  struct Opening {
    std::uint32_t RegisterID;
    int Order;
    Ref<Engine::Transform> HomeParent;  // of a popup that is lent by its scene
  };

  virtual void Fill(const PopupInitializeBaseData& data) = 0;
  void Prepare(const Opening& opening, const PopupInitializeBaseData& data);
  void FindParts();
  void FollowOrders();
  void CloseImmediate(bool enableCloseEvent);
  void Leave();  // back into its scene, or out of the world
  void TellGone();

  void Play(MotionType type);
  void OnComplete();

  std::string category, label;
  std::uint32_t registerID = 0;
  Ref<Engine::Transform> parentTransform;
  bool isForceHideFilterImage = false;
  bool isIgnoreOpenSE = false;
  bool isPrepared = false;
  bool isGone = true;
  bool isSweptAway = false;

  Ref<Engine::Canvas> rootCanvas;
  Ref<Engine::Raycaster> rootRaycaster;
  Ref<TweenGroup> tweenGroup;
  ReactiveProperty<StatusType> nowStatus{StatusType::Closed};
  Subject<Unit> gone;
  Subscriptions disposables;
};
ENUM_NAMES(PopupBase::StatusType, Opening, Opened, Closing, Closed, Hiding, Hidden)

// A popup with its data, and with what it answers, if anything.
template <class TData, class TAnswer = Unit>
class PopupOf : public PopupBase {
public:
  using Data = TData;
  using Answer = TAnswer;

  // The answer, once the popup has gone; only the end of the stream when it went without one. One that answers nothing gives its closing.
  Observable<TAnswer> WhenAnswered() {
    if constexpr (std::is_same_v<TAnswer, Unit>)
      return WhenGone().Where([this] { return !IsSweptAway(); });
    else
      return WhenGone().Where([this] { return answer.has_value(); }).Select([this] { return *answer; });
  }

protected:
  // Before anything of it can be seen.
  virtual void Initialize(const TData& data) = 0;

  void AnswerWith(TAnswer value) {
    answer = std::move(value);
    CloseWhenOpened();
  }

private:
  void Fill(const PopupInitializeBaseData& data) final {
    answer.reset();
    Initialize(dynamic_cast<const TData&>(data));
  }

  std::optional<TAnswer> answer;
};

}  // namespace Radez::QV::UI::Popup
