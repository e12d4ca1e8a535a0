#pragma once
#include <functional>

#include "engine/core/Asset.h"
#include "engine/render/DrawResources.h"
#include "engine/render/ImageFile.h"
#include "engine/ui/Fwd.h"

namespace Engine {

// A picture of pixels. What showed it shows nothing once it is destroyed.
class Texture : public Asset {
  FIELDS(Texture, (bool, smooth, true), (bool, repeat))

public:
  ~Texture() override;

  virtual int Width() const { return size.x; }
  virtual int Height() const { return size.y; }
  void SetSmooth(bool value) { smooth = value; }  // between its pixels; before it is first shown
  void SetRepeat(bool value) { repeat = value; }  // beyond its edges; likewise
  bool IsEmpty() const { return size.x == 0; }

  // A whole PNG or JPEG file, also from outside: false, and empty, when it is broken or too large.
  bool LoadImage(std::span<const std::byte> file);
  void SetPixels(Pixels pixels);
  // Content knows the size beforehand; the pixels are asked for when something shows them, and only the graphics card keeps them.
  void SetPixelsLater(int width, int height, std::function<Pixels()> make);
  Bytes EncodePng() const;

  virtual TextureId Id();  // for drawing; it stays while the picture changes

protected:
  void Show(TextureSource source);
  void Empty();

private:
  void Remove();

  glm::ivec2 size{0};
  TextureId id = 0;
};

// A picture that cameras draw into. It is made when it is first shown or drawn into, also again after a release.
class RenderTexture : public Texture {
  FIELDS(RenderTexture, (int, width, 1024), (int, height, 1024))

public:
  int Width() const override { return width; }
  int Height() const override { return height; }
  void Resize(int width, int height);
  void Release() { Empty(); }
  TextureId Id() override;
};

}  // namespace Engine
