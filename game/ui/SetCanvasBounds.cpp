/*
 * Anchors a panel to the safe area, at creation and again when that area has changed.
 */
#include "game/ui/SetCanvasBounds.h"

#include "engine/ui/Screen.h"

namespace Radez::QV::UI {

REGISTER(SetCanvasBounds)

using Engine::Screen;

void SetCanvasBounds::OnCreated() { Apply(Screen::SafeArea()); }

void SetCanvasBounds::OnFrame() {
  const Engine::Rect area = Screen::SafeArea();
  if (!(area == lastSafeArea)) Apply(area);
}

void SetCanvasBounds::Apply(const Engine::Rect& area) {
  lastSafeArea = area;
  const vec2 screen = Screen::WholeArea().Size();
  // Anchors are shares of the screen: an edge at 100 of 2000 gives 0.05.
  panel->SetAnchors(area.min / screen, area.max / screen);
}

}  // namespace Radez::QV::UI
