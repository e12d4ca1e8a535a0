/*
 * Finds what lies under a point of the screen. HitsAt lets the current receivers append their hits
 * to one list, takes out the excluded object with what is below it, and sorts the rest front to
 * back. A Raycaster joins a list shared through Single<CanvasOrder> while it is enabled, and its
 * AddHits walks the canvas items in drawing order for those that belong to it.
 */
#include "engine/ui/Hits.h"

#include "engine/core/Single.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Screen.h"
#include "engine/ui/quads/CanvasOrder.h"

namespace Engine {
namespace {

// Sorting ascends, so negated values put the greater first: depths 3 and 7 become -3 and -7, and 7
// is in front. Widening to 64 bits comes before the minus, as the smallest int has no positive
// counterpart.
auto FrontFirst(const TouchHit& hit) {
  return std::tuple(-static_cast<std::int64_t>(hit.Module->SortPriority()), -static_cast<std::int64_t>(hit.Module->RenderPriority()),
                    -static_cast<std::int64_t>(hit.SortingLayer), -static_cast<std::int64_t>(hit.SortingOrder),
                    -static_cast<std::int64_t>(hit.Depth), hit.Distance, hit.Index);
}

}  // namespace

std::vector<TouchHit> HitsAt(vec2 screenPoint, const Ref<SceneObject>& except) {
  std::vector<TouchHit> hits;
  // A receiver of the game may change what it likes.
  const std::vector<Raycaster*> receivers = CanvasOrder::Now().Receivers();
  for (Raycaster* receiver : receivers) receiver->AddHits(screenPoint, hits);
  if (except)
    std::erase_if(hits, [&](const TouchHit& hit) { return hit.Object && hit.Object->Transform()->IsBelow(*except->Transform()); });
  std::ranges::stable_sort(hits, {}, FrontFirst);
  return hits;
}

void Raycaster::OnEnabled() {
  UiComponent::OnEnabled();
  Single<CanvasOrder>().allReceivers.push_back(this);
}

void Raycaster::OnDisabled() {
  UiComponent::OnDisabled();
  std::erase(Single<CanvasOrder>().allReceivers, this);
}

void Raycaster::AddHits(vec2 screenPoint, std::vector<TouchHit>& hits) {
  const CanvasOrder& order = CanvasOrder::Now();
  const vec2 point = Screen::ToCanvas(screenPoint);
  for (std::size_t i = 0; i < order.Items().size(); ++i) {
    const CanvasOrder::Item& item = order.Items()[i];
    // None is no index, so it must be ruled out before Receivers() is read.
    if (item.Receiver == CanvasOrder::None || order.Receivers()[item.Receiver] != this) continue;
    if (!item.Graphic->TakesTouches() || !order.TakesTouches(item.Group)) continue;
    const std::optional<vec2> place = Ui::ScreenPointToLocal(*item.Place, screenPoint);
    // The rectangle is tested in its own coordinates, the clip in canvas coordinates.
    if (!place || !item.Place->Rect().Contains(*place) || !order.ClipOf(item.Clip).Contains(point)) continue;
    const CanvasOrder::Section& section = order.Sections()[item.Section];
    if (!order.IsShown(section)) continue;
    hits.push_back({.Object = Ref<SceneObject>(item.Graphic->Host()),
                    .Module = Ref<Raycaster>(this),
                    .Index = static_cast<float>(hits.size()),
                    .Depth = static_cast<int>(i),
                    .SortingLayer = section.Layer,
                    .SortingOrder = section.Order,
                    .ScreenPoint = screenPoint,
                    .WorldPoint = vec3(point, 0)});
  }
}

}  // namespace Engine
