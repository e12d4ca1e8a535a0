#include "engine/ui/RectTransform.h"

#include <gtest/gtest.h>

#include "engine/reactive/Observable.h"
#include "engine/ui/Screen.h"
#include "tests/support/Stage.h"

namespace Engine {
namespace {

void ExpectRect(const Rect& rect, vec2 min, vec2 max) {
  EXPECT_EQ(ToText(rect.min), ToText(min));
  EXPECT_EQ(ToText(rect.max), ToText(max));
}

TEST(RectTransforms, FollowFromTheirParents) {
  struct Case {
    vec2 anchorMin, anchorMax, pivot, position, sizeDelta, parentSize;
    vec2 min, max, corner;  // of the rectangle, and its bottom left in the parent
  };
  const Case cases[] = {
      {{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {10, 20}, {40, 60}, {200, 100}, {-20, -30}, {20, 30}, {-10, -10}},
      {{0, 1}, {0, 1}, {0, 1}, {5, -5}, {40, 60}, {200, 100}, {0, -60}, {40, 0}, {-95, -15}},
      {{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 0}, {0, 0}, {200, 100}, {-100, -50}, {100, 50}, {-100, -50}},
      {{0, 0}, {1, 0.5f}, {0, 0.5f}, {10, 0}, {-20, 10}, {300, 80}, {0, -25}, {280, 25}, {-140, -45}},
  };
  Stage stage;
  const Ref<SceneObject> parent = stage.Place("parent", vec2(0), vec2(1)),
                         child = stage.Place("child", vec2(0), vec2(1), parent->Transform());
  RectTransform &outer = *RectTransform::Of(parent), &inner = *RectTransform::Of(child);
  for (const Case& each : cases) {
    outer.SetSizeDelta(each.parentSize);
    inner.SetAnchors(each.anchorMin, each.anchorMax);
    inner.SetPivot(each.pivot);
    inner.SetSizeDelta(each.sizeDelta);
    inner.SetAnchoredPosition(each.position);
    ExpectRect(inner.Rect(), each.min, each.max);
    EXPECT_EQ(ToText(vec2(inner.WorldCorners()[0])), ToText(each.corner));
  }
}

}  // namespace
}  // namespace Engine
