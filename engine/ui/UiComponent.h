#pragma once
#include "engine/core/Component.h"
#include "engine/ui/Fwd.h"

namespace Engine {

// What stands on one rectangle, found once.
struct RectParts {
  Engine::Canvas* Canvas = nullptr;
  CanvasGroup* Group = nullptr;
  Engine::Raycaster* Raycaster = nullptr;
  RectMask* Mask = nullptr;
  LayoutGroup* Layout = nullptr;
  LayoutElement* Element = nullptr;
  ContentFit* Fit = nullptr;
  Engine::Graphic* Graphic = nullptr;  // the first; each knows the next
};

// Along one axis. A layout gives at least the smaller one, and more when there is room.
struct WantedSize {
  float Min = 0;
  float Preferred = 0;
};

// A component that canvases and layouts look for. It stands on a rectangle.
class UiComponent : public Component {
public:
  void OnEnabled() override;
  void OnDisabled() override;
  const ClassInfo* NeededTransform() const override;

  RectTransform* Rectangle() const;

  virtual WantedSize WantedWidth() const { return {}; }
  virtual WantedSize WantedHeight(float /*width*/) const { return {}; }

protected:
  friend class RectTransform;
  virtual void Enlist(RectParts& parts) = 0;
};

}  // namespace Engine
