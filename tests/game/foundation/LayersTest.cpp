/*
 * Checks how layers, tags and sorting layers are told apart and turned into numbers, including
 * what names outside the tables give.
 */
#include "game/foundation/objects/Layers.h"

#include <gtest/gtest.h>

#include "engine/core/SceneObject.h"
#include "game/foundation/objects/Tags.h"
#include "game/foundation/rendering/SortingLayers.h"

namespace Radez::QV {
namespace {

TEST(Layers, AndTagsTellObjectsApart) {
  const auto object = Engine::NewObject("object");
  object->SetLayer(Layers::GimmickWalkable);
  EXPECT_FALSE(Layers::IsGimmick(object));
  object->SetLayer(19);
  EXPECT_TRUE(Layers::IsGimmick(object));
  // A mask has one bit for each layer: 8192 is 1 << 13 and 16384 is 1 << 14.
  EXPECT_EQ(Layers::Mask(Layers::Ally, Layers::Enemy), 8192u + 16384u);

  EXPECT_FALSE(Tags::IsZadezede(object));
  object->SetTag(std::string(Tags::GimmickZadezedeLarge));
  EXPECT_TRUE(Tags::IsZadezede(object));
  EXPECT_EQ(Tags::ValueToId("Actor/Ally"), 7);
  // Case matters, and an unknown tag gives -1.
  EXPECT_EQ(Tags::ValueToId("actor/ally"), -1);
}

TEST(Layers, OfTheInterfaceHaveTheirHeight) {
  EXPECT_EQ(SortingLayers::NameToValue(SortingLayers::Popup), 5);
  EXPECT_EQ(SortingLayers::NameToValue(SortingLayers::Background), -2);
  // An unknown sorting layer gives 0 instead, so the result does not show that the name was wrong.
  EXPECT_EQ(SortingLayers::NameToValue("popup"), 0);
}

}  // namespace
}  // namespace Radez::QV
