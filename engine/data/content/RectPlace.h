#pragma once
// How content says where a rectangle lies in its parent:
//
//   rect: fill                                   # covers it
//   rect: {top: 24, height: 96}                  # a bar as wide as the parent
//   rect: {left: 16, right: 16, top: 8, bottom: 8}
//   rect: {size: [320, 80], y: -40}              # in the middle, 40 below it
//
// Along each axis it keeps its distance from one edge and has a length, or from both edges. What is not written stays as it is.
#include "engine/maths/Vectors.h"

namespace Engine {

struct ContentNode;

// Anchors are shares of the parent's size. The anchored position leads from the point of the anchors' rectangle at the pivot to the pivot;
// the size delta is what the rectangle has beyond its anchors.
struct RectPlace {
  FIELDS(RectPlace, (vec2, anchorMin, 0, 0), (vec2, anchorMax, 1, 1), (vec2, pivot, 0.5f, 0.5f), (vec2, anchoredPosition),
         (vec2, sizeDelta))

  // Raises a ContentMistake.
  void Change(const ContentNode& written);
};

}  // namespace Engine
