/*
 * Declares the input types for headers that need only their names.
 */
#pragma once
#include <memory>

namespace Engine {

class Gesture;
class PointerTrigger;
enum class PointerKind : unsigned char;
struct PointerEvent;
struct TouchSurface;
using PointerEventRef = std::shared_ptr<PointerEvent>;

}  // namespace Engine
