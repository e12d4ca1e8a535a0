#pragma once
#include "engine/core/Asset.h"
#include "engine/maths/Rect.h"
#include "engine/ui/Texture.h"

namespace Engine {

// A part of a texture that shows one thing.
class Sprite : public Asset {
  FIELDS(Sprite, (Ref<Engine::Texture>, texture), (Rect, area), (vec4, border), (vec2, pivot, 0.5f, 0.5f), (float, pixelsPerUnit, 1))

public:
  const Ref<Engine::Texture>& Texture() const { return texture; }
  void SetTexture(const Ref<Engine::Texture>& value) { texture = value; }
  // In pixels from the bottom left of the texture; empty: all of it.
  Rect Area() const;
  Rect UvArea() const;  // in parts of the texture
  // Pixels on the left, top, right and bottom that keep their size when the sprite is stretched.
  vec4 Border() const { return border; }
  void SetBorder(vec4 value) { border = value; }
  vec2 Pivot() const { return pivot; }
  float PixelsPerUnit() const { return pixelsPerUnit; }  // 100 in the 3D world, 1 on the canvas
  vec2 Size() const { return Area().Size() / pixelsPerUnit; }
};

// Sprites by the numbers that the tables have for rarities, elements, jobs.
class SpritePackage : public Asset {
public:
  struct Entry {
    FIELDS(Entry, (int, no), (Ref<Engine::Sprite>, sprite))
  };

private:
  FIELDS(SpritePackage, (std::int32_t, packageHash), (std::vector<Entry>, settings))

public:
  std::int32_t PackageHash() const { return packageHash; }
  Ref<Sprite> Find(int no) const;  // the first of that number, or none
};

// Sprites that labels show by name, in the line.
class TextSheet : public Asset {
  FIELDS(TextSheet, (std::vector<Ref<Sprite>>, sprites))

public:
  Ref<Sprite> Find(std::string_view name) const;
  void Add(const Ref<Sprite>& sprite) { sprites.push_back(sprite); }

  // The one that all labels take theirs from: the built-in resource "TextSheet".
  static Ref<TextSheet> Main();
};

}  // namespace Engine
