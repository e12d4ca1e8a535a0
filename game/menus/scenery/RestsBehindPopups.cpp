#include "engine/ui/quads/CanvasPicture.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

// For scenes that move only to be looked at: under a popup's shade they are not drawn anew, so that a player who reads spares his battery.
class RestsBehindPopups : public Engine::Component {
  FIELDS(RestsBehindPopups, (float, after, 1.5f))  // seconds in which a camera may still glide to its place

public:
  void OnFrame() override {
    const std::uint32_t front = Popup::PopupManager::Instance().ForegroundPopupID();
    stillFor = front == std::exchange(lastFront, front) ? stillFor + Engine::Clock::RealFrameTime() : 0;
    const bool rests = front != 0 && stillFor > after;
    Engine::RestBehind(rests ? std::optional(Engine::SortingLayers::ValueOf("Popup")) : std::nullopt);
  }
  void OnDisabled() override { Engine::RestBehind(std::nullopt); }

private:
  std::uint32_t lastFront = 0;
  float stillFor = 0;
};
REGISTER(RestsBehindPopups)

}  // namespace Radez::QV::UI
