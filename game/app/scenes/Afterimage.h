#pragma once
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Texture.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::SceneManagements {

// The last picture of a scene that is being left. It stays in front of all until the next scene has a screen to show, and fades into that:
// the player sees neither the curtain nor what is built behind it. When that takes long, the picture gives way to the page that tells of
// the waiting; at once to a popup that asks him something.
class Afterimage : public Engine::Component {
  FIELDS(Afterimage, (Ref<Engine::CanvasGroup>, canvasGroup), (Ref<Engine::RawImage>, lastPicture))

public:
  static const Ref<Afterimage>& Instance();  // or none
  // What the player sees now stays, with the mark of the touch that leads on.
  Routine Take();
  // Behind it no motion is worth its time. 1: nothing there can be seen. 0: it has gone, or was never there.
  static float Opacity();
  // On the picture, since it was taken: what it shows can no longer answer.
  static Observable<vec2> Touches();
  // By the screens: one makes room for another, which has something to show from the second call on.
  static void AwaitScreen(bool isAwaited);

  void OnCreated() override;
  void OnFrame() override;

private:
  void Begin();
  void Show(float opacity);
  bool IsPlayerAsked() const;

  std::unique_ptr<Engine::AssetSet> keeper;  // of the picture
  Subject<vec2> touches;
  float age = 0, opacity = 0;
  std::uint32_t lastPopup = 0;  // its number
  bool isScreenAwaited = false, isLeaving = false;
};

}  // namespace Radez::QV::SceneManagements
