/*
 * Works out rectangles only when they are read. A change marks a rectangle and those beneath it
 * stale; the next read runs Resolve, which resolves the parent first and lets its waiting layout
 * place the children. isStale stands for the rectangle itself, isUnplaced for the children that
 * wait for a layout. Once a frame, before the canvases are written, SizeWatches tells the
 * followers of sizes that have changed.
 */
#include "engine/ui/RectTransform.h"

#include "engine/core/Single.h"
#include "engine/reactive/Subject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Screen.h"
#include "engine/ui/quads/CanvasOrder.h"

namespace Engine {

REGISTER(RectTransform)

// Those whose size somebody follows.
struct SizeWatches {
  std::vector<Ref<RectTransform>> rectangles;

  static void Tell() {
    auto& watches = Single<SizeWatches>().rectangles;
    std::erase_if(watches, [](const Ref<RectTransform>& each) { return !each; });
    // By index, since a follower may call OnSizeChanged on another rectangle and make this list
    // grow.
    for (std::size_t i = 0; i < watches.size(); ++i) {
      RectTransform& place = *watches[i];
      if (place.toldSize == place.Size()) continue;
      place.toldSize = place.Size();
      place.sizeChanged->OnNext();
    }
  }
};

namespace {
const FrameLoop::Hook sizeHook(Phase::Drawing, &SizeWatches::Tell, -100);
}

void Ui::ForceLayout() { SizeWatches::Tell(); }

RectTransform::RectTransform() = default;
RectTransform::~RectTransform() = default;

RectTransform* RectTransform::Of(const Engine::Transform* transform) {
  if (!transform || &transform->Class() != &ClassOf<RectTransform>()) return nullptr;
  return const_cast<RectTransform*>(static_cast<const RectTransform*>(transform));
}

void RectTransform::Resolve() {
  Engine::Rect area;
  if (RectTransform* above = Above()) {
    area = above->Rect();
    if (above->isUnplaced) {
      // Cleared before Place, so that children that are read while it runs don't start it again.
      above->isUnplaced = false;
      if (LayoutGroup* layout = above->Parts().Layout; layout && layout->Enabled()) layout->Place();
    }
  }
  isStale = false;
  vec2 low = anchorMin, high = anchorMax, more = sizeDelta;
  if (Parts().Canvas && Parts().Canvas->IsRoot()) {
    // It covers the screen. What its data says holds when it is put into another canvas.
    Screen::Follow(*this);
    area = Screen::CanvasArea();
    low = more = vec2(0);
    high = vec2(1);
  }
  // Stretched over a parent of 400 x 300, with a size delta of -20, -20, it has a room of 400 x
  // 300 and a size of 380 x 280. With the pivot in the middle, rect then runs from -190, -140 to
  // 190, 140.
  const vec2 room = (high - low) * area.Size();
  // The fitted size goes back into sizeDelta, so that SizeDelta() agrees with the size that is
  // used.
  if (const ContentFit* fit = Parts().Fit; fit && fit->Enabled()) sizeDelta = more = fit->Fitted(room + more) - room;
  const vec2 size = room + more;
  if (size != rect.Size()) isUnplaced = true;
  rect = Engine::Rect::Sized(vec2(0) - pivot * size, size);
  anchorPoint = area.min + low * area.Size() + pivot * room;
  KeepLocalPosition(vec3(anchorPoint + anchoredPosition, LocalPosition().z));
}

// A child resolves its parent before itself, so it can't be fresh below a stale one. A plain
// transform ends the walk: what stands beneath it has no rectangle above.
void RectTransform::MarkStale() {
  // What stands in a stale rectangle is stale itself.
  if (isStale) return;
  isStale = true;
  MarkMoved();
  for (const Engine::Transform* child : Children())
    if (RectTransform* place = Of(child)) place->MarkStale();
}

// The children turn stale so that the next read of one comes to Resolve, which runs the layout.
void RectTransform::MarkUnplaced() {
  isUnplaced = true;
  for (const Engine::Transform* child : Children())
    if (RectTransform* place = Of(child)) place->MarkStale();
}

void RectTransform::MarkWantedSize() {
  if (Parts().Fit) MarkStale();
  RectTransform* above = Above();
  if (!above || !above->Parts().Layout) return;
  above->MarkUnplaced();
  above->MarkWantedSize();
}

void RectTransform::Write(vec2& field, vec2 value) {
  // Lets a waiting layout place this child first; otherwise that would happen after the write and
  // could undo it.
  ResolvePlace();
  if (field == value) return;
  field = value;
  MarkStale();
}

void RectTransform::SetAnchors(vec2 min, vec2 max) {
  SetAnchorMin(min);
  SetAnchorMax(max);
}

void RectTransform::SetSizeDelta(vec2 value) {
  if (SizeDelta() == value) return;
  Write(sizeDelta, value);
  const RectTransform* above = Above();
  if (above && above->Parts().Layout && !above->Parts().Layout->DecidesSizes()) MarkWantedSize();
}

// Moving leaves the size as it is, so the position is set at once, without another Resolve.
void RectTransform::SetAnchoredPosition(vec2 value) {
  ResolvePlace();
  if (anchoredPosition == value) return;
  anchoredPosition = value;
  KeepLocalPosition(vec3(anchorPoint + anchoredPosition, LocalPosition().z));
  MarkMoved();
}

void RectTransform::Fill() {
  SetAnchors(vec2(0), vec2(1));
  SetSizeDelta(vec2(0));
  SetAnchoredPosition(vec2(0));
}

std::array<vec3, 4> RectTransform::WorldCorners() const {
  const mat4& toWorld = LocalToWorld();
  const auto corner = [&](float x, float y) { return vec3(toWorld * vec4(x, y, 0, 1)); };
  return {corner(rect.min.x, rect.min.y), corner(rect.min.x, rect.max.y), corner(rect.max.x, rect.max.y), corner(rect.max.x, rect.min.y)};
}

Engine::Rect RectTransform::WorldArea() const {
  const std::array<vec3, 4> corners = WorldCorners();
  Engine::Rect area{vec2(corners[0]), vec2(corners[0])};
  for (const vec3& corner : corners) area = {glm::min(area.min, vec2(corner)), glm::max(area.max, vec2(corner))};
  return area;
}

Observable<Unit> RectTransform::OnSizeChanged() {
  if (!sizeChanged) {
    sizeChanged = std::make_unique<Subject<Unit>>();
    toldSize = Size();
    Single<SizeWatches>().rectangles.push_back(Ref<RectTransform>(this));
  }
  return *sizeChanged;
}

void RectTransform::OnLocalPositionSet() { anchoredPosition = vec2(LocalPosition()) - anchorPoint; }

void RectTransform::OnParentChanged(bool keepsWorld) {
  if (keepsWorld) {
    const RectTransform* above = Above();
    // Reads rect itself, which still holds the size from before; Rect() could resolve against the
    // new parent. A width of 100, stretched over a new parent of 400, gives a size delta of -300.
    sizeDelta = rect.Size() - (anchorMax - anchorMin) * (above ? above->Size() : vec2(0));
  }
  MarkStale();
}

void RectTransform::OnChildrenChanged() {
  if (!Parts().Layout) return;
  Parts().Layout->ForgetPlaces();
  MarkUnplaced();
  MarkWantedSize();
}

void RectTransform::OnTookOver() {
  // As in content: without a word on its size a rectangle covers its parent. Popups begin so.
  anchorMin = sizeDelta = vec2(0);
  anchorMax = vec2(1);
}

void RectTransform::OnComponentsChanged() {
  // Forgotten first, because MarkWantedSize below already asks for Parts() again.
  knowsParts = false;
  CanvasOrder::Changed();
  MarkStale();
  // Needed besides MarkStale, as Resolve by itself asks for a new placing only when the size has
  // changed.
  MarkUnplaced();
  MarkWantedSize();
}

const RectParts& RectTransform::Parts() const {
  if (knowsParts) return parts;
  auto& self = const_cast<RectTransform&>(*this);
  // Set before the walk, so that a call of Parts() from within it returns at once.
  self.knowsParts = true;
  self.parts = {};
  Host()->ForEachComponent([&](Component& component) {
    if (component.IsLeaving()) return;
    if (auto* part = dynamic_cast<UiComponent*>(&component)) part->Enlist(self.parts);
  });
  return parts;
}

}  // namespace Engine
