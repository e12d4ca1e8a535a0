#pragma once
// Makes objects and settings of what content says.
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Fwd.h"

namespace Engine {

struct ContentNode;

// The file is named in errors and in the list of unwired references. What the objects use, and what is written inside them, is kept by the
// set. The caller gets the objects, which stand in no scene yet.
std::vector<SceneObject*> ReadObjects(const ContentNode& list, const std::string& file, AssetSet& set);
Ref<Asset> ReadSettings(const ContentNode& node, const std::string& file, AssetSet& set);

// "Ally + Map/Ground": a bit for each of those layers. "World - Ally": all that are not the interface's, but that one. None when one is
// unknown.
std::optional<std::uint32_t> ReadLayerMask(std::string_view names);

// Sets a reference to an object, or to its first component that fits.
bool SetToObjectOrPart(const ValueType& reference, void* place, Object& object);

}  // namespace Engine
