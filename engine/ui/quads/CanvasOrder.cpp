/*
 * Flattens the trees below the root canvases into one list of graphics, back to front. Now remakes
 * the list when it was marked stale or the tree's version has moved on. Visit hands inherited
 * state down by value and collects graphics by hierarchy; Sort then arranges them by section.
 * Items refer to groups, clips, sections and receivers by index, so these numbers hold only until
 * the next Make.
 */
#include "engine/ui/quads/CanvasOrder.h"

#include "engine/core/Single.h"
#include "engine/core/World.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Screen.h"

namespace Engine {

CanvasOrder& CanvasOrder::Now() {
  auto& order = Single<CanvasOrder>();
  if (order.isStale || order.treeVersion != World::Get().treeVersion) order.Make();
  return order;
}

void CanvasOrder::Changed() { Single<CanvasOrder>().isStale = true; }

void CanvasOrder::Make() {
  // Both marks are set before the walk, so a change that comes during it still leads to a new list
  // at the next Now.
  isStale = false;
  treeVersion = World::Get().treeVersion;
  unsorted.clear();
  groups.clear();
  clips.clear();
  sections.clear();
  receivers.clear();
  FindRoots();
  for (const Root& root : roots) Visit(*root.Canvas->Transform(), {});
  Sort();
  // These join after the walk, so the indices that items already hold stay right; no item points
  // to them.
  for (Raycaster* receiver : allReceivers)
    if (!receiver->IsLeaving() && !receiver->Host()->IsLeaving() && !receiver->Rectangle()->Parts().Canvas) receivers.push_back(receiver);
}

// Those of scenes that were loaded later come later.
void CanvasOrder::FindRoots() {
  // Old entries are reused to keep the memory of their paths; the surplus is cut off at the end.
  std::size_t count = 0;
  for (Canvas* canvas : canvases) {
    if (canvas->IsLeaving() || canvas->Host()->IsLeaving() || !canvas->IsRoot()) continue;
    if (count == roots.size()) roots.emplace_back();
    Root& root = roots[count++];
    root.Canvas = canvas;
    root.Path.clear();
    // Collected from the bottom up and then reversed: places 3 and 0 in scene 2 become 2, 0, 3, so
    // the scene decides first.
    for (const Transform* place = canvas->Transform(); place; place = place->Parent()) root.Path.push_back(place->SiblingIndex());
    root.Path.push_back(canvas->Host()->Scene().Id());
    std::ranges::reverse(root.Path);
  }
  roots.resize(count);
  std::ranges::sort(roots, {}, &Root::Path);
}

void CanvasOrder::Visit(Transform& node, Place place) {
  if (RectTransform* rectangle = RectTransform::Of(&node)) {
    const RectParts& parts = rectangle->Parts();
    if (parts.Canvas) {
      // Leaves before the children are reached, so a disabled canvas hides everything below it.
      if (!parts.Canvas->Enabled()) return;
      if (parts.Canvas->WorldCamera()) place.Viewed = parts.Canvas;
      if (place.Section == None || parts.Canvas->OverrideSorting()) {
        place.Section = static_cast<std::int32_t>(sections.size());
        sections.push_back({place.Viewed, SortingLayers::ValueOf(parts.Canvas->SortingLayer()), parts.Canvas->SortingOrder()});
      }
      // Deafness is inherited by canvases further down, even those whose own raycaster is enabled.
      if (parts.Raycaster && !parts.Raycaster->Enabled()) place.IsDeaf = true;
      place.Receiver = None;
      if (parts.Raycaster && !place.IsDeaf) {
        place.Receiver = static_cast<std::int32_t>(receivers.size());
        receivers.push_back(parts.Raycaster);
      }
    }
    if (parts.Group && parts.Group->Enabled()) {
      groups.push_back({parts.Group, parts.Group->IgnoreParentGroups() ? None : place.Group});
      place.Group = static_cast<std::int32_t>(groups.size()) - 1;
    }
    for (Graphic* graphic = parts.Graphic; graphic; graphic = graphic->Next())
      if (graphic->Enabled()) unsorted.push_back({graphic, rectangle, place.Group, place.Clip, place.Receiver, place.Section});
    // Comes after the graphics were listed, so a mask clips its children but not the graphics on
    // its own rectangle.
    if (parts.Mask && parts.Mask->Enabled()) {
      clips.push_back({rectangle, place.Clip});
      place.Clip = static_cast<std::int32_t>(clips.size()) - 1;
    }
  }
  for (Transform* child : node.Children())
    if (child->Host()->ActiveSelf()) Visit(*child, place);
}

void CanvasOrder::Sort() {
  // Equal ones stay in the order of the hierarchy.
  ranks.resize(sections.size());
  for (std::size_t i = 0; i < ranks.size(); ++i) ranks[i] = static_cast<std::int32_t>(i);
  std::ranges::sort(ranks, {}, [this](std::int32_t i) { return std::tuple(sections[i].Layer, sections[i].Order, i); });
  for (const Item& item : unsorted) ++sections[item.Section].Count;
  std::int32_t begin = 0;
  for (const std::int32_t rank : ranks) {
    // With 2 items in section 0, 3 in section 1, and section 1 ranked first, they begin at 3 and
    // 0.
    sections[rank].Begin = begin;
    begin += sections[rank].Count;
  }
  items.resize(unsorted.size());
  // Begin serves as the write position here and ends up one past the section's last item.
  for (const Item& item : unsorted) items[sections[item.Section].Begin++] = item;
}

bool CanvasOrder::IsShown(const Section& section) {
  const Ref<Component> camera = CameraOf(section);
  return !camera || camera->IsActiveAndEnabled();
}

float CanvasOrder::AlphaOf(std::int32_t group) const {
  float alpha = 1;
  for (; group != None; group = groups[group].Above) alpha *= groups[group].Component->Alpha();
  return alpha;
}

// A single group in the chain that does not block touches is enough to refuse them.
bool CanvasOrder::TakesTouches(std::int32_t group) const {
  for (; group != None; group = groups[group].Above)
    if (!groups[group].Component->BlocksTouches()) return false;
  return true;
}

// Masks that do not overlap give an inverted area: 0 to 4 and 6 to 9 leave a min of 6 and a max of
// 4.
Rect CanvasOrder::ClipOf(std::int32_t clip) const {
  Rect area = Screen::CanvasArea();
  for (; clip != None; clip = clips[clip].Above) {
    const Rect mask = clips[clip].Place->WorldArea();
    area = {glm::max(area.min, mask.min), glm::min(area.max, mask.max)};
  }
  return area;
}

}  // namespace Engine
