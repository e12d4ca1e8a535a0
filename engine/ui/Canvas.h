#pragma once
// What decides whether a picture of the interface is seen, in which order, and who hears of touches on it.
#include "engine/ui/UiComponent.h"

namespace Engine {

// Names for the storeys of the interface; the higher value stands in front.
struct SortingLayers {
  struct Layer {
    std::string Name;
    int Value;
  };
  static int ValueOf(std::string_view name);  // an unknown name counts 0
  static void Set(std::vector<Layer> layers);
};

// Shows the graphics below it. A canvas inside another one stays in its place there unless it overrides the sorting; the others are
// ordered by layer, then by order, then by hierarchy, so that of equal ones the later opened is in front.
//
// Off, it and all below are neither drawn nor touched, while the objects go on running.
class Canvas : public UiComponent {
  FIELDS(Canvas, (bool, overrideSorting), (std::string, sortingLayer, "Default"), (int, sortingOrder), (Ref<Component>, worldCamera))

public:
  void OnEnabled() override;
  void OnDisabled() override;

  bool OverrideSorting() const { return overrideSorting; }
  const std::string& SortingLayer() const { return sortingLayer; }
  int SortingOrder() const { return sortingOrder; }
  // None: that of the canvas above, or the interface's own.
  const Ref<Component>& WorldCamera() const { return worldCamera; }
  void SetOverrideSorting(bool value);
  void SetSortingLayer(std::string value);
  void SetSortingOrder(int value);
  void SetWorldCamera(const Ref<Component>& value);

  vec2 PixelSize() const;
  bool IsRoot() const;  // no other canvas stands above it: it covers the screen

protected:
  void Enlist(RectParts& parts) override { parts.Canvas = this; }
};

// For all below it, and itself.
class CanvasGroup : public UiComponent {
  FIELDS(CanvasGroup, (float, alpha, 1), (bool, interactable, true), (bool, blocksTouches, true), (bool, ignoreParentGroups))

public:
  float Alpha() const { return alpha; }  // at 0 touches are still taken
  void SetAlpha(float value) { alpha = value; }
  bool Interactable() const { return interactable; }  // off: buttons take the touch and give no click
  void SetInteractable(bool value) { interactable = value; }
  bool BlocksTouches() const { return blocksTouches; }  // off: touches go to what lies behind
  void SetBlocksTouches(bool value) { blocksTouches = value; }
  bool IgnoreParentGroups() const { return ignoreParentGroups; }
  void SetIgnoreParentGroups(bool value);

  // Whether all groups above an object, and its own, let its buttons work.
  static bool LetsInteract(const SceneObject& object);

protected:
  void Enlist(RectParts& parts) override { parts.Group = this; }
};

// The canvas's ear for touches, beside it. Off, the canvas and all canvases in it are seen and deaf. Without one, only this canvas is.
//
// Another kind may give hits of its own; it needs no canvas.
class Raycaster : public UiComponent {
  FIELDS(Raycaster)

public:
  void OnEnabled() override;
  void OnDisabled() override;

  virtual void AddHits(vec2 screenPoint, std::vector<TouchHit>& hits);
  // Of two hits the one whose receiver has the higher priority is in front, whatever else they are.
  virtual int SortPriority() const { return 0; }
  virtual int RenderPriority() const { return 0; }

protected:
  void Enlist(RectParts& parts) override { parts.Raycaster = this; }
};

}  // namespace Engine
