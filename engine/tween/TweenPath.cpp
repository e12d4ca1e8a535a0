/*
 * Moves an object along a line by distance. Measure cuts the way into straight pieces and notes
 * how far along each point lies. The tween then runs a number from 0 to the whole length, and
 * PointAt finds the place for it, so equal steps cover equal ways however the points are spaced.
 */
#include "engine/tween/TweenPath.h"

#include <glm/gtx/spline.hpp>

#include "engine/core/Transform.h"

namespace Engine {

REGISTER(TweenPath)

void TweenPath::Measure() {
  std::vector<vec3> stops{Transform()->LocalPosition()};
  stops.insert(stops.end(), points.begin(), points.end());
  if (isClosed) stops.push_back(stops.front());

  const auto last = static_cast<int>(stops.size()) - 1;
  const auto stop = [&](int index) {
    // Around the ends: a closed path goes on, an open one comes straight.
    if (index < 0) return isClosed && last > 0 ? stops[static_cast<std::size_t>(last - 1)] : stops.front();
    // On a closed path the last stop repeats the first, so the neighbours beyond the ends are stop
    // 1 and stop last - 1.
    if (index > last) return isClosed && last > 0 ? stops[1] : stops.back();
    return stops[static_cast<std::size_t>(index)];
  };
  constexpr int piecesOfACurve = 32;
  const int pieces = isCurved ? piecesOfACurve : 1;
  line = {stops.front()};
  distances = {0};
  for (int i = 0; i < last; ++i) {
    for (int piece = 1; piece <= pieces; ++piece) {
      const float share = static_cast<float>(piece) / static_cast<float>(pieces);
      const vec3 next = piece == pieces ? stop(i + 1) : glm::catmullRom(stop(i - 1), stop(i), stop(i + 1), stop(i + 2), share);
      distances.push_back(distances.back() + glm::distance(line.back(), next));
      line.push_back(next);
    }
  }
}

vec3 TweenPath::PointAt(float distance) const {
  // Finds the first entry beyond the distance, so the divisor below is above zero even where
  // points coincide. With 0, 5 and 15, a distance of 10 gives index 2 and a share of 0.5.
  const auto end = std::upper_bound(distances.begin(), distances.end(), distance);
  if (end == distances.end()) return line.back();
  if (end == distances.begin()) return line.front();
  const auto index = static_cast<std::size_t>(end - distances.begin());
  return Lerp(line[index - 1], line[index], (distance - distances[index - 1]) / (distances[index] - distances[index - 1]));
}

Engine::Tween TweenPath::Make(Seconds length) {
  const auto begin = [this](Detail::ValueRun::Ends& ends) {
    // Measured once, since after a run the object no longer stands where the path began.
    if (line.empty()) Measure();
    ends = {0.0f, distances.back()};
  };
  const auto move = [this](float distance) {
    const vec3 place = PointAt(distance);
    if (looksAhead) {
      // A little further on, so that corners are rounded.
      const float step = distances.back() / 100;
      // On a length of 200 the step is 2. At 199 there is no room ahead, so it looks from 197 to
      // here.
      const vec3 way = distance + step <= distances.back() ? PointAt(distance + step) - place : place - PointAt(distance - step);
      if (Normalized(way) != vec3()) Transform()->SetLocalRotation(LookRotation(way));
    }
    Transform()->SetLocalPosition(place);
  };
  return NewTween(Detail::Finder(begin), Detail::Writer<float>(move), 0.0f, length).Ease(Ease::Linear);
}

}  // namespace Engine
