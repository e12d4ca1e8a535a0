#pragma once
// What the game carries with it: settings, templates, pictures, sounds, data files. A path has no ending: "Textures/Face/player_icon_3",
// "Sonneta/builtin.sheet" for a file that ends in ".sheet.bytes". The wanted type decides between files of one name.
#include "engine/core/Asset.h"
#include "engine/core/Operation.h"
#include "engine/data/Bytes.h"
#include "engine/data/Errors.h"

namespace Engine {

namespace BuiltIn {

// None when there is nothing of this type; a FormatError when its file is damaged. One path gives one object until it is unloaded.
// Templates are found below templates/ too, and by any of their components.
template <class T>
Ref<T> Load(std::string_view path);
template <class T>
Operation<Ref<T>> LoadAsync(std::string path);
// The next load reads it anew. Whoever still uses what came from it, a copy or a scene, keeps it.
void Unload(const Ref<Object>& object);

// The same for a reference that is known only at run time. Gives the set that keeps the object, or null when there is none.
std::shared_ptr<AssetSet> Load(const ValueType& reference, void* to, std::string_view path);

}  // namespace BuiltIn

// How a file becomes an asset. The owner of the class registers it beside that: `const AssetKind png(typeid(Texture), ".png", ReadPng);`
// What cannot be read raises a FormatError.
struct AssetKind {
  using Reader = Ref<Asset> (*)(Bytes content, AssetSet& set);
  enum class Use { Usual, WhenAskedFor };  // what a bundle makes of such a file by itself: a texture of a picture, not a sprite
  AssetKind(const std::type_info& type, std::string_view ending, Reader read, Use use = Use::Usual);
  static std::span<const AssetKind* const> All();

  const std::type_info& Type;
  std::string_view Ending;
  Reader Read;
  bool IsUsual;
};

// Any other file that the game reads by itself: ".bytes" and ".txt".
class DataFile : public Asset {
public:
  const Engine::Bytes& Bytes() const { return bytes; }
  std::string_view Text() const;  // without a byte-order mark
  void SetBytes(Engine::Bytes value) { bytes = std::move(value); }

private:
  Engine::Bytes bytes;
};

template <class T>
Ref<T> BuiltIn::Load(std::string_view path) {
  Ref<T> found;
  Load(valueTypeOf<Ref<T>>, &found, path);
  return found;
}
template <class T>
Operation<Ref<T>> BuiltIn::LoadAsync(std::string path) {
  return Operation<Ref<T>>::Soon([path = std::move(path)] { return Load<T>(path); });
}

}  // namespace Engine
