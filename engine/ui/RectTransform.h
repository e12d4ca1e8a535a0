#pragma once
#include <array>

#include "engine/core/Transform.h"
#include "engine/maths/Rect.h"
#include "engine/ui/UiComponent.h"

namespace Engine {

template <class T>
class Subject;

// A place with a size, given by its parent's:
//
//   the area    = the parent's rectangle cut at AnchorMin..AnchorMax, in parts of it
//   its size    = that of the area + SizeDelta
//   its pivot   = the point of the area at Pivot + AnchoredPosition
//
// Whatever is read is right in that moment, also on inactive objects and while layouts above still wait.
class RectTransform final : public Transform {
  FIELDS(RectTransform, (vec2, anchorMin, 0.5f, 0.5f), (vec2, anchorMax, 0.5f, 0.5f), (vec2, pivot, 0.5f, 0.5f), (vec2, anchoredPosition),
         (vec2, sizeDelta, 100, 100))

public:
  RectTransform();
  ~RectTransform() override;

  vec2 AnchorMin() const { return Resolved().anchorMin; }
  vec2 AnchorMax() const { return Resolved().anchorMax; }
  vec2 Pivot() const { return pivot; }
  vec2 AnchoredPosition() const { return Resolved().anchoredPosition; }
  vec2 SizeDelta() const { return Resolved().sizeDelta; }
  // Writing anchors or pivot keeps the anchored position and the size delta, so the rectangle moves.
  void SetAnchorMin(vec2 value) { Write(anchorMin, value); }
  void SetAnchorMax(vec2 value) { Write(anchorMax, value); }
  void SetAnchors(vec2 min, vec2 max);
  void SetPivot(vec2 value) { Write(pivot, value); }
  void SetAnchoredPosition(vec2 value);
  void SetSizeDelta(vec2 value);
  // Whatever the anchors are.
  void SetSize(vec2 value) { SetSizeDelta(SizeDelta() + value - Size()); }
  // Covers the parent.
  void Fill();

  // In its own space, whose origin is the pivot.
  const Engine::Rect& Rect() const { return Resolved().rect; }
  vec2 Size() const { return Rect().Size(); }
  // Bottom left, top left, top right, bottom right.
  std::array<vec3, 4> WorldCorners() const;
  Engine::Rect WorldArea() const;  // the upright rectangle about the corners

  // Once in the frame in which the size has changed, before drawing.
  Observable<Unit> OnSizeChanged();

  // The rectangle of an object, or none when it has a plain transform.
  static RectTransform* Of(const Transform* transform);
  static RectTransform* Of(const Ref<SceneObject>& object) { return Of(object->Transform()); }

  // --- For the parts of the interface ---
  const RectParts& Parts() const;
  // A part of it, or a child in its layout, wants another size than before.
  void MarkWantedSize();
  // Its layout has to place the children anew.
  void MarkUnplaced();
  void MarkStale();

protected:
  void ResolvePlace() const override {
    if (isStale) const_cast<RectTransform*>(this)->Resolve();
  }
  void OnLocalPositionSet() override;
  void OnParentChanged(bool keepsWorld) override;
  void OnChildrenChanged() override;
  void OnComponentsChanged() override;
  void OnTookOver() override;

private:
  friend class ContentFit;
  friend class LayoutGroup;
  friend struct SizeWatches;

  const RectTransform& Resolved() const {
    ResolvePlace();
    return *this;
  }
  RectTransform* Above() const { return Of(Parent()); }
  void Resolve();
  void Write(vec2& field, vec2 value);

  Engine::Rect rect;
  vec2 anchorPoint{0};  // where the pivot lies without the anchored position
  vec2 toldSize{0};
  std::unique_ptr<Subject<Unit>> sizeChanged;
  RectParts parts;
  bool knowsParts = false;
  bool isStale = true;
  bool isUnplaced = true;  // the children wait for the layout
};

}  // namespace Engine
