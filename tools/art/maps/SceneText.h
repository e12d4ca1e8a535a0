/*
 * Turns numbers, points, colours and lists into the text of a scene, floats with two decimals.
 */
#pragma once
// Values as a scene writes them.
#include "engine/data/Text.h"
#include "tools/art/Descriptions.h"

namespace Radez::QV::Tools::MapKit {

inline std::string Yaml(const std::string& text) { return text; }
inline std::string Yaml(std::int32_t number) { return std::to_string(number); }
inline std::string Yaml(float number) { return Engine::Format("{0:F2}", number); }
inline std::string Yaml(vec2 point) { return Engine::Format("[{0:F2}, {1:F2}]", point.x, point.y); }
inline std::string Yaml(vec3 point) { return Engine::Format("[{0:F2}, {1:F2}, {2:F2}]", point.x, point.y, point.z); }
// Quoted, since a bare # would begin a comment in YAML.
inline std::string Yaml(const Colour& colour) { return "\"#" + colour.ToHex() + '"'; }
template <class T>
std::string Yaml(const std::vector<T>& values) {
  std::string list;
  for (const T& value : values) list += (list.empty() ? "" : ", ") + Yaml(value);
  return '[' + list + ']';
}

// Whole lines of objects, as the children of another.
inline std::string Indented(std::string lines) {
  // The text must be empty or end in a newline: only then does the last find lead to size() and
  // end the loop.
  for (std::size_t line = 0; line < lines.size(); line = lines.find('\n', line) + 1) lines.insert(line, "  ");
  return lines;
}

}  // namespace Radez::QV::Tools::MapKit
