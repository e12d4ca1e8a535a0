#pragma once
// What nearly every source of the house includes, compiled once.
#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <concepts>
#include <coroutine>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <exception>
#include <filesystem>
#include <functional>
#include <limits>
#include <list>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <sstream>
#include <stdexcept>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <typeindex>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <variant>
#include <vector>

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

// The engine's heart, which nearly every file of the house stands on.
#include "engine/core/Asset.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Transform.h"
#include "engine/reactive/Property.h"
#include "engine/reactive/Routine.h"
