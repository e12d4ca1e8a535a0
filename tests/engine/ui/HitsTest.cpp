/*
 * Checks which objects HitsAt finds under a point and in what order, front to back. The fixture
 * builds popups, each a canvas with its own raycaster and a picture in the middle, and joins the
 * names of the hits into one text. The tests then change sorting, switches, masks, turns and the
 * screen's size, and ask again at points given in canvas units from the centre. An extra raycaster
 * that catches every point shows what comes last.
 */
#include "engine/ui/Hits.h"

#include <gtest/gtest.h>

#include "engine/ui/Graphic.h"
#include "engine/ui/Screen.h"
#include "tests/support/Stage.h"

namespace Engine {
namespace {

// Reports its host at every point asked for, with the lowest depth and order there are, so that it
// is found behind everything else.
class CatchAll : public Raycaster {
  FIELDS(CatchAll)

public:
  void AddHits(vec2 screenPoint, std::vector<TouchHit>& hits) override {
    constexpr int least = std::numeric_limits<int>::min();
    hits.push_back({.Object = Ref<SceneObject>(Host()),
                    .Module = Ref<Raycaster>(this),
                    .Depth = least,
                    .SortingLayer = -2,
                    .SortingOrder = least,
                    .ScreenPoint = screenPoint});
  }
  int SortPriority() const override { return std::numeric_limits<int>::min(); }
};
REGISTER(CatchAll)

class Hits : public testing::Test {
protected:
  // A canvas on the screen with a picture in its middle.
  Ref<Canvas> Popup(const std::string& name, int order, Ref<Transform> parent = {}) {
    // The root has a name of its own, so a hit is seen to report the picture and not the canvas
    // that holds it.
    const Ref<SceneObject> root = NewObject(name + " root", parent);
    const Ref<Canvas> canvas = root->AddComponent<Canvas>();
    canvas->SetOverrideSorting(true);
    canvas->SetSortingLayer("Popup");
    canvas->SetSortingOrder(order);
    // A canvas needs a raycaster to be hit. The popups bring their own, which tests can then
    // switch off or destroy.
    root->AddComponent<Raycaster>();
    stage.Place(name, vec2(0), vec2(100), root->Transform())->AddComponent<Image>();
    return canvas;
  }
  // The names of what lies at a point, in canvas units from the centre.
  static std::string At(vec2 point, const Ref<SceneObject>& except = {}) {
    std::string names;
    // HitsAt wants a point on the screen, so the canvas point is converted first.
    for (const TouchHit& hit : HitsAt(Screen::FromCanvas(point), except)) names += (names.empty() ? "" : " ") + hit.Object->Name();
    return names;
  }

