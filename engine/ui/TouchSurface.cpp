#include "engine/input/Gesture.h"
#include "engine/input/Input.h"
#include "engine/ui/Hits.h"
#include "engine/ui/Screen.h"

namespace Engine {
namespace {

// Fingers touch what the canvases show.
[[maybe_unused]] const TouchSurface none = Input::SetSurface({.FrontMost =
                                                                  [](vec2 point, const Ref<SceneObject>& except) {
                                                                    const std::vector<TouchHit> hits = HitsAt(point, except);
                                                                    return hits.empty() ? Ref<SceneObject>() : hits.front().Object;
                                                                  },
                                                              .PixelsPerUnit = &Screen::PixelsPerUnit});

}  // namespace
}  // namespace Engine
