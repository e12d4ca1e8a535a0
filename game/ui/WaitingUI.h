#pragma once
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "game/data/account/Tips.h"
#include "game/foundation/QVEvent.h"

namespace Radez::QV::UI {

// Covers the screen and takes all touches while a scene prepares itself. Where that takes longer than a moment, there is a tip to look at.
//
//   WaitingUI::Enable(Models::Tips::Category::Home, true);
class WaitingUI : public Engine::Component {
  FIELDS(WaitingUI, (Ref<Engine::CanvasGroup>, canvasGroup), (Ref<Engine::CanvasGroup>, card), (Ref<Engine::RawImage>, tipsBanner),
         (Ref<Engine::Label>, tipWords))

public:
  using Category = Models::Tips::Category;
  struct EnableWaitingUIEvent : QVEvent<EnableWaitingUIEvent, WaitingUI::Category, bool> {
    PARAMETERS(Category, IsVisibleTips)
  };
  struct DisableWaitingUIEvent : QVEvent<DisableWaitingUIEvent> {};

  static void Enable(Category category, bool isVisibleTips) { EnableWaitingUIEvent::Get(category, isVisibleTips).PublishGlobal(); }
  static void Disable() { DisableWaitingUIEvent::Get().PublishGlobal(); }
  static bool IsCovering();
  static bool IsWorthReading();  // its card is there: before a battle from the start
  // Whose picture is needed for what is being prepared, too; empty when there is none.
  static std::string& NowShowingTipsAssetBundleName();
  static bool IsShowingTips() { return !NowShowingTipsAssetBundleName().empty(); }

  void OnCreated() override;

private:
  void Show(Category category, bool isVisibleTips);
  void ShowCardLater();
  void ShowTip(const Ref<Engine::Texture>& picture);
  void Hide();
  void SwitchCanvas(bool isEnabled);

  Engine::Tween fadeOut, cardFadeIn;
  SubscriptionSlot tip;
};

}  // namespace Radez::QV::UI
