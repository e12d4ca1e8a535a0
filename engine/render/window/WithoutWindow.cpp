#include "engine/render/Display.h"

namespace Engine {
namespace {

// For tests and tools: takes every picture and shows none.
class NoWindow : public Display {
public:
  void BeginOpening(const DisplaySettings& settings) override { size = {settings.width, settings.height}; }
  bool AwaitDriver(Seconds) override { return true; }
  void FinishOpening() override { isOpen = true; }
  void Close() override { isOpen = false; }
  bool IsOpen() const override { return isOpen; }
  void TakeEvents(std::vector<WindowEvent>&) override {}
  void Draw(const Picture&) override {}
  void Capture(const std::filesystem::path&) override { throw DisplayError("A picture of the screen needs a window."); }
  bool Keep(TextureId) override { return false; }
  void BringForward() override {}
  glm::ivec2 Size() const override { return size; }
  float DotsPerInch() const override { return 0; }
  void StartTyping(const Rect&) override {}
  void StopTyping() override {}
  void CopyText(const std::string&) override {}

private:
  glm::ivec2 size{0};
  bool isOpen = false;
};

}  // namespace

std::unique_ptr<Display> WithoutWindow() { return std::make_unique<NoWindow>(); }

}  // namespace Engine
