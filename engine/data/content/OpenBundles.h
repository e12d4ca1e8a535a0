#pragma once
// What content finds in the bundles that are open.
#include <memory>
#include <optional>
#include <string>

#include "engine/core/Scenes.h"

namespace Engine {

struct ValueType;

// An asset that content names by its path: one that its own bundle carries, the main one of another open bundle, or a built-in resource.
// Gives the set that keeps it, or null.
std::shared_ptr<AssetSet> LoadNamed(const ValueType& reference, void* to, const std::string& path);

std::optional<Scenes::Contents> ReadBundledScene(const std::string& name);

}  // namespace Engine
