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

  int Width() const { return size.x; }
  int Height() const { return size.y; }
  bool IsEmpty() const { return size.x == 0; }

  // A whole PNG or JPEG file, also from outside: false, and empty, when it is broken or too large.
  bool LoadImage(std::span<const std::byte> file);
  void SetPixels(Pixels pixels);
  // Content knows the size beforehand; the pixels are asked for when something first shows them.
  void SetPixelsLater(int width, int height, std::function<Pixels()> make);
  Bytes EncodePng() const;

  TextureId Id();  // for drawing

protected:
  void Show(TextureSource source);
  void Clear();

private:
  glm::ivec2 size{0};
  TextureId id = 0;
};

// A picture that cameras draw into.
class RenderTexture : public Texture {
  FIELDS(RenderTexture, (int, width, 1024), (int, height, 1024))

public:
  void Create(int width, int height);
  void Release() { Clear(); }  // the memory on the graphics card; drawing into it makes it anew
};

}  // namespace Engine
