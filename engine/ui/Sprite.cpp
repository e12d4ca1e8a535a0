/*
 * Says which part of its texture a sprite shows, and finds sprites by number or by name.
 */
#include "engine/ui/Sprite.h"

#include "engine/core/Single.h"
#include "engine/data/content/BuiltIn.h"

namespace Engine {

REGISTER(Sprite)
REGISTER(SpritePackage)
REGISTER(TextSheet)

Rect Sprite::Area() const {
  if (area.min != area.max || !texture) return area;
  return {vec2(0), vec2(texture->Width(), texture->Height())};
}

Rect Sprite::UvArea() const {
  // An area without extent stands for the whole texture. Otherwise 64 to 128 on a texture 256 wide
  // becomes 0.25 to 0.5.
  if (!texture || texture->IsEmpty() || area.min == area.max) return {vec2(0), vec2(1)};
  const vec2 size(texture->Width(), texture->Height());
  return {area.min / size, area.max / size};
}

Ref<Sprite> SpritePackage::Find(int no) const {
  const auto found = std::ranges::find(settings, no, &Entry::no);
  return found == settings.end() ? Ref<Sprite>() : found->sprite;
}

Ref<Sprite> TextSheet::Find(std::string_view name) const {
  for (const Ref<Sprite>& sprite : sprites)
    if (sprite && sprite->Name() == name) return sprite;
  return {};
}

namespace {
struct MainSheet {
  Ref<TextSheet> sheet;
};
}  // namespace

Ref<TextSheet> TextSheet::Main() {
  Ref<TextSheet>& sheet = Single<MainSheet>().sheet;
  // Loaded at the first call and kept; tried again as long as there is none.
  if (!sheet) sheet = BuiltIn::Load<TextSheet>("TextSheet");
  return sheet;
}

}  // namespace Engine
