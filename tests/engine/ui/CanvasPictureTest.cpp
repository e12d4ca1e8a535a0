/*
 * Checks how WriteCanvases turns the canvases of a stage into quads, batches and views of a
 * Picture. The fixture holds both: a test places graphics on the stage, writes the picture and
 * reads back colours, clips or view numbers. The picture is reused, so it is cleared before it is
 * written again. One test asks IsWorthDrawing after each writing, and the last counts allocations
 * over repeated frames.
 */
#include "engine/ui/quads/CanvasPicture.h"

#include <gtest/gtest.h>
#include <sanitizer/allocator_interface.h>

#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "tests/support/Stage.h"

namespace Engine {
namespace {

class Pictures : public testing::Test {
protected:
  Ref<Image> Add(const std::string& name, const Colour& colour, Ref<Transform> parent = {}) {
    const Ref<Image> image = stage.Place(name, vec2(0), vec2(100), parent)->AddComponent<Image>();
    image->SetColor(colour);
    return image;
  }
  // The colours of the quads from back to front.
  std::string Drawn() {
    // Without this the quads of the previous call would stay in the picture and show up in the
    // text again.
    picture.Clear();
    WriteCanvases(picture);
    std::ostringstream text;
    // A quad has four vertices, and the colour of its first stands for the whole. The hex digits
    // run alpha, blue, green, red, so opaque red reads ff0000ff.
    for (const Picture::Batch& batch : picture.canvas.batches)
      for (std::uint32_t quad = batch.first; quad < batch.first + batch.count; ++quad)
        text << std::hex << picture.canvas.vertices[quad * 4].colour << ' ';
    return text.str();
  }

