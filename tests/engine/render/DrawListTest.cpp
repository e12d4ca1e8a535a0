/*
 * Checks which items of a picture DrawList keeps for a view, in what order it draws them and how
 * many calls that takes. Each case fills the picture, and Draw builds the list and flattens its
 * runs, solid ones first, into pairs of way and distance. The distances differ within a case that
 * checks order, so they serve as names for the items.
 */
#include "engine/render/window/DrawList.h"

#include <gtest/gtest.h>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Shapes.h"

namespace Engine {
namespace {

using Way = DrawList::Way;

// Looks along z from the origin.
struct DrawListTest : testing::Test {
  DrawListTest() {
    picture.resources = &resources;
    view.projection = glm::perspectiveLH_NO(glm::radians(60.0f), 1.0f, 0.1f, 100.0f);
  }
  // The reference points into picture.items, so it holds only until the next Add, which may move
  // the items.
  Picture::Item& Add(vec3 place, float size = 1) {
    Picture::Item& item = picture.items.emplace_back();
    item.world = glm::scale(glm::translate(mat4(1), place), vec3(size));
    item.mesh = ball;
    return item;
  }
  // How each instance is drawn and how far away it is, in drawing order.
  std::vector<std::pair<Way, float>> Draw() {
    list.Build(picture, view, 1280);
    std::vector<std::pair<Way, float>> drawn;
    // A run is a range of instances, or for Quads a range of quads in the picture's own vertices,
    // four corners each. The distance is therefore read from a corner's z there, and otherwise
    // from the last number of the third row, the z of the item's place.
    for (const auto& runs : {list.SolidRuns(), list.OtherRuns()})
      for (const DrawList::Run& run : runs)
        for (std::uint32_t i = 0; i < run.count; ++i)
          drawn.emplace_back(run.way, run.way == Way::Quads ? picture.world.vertices[(run.first + i) * 4].position.z
                                                            : list.Instances()[run.first + i].rows[2].w);
    return drawn;
  }

