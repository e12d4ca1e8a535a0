/*
 * Finds sprites by package checksum and number. FindSprite goes through Find, which loads a
 * package on first request and keeps the outcome, found or not, for later calls.
 */
#include "game/ui/icons/SpritePackages.h"

#include "engine/data/Log.h"
#include "engine/data/content/BuiltIn.h"

namespace Radez::QV::UI {

// Each name is paired with its checksum, since a checksum cannot be turned back into a file name.
// The array is static, so the span stays valid.
std::span<const Engine::EnumName> SpritePackageHash::Names() {
#define SPRITE_PACKAGE_NAME(owner, name) {#name, name},
  static constexpr Engine::EnumName names[] = {HOUSE_FOR_EACH(SPRITE_PACKAGE_NAME, , SPRITE_PACKAGES)};
#undef SPRITE_PACKAGE_NAME
  return names;
}

SpritePackageManager::Entry& SpritePackageManager::Find(std::int32_t packageHash) {
  // The entry is made before loading, so a package that failed is neither tried nor reported
  // again.
  const auto [place, isNew] = cachedPackages.try_emplace(packageHash);
  Entry& entry = place->second;
  if (!isNew) return entry;
  const auto names = SpritePackageHash::Names();
  const auto name = std::ranges::find(names, packageHash, &Engine::EnumName::Value);
  if (name != names.end()) entry.Package = Engine::BuiltIn::Load<SpritePackage>("SpritePackages/" + std::string(name->Name));
  if (!entry.Package) Engine::Log::Warn("There is no sprite package {} ({})", name != names.end() ? name->Name : "?", packageHash);
  return entry;
}

Ref<Engine::Sprite> SpritePackageManager::FindSprite(std::int32_t packageHash, int no) {
  Entry& entry = Find(packageHash);
  if (!entry.Package) return {};
  const Ref<Engine::Sprite> sprite = entry.Package->Find(no);
  // The insertion succeeds only the first time, which limits the warning to one for each missing
  // number.
  if (!sprite && entry.Missing.insert(no).second) Engine::Log::Warn("The sprite package {} has no number {}", entry.Package->Name(), no);
  return sprite;
}

}  // namespace Radez::QV::UI
