/*
 * Checks the meshes that images build for their kinds: filled, sliced and tiled. The fixture has
 * one image of 200 by 100 units and an asset set that owns the sprites made for it. The main
 * measure is the area of all quads as a part of the rectangle, which shows gaps and overlaps at
 * once. Two short tests cover the native size and the lookup of sprites by number.
 */
#include <gtest/gtest.h>

#include "engine/ui/Graphic.h"
#include "tests/support/Stage.h"

namespace Engine {
namespace {

class Images : public testing::Test {
protected:
  // The pixels are all zero, since only the size of the picture matters here. Four bytes go to
  // each.
  Ref<Sprite> MakeSprite(int width, int height) {
    const Ref<Texture> texture = assets->Add(std::make_unique<Texture>());
    texture->SetPixels({width, height, std::vector<std::uint8_t>(std::size_t{4} * width * height)});
    const Ref<Sprite> sprite = assets->Add(std::make_unique<Sprite>());
    sprite->SetTexture(texture);
    return sprite;
  }
  // Of all quads, in parts of the rectangle.
  static float CoveredBy(Image& image) {
    float twice = 0;
    const auto& vertices = image.Mesh().Vertices();
    for (std::size_t quad = 0; quad < vertices.size(); quad += 4)
      for (std::size_t i = 0; i < 4; ++i) {
        const vec3 from = vertices[quad + i].position, to = vertices[quad + (i + 1) % 4].position;
        twice += to.x * from.y - from.x * to.y;
      }
    const vec2 size = image.Rectangle()->Size();
    return twice / 2 / (size.x * size.y);
  }

  Stage stage;
  std::shared_ptr<AssetSet> assets = std::make_shared<AssetSet>();
  Ref<Image> image = stage.Place("image", vec2(0), vec2(200, 100))->AddComponent<Image>();
};

TEST_F(Images, FillAsFarAsTheyAreTold) {
  image->SetKind(ImageKind::Filled);
  struct Case {
    FillWay way;
    vec2 first;  // a point that belongs to the smallest filling
  };
  const Case cases[] = {{FillWay::Right, {-90, 0}}, {FillWay::Left, {90, 0}},      {FillWay::Up, {0, -45}},
                        {FillWay::Down, {0, 45}},   {FillWay::Clockwise, {2, 45}}, {FillWay::CounterClockwise, {-2, 45}}};
  for (const Case& each : cases) {
    image->SetWay(each.way);
    // Amounts outside 0 to 1 are included to show that they are held at the ends: -1 covers
    // nothing and 3 everything.
    for (const float amount : {-1.0f, 0.0f, 0.25f, 0.5f, 0.75f, 1.0f, 3.0f}) {
      image->SetFillAmount(amount);
      EXPECT_NEAR(CoveredBy(*image), std::clamp(amount, 0.0f, 1.0f), 0.001f) << static_cast<int>(each.way);
    }
    // The area is the same for each way, so a point tells them apart. A quarter to the Right
    // covers -100 to -50 across and holds -90, while Clockwise begins at the top and goes right.
    image->SetFillAmount(0.25f);
    image->Mesh();
    EXPECT_TRUE(image->MeshBounds().Contains(each.first)) << static_cast<int>(each.way);
  }
}

TEST_F(Images, KeepTheirBordersWhenStretched) {
  const Ref<Sprite> sprite = MakeSprite(40, 40);
  sprite->SetBorder({10, 10, 20, 10});
  image->SetSprite(sprite);
  image->SetKind(ImageKind::Sliced);
  const auto corner = [&] {  // of the part at the bottom left
    // The corners run clockwise from the bottom left, so the third is the inner one, where the
    // borders meet the middle. A border of 10 in 40 pixels gives a uv of 0.25.
    const Picture::Vertex& vertex = image->Mesh().Vertices()[2];
    return ToText(vec2(vertex.position)) + ToText(vertex.uv);
  };
  EXPECT_EQ(image->Mesh().Vertices().size(), 9 * 4u);
  EXPECT_EQ(corner(), "(-90.0, -40.0)(0.2, 0.2)");  // rounded texts of 0.25
  // The left and right borders need 10 + 20 = 30 units but get 15, so every border is halved. The
  // corner moves to -7.5 + 5 = -2.5 across and -50 + 5 = -45 up.
  image->Rectangle()->SetSizeDelta({15, 100});
  EXPECT_EQ(corner(), "(-2.5, -45.0)(0.2, 0.2)") << "too narrow: all borders shrink together";
  EXPECT_NEAR(CoveredBy(*image), 1, 0.001f);
  image->SetKind(ImageKind::Tiled);
  image->Rectangle()->SetSizeDelta({55, 45});
  // Between the borders 25 by 25 units remain for a middle of 10 by 20, so it takes 3 tiles across
  // and 2 up, the last ones cut. That makes 4 corners, 2 * 3 at top and bottom, 2 * 2 at the sides
  // and 3 * 2 inside.
  EXPECT_EQ(image->Mesh().Vertices().size(), (4 + 2 * 3 + 2 * 2 + 3 * 2) * 4u);
  EXPECT_NEAR(CoveredBy(*image), 1, 0.001f);
}

TEST_F(Images, TakeTheSizeOfTheirPicture) {
  // Stretched to its parent, so that the native size has to come out right whatever the anchors
  // are.
  image->Rectangle()->Fill();
  image->SetSprite(MakeSprite(64, 32));
  image->SetNativeSize();
  EXPECT_EQ(ToText(image->Rectangle()->Size()), "(64.0, 32.0)");
}

TEST_F(Images, AreFoundByNumberInTheirPackage) {
  const Ref<SpritePackage> package = assets->Add(std::make_unique<SpritePackage>());
  const Ref<Sprite> first = MakeSprite(1, 1), second = MakeSprite(1, 1);
  // The entries are reached through the record of the type, by the field's name. The cast from an
  // untyped pointer has to name the field's exact type.
  auto& settings = *static_cast<std::vector<SpritePackage::Entry>*>(RecordTypeOf<SpritePackage>().Find("settings")->In(package.Get()));
  // Number 7 is there twice, and the first entry wins. A number that is missing gives an empty
  // reference.
  settings = {{7, first}, {7, second}, {9, second}};
  EXPECT_EQ(package->Find(7), first);
  EXPECT_EQ(package->Find(9), second);
  EXPECT_FALSE(package->Find(8));
}

}  // namespace
}  // namespace Engine