  Stage stage;
  Picture picture;
};

TEST_F(Pictures, RestBehindAStillPopupUnlessItShowsWhatACameraFilms) {
  const Ref<Image> scenery = Add("scenery", Colour::Red), popup = Add("popup", Colour::Blue);
  const Ref<Canvas> front = popup->AddComponent<Canvas>();
  front->SetOverrideSorting(true);
  front->SetSortingLayer("Popup");
  AssetSet assets;
  const Ref<RenderTexture> film = assets.Add(std::make_unique<RenderTexture>());
  // Plays one frame and asks whether it differs enough to be drawn. IsWorthDrawing takes no
  // picture, so it must follow the writing it judges.
  const auto isDrawn = [&] {
    picture.Clear();
    picture.views.push_back({.target = film->Id()});  // as the world is, at all but the best quality
    WriteCanvases(picture);
    return IsWorthDrawing();
  };
  // From here on changes behind the Popup layer do not count. Turning the scenery green gives
  // false, while the same change to the popup gives true.
  RestBehind(SortingLayers::ValueOf("Popup"));
  EXPECT_TRUE(isDrawn());
  scenery->SetColor(Colour::Green);
  EXPECT_FALSE(isDrawn());
  popup->SetColor(Colour::Green);
  EXPECT_TRUE(isDrawn());

  // Being a child of the popup, the model belongs to the canvas in front, and it shows the very
  // texture that the view pushed above renders into.
  stage.Place("model", vec2(0), vec2(50), Ref<Transform>(popup->Transform()))->AddComponent<RawImage>()->SetTexture(film);
  // The new quad is a change by itself, so this answer proves nothing. The second call has no
  // change left to find and must still say true, because the film may have moved on.
  isDrawn();
  EXPECT_TRUE(isDrawn());
}

TEST_F(Pictures, ShowCanvasesFromBackToFront) {
  const Ref<Image> red = Add("red", Colour::Red), green = Add("green", Colour::Green, Ref<Transform>(red->Transform()));
  Add("blue", Colour::Blue);
  EXPECT_EQ(Drawn(), "ff0000ff ff00ff00 ffff0000 ");
  const Ref<Canvas> inner = red->AddComponent<Canvas>();
  EXPECT_EQ(Drawn(), "ff0000ff ff00ff00 ffff0000 ") << "a canvas inside keeps its place";
  // With its own sorting the canvas leaves its place among the siblings and takes its child along,
  // so red and green now come after blue.
  inner->SetOverrideSorting(true);
  EXPECT_EQ(Drawn(), "ffff0000 ff0000ff ff00ff00 ");
  inner->SetSortingLayer("Background");
  EXPECT_EQ(Drawn(), "ff0000ff ff00ff00 ffff0000 ");

  const Ref<CanvasGroup> group = red->AddComponent<CanvasGroup>(), part = green->AddComponent<CanvasGroup>();
  // Alphas multiply down the tree: red gets 0.5, which is 80 in hex, and green 0.5 * 0.5 = 0.25,
  // which is 40.
  group->SetAlpha(0.5f);
  part->SetAlpha(0.5f);
  EXPECT_EQ(Drawn(), "800000ff 4000ff00 ffff0000 ");
  part->SetIgnoreParentGroups(true);
  EXPECT_EQ(Drawn(), "800000ff 8000ff00 ffff0000 ");
  // Green ignores its parent's group and would still be drawn at half alpha, so it is switched off
  // below. Red at alpha 0 leaves no quad at all.
  group->SetAlpha(0);
  inner->SetEnabled(true);
  green->SetEnabled(false);
  EXPECT_EQ(Drawn(), "ffff0000 ");
}

TEST_F(Pictures, StandBeforeTheirCamera) {
  // Any component that can be switched off stands for one.
  const Ref<CanvasGroup> camera = NewObject("camera")->AddComponent<CanvasGroup>();
  Add("near", Colour::Red);
  const Ref<Canvas> canvas = Add("far", Colour::Blue)->AddComponent<Canvas>();
  canvas->SetOverrideSorting(true);
  canvas->SetWorldCamera(camera);
  // View 0 stands for the world and view 1 for the camera. The canvas bound to that camera goes
  // into view 1, while the rest needs a view of its own, which is appended as number 2.
  picture.views = {{.wipe = Picture::Wipe::Colour}, {.camera = camera->InstanceId()}};
  WriteCanvases(picture);
  // An assertion that stops the test, since the lines below index both batches.
  ASSERT_EQ(picture.canvas.batches.size(), 2u);
  EXPECT_EQ(picture.canvas.batches[0].view, 2) << "the interface's own, which comes last";
  EXPECT_EQ(picture.views[2].wipe, Picture::Wipe::Depth) << "the world stays behind it";
  EXPECT_EQ(picture.canvas.batches[1].view, 1);
  // A canvas whose camera is off is not drawn, so blue vanishes and only red remains.
  camera->SetEnabled(false);
  EXPECT_EQ(Drawn(), "ff0000ff ");
  EXPECT_EQ(picture.views[0].wipe, Picture::Wipe::Colour);
}

TEST_F(Pictures, EndAtTheirMasks) {
  const Ref<SceneObject> outer = stage.Place("outer", {0, 0}, {100, 300});
  // Across, the outer mask spans -50 to 50 and the inner one -30 to 70, which leaves -30 to 50.
  // Upwards the inner one is the tighter, with -50 to 50.
  const Ref<SceneObject> inner = stage.Place("inner", {20, 0}, {100, 100}, Ref<Transform>(outer->Transform()));
  outer->AddComponent<RectMask>();
  inner->AddComponent<RectMask>();
  const Ref<Image> image = Add("image", Colour::Red, Ref<Transform>(inner->Transform()));
  Drawn();
  ASSERT_EQ(picture.canvas.batches.size(), 1u);
  EXPECT_EQ(picture.canvas.batches[0].clip, (Rect{{-30, -50}, {50, 50}}));
  // The image is 100 high, so its lower edge is now at 101 - 50 = 51, just above the clip's upper
  // edge at 50.
  image->Transform()->SetLocalPosition({0, 101, 0});
  EXPECT_EQ(Drawn(), "") << "wholly outside";
}

TEST_F(Pictures, LetGoOfTexturesThatAreGone) {
  const auto assets = std::make_shared<AssetSet>();
  const Ref<Texture> texture = assets->Add(std::make_unique<Texture>());
  const Ref<RawImage> image = stage.Place("web", vec2(0), vec2(100))->AddComponent<RawImage>();
  EXPECT_EQ(Drawn(), "");
  image->SetTexture(texture);
  // Bytes that are no picture are refused with false, and a texture without pixels encodes to
  // nothing.
  EXPECT_FALSE(texture->LoadImage(AsBytes("no picture")));
  EXPECT_TRUE(texture->EncodePng().empty());
  // Two pixels in one row, four bytes each. The quad is white whatever they hold, because its
  // vertices carry the tint and not the texture's content.
  texture->SetPixels({2, 1, {1, 2, 3, 4, 5, 6, 7, 8}});
  EXPECT_EQ(Drawn(), "ffffffff ");
  const Bytes file = texture->EncodePng();
  EXPECT_TRUE(texture->LoadImage(file));
  EXPECT_EQ(texture->Width(), 2);
  // The image still holds its reference to the destroyed texture. It has to notice that and draw
  // nothing.
  Destroy(texture);
  EXPECT_EQ(Drawn(), "");
}

#if __has_feature(address_sanitizer)
// It lives outside the test because the hook is a plain function pointer, so its lambda cannot
// capture anything.
int allocations = 0;

TEST_F(Pictures, CostNoMemoryWhileNothingIsMade) {
  std::vector<Ref<Image>> images;
  for (int i = 0; i < 50; ++i) images.push_back(Add("image", Colour::Red));
  const Ref<Label> label = stage.Place("label", vec2(0), vec2(300))->AddComponent<Label>();
  label->SetText("Some text");
  // Each frame moves every image, recolours one and changes how much of the label shows, so that
  // positions, colours and meshes are really written anew.
  const auto frame = [&](int number) {
    for (const Ref<Image>& image : images) image->Transform()->SetLocalPosition(vec3(number, 0, 0));
    images[7]->SetColor({0, static_cast<float>(number) / 10, 0});
    label->SetMaxVisibleCharacters(number);
    picture.Clear();
    WriteCanvases(picture);
  };
  // Static, so that repeating the test in one process does not install the hooks twice. The result
  // is above zero if they were installed.
  static const int hooks =
      __sanitizer_install_malloc_and_free_hooks([](const volatile void*, std::size_t) { ++allocations; }, [](const volatile void*) {});
  ASSERT_GT(hooks, 0);
  // Counting down shows the whole nine-letter text in the first frame, so buffers reach their
  // largest size during the warm-up. The second loop, from 1 to 8, then has to manage with what is
  // there.
  for (int i = 9; i > 0; --i) frame(i);
  EXPECT_GT(allocations, 0) << "at first";
  allocations = 0;
  for (int i = 1; i < 9; ++i) frame(i);
  EXPECT_EQ(allocations, 0);
}
#endif

}  // namespace
}  // namespace Engine
