/*
 * Draws a red fade over a hidden window and reads the picture back to see where it has cleared.
 * Without a mask the whole image thins out evenly; with one, each part vanishes once the range has
 * passed its brightness. It needs a virtual screen and is skipped where there is none.
 */
#include "game/app/scenes/FadeImage.h"

#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "engine/render/Display.h"
#include "engine/render/window/VirtualScreen.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Texture.h"
#include "tests/support/GraphicsDriver.h"
#include "tests/support/Stage.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::SceneManagements {
namespace {

TEST(FadeImage, ClearsAwayFromTheDarkPartsOfItsMask) {
  if (!Engine::VirtualScreen::IsAvailable()) GTEST_SKIP() << "There is no Xvfb.";
  const Engine::TemporaryFolders folders;
  const std::unique_ptr<Engine::Display> window = Engine::MakeWindow();
  window->Open({.width = 720, .height = 1280, .hidden = true});
  Engine::KeepDriver();
  Engine::Screen::ShowOn(window.get());
  {
    Engine::Stage stage;
    const auto assets = std::make_shared<Engine::AssetSet>();
    const Ref<Engine::Texture> mask = assets->Add(std::make_unique<Engine::Texture>());
    // Three opaque pixels, black, mid-grey and white, are spread over the width of the screen, a
    // third each.
    mask->SetPixels({3, 1, {0, 0, 0, 255, 128, 128, 128, 255, 255, 255, 255, 255}});
    const Ref<FadeImage> fade = stage.Place("fade", vec2(0), vec2(720, 1280))->AddComponent<FadeImage>();
    // How red the screen is on the left, in the middle and on the right.
    const auto look = [&](float range) {
      fade->UpdateMaskCutoutFade(range);
      const Engine::Path file = Engine::Folders::Cache() / "shot.png";
      // The capture is asked for first and written while the frames run, so the file can be read
      // only after them.
      Engine::Screen::Capture(file);
      stage.Frames();
      const Engine::Pixels shot = Engine::DecodeImage(Engine::ReadFile(file)).value();
      std::string text;
      for (const int x : {60, 360, 660})
        text += shot.bytes[(640 * 720 + x) * 4] > 200 ? '#' : shot.bytes[(640 * 720 + x) * 4] > 50 ? '+' : '.';
      return text;
    };
    fade->SetColor(Colour::Red);
    EXPECT_EQ(look(0), "###");
    EXPECT_EQ(look(0.5f), "+++") << "without a mask";
    fade->SetMaskTexture(mask);
    EXPECT_EQ(look(0), "###");
    // At 0.25 black has been passed but grey, about 0.5, has not; at 0.75 just white remains.
    EXPECT_EQ(look(0.25f), ".##");
    EXPECT_EQ(look(0.75f), "..#");
    EXPECT_EQ(look(1), "...");
    EXPECT_EQ(look(0.25f), ".##") << "and back";
  }
  // The stage has ended with its block; the screen must let go of the window before the window is
  // destroyed.
  Engine::Screen::ShowOn(nullptr);
}

}  // namespace
}  // namespace Radez::QV::SceneManagements
