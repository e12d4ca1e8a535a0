/*
 * Puts a cover over the screen and takes it away again in answer to two global events. One shared
 * Cover record holds its state: the static queries and the event filters read it, while showing
 * and hiding write it. An enable while covered and a disable while uncovered are therefore
 * dropped. Show sets up canvas, card and tip; Hide releases the record at once and lets the canvas
 * fade after it.
 */
#include "game/ui/WaitingUI.h"

#include "engine/ui/UiTweens.h"
#include "game/app/scenes/Afterimage.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/ui/icons/Pictures.h"

namespace Radez::QV::UI {

REGISTER(WaitingUI)

namespace {
struct Cover {
  bool isEnabled = false, isWorthReading = false;
  std::string tipName;
};
}  // namespace

bool WaitingUI::IsCovering() { return Engine::Single<Cover>().isEnabled; }
// Hide leaves isWorthReading as it was, so it counts only together with the covering flag.
bool WaitingUI::IsWorthReading() { return IsCovering() && Engine::Single<Cover>().isWorthReading; }
std::string& WaitingUI::NowShowingTipsAssetBundleName() { return Engine::Single<Cover>().tipName; }

void WaitingUI::OnCreated() {
  Broker& broker = Postman::GlobalBroker();
  broker.Receive<EnableWaitingUIEvent>()
      .Where([] { return !IsCovering(); })
      .Subscribe([this](const auto& message) { Show(message.Category(), message.IsVisibleTips()); })
      .AddTo(this);
  broker.Receive<DisableWaitingUIEvent>().Where([] { return IsCovering(); }).Subscribe([this] { Hide(); }).AddTo(this);
  SwitchCanvas(false);
}

void WaitingUI::Show(Category category, bool isVisibleTips) {
  // The opening has fetched the first battle while it played, and would only be torn apart.
  const bool isReady = SceneManagements::SceneRootManager::Instance().PreviousSceneName() == SceneManagements::SceneNames::TutorialOpeningA;
  // A battle entered from any other scene has its card at once. Every other wait gets it after one
  // second, faded in over 200 ms.
  const bool isLong = category == Category::Ingame && !isReady;
  Engine::Single<Cover>().isEnabled = true;
  Engine::Single<Cover>().isWorthReading = isLong;
  // Hide may still be fading, and its OnComplete would switch off the canvas that is needed again.
  fadeOut.Kill();
  SwitchCanvas(true);
  canvasGroup->SetAlpha(1);
  cardFadeIn.Kill();
  card->SetAlpha(isLong ? 1 : 0);
  if (!isLong) ShowCardLater();
  tipsBanner->Host()->SetActive(false);
  // Without a tip the cover stays up, just with the banner hidden.
  const auto chosen = isVisibleTips ? Models::Tips::GetRandomTip(category) : nullptr;
  if (!chosen) return;
  tipWords->SetText(Engine::Localize("Tips/" + std::to_string(chosen->Id)));
  NowShowingTipsAssetBundleName() = chosen->TextureAssetBundleName();
  // Without its picture the tip is left out. What the player waits for comes behind it, so on a slow line it gives up.
  constexpr Seconds patience = 2s;
  Pictures::Get()
      .Load(NowShowingTipsAssetBundleName())
      .TakeUntil(Engine::Timer(patience))
      .Subscribe([this](const Ref<Engine::Texture>& picture) { ShowTip(picture); }, Engine::IgnoreErrors)
      .AddTo(tip);
}

// Nobody could read it in less, and it would only flicker.
void WaitingUI::ShowCardLater() {
  constexpr Seconds patience = 1s, fade = 200ms;
  cardFadeIn = FadeTo(card, 1, fade).Delay(patience).OnStart([] { Engine::Single<Cover>().isWorthReading = true; }).BoundTo(this);
}

void WaitingUI::ShowTip(const Ref<Engine::Texture>& picture) {
  tipsBanner->SetTexture(picture);
  tipsBanner->SetNativeSize();
  tipsBanner->Host()->SetActive(true);
}

void WaitingUI::Hide() {
  // Cleared before the fade, so that a new enable during it passes the filter.
  Engine::Single<Cover>().isEnabled = false;
  fadeOut = FadeTo(canvasGroup, 0, SceneManagements::Afterimage::Opacity() == 1 ? 0ms : 100ms)
                .OnComplete([this] { SwitchCanvas(false); })
                .BoundTo(this);
  // Ends the wait for the picture, which could otherwise still switch on the banner.
  tip.Clear();
  NowShowingTipsAssetBundleName().clear();
}

void WaitingUI::SwitchCanvas(bool isEnabled) {
  GetComponent<Engine::Canvas>()->SetEnabled(isEnabled);
  GetComponent<Engine::Raycaster>()->SetEnabled(isEnabled);
}

}  // namespace Radez::QV::UI
