#pragma once
#include "engine/tween/Tween.h"
#include "engine/ui/Graphic.h"
#include "game/app/scenes/SceneTransitionData.h"
#include "game/foundation/events/Scenes.h"

namespace Radez::QV::SceneManagements {

// The curtain over the whole screen, behind which one scene makes room for another. Two fades at a time would pull at the same curtain:
// SceneRootManager runs one after the other.
class FadeSystemController {
public:
  static FadeSystemController& Instance() { return Engine::Single<FadeSystemController>(); }

  // The first image stays for the whole run; later ones are ignored.
  void Initialize(const Ref<Engine::Image>& image);

  // The curtain moves from the call on. Afterwards it stays closed until the next fade-in. Without a transition nothing moves.
  Observable<Unit> ExecuteFadeOut(const std::optional<SceneTransitionData>& transition);
  Observable<Unit> ExecuteFadeIn(const std::optional<SceneTransitionData>& transition);

  // Unseen, but nothing behind it can be touched.
  void EnableFadeFilter();
  void DisableFadeFilter() { fadeImage->SetEnabled(false); }

  Observable<Events::StartFadeInEvent> ReceiveStartFadeInEvent() const { return Receive<Events::StartFadeInEvent>(); }
  Observable<Events::FinishedFadeInEvent> ReceiveFinishedFadeInEvent() const { return Receive<Events::FinishedFadeInEvent>(); }
  Observable<Events::StartFadeOutEvent> ReceiveStartFadeOutEvent() const { return Receive<Events::StartFadeOutEvent>(); }
  Observable<Events::FinishedFadeOutEvent> ReceiveFinishedFadeOutEvent() const { return Receive<Events::FinishedFadeOutEvent>(); }

private:
  template <class Event>
  static Observable<Event> Receive() {
    return Postman::SceneBroker().Receive<Event>();
  }
  Engine::Tween GenerateFadeTween(const SceneTransitionData& transition, float from, float to);

  Ref<Engine::Image> fadeImage;
  bool isInitialized = false;
};

// Brings the image, in a scene that is never unloaded.
class FadeInitializer : public Engine::Component {
  FIELDS(FadeInitializer, (Ref<Engine::Image>, fadeImage))

public:
  void OnCreated() override { FadeSystemController::Instance().Initialize(fadeImage); }
};

}  // namespace Radez::QV::SceneManagements
