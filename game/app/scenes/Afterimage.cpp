/*
 * Lays a picture of the old scene over everything and fades it out when the new one can be seen.
 * Take keeps the screen and makes the picture opaque; from then on OnFrame decides when to leave
 * and lowers the opacity until Show puts the object away.
 */
#include "game/app/scenes/Afterimage.h"

#include "engine/core/Clock.h"
#include "engine/input/Pointer.h"
#include "engine/ui/Screen.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/ui/Present.h"
#include "game/ui/WaitingUI.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::SceneManagements {

REGISTER(Afterimage)

void Afterimage::OnCreated() {
  UI::Present<Afterimage>() = this;
  Engine::PointerTrigger::Of(canvasGroup->Host())
      ->OnPointerClick()
      .Subscribe([this](const Engine::PointerEventRef& click) { touches.OnNext(click->Position); })
      .AddTo(this);
  Show(0);
}

const Ref<Afterimage>& Afterimage::Instance() { return UI::Present<Afterimage>(); }

Routine Afterimage::Take() {
  // One frame passes first, so that the mark of the touch can get into the picture.
  co_await Engine::NextFrame{};
  Begin();
}

float Afterimage::Opacity() { return Instance() ? Instance()->opacity : 0; }

Observable<vec2> Afterimage::Touches() { return Instance() ? Instance()->touches : Engine::Empty<vec2>(); }

void Afterimage::AwaitScreen(bool isAwaited) {
  if (Instance()) Instance()->isScreenAwaited = isAwaited;
}

void Afterimage::Begin() {
  keeper = std::make_unique<Engine::AssetSet>();
  const Ref<Engine::RenderTexture> texture = keeper->Add(std::make_unique<Engine::RenderTexture>());
  const bool isSeen = Engine::Screen::Keep(*texture);
  lastPicture->SetTexture(texture);
  lastPicture->SetEnabled(isSeen);
  age = 0;
  isLeaving = false;
  // A popup that is already open is part of the picture; only another one counts as a question to
  // the player.
  lastPopup = UI::Popup::PopupManager::Instance().ForegroundPopupID();
  Show(1);
}

void Afterimage::OnFrame() {
  if (opacity == 0) return;
  constexpr float patience = 3, fade = 0.15f;
  constexpr float longestStep = 1 / 30.0f;  // building a scene may hold up a frame, which must not swallow the fade
  age += Engine::Clock::RealFrameTime();
  // At 60 frames a second each step is 0.0167 / 0.15 = 0.11, so the picture is gone after nine
  // frames. A frame of half a second counts as 1/30 and takes 0.22.
  if (isLeaving) Show(opacity - std::min(Engine::Clock::RealFrameTime(), longestStep) / fade);
  // From the next frame on: what has covered the new scene goes in this one.
  const bool isNextSeen = UI::WaitingUI::IsWorthReading() || !(isScreenAwaited || UI::WaitingUI::IsCovering());
  // Once set it stays set, so a fade that has begun is not taken back.
  isLeaving = isLeaving || age > patience || IsPlayerAsked() || (isNextSeen && !SceneRootManager::Instance().IsLoading().Value());
}

// Whether to try again, for example.
bool Afterimage::IsPlayerAsked() const {
  const std::uint32_t popup = UI::Popup::PopupManager::Instance().ForegroundPopupID();
  return popup != 0 && popup != lastPopup;
}

void Afterimage::Show(float value) {
  opacity = std::clamp(value, 0.0f, 1.0f);
  canvasGroup->SetAlpha(opacity);
  canvasGroup->SetBlocksTouches(opacity > 0.5f);  // from then on the player sees whom he touches
  canvasGroup->Host()->SetActive(opacity > 0);
  if (opacity > 0) return;
  // The image lets go of the texture before its keeper is dropped.
  lastPicture->SetTexture({});
  keeper = nullptr;
}

}  // namespace Radez::QV::SceneManagements
