/*
 * Moves one full-screen image between clear and covering, and announces the start and the end of
 * each fade on the scene's broker. A fade-out enables the image and leaves it on; a fade-in
 * disables it when its routine ends. Both let GenerateFadeTween choose the motion and hand it to
 * the shared ExecuteFade. Initialize has to supply the image before either of them.
 */
#include "game/app/scenes/FadeSystemController.h"

#include "engine/ui/RectTransform.h"
#include "engine/ui/UiTweens.h"
#include "game/app/scenes/Afterimage.h"

namespace Radez::QV::SceneManagements {

REGISTER(FadeInitializer)

namespace {

template <class Started, class Finished>
Routine ExecuteFade(Engine::Tween tween) {
  Started::Get().PublishScene();
  co_await tween;
  Finished::Get().PublishScene();
}

}  // namespace

void FadeSystemController::Initialize(const Ref<Engine::Image>& image) {
  // The flag is set in the same step as it is read, so a second call returns before it touches the
  // image.
  if (std::exchange(isInitialized, true)) return;
  fadeImage = image;
  fadeImage->Rectangle()->Fill();
  fadeImage->SetColor(Colour::Clear);
}

void FadeSystemController::EnableFadeFilter() {
  fadeImage->SetEnabled(true);
  fadeImage->SetColor(Colour::Clear);
}

Engine::Tween FadeSystemController::GenerateFadeTween(const SceneTransitionData& transition, float from, float to) {
  switch (transition.FadeModeType()) {
    case FadeModeType::Alpha:
      // With a fully opaque afterimage no motion is made: the image takes its end colour at once,
      // alpha 1 for a fade-out and 0 for a fade-in.
      if (Afterimage::Opacity() == 1) {
        fadeImage->SetColor(transition.FadeColor().WithAlpha(to));
        break;
      }
      fadeImage->SetColor(transition.FadeColor().WithAlpha(from));
      return FadeTo(fadeImage, to, transition.FadeTime()).Ease(transition.FadeEase());
    case FadeModeType::Time:
      fadeImage->SetColor(Colour::Clear);
      // The setter does nothing. This tween only lets FadeTime pass while the image stays clear.
      return Engine::Animate([from] { return from; }, [](float) {}, to, transition.FadeTime());
    case FadeModeType::Unused: fadeImage->SetColor(Colour::Clear); break;
  }
  return {};
}

Observable<Unit> FadeSystemController::ExecuteFadeOut(const std::optional<SceneTransitionData>& transition) {
  EnableFadeFilter();
  // Made outside the routine, so the start colour is set during the call itself.
  const Engine::Tween tween = transition ? GenerateFadeTween(*transition, 0, 1) : Engine::Tween();
  return Engine::FromRoutine([tween] { return ExecuteFade<Events::StartFadeOutEvent, Events::FinishedFadeOutEvent>(tween); });
}

Observable<Unit> FadeSystemController::ExecuteFadeIn(const std::optional<SceneTransitionData>& transition) {
  const Engine::Tween tween = transition ? GenerateFadeTween(*transition, 1, 0) : Engine::Tween();
  return Engine::FromRoutine([tween] { return ExecuteFade<Events::StartFadeInEvent, Events::FinishedFadeInEvent>(tween); })
      .Finally([image = fadeImage] {
        if (image) image->SetEnabled(false);  // the game may be ending in the middle of the fade
      });
}

}  // namespace Radez::QV::SceneManagements
