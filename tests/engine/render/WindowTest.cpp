/*
 * Draws whole pictures in a real window and compares single pixels of the result. A case adds
 * views, items and canvas quads to the picture, Show draws it and reads the screen back through a
 * PNG file, and At tells a pixel's colour as three signs. Views are drawn in the order of the
 * list, and canvas batches name theirs by its index, so the order in which views are added
 * matters. The last cases cover a display without a window and one that is pulled wide.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Display.h"
#include "engine/render/Font.h"
#include "engine/render/ImageFile.h"
#include "engine/render/Shapes.h"
#include "engine/render/window/VirtualScreen.h"
#include "tests/support/GraphicsDriver.h"
#include "tests/support/TemporaryFolders.h"

namespace Engine {
namespace {

constexpr int Width = 180, Height = 320;

// A real window on a screen in memory; a pixel of it is a canvas unit.
struct WindowTest : testing::Test {
  // Skipping in SetUp keeps the body of the test from running at all where there is no virtual
  // screen.
  void SetUp() override {
    if (!VirtualScreen::IsAvailable()) GTEST_SKIP() << "There is no Xvfb.";
    window->Open({.width = Width, .height = Height, .hidden = true});
    KeepDriver();
    picture.resources = &resources;
  }
  // A camera at the origin that looks along z, and the canvas over it.
  void AddViews() {
    // The world becomes view 0 and the canvas view 1, the number the batches below use. The
    // reference must not be used after AddCanvas, which may move the views.
    Picture::View& world = picture.views.emplace_back();
    world.projection = glm::perspectiveLH_NO(glm::radians(60.0f), float(Width) / Height, 0.1f, 100.0f);
    world.background = {0, 0, 1};
    AddCanvas();
  }
  void AddCanvas() {
    Picture::View& canvas = picture.views.emplace_back();
    // One unit is one pixel and the origin lies in the middle, so x runs from -90 to 90 and y from
    // -160 to 160.
    canvas.projection = glm::orthoLH_NO(-Width / 2.0f, Width / 2.0f, -Height / 2.0f, Height / 2.0f, -1.0f, 1.0f);
    // Only the depth is wiped, so what earlier views drew stays visible under the canvas. With no
    // layers it shows no items, just its quads.
    canvas.wipe = Picture::Wipe::Depth;
    canvas.layers = 0;
  }
  void AddRectangle(const Rect& area, const Colour& colour, const Picture::Batch& look) {
    const std::span<Picture::Vertex> quad = picture.canvas.Add(look, 1);
    // Corners go round from the lower left by way of the upper left. The same numbers serve as
    // texture coordinates, so the texture fills the rectangle.
    const std::array corners{vec2(0, 0), vec2(0, 1), vec2(1, 1), vec2(1, 0)};
    for (int i = 0; i < 4; ++i)
      quad[i] = {.position = vec3(area.min + area.Size() * corners[i], 0), .uv = corners[i], .colour = Pack(colour)};
  }
  void Show() {
    const Path file = Folders::Cache() / "shot.png";
    // Capture only asks for the picture; the file is there once Draw has run, so the order of
    // these lines matters.
    window->Capture(file);
    window->Draw(picture);
    shot = DecodeImage(ReadFile(file)).value();
    ASSERT_EQ(glm::ivec2(shot.width, shot.height), glm::ivec2(Width, Height));
  }
  // At a point of the canvas: what it shows of red, green and blue, each as nothing, something or all.
  std::string At(int x, int y) const {
    // Image rows run from the top, canvas y runs upwards. At(0, 0) is row 159, column 90; x may go
    // from -90 to 89 and y from -160 to 159, beyond that the index leaves the row or the picture.
    const std::uint8_t* pixel = &shot.bytes[((Height / 2 - 1 - y) * Width + x + Width / 2) * 4];
    std::string text;
    // Less than 16 counts as nothing and 240 or more as all, which leaves room for rounding.
    for (int i = 0; i < 3; ++i) text += pixel[i] < 16 ? '0' : pixel[i] < 240 ? '+' : '1';
    return text;
  }

  // Declared first and so destroyed last, after the window.
  TemporaryFolders folders;
  std::unique_ptr<Display> window = MakeWindow();
  DrawResources resources;
  Picture picture;
  Pixels shot;
};

TEST_F(WindowTest, ShowsModelsPicturesAndText) {
  AddViews();
  Picture::Item& box = picture.items.emplace_back();
  box.mesh = resources.AddMesh(Shapes::Box());
  // Tipped by 45 degrees, so that the camera sees an upper side and a lower side which the light
  // strikes differently. The last check compares the two.
  box.world = glm::translate(mat4(1), vec3(0, 0, 5)) * glm::rotate(mat4(1), glm::radians(45.0f), vec3(1, 0, 0));
  box.colour = {0.6f, 0, 0};

  // Four pixels: red and green above blue and white.
  const TextureId icon = resources.AddTexture([] {
    TextureSource source = TextureSource::Image(2, 2, {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 255});
    // Without smoothing the four pixels keep hard borders, and a sample within a quarter gives a
    // pure colour.
    source.smooth = false;
    return source;
  }());
  AddRectangle({{-80, 60}, {-40, 100}}, Colour::White, {.texture = icon, .view = 1});
  // The clip takes away all left of x = 0 and above y = 90; of the green quarter the part from 80
  // to 90 remains.
  AddRectangle({{-20, 60}, {20, 100}}, Colour::White, {.texture = icon, .view = 1, .clip = {{0, 0}, {100, 90}}});
  AddRectangle({{40, 60}, {80, 100}}, Colour::Red,
               {.texture = resources.AddTexture({.width = 1, .height = 1, .kind = TextureSource::Kind::Circles}), .view = 1});
  // Coordinates from 0 to 1 are squeezed into 0.125 to 0.375, the part of the circles texture that
  // is wanted.
  for (Picture::Vertex& corner : std::span(picture.canvas.vertices).last(4)) corner.uv = vec2(0.125f) + corner.uv * 0.25f;  // the disc
  Font font(resources);
  Font::Place(picture.canvas.Add({.texture = font.Sheet(), .view = 1}, 1), font.Find(U'■'), {-50, -140}, 100, Pack(Colour::Green));
  Show();

  struct Case {
    std::string_view what;
    int x, y;
    std::string_view colour;
  };
  // The disc's middle is (60, 80) and its radius at most 20. The point (78, 80) is 18 away and
  // red, while (77, 97) is 24 away and must show the background.
  for (const Case& c : {Case{"background", 60, 0, "001"},
                        {"upper side of the box", 0, 15, "+00"},
                        {"top left of the icon", -70, 90, "100"},
                        {"top right", -50, 90, "010"},
                        {"bottom left", -70, 70, "001"},
                        {"bottom right", -50, 70, "111"},
                        {"icon left of the clip", -10, 70, "001"},
                        {"above it", 10, 95, "001"},
                        {"inside", 10, 85, "010"},
                        {"disc", 60, 80, "100"},
                        {"its edge", 78, 80, "100"},
                        {"beside its edge", 77, 97, "001"},
                        {"letter", 0, -100, "010"},
                        {"beside it", -70, -100, "001"}})
    EXPECT_EQ(At(c.x, c.y), c.colour) << c.what;
  // The sun stands above.
  EXPECT_GT(shot.bytes[(Height / 2 - 15) * Width * 4 + Width * 2], shot.bytes[(Height / 2 + 15) * Width * 4 + Width * 2] + 10);
}

TEST_F(WindowTest, KeepsOldLettersWhenTheSheetGrowsAndBlendsASmallPicture) {
  AddViews();
  Font font(resources);
  Font::Place(picture.canvas.Add({.texture = font.Sheet(), .view = 1}, 1), font.Find(U'■'), {-90, 0}, 80, Pack(Colour::Green));
  // The first letter has to be drawn before the sheet grows. Its quad stays on the canvas with the
  // texture coordinates it got then, and they must still lead to the same letter.
  Show();
  // Looking a letter up is enough to paint it on the sheet; 600 of them make it grow.
  for (char32_t letter = U'一'; letter < U'一' + 600; ++letter) font.Find(letter);
  Font::Place(picture.canvas.Add({.texture = font.Sheet(), .view = 1}, 1), font.Find(U'●'), {10, 0}, 80, Pack(Colour::Red));

  // Of odd sides, with every fourth column red and the others black; each pixel of the screen takes four columns.
  constexpr int width = 161, height = 163;
  std::vector<std::uint8_t> stripes;
  for (int i = 0; i < width * height; ++i) stripes.insert(stripes.end(), {std::uint8_t(i % width % 4 == 0 ? 255 : 0), 0, 0, 255});
  const TextureId striped = resources.AddTexture(TextureSource::Image(width, height, std::move(stripes)));
  // 161 columns on 40 pixels are about four to a pixel, one of them red. Blended, each pixel is a
  // dim red; picking single columns would give full red or black instead.
  AddRectangle({{-20, -100}, {20, -60}}, Colour::White, {.texture = striped, .view = 1});
  Show();

  EXPECT_EQ(At(-50, 30), "010");
  EXPECT_EQ(At(50, 30), "100");
  EXPECT_EQ(At(0, 30), "001");
  // The outermost pixels are left out, since they lie at the border of the rectangle.
  for (int x = -19; x < 19; ++x) EXPECT_EQ(At(x, -80), "+00") << x;
}

// Opening has three steps: BeginOpening starts loading the driver, AwaitDriver waits for it,
// FinishOpening makes the window usable. Close must be possible between the first and the second,
// and a new beginning after it.
TEST_F(WindowTest, MayBeClosedWhileItsDriverIsLoadedAndOpenedAgain) {
  const DisplaySettings settings{.width = Width, .height = Height, .hidden = true};
  window->BeginOpening(settings);
  window->Close();
  window->BeginOpening(settings);
  // The size is known from the settings before the window is open.
  EXPECT_EQ(window->Size(), glm::ivec2(Width, Height));
  EXPECT_FALSE(window->IsOpen());
  ASSERT_TRUE(window->AwaitDriver(Seconds(60)));
  window->FinishOpening();
  AddViews();
  Show();
  EXPECT_EQ(At(0, 0), "001");
}

TEST_F(WindowTest, LetsGoOfTheImagesThatWereSeenLongestAgoAndAsksForThemAgain) {
  constexpr int side = 1024, count = 8;  // 4 MB each
  // Image 0 is shown in each frame, the others in turn. They do not all stay on the card: by the
  // time 7 has been shown, 1 is the one unseen for longest and is gone, while 6 is still there. So
  // showing 6 again costs no reading and showing 1 again costs a second one.
  std::array<TextureId, count> images;
  std::array<int, count> readings{};
  for (int i = 0; i < count; ++i)
    images[i] = resources.AddTexture({.width = side, .height = side, .smooth = false, .read = [&readings, i](bool) -> TextureSource::Rows {
                                        ++readings[i];
                                        const auto white = std::make_shared<std::vector<std::uint8_t>>(4 * side * side, 255);
                                        // The pixels are only a view of the bytes; the keeper owns
                                        // them and keeps them alive until they have been used.
                                        return {.pixels = *white, .keeper = white};
                                      }});
  AddViews();
  for (const int i : {1, 2, 3, 4, 5, 6, 7, 6, 1}) {
    // Each frame shows just its two images, or those of earlier frames would count as seen again.
    picture.canvas = {};
    AddRectangle({{-40, -20}, {0, 20}}, Colour::Green, {.texture = images[0], .view = 1});
    AddRectangle({{0, -20}, {40, 20}}, Colour::Red, {.texture = images[i], .view = 1});
    Show();
    // The images are white, so the colour of the quad shows: green on the left, red on the right.
    // An image that was let go and not read again would fail here.
    EXPECT_EQ(At(-20, 0) + At(20, 0), "010100") << i;
  }
  EXPECT_EQ(readings, (std::array{1, 2, 1, 1, 1, 1, 1, 1}));
}

// What a camera drew into a texture stands upright on the canvas and on the screen, with the colours of its mixer.
TEST_F(WindowTest, ShowsWhatACameraDrewIntoATexture) {
  const TextureId target = resources.AddTexture({.width = 64, .height = 64, .kind = TextureSource::Kind::Target});
  Picture::View& inner = picture.views.emplace_back();
  // This camera draws into the target and becomes view 0. The one that copies the target onto the
  // screen is 1 and the canvas is 2.
  inner.projection = glm::orthoLH_NO(-1.0f, 1.0f, -1.0f, 1.0f, -1.0f, 1.0f);
  inner.target = target;
  inner.background = Colour::Clear;
  // Each vector gives the weights for one channel of the result: red is taken from green, green
  // from blue, blue from red.
  inner.mixer = {vec3(0, 1, 0), vec3(0, 0, 1), vec3(1, 0, 0)};
  Picture::Item& upperHalf = picture.items.emplace_back();
  upperHalf.mesh = resources.AddMesh(Shapes::Quad());
  // Two wide, one high and moved up by a half, the quad covers the view from y = 0 to the top. A
  // picture that came out upside down would swap the checks below.
  upperHalf.world = glm::translate(mat4(1), vec3(0, 0.5f, 0)) * glm::scale(mat4(1), vec3(2, 1, 1));
  upperHalf.colour = {0, 1, 0};  // red after the mixer
  // Without light the colour arrives unchanged and can be compared exactly.
  upperHalf.lit = false;

  Picture::View& screen = picture.views.emplace_back();
  screen.layers = 0;
  // With a copy and no layers the view shows the target's picture and no items of its own.
  screen.copy = target;
  AddCanvas();
  AddRectangle({{-40, -40}, {40, 40}}, Colour::White, {.view = 2});
  // The white rectangle lies under the textured one and is larger. Where the target is clear, the
  // white must come through.
  AddRectangle({{-30, -30}, {30, 30}}, Colour::White, {.texture = target, .view = 2});
  Show();

  EXPECT_EQ(At(0, 120), "100");
  EXPECT_EQ(At(0, -120), "000");
  EXPECT_EQ(At(0, 20), "100");
  EXPECT_EQ(At(0, -20), "111");  // the lower half is clear

  // Whoever still shows it afterwards shows nothing.
  std::rotate(picture.views.begin(), picture.views.begin() + 1, picture.views.end());
  // The camera for the target has moved from the first place to the last, so the other views moved
  // up by one and the canvas is now view 1.
  for (Picture::Batch& batch : picture.canvas.batches) --batch.view;
  Show();
  // The view and the batch still name the removed texture. The screen is then black and the quad
  // adds nothing to the white one beneath.
  resources.RemoveTexture(target);
  Show();
  EXPECT_EQ(At(0, 120), "000");
  EXPECT_EQ(At(0, 20), "111");
}

// One of the screen's own size is painted onto the screen at once, unless something else shows it too: nobody can tell.
TEST_F(WindowTest, ShowsATextureOfItsOwnSize) {
  const TextureId target = resources.AddTexture({.width = Width, .height = Height, .kind = TextureSource::Kind::Target});
  // Adds a camera for the target with a band that it alone sees, since both get the same layer.
  // The band is half a unit high in a view of two, so it fills a quarter of the picture.
  const auto addCamera = [&](Picture::Wipe wipe, std::uint8_t layer, const Colour& colour, float y) {
    Picture::View& camera = picture.views.emplace_back();
    camera.projection = glm::orthoLH_NO(-1.0f, 1.0f, -1.0f, 1.0f, -1.0f, 1.0f);
    camera.target = target;
    camera.wipe = wipe;
    camera.background = Colour::Blue;
    camera.layers = 1u << layer;
    Picture::Item& band = picture.items.emplace_back();
    band.mesh = resources.AddMesh(Shapes::Quad());
    band.world = glm::translate(mat4(1), vec3(0, y, 0)) * glm::scale(mat4(1), vec3(2, 0.5f, 1));
    band.colour = colour;
    band.lit = false;
    band.layer = layer;
  };
  // The first camera clears the target to blue and paints the top quarter red. The second wipes
  // only the depth, so blue and red stay, and paints the next quarter green.
  addCamera(Picture::Wipe::Colour, 0, Colour::Red, 0.75f);
  addCamera(Picture::Wipe::Depth, 1, Colour::Green, 0.25f);
  Picture::View& screen = picture.views.emplace_back();
  screen.layers = 0;
  screen.copy = target;
  AddCanvas();

  for (const bool isAlsoOnTheCanvas : {false, true}) {
    SCOPED_TRACE(isAlsoOnTheCanvas);
    // Now the target is needed as a texture too and cannot go to the screen alone. The rectangle
    // shows it shrunk to 80 by 80: y = -70 is 70 / 80 of the way up, which falls into the red
    // band, while without it the blue background is seen there.
    if (isAlsoOnTheCanvas) AddRectangle({{-40, -140}, {40, -60}}, Colour::White, {.texture = target, .view = 3});
    Show();
    EXPECT_EQ(At(0, 120), "100");
    EXPECT_EQ(At(0, 40), "010");
    EXPECT_EQ(At(0, -40), "001");
    EXPECT_EQ(At(0, -70), isAlsoOnTheCanvas ? "100" : "001");
  }
}

// Each kind of model has a program of its own on the graphics card, made when it is first seen.
TEST_F(WindowTest, DrawsEveryKindOfModel) {
  AddViews();
  const MeshId ball = resources.AddMesh(Shapes::Sphere());
  const TextureId red = resources.AddTexture(TextureSource::Image(1, 1, {255, 0, 0, 255}));
  // Red but with an alpha of 0: such texels are cut out even though the item itself is solid, so
  // nothing of the ball may appear.
  const TextureId holes = resources.AddTexture(TextureSource::Image(1, 1, {255, 0, 0, 0}));
  struct Case {
    std::string_view what;
    bool isSeen;
    Picture::Item look;
  };
  // Every visible kind has red in it and the background has none, so the red channel alone tells
  // whether something was drawn.
  const std::vector<Case> cases{
      {"lit", true, {.colour = Colour::Red}},
      {"flat", true, {.colour = Colour::Red, .lit = false}},
      {"with a texture", true, {.texture = red}},
      {"flat with a texture", true, {.texture = red, .lit = false}},
      {"with holes", false, {.texture = holes}},
      {"flat with holes", false, {.texture = holes, .lit = false}},
      {"flashing", true, {.colour = Colour::Black, .flash = Colour::Red}},
      {"fading", true, {.colour = Colour::Red, .visibility = 0.9f}},
      {"gone", false, {.colour = Colour::Red, .visibility = 0}},
      {"with a rim", true, {.colour = Colour::Red, .rimColour = Colour::Red, .rimWidth = 2}},
      {"in two tones", true, {.colour = Colour::Red, .shading = Picture::Shading::Toon}},
      {"in two tones with a texture", true, {.texture = red, .shading = Picture::Shading::Toon}},
      {"glass", true, {.colour = Colour::Red.WithAlpha(0.9f)}},
      {"light", true, {.colour = Colour::Red, .surface = Picture::Item::Surface::Add}},
  };
  // Near ones above, far ones of a few pixels below: some are drawn in another way.
  for (const float size : {0.5f, 0.1f}) {
    // Four in a row, 0.7 apart, with further rows above. The near group starts at y = 0.5 and the
    // far one at -2.5, so that its fourth row, at -0.4, stays below the near ones.
    for (std::size_t i = 0; i < cases.size(); ++i) {
      Picture::Item& item = picture.items.emplace_back(cases[i].look);
      item.mesh = ball;
      item.world =
          glm::scale(glm::translate(mat4(1), vec3((i % 4 - 1.5f) * 0.7f, i / 4 * 0.7f + (size > 0.2f ? 0.5f : -2.5f), 5)), vec3(size));
    }
  }
  Show();
  for (const float below : {0.5f, -2.5f})
    for (std::size_t i = 0; i < cases.size(); ++i) {
      // Repeats the camera's projection by hand: at a distance of 5 half the height of the view is
      // 5 * tan(30°), about 2.89, and that is 160 pixels. The first item at (-1.05, 0.5) is looked
      // for near (-58, 28). Pixels are square, so x takes the same factor.
      const vec2 place = vec2((i % 4 - 1.5f) * 0.7f, i / 4 * 0.7f + below) / (5 * std::tan(glm::radians(30.0f))) * (Height / 2.0f);
      EXPECT_EQ(At(std::lround(place.x), std::lround(place.y))[0] != '0', cases[i].isSeen) << cases[i].what << (below < 0 ? ", far" : "");
    }
}

TEST_F(WindowTest, AMeshFollowsItsBonesAndKeepsItsOutline) {
  AddViews();
  // Hidden behind it, and drawn first: a picture that comes to the card in the same frame.
  picture.items.push_back({.world = glm::scale(glm::translate(mat4(1), vec3(0, 0, 8)), vec3(0.5f)),
                           .mesh = resources.AddMesh(Shapes::Box()),
                           .texture = resources.AddTexture(TextureSource::Image(1, 1, {255, 255, 255, 255}))});
  auto shape = std::make_shared<MeshShape>(*Shapes::Sphere());
  shape->small = nullptr;
  for (MeshVertex& vertex : shape->vertices) vertex.otherBone = 1, vertex.otherShare = 128;
  // Shaped far out of sight. Half way between where its bones take it is the middle of the view.
  const auto shifted = [](vec3 by) { return Picture::Bone{vec4(1, 0, 0, by.x), vec4(0, 1, 0, by.y), vec4(0, 0, 1, by.z)}; };
  // The item begins at bone 1, so it uses the two that shift by -50. Half of each cancels the 3 up
  // and 3 down and leaves (-50, 0, 0), which brings the item from x = 50 to the middle. Starting
  // at bone 0 instead would leave it out of sight.
  picture.bones = {shifted({}), shifted({-50, 3, 0}), shifted({-50, -3, 0})};
  picture.items.push_back({.world = glm::translate(mat4(1), vec3(50, 0, 5)),
                           .mesh = resources.AddMesh(shape),
                           .colour = Colour::Red,
                           .rimColour = Colour::Green,
                           .rimWidth = 6,
                           .firstBone = 1,
                           .boneCount = 2,
                           .shading = Picture::Shading::Toon,
                           .lit = false});
  Show();
  // Across from the middle: the red ball, its green rim at 30, and at 40 the blue background
  // again.
  EXPECT_EQ(At(0, 0) + ' ' + At(30, 0) + ' ' + At(40, 0), "100 010 001");
}

TEST_F(WindowTest, SkyFogAndBackgroundAreGradedLikeTheRest) {
  AddViews();
  Picture::View& view = picture.views[0];
  // The background's blue has to pass through the mixer as well, though no item is drawn.
  view.mixer = {vec3(0, 0, 1), vec3(1, 0, 0), vec3(0, 1, 0)};  // blue comes out red, red green, green blue
  Show();
  EXPECT_EQ(At(0, 0), "100");

  view.air.sky = {.top = Colour::Red, .horizon = Colour::Red, .bottom = Colour::Blue};
  // The fog is complete at a distance of 1, so the ball at 5 shows nothing but fog. The sky keeps
  // its own colours.
  view.air.fog = {.on = true, .colour = Colour::Green, .start = 0, .end = 1};
  picture.items.push_back({.world = glm::translate(mat4(1), vec3(0, 0, 5)), .mesh = resources.AddMesh(Shapes::Sphere())});
  Show();
  // Each colour comes out mixed: the red sky above as green, the green fog on the ball as blue,
  // the blue bottom as red.
  EXPECT_EQ(At(0, 150) + ' ' + At(0, 0) + ' ' + At(0, -159), "010 001 100");
}

// A display without a window accepts Open and Draw, so code that draws runs unchanged, and reports
// a size of 720 by 1280. A capture cannot be made without pixels, so it throws.
TEST(WithoutWindow, TakesPicturesAndSaysWhatACaptureNeeds) {
  const std::unique_ptr<Display> display = WithoutWindow();
  display->Open({});
  display->Draw({});
  EXPECT_EQ(display->Size(), glm::ivec2(720, 1280));
  EXPECT_THROW(display->Capture("shot.png"), DisplayError);
}

TEST_F(WindowTest, PulledWideItKeepsThePictureUprightAndTheFingerOnIt) {
  constexpr int bar = 100;
  // The window becomes 380 wide while the picture stays 180, which leaves a bar of 100 on either
  // side.
  SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), Width + 2 * bar, Height);
  for (const int x : {bar - 10, bar + Width + 10, bar + 10}) {  // on either bar, and on the picture
    // The window counts y from its upper edge, the picture from its lower one, so 20 has to become
    // 300.
    SDL_Event click{.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = x, .y = 20}};
    SDL_PushEvent(&click);
  }
  std::vector<WindowEvent> events;
  window->TakeEvents(events);

  EXPECT_EQ(window->Size(), glm::ivec2(Width, Height));
  // Clicks on the bars must not count as fingers. The two of them were pushed first, so if either
  // got through, it would be found here in place of the third at 110 - 100 = 10.
  const auto down = std::ranges::find(events, WindowEvent::Kind::FingerDown, &WindowEvent::kind);
  ASSERT_NE(down, events.end());
  EXPECT_EQ(down->position, vec2(10, Height - 20));
  AddViews();
  Show();
  EXPECT_EQ(At(-Width / 2, 0), "001");
}

}  // namespace
}  // namespace Engine
