/*
 * Keeps the settings that decide how canvases are sorted and whether buttons react. The setters
 * here store their value and then report to CanvasOrder, as components do when they go on or off;
 * canvases also enter and leave its list at that moment. LetsInteract instead walks up the
 * transforms at each call, so it sees a change of `interactable` at once.
 */
#include "engine/ui/Canvas.h"

#include "engine/core/Single.h"
#include "engine/ui/Hits.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Screen.h"
#include "engine/ui/quads/CanvasOrder.h"

namespace Engine {

REGISTER(Canvas)
REGISTER(CanvasGroup)
REGISTER(Raycaster)

namespace {

struct LayerList {
  std::vector<SortingLayers::Layer> layers{{"Background", -2},
                                           {"Default Background", -1},
                                           {"Default", 0},
                                           {"Default Foreground", 1},
                                           {"Scene", 2},
                                           {"Scene Foreground", 3},
                                           {"Global", 4},
                                           {"Popup", 5},
                                           {"Popup Foreground", 6},
                                           {"Fade", 7},
                                           {"Foreground", 8}};
};

}  // namespace

int SortingLayers::ValueOf(std::string_view name) {
  const auto& layers = Single<LayerList>().layers;
  const auto found = std::ranges::find(layers, name, &Layer::Name);
  // Of two layers with one name the first counts. The fallback 0 is also the value of Default in
  // the initial table.
  return found == layers.end() ? 0 : found->Value;
}

void SortingLayers::Set(std::vector<Layer> layers) {
  // Replaces the whole table rather than adding to it, so a name left out counts 0 from then on.
  Single<LayerList>().layers = std::move(layers);
  CanvasOrder::Changed();
}

// --- What stands on rectangles ---

const ClassInfo* UiComponent::NeededTransform() const { return &ClassOf<RectTransform>(); }
// The cast is unchecked: it rests on the object having the RectTransform that NeededTransform asks
// for.
RectTransform* UiComponent::Rectangle() const { return static_cast<RectTransform*>(Transform()); }
void UiComponent::OnEnabled() {
  CanvasOrder::Changed();
  Rectangle()->MarkWantedSize();
}
void UiComponent::OnDisabled() {
  CanvasOrder::Changed();
  Rectangle()->MarkWantedSize();
}

// --- Canvases ---

void Canvas::OnEnabled() {
  UiComponent::OnEnabled();
  Single<CanvasOrder>().canvases.push_back(this);
}

void Canvas::OnDisabled() {
  UiComponent::OnDisabled();
  // Undoes the push_back of OnEnabled; without it the list would keep a canvas that is off.
  std::erase(Single<CanvasOrder>().canvases, this);
}

void Canvas::SetOverrideSorting(bool value) {
  overrideSorting = value;
  CanvasOrder::Changed();
}
void Canvas::SetSortingLayer(std::string value) {
  sortingLayer = std::move(value);
  CanvasOrder::Changed();
}
void Canvas::SetSortingOrder(int value) {
  sortingOrder = value;
  CanvasOrder::Changed();
}
void Canvas::SetWorldCamera(const Ref<Component>& value) {
  worldCamera = value;
  CanvasOrder::Changed();
}

vec2 Canvas::PixelSize() const { return Rectangle()->Size() * Screen::PixelsPerUnit(); }

bool Canvas::IsRoot() const {
  // Starts at the parent, as the canvas would otherwise find itself. Places without a rectangle
  // are passed over.
  for (const Engine::Transform* above = Transform()->Parent(); above; above = above->Parent())
    if (const RectTransform* rectangle = RectTransform::Of(above); rectangle && rectangle->Parts().Canvas) return false;
  return true;
}

// --- Groups ---

void CanvasGroup::SetIgnoreParentGroups(bool value) {
  ignoreParentGroups = value;
  CanvasOrder::Changed();
}

bool CanvasGroup::LetsInteract(const SceneObject& object) {
  for (const Engine::Transform* place = object.Transform(); place; place = place->Parent()) {
    const RectTransform* rectangle = RectTransform::Of(place);
    const CanvasGroup* group = rectangle ? rectangle->Parts().Group : nullptr;
    // A group that is off is skipped entirely: it neither blocks nor shields from the groups
    // above.
    if (!group || !group->Enabled()) continue;
    // Tested before ignoreParentGroups, so a group's own lock holds even when it ignores its
    // parents. With a locked outer group and an open inner one that ignores parents, the walk ends
    // at the inner one with true.
    if (!group->interactable) return false;
    if (group->ignoreParentGroups) return true;
  }
  return true;
}

}  // namespace Engine
