#include "tools/drawing/Forms.h"

namespace Radez::QV::Tools {
namespace {

float ToLine(vec2 point, vec2 from, vec2 to) {
  const vec2 line = to - from, way = point - from;
  const float length = glm::dot(line, line);
  return glm::length(way - line * (length > 0 ? std::clamp(glm::dot(way, line) / length, 0.0f, 1.0f) : 0.0f));
}

vec2 Direction(float degrees) { return {std::sin(glm::radians(degrees)), std::cos(glm::radians(degrees))}; }

}  // namespace

Form Circle(vec2 centre, float radius) {
  return [=](vec2 point) { return glm::length(point - centre) - radius; };
}

Form Ellipse(vec2 centre, vec2 radii) {
  return [=](vec2 point) {
    // Exact on the edge and near enough beside it.
    const vec2 way = point - centre;
    const float round = glm::length(way / radii), steep = glm::length(way / (radii * radii));
    return steep > 0 ? round * (round - 1) / steep : -std::min(radii.x, radii.y);
  };
}

Form Box(vec2 centre, vec2 halfSize, float round) {
  return [=](vec2 point) {
    const vec2 beyond = glm::abs(point - centre) - halfSize + round;
    return glm::length(glm::max(beyond, vec2(0))) + std::min(std::max(beyond.x, beyond.y), 0.0f) - round;
  };
}

Form Line(vec2 from, vec2 to, float width) {
  return [=](vec2 point) { return ToLine(point, from, to) - width * 0.5f; };
}

Form Polygon(std::vector<vec2> corners, float round) {
  return [corners = std::move(corners), round](vec2 point) {
    float distance = std::numeric_limits<float>::max();
    bool isInside = false;
    for (std::size_t i = 0, j = corners.size() - 1; i < corners.size(); j = i++) {
      const vec2 a = corners[i], b = corners[j];
      distance = std::min(distance, ToLine(point, a, b));
      if ((a.y > point.y) != (b.y > point.y) && point.x < (b.x - a.x) * (point.y - a.y) / (b.y - a.y) + a.x) isInside = !isInside;
    }
    return (isInside ? -distance : distance) - round;
  };
}

Form Star(vec2 centre, float radius, int points, float inner, float round) {
  std::vector<vec2> corners;
  for (int i = 0; i < points * 2; ++i)
    corners.push_back(centre + Direction(180.0f * static_cast<float>(i) / static_cast<float>(points)) * (i % 2 ? radius * inner : radius));
  return Polygon(std::move(corners), round);
}

Form Arc(vec2 centre, float radius, float from, float to, float width) {
  const float middle = (from + to) / 2, half = (to - from) / 2;
  return [=](vec2 point) {
    vec2 way = point - centre;
    const vec2 up = Direction(middle), right(up.y, -up.x);
    way = {std::abs(glm::dot(way, right)), glm::dot(way, up)};
    const vec2 end = Direction(half);
    const bool isBeside = way.x * end.y - way.y * end.x <= 0;
    return (isBeside ? std::abs(glm::length(way) - radius) : glm::length(way - end * radius)) - width * 0.5f;
  };
}

Form operator|(Form a, Form b) {
  return [a = std::move(a), b = std::move(b)](vec2 point) { return std::min(a(point), b(point)); };
}
Form operator&(Form a, Form b) {
  return [a = std::move(a), b = std::move(b)](vec2 point) { return std::max(a(point), b(point)); };
}
Form operator-(Form a, Form b) {
  return [a = std::move(a), b = std::move(b)](vec2 point) { return std::max(a(point), -b(point)); };
}

Form Melt(Form a, Form b, float softness) {
  return [a = std::move(a), b = std::move(b), softness](vec2 point) {
    const float x = a(point), y = b(point);
    const float near = std::max(softness - std::abs(x - y), 0.0f) / softness;
    return std::min(x, y) - near * near * softness * 0.25f;
  };
}

Form Moved(Form form, vec2 by) {
  return [form = std::move(form), by](vec2 point) { return form(point - by); };
}

Form Turned(Form form, float degrees) {
  const vec2 up = Direction(degrees), right(up.y, -up.x);
  return [form = std::move(form), up, right](vec2 point) { return form({glm::dot(point, right), glm::dot(point, up)}); };
}

Form Scaled(Form form, float factor) {
  return [form = std::move(form), factor](vec2 point) { return form(point / factor) * factor; };
}

Form Mirrored(Form form) {
  return [form = std::move(form)](vec2 point) { return form({std::abs(point.x), point.y}); };
}

Form Grown(Form form, float by) {
  return [form = std::move(form), by](vec2 point) { return form(point) - by; };
}

Form Hollow(Form form, float width) {
  return [form = std::move(form), width](vec2 point) { return std::abs(form(point) + width * 0.5f) - width * 0.5f; };
}

}  // namespace Radez::QV::Tools