  Stage stage;
};

TEST_F(Hits, ComeFromTheFront) {
  stage.Place("behind", vec2(0), vec2(400))->AddComponent<Image>();
  stage.Place("before", vec2(0), vec2(400))->AddComponent<Image>();
  const Ref<Canvas> first = Popup("first", 3), second = Popup("second", 3), filter = Popup("filter", 1);
  EXPECT_EQ(At({0, 0}), "second first filter before behind");
  // An index of -1 moves it behind its last sibling, which puts it in front of the popup of equal
  // order.
  first->Transform()->SetSiblingIndex(-1);
  EXPECT_EQ(At({0, 0}), "first second filter before behind") << "of equal ones the later sibling";
  // Leaving out an object leaves out what is below it too: the picture is a child of the host
  // named here.
  EXPECT_EQ(At({0, 0}, Ref<SceneObject>(first->Host())), "second filter before behind");
  Destroy(first->Host());
  second->Host()->SetActive(false);
  // An unknown layer is no error. With an order of -1 the filter falls behind the plain images.
  filter->SetSortingLayer("no such layer");
  filter->SetSortingOrder(-1);
  EXPECT_EQ(At({0, 0}), "before behind filter") << "also within the frame";
  // The popup's picture reaches only 50 units from the centre, the two images 200.
  EXPECT_EQ(At({0, 100}), "before behind");

  const Ref<CatchAll> floor = NewObject("floor")->AddComponent<CatchAll>();
  EXPECT_EQ(At({0, 0}), "before behind filter floor");
  EXPECT_EQ(At({0, 600}), "floor");
  floor->SetEnabled(false);
  EXPECT_EQ(At({0, 600}), "");
}

TEST_F(Hits, DependOnWhatStandsAbove) {
  // The inner popup hangs below the outer one, so it can be seen which switches reach down to it.
  const Ref<Canvas> outer = Popup("outer", 1), inner = Popup("inner", 2, Ref<Transform>(outer->Transform()));
  const Ref<CanvasGroup> group = outer->Host()->AddComponent<CanvasGroup>();
  const Ref<Raycaster> ear = outer->GetComponent<Raycaster>(), innerEar = inner->GetComponent<Raycaster>();
  struct Case {
    const char* why;
    std::function<void(bool)> change;  // there and back
    const char* hits;
  };
  // Each change takes a flag, true to make it and false to undo it, so that every case starts from
  // the same scene.
  const Case cases[] = {
      {"as it is", [](bool) {}, "inner outer"},
      {"canvas off", [&](bool on) { outer->SetEnabled(!on); }, ""},
      {"inner canvas off", [&](bool on) { inner->SetEnabled(!on); }, "outer"},
      {"deaf with all canvases inside", [&](bool on) { ear->SetEnabled(!on); }, ""},
      {"inner one deaf", [&](bool on) { innerEar->SetEnabled(!on); }, "outer"},
      {"unseen still takes touches", [&](bool on) { group->SetAlpha(on ? 0 : 1); }, "inner outer"},
      {"lets touches through", [&](bool on) { group->SetBlocksTouches(!on); }, ""},
      {"camera off",
       [&](bool on) {
         // Any component that can be switched off stands for one.
         const Ref<CanvasGroup> camera = stage.Place("camera", vec2(0), vec2(0))->AddComponent<CanvasGroup>();
         camera->SetEnabled(false);
         // Undoing it hands over an empty reference, which leaves the canvas without a camera, as
         // it was.
         outer->SetWorldCamera(on ? Ref<Component>(camera) : Ref<Component>());
       },
       ""},
  };
  for (const Case& each : cases) {
    each.change(true);
    EXPECT_EQ(At({0, 0}), each.hits) << each.why;
    each.change(false);
  }
  // A canvas that never had an ear is deaf alone.
  Destroy(ear);
  // Unlike a raycaster that is switched off, a destroyed one does not silence the canvases inside.
  EXPECT_EQ(At({0, 0}), "inner");
}

TEST_F(Hits, CountInsideTheRectangleAsItIsSeen) {
  // The mask spans -100 to 100 across. The area in it reaches from -20 to 180, so 90 lies in both
  // and 120 only in the area.
  const Ref<SceneObject> mask = stage.Place("mask", vec2(0, -200), vec2(200, 100)),
                         turned = stage.Place("turned", vec2(0, 200), vec2(200, 40));
  mask->AddComponent<RectMask>();
  stage.Place("masked", vec2(80, -200), vec2(200, 300), mask->Transform())->AddComponent<RaycastArea>();
  turned->AddComponent<Image>();
  // A quarter turn makes the 200 by 40 image stand upright, from 100 to 300 in height and 20 to
  // either side. So 290 is now inside, and 90 to the side is not.
  turned->Transform()->SetEuler({0, 0, 90});
  EXPECT_EQ(At({90, -200}), "masked");
  EXPECT_EQ(At({120, -200}), "") << "outside the mask";
  EXPECT_EQ(At({0, 290}), "turned");
  EXPECT_EQ(At({90, 200}), "");
  // Half as long, it only reaches from 150 to 250.
  turned->Transform()->SetLocalScale({0.5f, 1, 1});
  EXPECT_EQ(At({0, 290}), "");
  turned->Transform()->SetEuler({0, 90, 0});
  EXPECT_EQ(At({0, 200}), "") << "seen edge on";
  // Facing the front again it would be hit here, so the empty result is due to the switch below.
  turned->Transform()->SetEuler({0, 0, 0});
  turned->GetComponent<Image>()->SetTakesTouches(false);
  EXPECT_EQ(At({0, 200}), "");
}

TEST_F(Hits, FollowTheScreen) {
  stage.Place("edge", vec2(0), vec2(0))->AddComponent<RaycastArea>();
  RectTransform& edge = *RectTransform::Of(stage.Find("edge"));
  edge.Fill();
  // The rectangle was stretched before this and has to follow. 1080 by 2400 pixels at 1.5 pixels a
  // unit make 720 by 1600 units.
  Screen::Set(1080, 2400);
  EXPECT_EQ(ToText(edge.Size()), "(720.0, 1600.0)");
  EXPECT_EQ(HitsAt({540, 2399}).size(), 1u);
  // Screen points count from the bottom left, local ones from the centre, so the bottom right
  // corner is half the size away: 360 and -800. The next line goes the same way back.
  EXPECT_EQ(ToText(*Ui::ScreenPointToLocal(edge, {1080, 0})), "(360.0, -800.0)");
  EXPECT_EQ(ToText(Ui::LocalToScreenPoint(edge, {360, -800})), "(1080.0, 0.0)");
}

}  // namespace
}  // namespace Engine
