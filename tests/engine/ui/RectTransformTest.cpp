/*
 * Checks how rectangles follow from anchors, pivot, position and size, and which of these values
 * stay when something around them changes. Most tests put a child under a parent on a stage,
 * change one of the two and read the child's rectangle locally or in the world. What was written
 * to a child is kept, and its place and size are worked out anew from the parent. The last test
 * covers the event for a new size, which comes with the frames and not with the read.
 */
#include "engine/ui/RectTransform.h"

#include <gtest/gtest.h>

#include "engine/reactive/Observable.h"
#include "engine/ui/Screen.h"
#include "tests/support/Stage.h"
#include "tests/support/Trace.h"

namespace Engine {
namespace {

// Compares the printed text, so differences too small to be printed do not count.
void ExpectRect(const Rect& rect, vec2 min, vec2 max) {
  EXPECT_EQ(ToText(rect.min), ToText(min));
  EXPECT_EQ(ToText(rect.max), ToText(max));
}

TEST(RectTransforms, FollowFromTheirParents) {
  struct Case {
    vec2 anchorMin, anchorMax, pivot, position, sizeDelta, parentSize;
    vec2 min, max, corner;  // of the rectangle, and its bottom left in the parent
  };
  // The size is the parent's size times the distance between the anchors, plus the size delta. In
  // the last case that is 300 - 20 = 280 by 40 + 10 = 50. Its pivot lies at -150 + 10 = -140 and,
  // half way between the anchors at -40 and 0, at -20. The lower edge is 25 below that, at -45.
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
    // The parent is centred on the origin with no scale, so world corners are also places in the
    // parent.
    EXPECT_EQ(ToText(vec2(inner.WorldCorners()[0])), ToText(each.corner));
  }
}

TEST(RectTransforms, KeepWhatWasWrittenWhenTheRestChanges) {
  Stage stage;
  const Ref<SceneObject> parent = stage.Place("parent", vec2(0), vec2(200, 100));
  RectTransform& outer = *RectTransform::Of(parent);
  RectTransform& inner = *RectTransform::Of(stage.Place("child", vec2(0), vec2(40), parent->Transform()));

  // A map turns about the hero by its pivot alone.
  inner.SetPivot({1, 0});
  EXPECT_EQ(ToText(inner.AnchoredPosition()), "(0.0, 0.0)");
  // The anchored position stays zero while the pivot goes to the lower right, so the rectangle
  // itself shifts about it.
  ExpectRect(inner.Rect(), {-40, 0}, {0, 40});
  inner.SetAnchors({1, 1}, {1, 1});
  inner.SetLocalPosition({0, 0, 0});
  // The anchor is now the parent's upper right corner at (100, 50), and local zero lies that far
  // back from it.
  EXPECT_EQ(ToText(inner.AnchoredPosition()), "(-100.0, -50.0)");
  inner.SetAnchoredPosition({-10, -10});
  EXPECT_EQ(ToText(inner.LocalPosition()), "(90.0, 40.0, 0.0)");
  outer.SetSizeDelta({400, 400});
  outer.SetPivot({0, 0});
  // Local positions count from the parent's pivot, now its lower left corner, so the anchor is at
  // 400 and the child at 400 - 10.
  EXPECT_EQ(ToText(inner.LocalPosition()), "(390.0, 390.0, 0.0)");

  inner.Fill();
  const Ref<SceneObject> copy = Instantiate(parent, Ref<Transform>(parent->Transform()->Parent()));
  RectTransform::Of(copy)->SetSizeDelta({10, 20});
  // The copied child took over its stretched anchors, not a fixed size, so it follows the copy of
  // the parent and leaves the first one alone.
  EXPECT_EQ(ToText(RectTransform::Of(copy->FindBelow("child"))->Size()), "(10.0, 20.0)");
  EXPECT_EQ(ToText(inner.Size()), "(400.0, 400.0)");
}

TEST(RectTransforms, ChangeTheirParentWithOrWithoutTheirPlace) {
  Stage stage;
  const Ref<SceneObject> small = stage.Place("small", vec2(-100, 0), vec2(100)), large = stage.Place("large", vec2(100, 50), vec2(300));
  large->Transform()->SetLocalScale(vec3(2));
  RectTransform& child = *RectTransform::Of(stage.Place("child", vec2(0), vec2(0), small->Transform()));
  child.Fill();
  child.SetParent(Ref<Transform>(large->Transform()), true);
  // The new parent has twice the scale, yet the child keeps its area in the world.
  EXPECT_EQ(child.WorldArea(), (Rect{{-150, -50}, {-50, 50}})) << "the same on the screen";
  child.SetParent(Ref<Transform>(small->Transform()), false);
  // The move that kept the area has changed the child's own values, so they are set afresh before
  // the other kind of move is tried.
  child.Fill();
  child.SetLocalScale(vec3(1));
  child.SetParent(Ref<Transform>(large->Transform()), false);
  // The large one is 300 * 2 = 600 wide and high about (100, 50), and the child's stretched
  // anchors now span all of it.
  EXPECT_EQ(child.WorldArea(), (Rect{{-200, -250}, {400, 350}})) << "covers the new parent";

  // Without a rectangle above, the parent is a point.
  const Ref<SceneObject> plain = NewObject("plain");
  plain->Transform()->SetPosition({7, 7, 0});
  child.SetParent(Ref<Transform>(plain->Transform()), false);
  EXPECT_EQ(child.WorldArea(), (Rect{{7, 7}, {7, 7}}));
  Destroy(child.Host());
  // The canvas gives the parent a rectangle, which would stretch a living child over the screen.
  // The child can still be read here, because a destroyed object goes only when the frames run.
  plain->AddComponent<Canvas>();
  EXPECT_EQ(child.WorldArea(), (Rect{{7, 7}, {7, 7}})) << "on its way out it stays where it was";
  FrameLoop::Steps(2);
}

TEST(RectTransforms, OfCanvasesCoverTheScreenUnlessTheyStandInAnother) {
  Stage stage;
  const Ref<SceneObject> cell = NewObject("cell");
  cell->AddComponent<Canvas>();
  const Ref<SceneObject> popup = Instantiate(cell, Ref<Transform>(&stage.CanvasPlace()));
  EXPECT_EQ(ToText(RectTransform::Of(popup)->Size()), "(720.0, 1280.0)");
  RectTransform::Of(cell)->SetAnchors(vec2(0.5f), vec2(0.5f));
  RectTransform::Of(cell)->SetSizeDelta({30, 40});
  // A canvas without a parent covers the screen and ignores what was written. The values are kept
  // all the same, and a copy under another canvas uses them.
  EXPECT_EQ(ToText(RectTransform::Of(cell)->Size()), "(720.0, 1280.0)");
  const Ref<SceneObject> copy = Instantiate(cell, Ref<Transform>(&stage.CanvasPlace()));
  EXPECT_EQ(ToText(RectTransform::Of(copy)->Size()), "(30.0, 40.0)");
}

TEST(RectTransforms, TellOnceWhenTheirSizeHasChanged) {
  Stage stage;
  const Ref<SceneObject> parent = stage.Place("parent", vec2(0), vec2(100));
  RectTransform& child = *RectTransform::Of(stage.Place("child", vec2(0), vec2(0), parent->Transform()));
  child.Fill();
  Trace trace;
  trace.Follow(child.OnSizeChanged());
  RectTransform& outer = *RectTransform::Of(parent);
  outer.SetSizeDelta({50, 50});
  outer.SetSizeDelta({60, 50});
  // The read already gives the newest size. The event waits for the frames, which makes one out of
  // the two changes.
  EXPECT_EQ(ToText(child.Size()), "(60.0, 50.0)");
  EXPECT_EQ(trace.Take(), "") << "never from inside a read";
  Stage::Frames(3);
  EXPECT_EQ(trace.Take(), ".");
  // A move without a new size must stay silent.
  outer.SetAnchoredPosition({1, 1});
  Stage::Frames();
  EXPECT_EQ(trace.Take(), "");
}

}  // namespace
}  // namespace Engine