  DrawResources resources;
  MeshId ball = resources.AddMesh(Shapes::Sphere());
  Picture picture;
  Picture::View view;
  DrawList list;
};

// At a distance of 7 the view reaches 7 * tan(30°), about 4, to each side, so the ball at x = 9 is
// out. The others that drop out are on layer 4, behind the camera, past the far plane at 100, or
// without a mesh.
TEST_F(DrawListTest, LeavesOutWhatTheCameraDoesNotSee) {
  view.layers = 1u << 3;
  Add({0, 0, 5}).layer = 3;
  Add({0, 0, 6}).layer = 4;
  Add({0, 0, -5}).layer = 3;
  Add({9, 0, 7}).layer = 3;
  Add({9, 0, 8}, 12).layer = 3;  // its middle is aside, but it reaches in
  // Planks beside the view: an upright one stays out of it, one that lies across does not.
  for (const float turn : {0.0f, 90.0f}) {
    Picture::Item& plank = Add({9, 0, 7.5f});
    // The stretch to 20 is applied first, along the plank's own y, and the turn after it. At 90
    // degrees the long side thus lies along x and reaches into the view.
    plank.world = plank.world * glm::rotate(mat4(1), glm::radians(turn), Axis::Forward) * glm::scale(mat4(1), vec3(0.2f, 20, 0.2f));
    plank.layer = 3;
  }
  Add({0, 0, 200}).layer = 3;
  // The item keeps the id of a mesh that has been removed, and must be left out rather than drawn.
  Picture::Item& gone = Add({0, 0, 9});
  gone.layer = 3;
  gone.mesh = resources.AddMesh(Shapes::Box());
  resources.RemoveMesh(gone.mesh);
  Picture::Item& sky = Add({0, 0, 50}, 40);
  sky.layer = 3;
  // A backdrop goes behind the other solid things, so it is drawn last of them although it is
  // larger than all.
  sky.isBackdrop = true;
  // The large one first, but not what the others hide.
  EXPECT_EQ(Draw(), (std::vector<std::pair<Way, float>>{{Way::Solid, 8}, {Way::Solid, 5}, {Way::Solid, 7.5f}, {Way::Solid, 50}}));
}

// A fading item with a rim takes three draws: Veil, FadingRim, Fading. What mixes is sorted by
// order first and only then from far to near, so 9, 6, 4 come before 20.
TEST_F(DrawListTest, DrawsSolidThingsThenFadingOnesThenWhatMixesFromFarToNear) {
  Add({0, 0, 4}).colour.a = 0.5f;
  Add({0, 0, 9}).surface = Picture::Item::Surface::Add;
  Picture::Item& fading = Add({0, 0, 3});
  fading.visibility = 0.5f;
  fading.rimWidth = 2;
  Add({0, 0, 5}).rimWidth = 2;
  Picture::Item& onTop = Add({0, 0, 20});
  onTop.surface = Picture::Item::Surface::Mix;
  // By distance alone it would be the first of the mixed ones; the higher order puts it last.
  onTop.order = 1;
  // Quads of the world take part in the same sorting: at 6 they belong between the items at 9 and
  // 4.
  for (Picture::Vertex& corner : picture.world.Add({}, 1)) corner.position.z = 6;
  EXPECT_EQ(Draw(), (std::vector<std::pair<Way, float>>{{Way::Solid, 5},
                                                        {Way::Rim, 5},
                                                        {Way::Veil, 3},
                                                        {Way::FadingRim, 3},
                                                        {Way::Fading, 3},
                                                        {Way::Mixed, 9},
                                                        {Way::Quads, 6},
                                                        {Way::Mixed, 4},
                                                        {Way::Mixed, 20}}));
}

// Toon shading tells a figure from scenery here: the ball at 9 comes first, then the marks, then
// the figure at 4, then the glass.
TEST_F(DrawListTest, AMarkIsPaintedOverAllSceneryAndBelowTheFigures) {
  Add({0, 0, 4}, 12).shading = Picture::Shading::Toon;  // so large that it would be the first
  Add({0, 0, 5}).colour.a = 0.5f;
  // The upper mark is added first and is also the farther one, at 7. Only its order can bring it
  // after the mark at 6.
  for (const int layer : {1, 0}) {
    Picture::Item& mark = Add({0, 0, 6 + layer});
    mark.surface = Picture::Item::Surface::Mix;
    mark.order = DrawList::FirstOrderOfMarks + layer;
  }
  Add({0, 0, 9});
  EXPECT_EQ(Draw(),
            (std::vector<std::pair<Way, float>>{{Way::Solid, 9}, {Way::Mark, 6}, {Way::Mark, 7}, {Way::Solid, 4}, {Way::Mixed, 5}}));
}

// Alike means the same mesh, the same level of detail and the same turning direction: 50 boxes, 50
// balls, 100 small far balls and one mirrored ball give four runs.
TEST_F(DrawListTest, DrawsManyAlikeWithOneCall) {
  const MeshId box = resources.AddMesh(Shapes::Box());
  for (int i = 0; i < 100; ++i) {
    Add({0, 0, 5}).mesh = i % 2 ? ball : box;
    Add({0, 0, 90}, 0.5f);  // shows the stand-in for few pixels
  }
  Add({0, 0, 5}).world[0].x = -1;  // mirrored: its triangles turn the other way
  Draw();
  std::vector<std::uint32_t> counts;
  for (const DrawList::Run& run : list.SolidRuns()) counts.push_back(run.count);
  // The order of the runs does not matter here, only their sizes.
  std::ranges::sort(counts);
  EXPECT_EQ(counts, (std::vector<std::uint32_t>{1, 50, 50, 100}));
}

TEST_F(DrawListTest, FiguresOfOneMeshTakeOneCallAndEachFindsItsBones) {
  picture.bones.resize(40);
  // The figures differ only in where their bones begin. That number travels with the instance, in
  // finish.z, so it does not split the run.
  for (const std::uint32_t first : {20, 0}) {
    Picture::Item& figure = Add({0, 0, 0});
    figure.firstBone = first;
    figure.boneCount = 20;
  }
  Draw();
  ASSERT_EQ(list.SolidRuns().size(), 1u);
  EXPECT_EQ(list.Instances()[0].finish.z, 20);
  EXPECT_EQ(list.Instances()[1].finish.z, 0);
}

}  // namespace
}  // namespace Engine
